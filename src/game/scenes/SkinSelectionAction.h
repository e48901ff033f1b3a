#pragma once

#include "meta/CameraHandler.h"
#include "scenes/IQuestAction.h"
#include "scenes/SceneDocument.h"

// The player chooses a look for something that has just been built. Each look is shown at once, where the
// thing stands; the one that he takes is his for good. A scene that is skipped asks all the same.
class SkinSelectionAction final : public IQuestAction {
public:
    SkinSelectionAction(CinemaPlayer& player, const SkinSelectionConfig& config, int id)
        : IQuestAction(player, id), Cfg(config) {}
    void doWork() override;
    void doSkip() override;
    void frame() override;
    [[nodiscard]] bool isAsking() const override { return bool(m_ui); }

private:
    void seeAbovePanel();
    void lookFrom(const CameraHandler::View& view);
    void letLookFirst();
    void mayConfirm(bool may);
    void handleSelectClick(int skin);
    void handleButtonClicked(const std::string& button);
    void applySelectionClick();

    const SkinSelectionConfig& Cfg;
    int m_selectedSkinIndex = 0;
    CameraHandler::View m_before;  // what the camera showed before the choice
    float m_covered = 0;           // part of the screen that the popup covers
    bool m_looksThere = false;     // whether the camera shows all of the thing above it
    bool m_mayConfirm = true;
    Seconds m_shown = 0, m_tapped = 0;  // for how long already, and when a finger was down last
};
