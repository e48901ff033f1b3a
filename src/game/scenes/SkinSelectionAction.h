#pragma once

#include "scenes/IQuestAction.h"
#include "scenes/SceneDocument.h"

// The player chooses a look for something that has just been built. Each look is shown at once,
// where the thing stands; the one that he takes is his for good. A scene that is skipped asks all
// the same.
class SkinSelectionAction final : public IQuestAction {
public:
    SkinSelectionAction(CinemaPlayer& player, const SkinSelectionConfig& config, int id)
        : IQuestAction(player, id), Cfg(config) {}
    void doWork() override;
    void doSkip() override {
        if (!m_ui) doWork();
    }
    [[nodiscard]] bool isAsking() const override { return bool(m_ui); }

private:
    void letLookFirst();
    void handleSelectClick(int skin);
    void handleButtonClicked(const std::string& button);
    void applySelectionClick();

    const SkinSelectionConfig& Cfg;
    int m_selectedSkinIndex = 0;
};
