#include "player/InfiniteTime.h"

namespace {

constexpr std::string_view began = "_BEGAN";  // follows the end's key

}  // namespace

void InfiniteTime::add(Whiteboard& player, WhiteboardPredefinedId end, std::int64_t minutes, int now) {
    const WhiteboardEntry ends = player.GetData(end);
    if (ends->Value() <= now) player.SetKeyValue(fmt::format("{}{}", keyOf(end), began), now);
    ends->SetValue(withinValue(std::max(now, ends->Value()) + minutes * 60));
}

bool InfiniteTime::correct(Whiteboard& player, const MonotonicTimer::Correction& clock) {
    bool moved = false;
    for (const auto& [key, start] : std::vector(player.GetItems())) {  // who hears of a change may add others
        if (!key.ends_with(began)) continue;
        const int before = start->Value(), truth = clock.truthOf(before);
        if (truth == before) continue;
        start->SetValue(truth);
        player.GetData(key.substr(0, key.size() - began.size()))->add(std::int64_t{truth} - before);
        moved = true;
    }
    return moved;
}
