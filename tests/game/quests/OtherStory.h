#pragma once

#include "OwnFolders.h"
#include "TemporaryFolder.h"
#include "packs/Pack.h"
#include "quests/Quest.h"

#include <functional>

// The program's content as another version has it, with other quests. A chapter that `change` leaves without
// quests is left out.
class OtherStory {
public:
    explicit OtherStory(const std::function<void(std::vector<Quest>& chapter)>& change) {
        const Path shipped = programFolder() / "content";
        for (const auto& file : std::filesystem::directory_iterator(shipped))
            std::filesystem::create_symlink(file.path(), m_folder / file.path().filename().string());
        const auto balance = Pack::open(shipped / "ballance.uab");
        const std::string last = "Assets/Bundles/Quest/LastQuestData.json";
        LastQuestData end;
        PackWriter changed;
        for (const std::string_view key : balance->keys()) {
            if (isChapter(key)) {
                auto chapter = readRecord<QuestsConfig>(*balance->text(key), key);
                change(chapter.Quests);
                if (chapter.Quests.empty()) continue;
                const Quest& any = chapter.Quests.front();
                if (std::pair(any.Area, any.Day) > std::pair(end.Area, end.Chapter))
                    end = {any.Area, any.Day};
                changed.add(std::string(key), "text", writeRecord(chapter));
            } else if (key != last) {
                changed.add(std::string(key), std::make_shared<PackedEntry>(balance->packed(key)));
            }
        }
        changed.add(last, "text", writeRecord(end));
        std::filesystem::remove(m_folder / "ballance.uab");
        replaceFile(m_folder / "ballance.uab", changed.finish());
    }
    [[nodiscard]] const Path& path() const { return m_folder.path(); }

private:
    static bool isChapter(std::string_view key) {
        constexpr std::string_view folder = "Assets/Bundles/Quest/QuestData/json/";
        return key.starts_with(folder) && std::isdigit(key[folder.size()]);
    }
    TemporaryFolder m_folder;
};
