#pragma once

#include "data/NamedEnum.h"
#include "data/Record.h"

// clang-format off
#define EVENT_TYPES(value) \
    value(INFINITE_LIVES, 0) value(WIN_STREAK, 1) value(BOOSTER, 2) value(SEGMENTED_SPECIAL_OFFER, 3) \
    value(GLOBAL_SPECIAL_OFFER, 4) value(LEGENDARY_ARENA, 5) value(RAINBOW, 6) value(HOLIDAY_SKIN, 7) \
    value(CLUB_EVENT, 8) value(INFINITE_LIVES_20_MARKS, 9) value(RELIC_HUNTER, 10) value(FLOWER, 11) \
    value(VESPER_CAVERN, 12) value(VESPER_SEA, 13) value(SEASHELL, 14) value(HAPPY_HOUR, 15) value(UNDEFINED, 16)
// clang-format on
NAMED_ENUM(EventType, int, EVENT_TYPES)

// When which events run: those that sell something, as the pack of the special offers brings them, and the others.
class EventSchedule {
public:
    struct Entry {
        std::string start_date;  // "2026-12-24T18:00:00"
        int durationSec = 0;
        std::string name;  // of the offers that are sold meanwhile
        RECORD(Entry, start_date, durationSec, name)
    };
    struct Running {
        EventType type;
        std::string name;
        int ends = 0;  // seconds since 1970
        int begins = 0;
    };

    explicit EventSchedule(std::string_view text = {});
    [[nodiscard]] std::optional<Running> running(EventType type, int now) const;
    [[nodiscard]] std::optional<Running> next(EventType type, int now) const;  // that is still to begin
    [[nodiscard]] std::optional<int> nextChange(int now) const;

private:
    struct Times {
        FileMap<EventType, std::vector<Entry>> byType;
        static constexpr auto record() { return fields(field(&Times::byType, "Times")); }
    };
    struct Span {
        EventType type;
        int begins = 0, ends = 0;
        std::string name;
    };
    std::vector<Span> m_spans;
};
