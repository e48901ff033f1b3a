#pragma once

#include "data/Record.h"

#include <string>
#include <vector>

class AssetManager;
class StoryProgress;
class Whiteboard;

// A thing that people of the island hand to the player. One scene gives it, and a later one may use it up.
struct InventoryData {
    std::string ItemName, ImageFile;  // a template with its picture
    std::string Name, Description;
    int QuestIDAdd = 0, StepAdd = 0;  // the step whose scene gives it
    int QuestIDUse = 0, StepUse = 0;  // 0: the player keeps it for good

    RECORD(InventoryData, ItemName, ImageFile, Name, Description, QuestIDAdd, StepAdd, QuestIDUse, StepUse)
};

enum class InventoryStatus { Unrecieved = 0, Regular = 1, Used = 2 };

class Inventory {
public:
    Inventory(AssetManager& assets, Whiteboard& whiteboard) : m_assets(assets), m_whiteboard(whiteboard) {}

    [[nodiscard]] std::vector<InventoryData> things() const;
    // An empty record if there is no such thing.
    [[nodiscard]] InventoryData find(const std::string& item) const;

    // The things as they are shown: those that the player has, the newest first, then the used ones, then
    // those still to come.
    struct Shown {
        InventoryData thing;
        InventoryStatus status;
    };
    [[nodiscard]] std::vector<Shown> shown(const StoryProgress& story) const;

    void change(const std::string& item, bool added);
    [[nodiscard]] bool hasNew() const;  // whether there is a thing that the player hasn't looked at
    void seen();

private:
    AssetManager& m_assets;
    Whiteboard& m_whiteboard;
};
