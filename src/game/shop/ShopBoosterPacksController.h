#pragma once

#include "events/EventsBallanceData.h"
#include "popups/OwnedPopup.h"
#include "scene/ComponentType.h"

class Heart;

// Three packs for coins, drawn anew each day; now and then the first one is free. Which they are, and which
// of them were taken, stands in the player's state.
class ShopBoosterPacksController : public Component {
public:
    static constexpr auto record() { return fields(); }

protected:
    void start() override;
    void frame() override;

private:
    struct Pack {
        const Chest* chest = nullptr;  // null: the balance no longer has it
        int cost = 0;                  // 0: a present
        bool taken = false;
    };
    void newRandom(int now);
    void showPacks();
    void addPack(WhiteboardPredefinedId key, SceneObject& holder);
    [[nodiscard]] Pack packOf(WhiteboardPredefinedId key) const;
    void handleBoosterBuyClicked(WhiteboardPredefinedId key);
    void take(WhiteboardPredefinedId key);
    void sendToGold();  // says that gold is missing, and scrolls the shop to it
    [[nodiscard]] bool reached(std::string_view gate) const;

    Heart* m_game = nullptr;
    EventsBallanceData::BoosterPacksData m_boosterData;
    FileMap<std::string, int> m_gates;  // the levels from which on there are packs
    OwnedPopup m_confirm;
};
