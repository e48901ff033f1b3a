#include "widgets/TextLanguage.h"

#include <algorithm>

namespace {

constexpr TextLanguage LanguageToSystemValueMapping[] = {
    {SystemLanguage::English, "Text"},
    {SystemLanguage::Russian, "Ru Text"},
    {SystemLanguage::Spanish, "Es Text"},
    {SystemLanguage::Portuguese, "Pt-Br Text"},
    {SystemLanguage::French, "Fr Text"},
    {SystemLanguage::German, "De Text"},
    {SystemLanguage::Turkish, "Tr Text"},
    {SystemLanguage::Italian, "It Text"},
    {SystemLanguage::Korean, "Ko Text", "ko"},
    {SystemLanguage::Japanese, "Ja Text", "ja"},
    {SystemLanguage::ChineseSimplified, "zh-Hans Text", "zh-Hans"},
    {SystemLanguage::ChineseTraditional, "zh-Hant Text", "zh-Hant"},
};

}  // namespace

const TextLanguage* textLanguage(int number) {
    const auto* found = std::ranges::find(
        LanguageToSystemValueMapping, static_cast<SystemLanguage>(number), &TextLanguage::number);
    return found == std::end(LanguageToSystemValueMapping) ? nullptr : found;
}

const TextLanguage* textLanguage(std::string_view column) {
    const auto* found = std::ranges::find(LanguageToSystemValueMapping, column, &TextLanguage::column);
    return found == std::end(LanguageToSystemValueMapping) ? nullptr : found;
}
