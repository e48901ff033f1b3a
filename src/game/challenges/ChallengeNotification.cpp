#include "challenges/ChallengeNotification.h"

#include "Engine.h"
#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "scene/Motion.h"
#include "text/Text.h"
#include "ui/Image.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"

void ChallengeNotification::CreateNotification(
    const ChallengesManager::Challenge& challenge, int now, int before) {
    constexpr Seconds stays = 3;
    close();
    m_ui = m_game.assetManager.instantiate("Assets/Bundles/popup/Challenges/ChallengeNotification");
    if (!m_ui) return;
    SetCanvasProperties(*m_ui);
    const bool isNew = now == 0, done = now >= challenge.requiredAmount;
    if (SceneObject* holder = m_ui->findBelow("ImageHolder"); holder && !done)
        m_challengesManager.createChallengeIcon(challenge, *holder);
    showPart(*m_ui, "Done", done);
    showPart(*m_ui, "TextHolderAvailble", isNew);
    showPart(*m_ui, "TextHolderProgress", !isNew && !done);
    showPart(*m_ui, "TextHolderCompleted", done);
    for (const std::string_view holder : {"TextHolderAvailble", "TextHolderProgress"})
        writePart(m_ui->need(holder), "TextMission", L::t(challenge.description));
    writePart(*m_ui, "TextAmount", fillText("x{0}", challenge.requiredAmount));
    if (const SceneObject* bar = m_ui->findBelow("ProgressBarHolder"); bar && !done)
        setProgress(*bar, before, now, challenge.requiredAmount);
    m_game.engine.tweens.call(
        stays,
        [this, shown = m_ui] {
            if (!shown) return;
            m_game.engine.tweens.call(
                playMotions(*shown, "allOut"), [this] { close(); }, shown.get());
        },
        this);
}

void ChallengeNotification::setProgress(const SceneObject& bar, int from, int to, int all) const {
    constexpr Seconds seenBefore = 1, takes = 0.75;
    SceneObject* const fill = bar.child(0);
    const auto show = [&bar, image = fill->get<Image>(), all](float done) {
        image->setFillAmount(done / static_cast<float>(all));
        writePart(bar, "TextDoneAmount", fmt::format("{} / {}", static_cast<int>(done), all));
    };
    show(static_cast<float>(from));
    animate<float>(
        *fill, {.over = takes, .after = seenBefore}, static_cast<float>(to),
        [from] { return static_cast<float>(from); }, show);
}

void ChallengeNotification::close() {
    if (!m_ui) return;
    m_game.engine.tweens.cancelOf(*m_ui);  // or its own end, if due in this frame, would close the next one
    m_ui->destroy();
    m_ui = nullptr;
}
