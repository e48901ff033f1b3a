#include "text/Font.h"

#include "base/Log.h"
#include "text/Characters.h"

#include <hb-ot.h>

#include <algorithm>
#include <tuple>

namespace {

template <class Made, void (*end)(Made*)>
struct Ends {
    void operator()(Made* made) const { end(made); }
};
using Characters = std::unique_ptr<hb_set_t, Ends<hb_set_t, hb_set_destroy>>;

struct InstalledFile {
    Path path;
    Characters characters;
    std::shared_ptr<Typeface> face = nullptr;  // opened when it is first needed
};

std::vector<Path> allFiles() {
    std::vector<Path> files;
    for (const char* folder : {"/usr/share/fonts", "/usr/local/share/fonts"}) {
        using Files = std::filesystem::recursive_directory_iterator;
        std::error_code error;
        for (Files file(folder, error); !error && file != Files(); file.increment(error))
            files.push_back(file->path());
    }
    // Bold fonts without serifs come first, since they are most like the game's own letters.
    std::ranges::sort(files, {}, [](const Path& file) {
        const std::string name = file.filename().string();
        const auto lacks = [&name](std::string_view word) { return name.find(word) == name.npos; };
        return std::tuple(!lacks("Italic") || !lacks("Oblique"), lacks("Sans"), lacks("Bold"), name);
    });
    return files;
}

// The files that have characters which no file before them has.
std::vector<InstalledFile> usefulFiles() {
    std::vector<InstalledFile> useful;
    const Characters all(hb_set_create());
    for (const Path& path : allFiles()) {
        const std::unique_ptr<hb_blob_t, Ends<hb_blob_t, hb_blob_destroy>> content(
            hb_blob_create_from_file(path.c_str()));
        const std::unique_ptr<hb_face_t, Ends<hb_face_t, hb_face_destroy>> face(
            hb_face_create(content.get(), 0));
        Characters own(hb_set_create());
        hb_face_collect_unicodes(face.get(), own.get());
        if (hb_ot_color_has_png(face.get()) || hb_set_is_subset(own.get(), all.get())) continue;
        hb_set_union(all.get(), own.get());
        useful.push_back({path, std::move(own)});
    }
    return useful;
}

// The usual typefaces: for the game's own letters, then for Chinese, Japanese, Korean and most other scripts.
std::vector<std::shared_ptr<Typeface>> usualFaces() {
    std::vector<std::shared_ptr<Typeface>> faces;
    for (const char* file : {"truetype/comfortaa/Comfortaa-Bold.ttf", "opentype/noto/NotoSansCJK-Bold.ttc",
             "truetype/dejavu/DejaVuSans-Bold.ttf"})
        if (const Path path = Path("/usr/share/fonts") / file; std::filesystem::exists(path)) try {
                faces.push_back(Typeface::open(path));
            } catch (const DataError& error) {
                logError("{}", error.what());
            }
    return faces;
}

}  // namespace

Asset<Font> installedFont() {
    std::vector<std::shared_ptr<Typeface>> faces = usualFaces();
    if (faces.empty()) {
        logError("no font is installed, so no text will be seen: install fonts-comfortaa");
        return nullptr;
    }
    return std::make_shared<Font>(std::move(faces));
}

std::shared_ptr<Typeface> installedFaceWith(char32_t character) {
    static const std::vector<std::shared_ptr<Typeface>> usual = usualFaces();
    for (const std::shared_ptr<Typeface>& face : usual)
        if (face->has(character)) return face;
    if (!isVisible(character)) return nullptr;
    static std::vector<InstalledFile> files = usefulFiles();
    for (InstalledFile& file : files) {
        if (!hb_set_has(file.characters.get(), character)) continue;
        if (!file.face) try {
                file.face = Typeface::open(file.path);
            } catch (const DataError& error) {
                logWarning("{}", error.what());
                hb_set_clear(file.characters.get());
                continue;
            }
        return file.face;
    }
    return nullptr;
}
