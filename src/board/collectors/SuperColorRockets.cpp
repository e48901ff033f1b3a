#include "collectors/SuperColorRockets.h"

#include "Board.h"
#include "collectors/SuperColorRocket.h"

#include <algorithm>

bool SuperColorRockets::inPlay() const {
    return !m_superColorRocketData.empty() && !m_board.goals().allReached();
}

void SuperColorRockets::InitSuperColorRocketData(SuperColorRocket& rocket, int order, int goalCount) {
    rocket.Order = order;
    rocket.GoalCount = goalCount;
    m_superColorRocketData.push_back(&rocket);
    std::ranges::stable_sort(m_superColorRocketData, {}, &SuperColorRocket::Order);
}

SuperColorRocket* SuperColorRockets::at(int index) const {
    const auto place = static_cast<std::size_t>(index);
    return place < m_superColorRocketData.size() ? m_superColorRocketData[place] : nullptr;
}

int SuperColorRockets::GetSuperColorRocketForGoalPiece(const Piece& piece) const {
    if (!inPlay()) return -1;
    const auto wants = [goal = piece.getGoalType()](const SuperColorRocket* rocket) {
        return rocket && !rocket->AllGoalsCollected() && rocket->m_inSlot && !rocket->m_inSlot->isCovered() &&
               SuperColorRocket::GetColor(rocket->m_type) == goal;
    };
    const auto found = std::ranges::find_if(m_superColorRocketData, wants);
    return found == m_superColorRocketData.end() ? -1
                                                 : static_cast<int>(found - m_superColorRocketData.begin());
}

bool SuperColorRockets::IncreaseCollectedGoalsInSuperColorRocket(int index) {
    SuperColorRocket* const rocket = at(index);
    if (!rocket) return false;
    ++rocket->CountOfCollectedGoals;
    return rocket->AllGoalsCollected();
}

void SuperColorRockets::RemoveSuperColorRocketWithDelay(float delay, int index) {
    m_board.later(delay, [this, index] {
        if (SuperColorRocket* rocket = at(index); rocket && rocket->AllGoalsCollected())
            rocket->ReadyToRemove = true;
    });
    m_board.times().SetBlockerAnimationTimeStamp(m_board.times().GetTime() + delay + 1);
}

void SuperColorRockets::RemoveSuperColorRocketGoalPieceWithEffect(int index, Piece& piece, Piece* trigger) {
    const float arrives = m_board.draw().RemoveSuperColorRocketGoalPiece(piece, trigger, index);
    if (IncreaseCollectedGoalsInSuperColorRocket(index)) RemoveSuperColorRocketWithDelay(arrives, index);
}

void SuperColorRockets::launchReady() {
    if (!inPlay()) return;
    for (std::size_t place = 0; place < m_superColorRocketData.size(); ++place)
        if (SuperColorRocket* rocket = m_superColorRocketData[place]; rocket && rocket->ReadyToRemove) {
            m_superColorRocketData[place] = nullptr;
            rocket->CompleteAnimation();
        }
    if (std::ranges::none_of(m_superColorRocketData, [](const SuperColorRocket* rocket) { return rocket; }))
        m_superColorRocketData.clear();
}

void SuperColorRockets::playFillSound() {
    const Seconds now = m_board.times().GetTime();
    if (now < m_soundTimeStamp) return;
    m_soundTimeStamp = now + 0.5;
    m_board.draw().RequestPlaySound(SOUND_EVENTS_SUPER_COLOR_ROCKET_FILL);
}
