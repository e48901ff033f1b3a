#include "events/EventsBallanceData.h"

namespace {

const Chest* chestFor(const std::vector<Chest>& chests, int value) {
    const auto found = std::ranges::find(chests, value, &Chest::requiredValue);
    return found == chests.end() ? nullptr : &*found;
}
Chest copyOf(const Chest* chest) { return chest ? *chest : Chest(); }

}  // namespace

const Chest& EventsBallanceData::TournamentEventData::getTournamentRewardChest(
    int position, std::size_t list) const {
    const Chest* chest = list < RewardChests.size() ? chestFor(RewardChests[list], position) : nullptr;
    return chest ? *chest : ParticipantChest;
}

int EventsBallanceData::ClubData::GetClubRewardChestIndex(int clubKeys) const {
    for (std::size_t i = clubChestData.size(); i > 0; --i)
        if (clubChestData[i - 1].requiredValue <= clubKeys) return static_cast<int>(i) - 1;
    return -1;
}
int EventsBallanceData::ClubData::GetClubChestMaxValue() const {
    return clubChestData.empty() ? 0 : clubChestData.back().requiredValue;
}
float EventsBallanceData::ClubData::GetClubChestRatio(std::size_t chest) const {
    if (chest >= clubChestData.size() || GetClubChestMaxValue() == 0) return 0;
    return static_cast<float>(clubChestData[chest].requiredValue) /
           static_cast<float>(GetClubChestMaxValue());
}

Chest EventsBallanceData::ClubRewardData::getTournamentRewardChest(int position, int place) const {
    const auto list = static_cast<std::size_t>(position - 1);
    return list < RewardChests.size() ? copyOf(chestFor(RewardChests[list], place)) : Chest();
}
Chest EventsBallanceData::ClubRewardData::getParticipationRewardChest(int position) const {
    return copyOf(chestFor(ParticipationRewardChests, position));
}
int EventsBallanceData::RelicHunterRewardData::getRelicPoints(ScoreRelic relic) const {
    const auto found = RelicPoints.find(relic);
    return found == RelicPoints.end() ? 0 : found->second;
}
const Chest& EventsBallanceData::SeashellRewardData::GetTournamentRewardChest(int clubPosition) const {
    const Chest* chest = chestFor(RewardChests, clubPosition);
    return chest ? *chest : ParticipationRewardChest;
}
