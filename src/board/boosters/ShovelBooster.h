#pragma once

#include "powerups/BoosterActivator.h"

#include <functional>
#include <memory>

namespace Boosters {

// An armed pickaxe. It takes one piece, or one layer from it, and costs no move.
class ShovelBooster : public BoosterActivator, public std::enable_shared_from_this<ShovelBooster> {
public:
    explicit ShovelBooster(Quorb::Board& board) : m_board(board) {}

    std::function<void()> OnDeselect;  // the player has put the pickaxe down
    std::function<void()> OnStrike;    // the pickaxe comes down
    std::function<void()> OnActivate;  // the pickaxe has struck

    [[nodiscard]] BoosterKind Kind() const override { return BoosterKind::shovel; }
    [[nodiscard]] std::string_view ProductId() const override { return "7"; }
    bool TryActivate(Slot*& slot) override;
    void ForceDeactivation() override { Deselect(); }
    void Deselect() const {
        if (OnDeselect) OnDeselect();
    }

protected:
    virtual void strike(Slot& slot);
    // `key` is the same for everything that one strike hits.
    static void ApplyHitByShovel(Slot& slot, float key);
    static void ApplyChibiHitByShovel(Slot& slot);
    [[nodiscard]] float hitKey() const;

    Quorb::Board& m_board;

private:
    [[nodiscard]] bool canStrike(const Slot& slot) const;
};

// Strikes the tapped cell and the eight around it.
class LegendaryShovelBooster final : public ShovelBooster {
public:
    using ShovelBooster::ShovelBooster;
    [[nodiscard]] BoosterKind Kind() const override { return BoosterKind::legendaryShovel; }
    [[nodiscard]] std::string_view ProductId() const override { return "53"; }

private:
    void strike(Slot& slot) override;
    bool joinChibis(std::span<Slot* const> chibis) const;
};

}  // namespace Boosters
