#pragma once

#include "ui/Text.h"

// A text that translates itself when it wakes; templates are written in English.
class LocalizationTextComponent : public Text {
public:
    int CJKFontSizeReduction = 2;  // scripts with dense letters are shown a little smaller

    void ForceAwake();      // after the text was set in English
    void followLanguage();  // the player's, when it has changed; what code has written since is its own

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
