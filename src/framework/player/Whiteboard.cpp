/*
 * Keeps the player's numbers in memory, found by key through m_items and listed by age through
 * m_order. Both hold the same shared entries, so whatever adds or removes a key must change both.
 * Ids are turned into their names by keyOf first, and writing by key goes through GetData and
 * SetValue, which tells the listeners.
 */
#include "player/Whiteboard.h"

#include "player/ids/ClubIds.h"
#include "player/ids/DeviceIds.h"
#include "player/ids/LeagueIds.h"
#include "player/ids/LevelIds.h"
#include "player/ids/StoryIds.h"

#include <algorithm>
#include <bit>

using enum WhiteboardPredefinedId;

void WhiteboardData::SetValue(int value) {
    if (value != Value()) SetValueWithForceNotify(value);
}

void WhiteboardData::SetValueWithForceNotify(int value) {
    // Stored before the event, so that a listener that asks Value() gets the new number.
    m_value.SetValue(value);
    OnValueChange(*this, WhiteBoardEventArgs{value});
}

// The number serves as an index into the names. That works because enumEntries is sorted by
// number, without gaps or duplicates, which a static_assert there ensures.
const std::string& keyOf(WhiteboardPredefinedId id) {
    static const std::vector<std::string> names = [] {
        std::vector<std::string> result;
        for (const auto& entry : enumEntries(NONE)) result.emplace_back(entry.name);
        return result;
    }();
    return names.at(static_cast<std::size_t>(id));
}

WhiteboardEntry Whiteboard::GetData(WhiteboardPredefinedId id) { return GetData(keyOf(id)); }

WhiteboardEntry Whiteboard::GetData(const std::string& key) {
    // A new key gets a null pointer here, which is filled at once and also put into m_order.
    WhiteboardEntry& entry = m_items[key];
    if (!entry) {
        entry = std::make_shared<WhiteboardData>();
        m_order.emplace_back(key, entry);
    }
    return entry;
}

bool Whiteboard::HaveData(WhiteboardPredefinedId id) const { return HaveData(keyOf(id)); }

void Whiteboard::RemoveData(const std::string& key) {
    if (m_items.erase(key) > 0) std::erase_if(m_order, [&](const auto& item) { return item.first == key; });
}

int Whiteboard::valueOf(WhiteboardPredefinedId id) const { return valueOf(keyOf(id)); }

int Whiteboard::valueOf(const std::string& key) const {
    const auto found = m_items.find(key);
    return found == m_items.end() ? 0 : found->second->Value();
}

// Sorted by key, so the order of m_order is lost.
std::map<std::string, int> Whiteboard::ToDictionary() const {
    std::map<std::string, int> plain;
    for (const auto& [key, entry] : m_order) plain.emplace(key, entry->Value());
    return plain;
}

// Sets only the values listed here; other entries keep theirs. A 0 in the list still matters: it
// makes the entry, though a new entry raises no event for it.
void Whiteboard::InitializeWithDefaultValues(const StartValues& start, int utcSeconds) {
    m_initialized = true;
    const std::pair<std::string, int> values[] = {{keyOf(STARS), start.stars}, {keyOf(LIVES), start.lives},
        {keyOf(COINS), start.gold}, {keyOf(QUEST_AREA), 1}, {keyOf(QUEST_DAY), 1}, {keyOf(CURRENT_LEVEL), 1},
        {keyOf(NEXT_LIVE_TIME), utcSeconds}, {"Q110010S", 1},  // the first quest is at its first step
        {keyOf(TUTORIAL_QUEST_GAINED_STARS), 0}, {keyOf(WIN_LEVEL_NUMBER_TO_SHOW_RATE_US), 7},
        {keyOf(NOTIFICATION_PERMISSION), 1}, {keyOf(SOUNDF_EFFECTS), 1}, {keyOf(MUSIC), 1},
        {keyOf(LAST_DISCOVERED_ISLAND), 1},
        // The rewards of all events count as taken.
        {keyOf(LAST_LEAGUE_EVENT_REWARD_RECIEVED), 1}, {keyOf(LAST_LEGENDARY_ARENA_EVENT_REWARD_RECIEVED), 1},
        {keyOf(LAST_RAINBOW_EVENT_REWARD_RECIEVED), 1}, {keyOf(LAST_CLUB_EVENT_REWARD_RECIEVED), 1},
        {keyOf(RELIC_HUNTER_EVENT_REWARD_RECIEVED), 1}, {keyOf(FLOWER_EVENT_REWARD_RECIEVED), 1},
        {keyOf(RAINBOW_EVENT_PLACEMENT), 1}, {keyOf(BOOSTER_EVENT_PLACEMENT), 1}};
    for (const auto& [key, value] : values) SetKeyValue(key, value);
}

// Keeps the bits, not the amount: 1.0f becomes 1065353216. Such a value must be read back with
// IntAsFloat, and adding to it as a number makes no sense.
int Whiteboard::FloatAsInt(float value) { return std::bit_cast<int>(value); }
float Whiteboard::IntAsFloat(int value) { return std::bit_cast<float>(value); }
