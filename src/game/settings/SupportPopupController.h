#pragma once

#include "scene/ComponentType.h"

#include <string>

// On the form that begins a letter to us: it can be sent once it says what it is about.
class SupportPopupController : public Component {
protected:
    void start() override;

private:
    void handleBtnClick(const std::string& button);
    void checkSelect() const;

    std::string m_subjectText, m_categoryText;
};
