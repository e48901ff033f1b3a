#pragma once

#include "Feature.h"
#include "popups/IPopup.h"
#include "settings/Mail.h"

class Engine;

// Asks for a rating in the store. A player who isn't happy is asked to tell us instead.
class RateUsPopup : public IPopup {
public:
    enum class Action { Close };
    struct RateUsPopupResultEventArg {
        Action action;
    };

    RateUsPopup(Heart& game, class RateUsController& controller);
    void Show();
    Event<const RateUsPopupResultEventArg&> OnResult;

    static void RateUs(const Engine& engine);  // opens the page of the store

private:
    void close() { OnResult({Action::Close}); }
    void next(std::string_view key, std::vector<PopupButton> buttons);

    Heart& m_game;
    RateUsController& m_rateUsController;
    Mail m_letter;
};
