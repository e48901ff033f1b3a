#pragma once

#include "files/Files.h"

#include <map>
#include <string>
#include <vector>

// A row of content/quests.tsv.
struct QuestRow {
    int id = 0;
    std::string title;
    std::vector<int> after;  // quests that come before it
    std::string item;        // the thing that the quest mends
    std::vector<int> stars;  // what each step costs
    // The person or thing near which the island is shown after the quest. Empty: near the mended thing.
    std::string camera;
    // The quest's picture for players on another island. Empty: they see a picture of its island.
    std::string afar;

    [[nodiscard]] int chapter() const { return id / 10000; }  // 12: the second one of area 1
};

class QuestTable {
public:
    explicit QuestTable(const Path& content);  // throws DataError, with all mistakes in the rows

    [[nodiscard]] const QuestRow* find(int id) const;
    // Whether a quest has ended when another one begins, in whatever order the player takes them.
    [[nodiscard]] bool endsBefore(int id, int later) const;
    // The steps by which earlier quests have mended its thing.
    [[nodiscard]] int stepsBefore(const QuestRow& quest) const;
    // The name of the pictures on the quest's card: that of its thing. If other quests mend the thing, too,
    // the quest has pictures of its own, in a folder with its number.
    [[nodiscard]] std::string previewOf(const QuestRow& quest) const;
    [[nodiscard]] const std::vector<QuestRow>& rows() const { return m_rows; }
    [[nodiscard]] const std::map<int, std::string>& chapterNames() const { return m_chapterNames; }

    // The files that the game reads, by key: one for each chapter, and one that names the last chapter.
    [[nodiscard]] std::vector<std::pair<std::string, std::string>> files() const;

private:
    std::vector<QuestRow> m_rows;
    std::map<int, std::string> m_chapterNames;  // only chapters that don't have the name of their area
};
