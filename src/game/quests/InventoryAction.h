#pragma once

#include "scenes/IQuestAction.h"
#include "scenes/SceneDocument.h"

#include <memory>

// Hands the player a thing, or takes it from him. A new thing flies as a light to the middle of the
// screen, which then shows it. One that is taken flies back from the corner where his things are.
class InventoryAction final : public IQuestAction {
public:
    InventoryAction(CinemaPlayer& player, const InventoryConfig& config, int id)
        : IQuestAction(player, id), Cfg(config) {}
    static std::unique_ptr<IQuestAction> make(CinemaPlayer& player, const InventoryConfig& config, int id) {
        return std::make_unique<InventoryAction>(player, config, id);
    }
    void doWork() override;
    void doSkip() override;

private:
    void initActionData();
    void showThing();
    void fly(const glm::vec3& from, const glm::vec3& to, std::function<void()> then);

    const InventoryConfig& Cfg;
    bool m_initialised = false;
};
