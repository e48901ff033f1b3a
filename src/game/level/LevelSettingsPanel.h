#pragma once

#include "player/QuestTimeController.h"
#include "ui/LTAnimation.h"

// The settings that slide out over a running level. The bar of boosters makes room for them.
class LevelSettingsPanel : public Tracked {
public:
    explicit LevelSettingsPanel(SceneObject& levelUI);
    void onSettingsClick();  // opens or closes it, unless it is moving
    void close();
    void closeAfterPressOutside();  // but not after one on the panel itself
    void hideBoosters();            // they are of no more use

private:
    void lockFor(float seconds);

    Ref<LTAnimation> m_settingsLTAnimation, m_shovelLTAnimation;
    bool m_settinsOpened = false;
    bool m_bAbortSettings = false;  // it is moving
};
