/*
 * Translates a text on waking and shrinks it for scripts with dense letters. The text it holds
 * must be the English key at that moment.
 */
#include "ui/LocalizationTextComponent.h"

#include "ui/LocalizationManager.h"

void LocalizationTextComponent::wake() {
    m_baseSize = size;
    ForceAwake();
}

void LocalizationTextComponent::ForceAwake() {
    const LocalizationManager* manager = LocalizationManager::instance;
    if (!manager) return;
    setText(manager->GetLocalizationText(text()));
    // Reckoned from the size kept in wake, so repeated calls don't add up: 30 becomes 28, and 28
    // again.
    size = manager->reducesFont() ? m_baseSize - static_cast<float>(CJKFontSizeReduction) : m_baseSize;
}
