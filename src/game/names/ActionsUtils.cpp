/*
 * Fills the player's names into dialogue by plain text replacement, and derives a character's
 * shown name and its shared island name from the configured one. The functions only read the
 * whiteboard and keep no state.
 */
#include "names/ActionsUtils.h"

#include "player/Whiteboard.h"
#include "text/Text.h"
#include "widgets/LocalizationManager.h"

namespace ActionsUtils {

std::string SetRealNames(const Whiteboard& whiteboard, std::string text) {
    // Must come before the loop, which would leave "." of the first text and nothing of the
    // second.
    if (whiteboard.PlayerName.empty() && (text == "$username$." || text == "$username$。"))
        return L::t("You.");
    for (const auto& [mark, name] :
        {std::pair("$username$", &whiteboard.PlayerName), std::pair("$sealname$", &whiteboard.SealName),
            std::pair("$flowername$", &whiteboard.FlowerName)}) {
        // The punctuation goes with the mark: "Hello, $username$!" becomes "Hello!".
        if (name->empty()) {
            for (const char* end : {". ", "。", "、"}) text = replaceEach(text, std::string(mark) + end, "");
            text = replaceEach(text, std::string(", ") + mark, "");
        }
        text = replaceEach(text, mark, *name);
    }
    return text;
}

std::string GetInGameCharacterName(const Whiteboard& whiteboard, const std::string& characterCfgName) {
    constexpr std::string_view dash = "- ";
    if (characterCfgName.find("Baby Seal") != std::string::npos && !whiteboard.SealName.empty())
        return whiteboard.SealName;
    const std::size_t at = characterCfgName.find(dash);
    // Cuts after the first "- ": "Cave - Ann" gives "Ann".
    return at == std::string::npos ? characterCfgName : characterCfgName.substr(at + dash.size());
}

std::string GetAnimationFromDialogName(const std::string& characterCfgName) {
    constexpr std::string_view mason = "Stonemason";
    return characterCfgName.find(mason) == std::string::npos ? characterCfgName : std::string(mason);
}

}  // namespace ActionsUtils
