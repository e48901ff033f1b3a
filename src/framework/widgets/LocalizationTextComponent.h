#pragma once

#include "ui/Text.h"

// A text that translates itself when it wakes; templates are written in English.
class LocalizationTextComponent : public Text {
public:
    int CJKFontSizeReduction = 2;  // scripts with dense letters are shown a little smaller

    void ForceAwake();  // to be called after the text was set in English
    // Changes to the player's new language. A text that code has written since stays as it is.
    void followLanguage();

    static constexpr auto record() {
        return fields(fieldsOf<Text>(),
            field(&LocalizationTextComponent::CJKFontSizeReduction, "CJKFontSizeReduction"));
    }

protected:
    void wake() override;

private:
    float m_baseSize = 0;
    std::string m_english, m_translated;
};

// A text that is shown as it is.
class ExplicitTextComponent : public Text {};
