#include "settings/RateUsPopup.h"

#include "Engine.h"
#include "settings/RateUsController.h"

RateUsPopup::RateUsPopup(Heart& game, RateUsController& controller)
    : IPopup(game.assetManager), m_game(game), m_rateUsController(controller) {}

void RateUsPopup::RateUs(const Engine& engine) {
    engine.device.openLink(engine.settings.server("store") + engine.settings.storeId);
}

void RateUsPopup::Show() {
    m_rateUsController.OnShowRateUs();
    const auto later = [this] {
        m_rateUsController.UpdateWinLevelNumberToShowRateUsPopup();
        close();
    };
    const auto rate = [this] {
        RateUs(m_game.engine);
        m_rateUsController.neverAgain();
        close();
    };
    const auto store = [this, rate, later] {
        next(
            "Assets/Bundles/Quest/CanvasRateUsGooglePlay", {{"ButtonRateUs", rate}, {"ButtonNotNow", later}});
    };
    const auto tell = [this] { m_letter.write(m_game, "FEEDBACK/SUGGESTION", [this] { close(); }); };
    const auto feedback = [this, tell] {
        m_rateUsController.UpdateWinLevelNumberToShowRateUsPopup();
        if (!Mail::canWrite(m_game)) return close();
        next("Assets/Bundles/Quest/CanvasFeedback",
            {{"ButtonRateUs", tell}, {"ButtonNotNow", [this] { close(); }}});
    };
    next("Assets/Bundles/Quest/CanvasRateUs",
        {{"ButtonRateUs", store}, {"ButtonNotNow", feedback}, {"SkipButton", later}});
}

void RateUsPopup::next(std::string_view key, std::vector<PopupButton> buttons) {
    Hide();
    if (!open(key, std::move(buttons))) close();
}
