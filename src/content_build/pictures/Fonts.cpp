#include "pictures/Fonts.h"

#include "common/Sources.h"

#include <fmt/format.h>
#include <hb-subset.h>

namespace {

template <class T, void (*destroy)(T*)>
struct Destroy {
    void operator()(T* thing) const { destroy(thing); }
};
template <class T, void (*destroy)(T*)>
using Owned = std::unique_ptr<T, Destroy<T, destroy>>;
using Blob = Owned<hb_blob_t, hb_blob_destroy>;
using Face = Owned<hb_face_t, hb_face_destroy>;
using Set = Owned<hb_set_t, hb_set_destroy>;

struct FontSource {
    std::string file;
    unsigned place = 0;  // place in a file that holds several typefaces
    RECORD(FontSource, file, place)
};

// Cuts a typeface down to those letters of `wanted` that it contains. Then removes these from `wanted`,
// because the next typefaces don't need them any more.
Bytes cut(const FontSource& typeface, std::set<char32_t>& wanted) {
    const Blob file(hb_blob_create_from_file_or_fail(typeface.file.c_str()));
    if (!file) throw DataError(fmt::format("fonts.json: {} is missing", typeface.file));
    const Face face(hb_face_create(file.get(), typeface.place));
    const Set has(hb_set_create());
    hb_face_collect_unicodes(face.get(), has.get());

    const Owned<hb_subset_input_t, hb_subset_input_destroy> input(hb_subset_input_create_or_fail());
    hb_set_t* const kept = hb_subset_input_unicode_set(input.get());
    std::erase_if(wanted, [&](char32_t letter) {
        if (!hb_set_has(has.get(), letter)) return false;
        hb_set_add(kept, letter);
        return true;
    });
    // Keeps the typeface's copyright and licence, but not its name, which is only for the whole typeface.
    hb_set_t* const names = hb_subset_input_set(input.get(), HB_SUBSET_SETS_NAME_ID);
    hb_set_clear(names);
    for (const hb_ot_name_id_t name :
        {HB_OT_NAME_ID_COPYRIGHT, HB_OT_NAME_ID_LICENSE, HB_OT_NAME_ID_LICENSE_URL})
        hb_set_add(names, name);
    const Face small(hb_subset_or_fail(face.get(), input.get()));
    if (!small) throw DataError(fmt::format("fonts.json: {} can't be cut", typeface.file));
    const Blob content(hb_face_reference_blob(small.get()));
    unsigned size = 0;
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(hb_blob_get_data(content.get(), &size));
    return {bytes, bytes + size};
}

}  // namespace

void addCommonLetters(std::set<char32_t>& letters) {
    constexpr std::pair<char32_t, char32_t> ranges[] = {
        {0x20, 0x7E}, {0xA0, 0x24F}, {0x370, 0x3FF}, {0x400, 0x4FF}, {0x2010, 0x2044}, {0x20A0, 0x20BF}};
    for (const auto& [first, last] : ranges)
        for (char32_t letter = first; letter <= last; ++letter) letters.insert(letter);
}

FontFiles buildFonts(const Path& content, const std::set<char32_t>& used) {
    FontFiles fonts;
    const Path table = content / "fonts.json";
    if (!std::filesystem::exists(table)) return fonts;
    for (const auto& [name, typefaces] :
        recordFrom<FileMap<std::string, std::vector<FontSource>>>(readJsonFile(table), "fonts.json")) {
        std::set<char32_t> wanted = used;
        for (const FontSource& typeface : typefaces) fonts["fonts/" + name].push_back(cut(typeface, wanted));
    }
    return fonts;
}
