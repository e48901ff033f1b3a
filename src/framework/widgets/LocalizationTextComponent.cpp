#include "widgets/LocalizationTextComponent.h"

#include "widgets/LocalizationManager.h"

void LocalizationTextComponent::wake() {
    m_baseSize = size;
    ForceAwake();
}

void LocalizationTextComponent::ForceAwake() {
    const LocalizationManager* manager = LocalizationManager::instance;
    if (!manager) return;
    m_english = text();
    m_translated = manager->GetLocalizationText(m_english);
    setText(m_translated);
    size = manager->reducesFont() ? m_baseSize - static_cast<float>(CJKFontSizeReduction) : m_baseSize;
}

void LocalizationTextComponent::followLanguage() {
    if (text() != m_translated) return;
    setText(m_english);
    ForceAwake();
}
