#include "Things.h"

#include "TableFile.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>

std::vector<InventoryData> readThings(const Path& content, const std::map<int, QuestContentData>& scenes) {
    std::vector<InventoryData> things;
    const std::vector<std::string> lines = splitLines(readTableFile(content / "inventory.tsv").value_or(""));
    for (std::size_t i = 1; i < lines.size(); ++i) {
        std::vector<std::string> cells = split(lines[i], '\t');
        if (trim(lines[i]).empty()) continue;
        cells.resize(3);
        things.push_back({.ItemName = cells[0],
            .ImageFile = "Assets/Bundles/Quest/Inventory/" + cells[0],
            .Name = cells[1],
            .Description = cells[2]});
    }
    std::string faults;
    for (const auto& [quest, steps] : scenes)
        for (std::size_t step = 0; step < steps.QuestSteps.size(); ++step)
            for (const InventoryConfig& handed : steps.QuestSteps[step].InventoryConfigs) {
                const auto thing = std::ranges::find(things, handed.ItemName, &InventoryData::ItemName);
                if (thing == things.end()) {
                    faults +=
                        fmt::format("\nthe scene of {} has '{}', which isn't there", quest, handed.ItemName);
                    continue;
                }
                (handed.Added ? thing->QuestIDAdd : thing->QuestIDUse) = quest;
                (handed.Added ? thing->StepAdd : thing->StepUse) = static_cast<int>(step) + 1;
            }
    for (const InventoryData& thing : things)
        if (thing.QuestIDAdd == 0) faults += fmt::format("\nno scene hands out '{}'", thing.ItemName);
    if (!faults.empty()) throw DataError("inventory.tsv:" + faults);
    return things;
}
