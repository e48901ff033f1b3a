#pragma once

#include <optional>
#include <string>
#include <string_view>

// Where the texts of levels lie. Names are only names, whatever characters they have.
class LevelStore {
public:
    virtual ~LevelStore() = default;

    struct Stored {
        bool failed = false;                   // it couldn't be read: nobody knows whether there is something
        std::optional<std::string> text = {};  // none: nothing has been stored yet
        std::string savedAt = {};
    };
    // Variation 0 is the level itself, others are for a part of the players.
    [[nodiscard]] virtual Stored open(const std::string& file, int variation) = 0;
    // Empty when the text is saved, else what kept it from being saved; `noAnswer` passes by
    // itself.
    static constexpr std::string_view noAnswer = "no answer from the database";
    static constexpr std::string_view approved = "Approved: Copy keeps your work";
    [[nodiscard]] virtual std::string save(
        const std::string& file, int variation, const std::string& text) = 0;
    // When anybody saved the level last, as far as is known without asking. A later time is a
    // greater text.
    [[nodiscard]] virtual std::string savedAt(const std::string& file) const = 0;
};
