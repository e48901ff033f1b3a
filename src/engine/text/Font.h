#pragma once

#include "files/Files.h"
#include "scene/Asset.h"

#include <optional>
#include <vector>

struct FT_FaceRec_;
struct FT_Open_Args_;
struct hb_font_t;

// One font file, opened. Throws DataError naming the file when it is none.
class Typeface {
public:
    static std::shared_ptr<Typeface> open(const Path& file, int place = 0);  // `place` in a collection
    static std::shared_ptr<Typeface> open(Bytes content, std::string_view name, int place = 0);
    ~Typeface();
    Typeface(const Typeface&) = delete;
    Typeface& operator=(const Typeface&) = delete;

    [[nodiscard]] bool has(char32_t character) const;
    [[nodiscard]] int number() const { return m_number; }  // no two typefaces ever have the same one
    [[nodiscard]] FT_FaceRec_* face() const { return m_face; }
    [[nodiscard]] hb_font_t* shaper() const { return m_shaper; }
    static constexpr float shaperUnits = 1000;  // the letter size in the shaper's own units

private:
    static std::shared_ptr<Typeface> open(
        const FT_Open_Args_& source, Bytes content, std::string_view name, int place);
    Typeface(FT_FaceRec_* face, std::shared_ptr<void> library, Bytes content);

    std::shared_ptr<void> m_library;
    Bytes m_content;
    FT_FaceRec_* m_face;
    hb_font_t* m_shaper;
    int m_number;
};

// A font: a list of typefaces. The first one gives the font its look and its line height. The others are
// tried in their order for characters that it lacks.
class Font : public AssetBase {
public:
    explicit Font(std::vector<std::shared_ptr<Typeface>> faces);

    // Returns this font for a language: "zh-Hans", "zh-Hant", "ja" or "ko", which write some characters
    // differently. It is another font object, so that existing texts notice the change.
    [[nodiscard]] std::shared_ptr<Font> forLanguage(std::string language) const;
    [[nodiscard]] const std::string& language() const { return m_language; }

    [[nodiscard]] const Typeface& face(std::size_t place) const { return *m_faces[place]; }
    // The place in the list of a typeface that has this character; 0 when no installed one has it.
    [[nodiscard]] std::size_t faceFor(char32_t character) const;

    // Measures for a letter size of 1.
    [[nodiscard]] float ascent() const { return m_ascent; }  // height above the line on which letters stand
    [[nodiscard]] float descent() const { return m_descent; }
    [[nodiscard]] std::optional<float> advance(char32_t character) const;  // none when no typeface has it

private:
    // The font's own typefaces, then installed ones, which are added when a character needs them, as in texts
    // that players write.
    mutable std::vector<std::shared_ptr<Typeface>> m_faces;
    std::size_t m_ownFaces;
    std::string m_language;
    float m_ascent, m_descent;
};

// Searches all fonts that are installed on the machine for the character; none when no font has it.
std::shared_ptr<Typeface> installedFaceWith(char32_t character);
Asset<Font> installedFont();  // none when nothing is installed

// The world's fonts: `scene.shared<Fonts>()`.
class Fonts {
public:
    // For texts without a font of their own. Unless the program sets one, it is an installed font.
    [[nodiscard]] const Asset<Font>& standard() {
        if (!m_standard) m_standard = installedFont();
        return *m_standard;
    }
    void setStandard(Asset<Font> font) { m_standard = std::move(font); }

private:
    std::optional<Asset<Font>> m_standard;
};
