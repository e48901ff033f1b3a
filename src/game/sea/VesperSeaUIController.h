#pragma once

#include "Feature.h"
#include "popups/IPopup.h"
#include "scene/ComponentType.h"

class MoveOnPath;
class VesperSeaChallengesManager;
struct VesperSeaChallenge;

struct VesperSeaUIControllerResultEventArg {
    enum class Action { Play, Close, ChallengeComplete, Info } action;
};

// The map of the voyage. It shows what has happened since the player last looked: the task's bar grows, and
// when it is full, the flower on its float opens. The controller then opens a chest that waits there, and
// lets the boat go on.
//
// While something moves there is nothing to press; whatever happens, the buttons come back.
class VesperSeaUIController : public IPopup {
public:
    static constexpr const char* map = "Assets/Bundles/popup/VesperSeaEvent/VesperSeaMap";
    VesperSeaUIController(Heart& game, VesperSeaChallengesManager& tasks);

    // Begins with the task that the player saw last. `playToClose`: a level is behind the map, and the green
    // button only leads back there.
    void Show(int lastSeen, bool playToClose);
    void MoveToNextPoint();
    Event<const VesperSeaUIControllerResultEventArg&> OnResult;

private:
    using Action = VesperSeaUIControllerResultEventArg::Action;
    void InitializeState(const VesperSeaChallenge* seen);
    void showChallenge(const VesperSeaChallenge& challenge, int amount) const;
    void showAmount(float amount, int required) const;
    void fillBar(int to, int required, std::function<void()> then);
    void onChallengeWon();
    void setButtons(bool shown) const;

    Heart& m_game;
    VesperSeaChallengesManager& m_tasks;
    Ref<MoveOnPath> m_moveOnPath;
};

// A panel beside the popups around a level. It shows the voyage's task, and a button that opens the map.
class VesperSeaSidePanel : public Component {
protected:
    void start() override;
};
