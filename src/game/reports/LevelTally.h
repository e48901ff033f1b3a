#pragma once

#include "catalogue/PieceTypes.h"
#include "reports/BOReports.h"

#include <array>

// The records of a level have fields for four boosters, by their numbers at the back office: how many the
// player has, and how many were used.
struct BoosterFields {
    std::string_view product;
    BOField productField, amountField, usedProductField, usedField;
};
inline constexpr BoosterFields boosterFields[] = {{"4", BOField::resource4_id, BOField::resource_amount_4,
                                                      BOField::attribute_name7, BOField::attribute_value7},
    {"5", BOField::resource5_id, BOField::resource_amount_5, BOField::attribute_name8,
        BOField::attribute_value8},
    {"6", BOField::resource6_id, BOField::resource_amount_6, BOField::attribute_name9,
        BOField::attribute_value9},
    {"7", BOField::resource7_id, BOField::resource_amount_7, BOField::attribute_name10,
        BOField::attribute_value10}};

// Counts what is made and used in a level: power-ups and boosters, and tiles by their colour. The
// report of the level's end tells these numbers.
class LevelTally : public ReportFamily {
public:
    explicit LevelTally(BOReports& reports) : ReportFamily(reports) {}
    void begin(Heart& game);

    // How boosters came into the level. `Activated` stands for boosters that were used.
    enum class BoosterAction { Prelevel, LevelPreset, OutOfMoves, Chest, Created, Activated };
    void AddBoosters(std::span<const EPieceType> powerUps, BoosterAction action);
    void chosen(const std::string& product);  // a booster was chosen before the level
    void used(const std::string& product);

    void levelBegan();
    void levelEnded();  // boosters that come between two levels belong to the next one

    [[nodiscard]] BOReports::Values ofLevel() const;
    void summarise(const BOBaseEvent& finish) const;  // sends two more reports, which sum the level up

private:
    void AddBooster(std::string_view type, BoosterAction action);
    void count(EPieceType powerUp, bool made);

    // Counted since the level began
    std::array<int, 6> m_explosionsCounter{};  // turns in which 0, 1, 2, 3, 4, 5 or more power-ups went off
    int m_explosionsCounterMax = 0, m_doubleChibiExplosionsCounter = 0;
    // One number for each family of power-ups.
    std::array<int, 5> m_boostersGenerated{}, m_boostersExploded{};
    FileMap<std::string, int> m_collected;  // tiles by colour
    // Counted since the last level ended
    struct Boosters {
        std::string_view type, action;
        int count;
    };
    std::vector<Boosters> m_boosters;
    FileMap<std::string, int> m_levelBoosters;  // number of boosters by product
};
