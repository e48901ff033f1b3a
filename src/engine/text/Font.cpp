/*
 * Opens font files with FreeType, gives each a HarfBuzz shaper, and finds the typeface that draws
 * a character. Both public ways to open a typeface end in the private one, which makes the object.
 * A Font asks its own typefaces in order, then the installed ones, which it appends to its list,
 * so a place once given out stays valid.
 */
#include "text/Font.h"

#include "data/Json.h"

#include <fmt/format.h>
#include <ft2build.h>
#include <hb-ft.h>
#include FT_FREETYPE_H

#include <algorithm>

namespace {

// One library for all typefaces, for as long as there are any.
std::shared_ptr<void> fontLibrary() {
    // Held weakly: each Typeface owns a share, so the library ends with the last of them and a
    // later call starts it anew.
    static std::weak_ptr<void> current;
    std::shared_ptr<void> library = current.lock();
    if (!library) {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made)) throw std::runtime_error("the font library does not start");
        library = {made, [](void* old) { FT_Done_FreeType(static_cast<FT_Library>(old)); }};
        current = library;
    }
    return library;
}

}  // namespace

std::shared_ptr<Typeface> Typeface::open(const Path& file, int place) {
    FT_Open_Args source{};
    const std::string name = file.string();
    source.flags = FT_OPEN_PATHNAME;
    source.pathname = const_cast<char*>(name.c_str());
    return open(source, {}, name, place);
}

std::shared_ptr<Typeface> Typeface::open(Bytes content, std::string_view name, int place) {
    FT_Open_Args source{};
    source.flags = FT_OPEN_MEMORY;
    source.memory_base = content.data();
    source.memory_size = static_cast<FT_Long>(content.size());
    // The pointer in `source` stays valid when the bytes are moved.
    return open(source, std::move(content), name, place);
}

std::shared_ptr<Typeface> Typeface::open(
    const FT_Open_Args_& source, Bytes content, std::string_view name, int place) {
    const std::shared_ptr<void> library = fontLibrary();
    FT_Face face = nullptr;
    if (FT_Open_Face(static_cast<FT_Library>(library.get()), &source, place, &face))
        throw DataError(fmt::format("{} is no font that can be read", name));
    // Owns the face from here on, so the throw below also closes it.
    std::shared_ptr<Typeface> result(new Typeface(face, library, std::move(content)));
    if (!FT_IS_SCALABLE(face)) throw DataError(fmt::format("{} holds no outlines", name));
    return result;
}

Typeface::Typeface(FT_FaceRec_* face, std::shared_ptr<void> library, Bytes content)
    : m_library(std::move(library)), m_content(std::move(content)), m_face(face) {
    static int last = 0;
    m_number = ++last;
    // The shaper keeps the tables, and through them the face, by references of its own, so the one
    // made here can be dropped at once.
    hb_face_t* tables = hb_ft_face_create_referenced(face);
    m_shaper = hb_font_create(tables);
    hb_face_destroy(tables);
    hb_font_set_scale(m_shaper, static_cast<int>(shaperUnits), static_cast<int>(shaperUnits));
}

Typeface::~Typeface() {
    hb_font_destroy(m_shaper);
    // The library and the bytes must outlive the face. They do, since members are destroyed only
    // after this body has run.
    FT_Done_Face(m_face);
}

bool Typeface::has(char32_t character) const { return FT_Get_Char_Index(m_face, character) != 0; }

Font::Font(std::vector<std::shared_ptr<Typeface>> faces)
    : m_faces(std::move(faces)), m_ownFaces(m_faces.size()) {
    if (m_faces.empty()) throw DataError("a font needs a typeface");
    const FT_Face first = m_faces.front()->face();
    const auto units = static_cast<float>(first->units_per_EM);
    m_ascent = static_cast<float>(first->ascender) / units;
    // FreeType counts the descender as negative below the line: -200 of 1000 units becomes 0.2.
    m_descent = static_cast<float>(-first->descender) / units;
}

// Which installed typeface draws a character doesn't depend on those that other texts have needed before.
std::size_t Font::faceFor(char32_t character) const {
    for (std::size_t place = 0; place < m_ownFaces; ++place)
        if (m_faces[place]->has(character)) return place;
    std::shared_ptr<Typeface> other = installedFaceWith(character);
    if (!other) return 0;
    const auto place = std::ranges::find(m_faces, other);
    if (place != m_faces.end()) return static_cast<std::size_t>(place - m_faces.begin());
    m_faces.push_back(std::move(other));
    return m_faces.size() - 1;
}

std::optional<float> Font::advance(char32_t character) const {
    const Typeface& typeface = *m_faces[faceFor(character)];
    const unsigned glyph = FT_Get_Char_Index(typeface.face(), character);
    // `faceFor` also gives 0 when nothing has the character, so this must be checked. Glyph 0
    // stands for a missing character.
    if (glyph == 0) return std::nullopt;
    return static_cast<float>(hb_font_get_glyph_h_advance(typeface.shaper(), glyph)) / Typeface::shaperUnits;
}

std::shared_ptr<Font> Font::forLanguage(std::string language) const {
    // Copies only the font's own typefaces. Otherwise the new font would take the added ones for
    // its own, in the order in which earlier texts needed them.
    auto font = std::make_shared<Font>(
        std::vector(m_faces.begin(), m_faces.begin() + static_cast<std::ptrdiff_t>(m_ownFaces)));
    font->m_language = std::move(language);
    return font;
}
