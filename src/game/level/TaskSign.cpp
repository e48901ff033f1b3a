#include "level/TaskSign.h"

#include "Engine.h"
#include "content/AssetManager.h"
#include "content/ChallengesBallanceData.h"
#include "level/LevelManager.h"
#include "widgets/Parts.h"

void TaskSign::show(const std::string& icon, int amount, int required) {
    const LevelManager* level = LevelManager::of(m_game.engine.scene);
    SceneObject* const tasks = level && level->levelUI() ? level->levelUI()->findBelow("Tasks") : nullptr;
    if (!tasks) return;
    // A new day may have brought another task meanwhile.
    if (m_shown && m_icon != icon) {
        m_shown->destroy();
        m_shown = nullptr;
    }
    if (!m_shown) {
        m_shown = m_game.assetManager.instantiate("Assets/Bundles/levelui/TaskSign", tasks);
        if (!m_shown) return;
        m_icon = icon;
        m_game.assetManager.instantiate(taskPicture(icon), &m_shown->need("ImageHolder"));
    }
    writePart(*m_shown, "TextDoneAmount", fmt::format("{}/{}", amount, required));
    showPart(*m_shown, "Done", amount >= required);
}
