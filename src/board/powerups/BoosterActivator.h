#pragma once

#include "catalogue/PieceTypes.h"
#include "catalogue/ViewTypes.h"
#include "fwd.h"

#include <string_view>

enum class BoosterKind { other, shovel, legendaryShovel, chibi };

// The sounds of the blast that hits the whole board.
struct SuperEffectSounds {
    SOUND_EVENTS begins, ends;
};

// An armed in-level booster. While the board holds one, the next tap goes to it.
class BoosterActivator {
public:
    virtual ~BoosterActivator() = default;

    [[nodiscard]] virtual BoosterKind Kind() const { return BoosterKind::other; }
    [[nodiscard]] virtual bool IsActive() const { return false; }  // its effect is running
    virtual bool TryActivate(Slot*& slot) = 0;                     // may choose another slot for the tap
    // Called when TryActivate has refused a tap. Returns true if the tap disarms the booster.
    virtual bool TryDeactivate(Slot&) { return false; }
    virtual void ForceDeactivation() {}
    [[nodiscard]] virtual bool ReducesMoves() const { return false; }
    virtual void onActivationEffectEnd(Slot&, Slots, EPieceType) {}
    virtual void onSuperActivationEffectEnd(Slot&) {}
    [[nodiscard]] virtual SuperEffectSounds superEffectSounds() const {
        return {SOUND_EVENTS_DOUBLE_CHIBI_PRE_QUORB, SOUND_EVENTS_DOUBLE_CHIBI_QUORB};
    }
    [[nodiscard]] virtual std::string_view ProductId() const = 0;
};
