#include "player/Purse.h"

bool Purse::move(const Amounts& amounts, const MoveReason& reason) {
    const auto affordable = [&](const auto& entry) {
        return entry.second >= 0 || std::int64_t{m_whiteboard.valueOf(entry.first)} + entry.second >= 0;
    };
    if (!std::ranges::all_of(amounts, affordable)) return false;
    const OneSave together(*this);
    for (const auto& [id, amount] : amounts) m_whiteboard.GetData(id)->add(amount);
    OnMove(amounts, reason);
    m_saveWanted = true;
    return true;
}

void Purse::close() {
    if (--m_open == 0 && std::exchange(m_saveWanted, false)) m_save();
}
