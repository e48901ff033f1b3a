#pragma once

#include "player/QuestTimeController.h"
#include "widgets/LTAnimation.h"

// The settings that slide out over a running level. The bar of boosters makes room for them.
class LevelSettingsPanel : public Tracked {
public:
    explicit LevelSettingsPanel(SceneObject& levelUI);
    void onSettingsClick();  // opens or closes the panel, unless it is moving
    void close();
    void closeAfterPressOutside();  // a press on the panel itself leaves it open
    void hideBoosters();

private:
    void lockFor(float seconds);

    Ref<LTAnimation> m_settingsLTAnimation, m_shovelLTAnimation;
    bool m_settinsOpened = false;
    bool m_bAbortSettings = false;  // while the panel moves
};
