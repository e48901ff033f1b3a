#pragma once

#include "base/Event.h"
#include "scene/ComponentType.h"
#include "settings/Mail.h"

#include <string>

// The form that begins a letter to us. It can be sent once it says what the letter is about.
class SupportPopupController : public Component {
public:
    Event<> OnBegun;  // the form isn't needed any more

protected:
    void start() override;

private:
    void handleBtnClick(const std::string& button);
    void checkSelect() const;

    std::string m_subjectText, m_categoryText;
    Mail m_letter;
};
