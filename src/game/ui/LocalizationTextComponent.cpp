/*
 * Translates the component's text and, for languages that need it, reduces the font from the size
 * kept at waking, so that repeated calls don't shrink it further.
 */
#include "ui/LocalizationTextComponent.h"

#include "ui/LocalizationManager.h"

void LocalizationTextComponent::wake() {
    baseSize_ = size;
    ForceAwake();
}

void LocalizationTextComponent::ForceAwake() {
    const LocalizationManager* manager = LocalizationManager::instance;
    if (!manager) return;
    setText(manager->GetLocalizationText(text()));
    size = manager->reducesFont() ? baseSize_ - static_cast<float>(CJKFontSizeReduction) : baseSize_;
}
