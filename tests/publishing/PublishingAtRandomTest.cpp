// Several people publish in any order: two by ./publish, who seldom pull and push, to the server and to
// another one on which changes are tried, and one by the level editor. Copies break off, servers are replaced
// by new ones, and games look for something new between any two files. QUORB_SEEDS=20000 tries more of it.

#include "PackThere.h"
#include "PublishedPacks.h"
#include "ServerFolder.h"
#include "TemporaryFolder.h"
#include "packs/Zip.h"
#include "text/Text.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

namespace {

const Path levels = "levels_2.0/levels.zip", prices = "DynamicBalance.zip";

Bytes bytes(std::string_view text) { return {bytesOf(text).begin(), bytesOf(text).end()}; }
Bytes levelsZip(int count, std::string_view drawn) {
    std::string names;
    for (int i = 0; i < count; ++i) names += "level\n";
    return zipOf({{"LevelsDescriptor.txt", bytes(names)}, {"drawn", bytes(drawn)}});
}

class World {
public:
    explicit World(unsigned seed) : m_random(seed) {}

    void step() {
        const int what = draw(12);
        if (what < 2)
            m_built[prices] = bytes(fmt::format("{}", draw(3)));
        else if (what < 4)
            m_built[levels] = levelsZip(3 + draw(2), fmt::format("{}", draw(3)));
        else if (what < 8)
            publish(what == 7 ? m_forTrying : m_server, draw(3) == 0 ? draw(6) : -1, draw(8) == 0);
        else if (what < 10)
            editorPublishes(draw(3) == 0 ? draw(2) : -1, draw(4) == 0);
        else if (what == 10)
            for (Game& game : m_games) look(game);
        else if (draw(2) == 0)
            pullAndPush();
        else if (draw(2) == 0)
            m_forTrying.clear();
        else
            replaceServer();
    }

    // All people finish what they have begun. Then every game has what the server has, and that is what was
    // built last, as soon as it may replace the editor's levels.
    void end() {
        while (m_editorBrokeOff) editorPublishes(-1, true);
        pullAndPush();
        takeOverMissingLevels();
        publish(m_server, -1, false);
        for (const bool anyway : {false, true}) {
            if (anyway) publish(m_server, -1, true);
            for (Game& game : m_games) {
                look(game);
                EXPECT_TRUE(game[prices].content == m_built[prices]);
                EXPECT_TRUE(game[levels].content == levelsIn(m_server) ||
                            levelCountIn(game[levels].content) > levelCountIn(levelsIn(m_server)));
            }
        }
        EXPECT_TRUE(levelsIn(m_server) == m_built[levels]);
    }

    std::string history;

private:
    using Files = std::map<Path, Bytes>;
    struct Has {
        int number = 0;
        Bytes content;
    };
    using Game = std::map<Path, Has>;

    static Bytes levelsIn(const Files& files) {
        const auto found = files.find(levels);
        return found == files.end() ? Bytes() : found->second;
    }
    int draw(int below) { return static_cast<int>(m_random() % static_cast<unsigned>(below)); }

    // Between any two files some games look at the server.
    ContentPlace placeIn(Files& files, int fails) {
        return {.read =
                    [&files](const Path& name) {
                        const auto found = files.find(name);
                        return found == files.end() ? std::nullopt : std::optional(found->second);
                    },
            .write =
                [this, &files, fails](const Path& name, std::span<const std::uint8_t> content) mutable {
                    if (fails-- == 0) throw DataError("broken off");
                    files[name] = {content.begin(), content.end()};
                    for (Game& game : m_games)
                        if (draw(4) == 0) look(game);
                }};
    }

    void look(Game& game) {
        for (const Path& pack : {prices, levels}) {
            const PackThere there = packAt(placeIn(m_server, -1), pack, 0);
            Has& has = game[pack];
            if (pack == prices && !there.number) has = {};
            if (there.number.value_or(-1) > has.number &&
                levelCountIn(*there.content) >= levelCountIn(has.content))
                has = {*there.number, *there.content};
        }
    }

    // What `./publish SERVER --program FOLDER` lays there: all that was built, also what couldn't go out.
    void beginWithNewProgram(const Path& record) {
        Game& game = m_games.emplace_back();
        for (const auto& [pack, content] : m_built) {
            const int number = readPublishedPacks(record)[pack.filename()].numberFor(content);
            game[pack] = {number, content};
            history += fmt::format("  a program with {} {}\n", pack.filename().string(), number);
        }
    }

    void takeOverMissingLevels() {
        const std::size_t there = levelCountIn(levelsIn(m_server));
        if (levelCountIn(m_built[levels]) < there)
            m_built[levels] = levelsZip(static_cast<int>(there), "taken over");
    }

    // Only ./publish brings all to a new server. It knows the numbers that it has seen on the old one.
    void replaceServer() {
        publish(m_server, -1, false);
        pullAndPush();
        takeOverMissingLevels();
        history += "a new server\n";
        m_server.clear();
        publish(m_server, draw(7), false);
        publish(m_server, -1, false);
        m_editorBrokeOff = false;
    }

    void pullAndPush() {
        const PublishedPacks both = joined(readPublishedPacks(m_record), readPublishedPacks(m_colleagues));
        for (const Path& record : {m_record, m_colleagues}) savePublishedPacks(both, record);
        history += "pull and push\n";
    }

    void publish(Files& files, int fails, bool anyway) {
        const Path& record = draw(3) == 0 ? m_colleagues : m_record;
        for (const auto& [pack, content] : m_built) {
            std::filesystem::create_directories((m_folder / "built" / pack).parent_path());
            replaceFile(m_folder / "built" / pack, content, Flush::bySystem);
            const int number = readPublishedPacks(record)[pack.filename()].numberFor(content);
            replaceFile(
                m_folder / "built" / numberFileOf(pack), bytes(std::to_string(number)), Flush::bySystem);
        }
        const Bytes before = levelsIn(files);
        history += fmt::format("{} publishes{}{}{}\n", &record == &m_record ? "one" : "another",
            &files == &m_server ? "" : ", to try it", anyway ? ", levels by name" : "",
            fails < 0 ? "" : fmt::format(", breaks off at {}", fails));
        try {
            const ServerFolder::Outcome outcome = ServerFolder{m_folder / "built", record}.publish(
                placeIn(files, fails), anyway ? "levels.zip" : "");
            for (const auto& lines : {outcome.packs, outcome.kept})
                for (const std::string& line : lines) history += "  " + line + "\n";
            if (&files == &m_server && draw(3) == 0) beginWithNewProgram(record);
        } catch (const DataError& error) {
            history += fmt::format("  {}\n", error.what());
        }
        EXPECT_TRUE(anyway || !m_drawnInEditor.contains(before) || levelsIn(files) == before);
        EXPECT_GE(levelCountIn(levelsIn(files)), levelCountIn(before));
    }

    // As `UploadLatestLevelsIntoServer` does it, without its database.
    void editorPublishes(int fails, bool mayReplace) {
        const PackThere there = packAt(placeIn(m_server, -1), levels, m_editorsLast);
        const Bytes zip = levelsZip(3 + draw(2), fmt::format("editor {}", draw(1000)));
        history += fmt::format("the editor{}{}\n", mayReplace ? " may replace" : "",
            fails < 0 ? "" : fmt::format(", breaks off at {}", fails));
        if (there.content && levelCountIn(zip) < levelCountIn(*there.content)) return;
        if (there.content && !mayReplace && !m_drawnInEditor.contains(*there.content)) return;
        const int shipped = readPublishedPacks(m_record)[levels.filename()].numberFor(m_built[levels]);
        m_editorsLast = std::max({m_editorsLast, shipped, there.number.value_or(-1)}) + 1;
        m_drawnInEditor.insert(zip);
        const ContentPlace place = placeIn(m_server, fails);
        m_editorBrokeOff = true;
        try {
            place.write(levels, zip);
            place.write(numberFileOf(levels), bytes(std::to_string(m_editorsLast)));
            m_editorBrokeOff = false;
            history += fmt::format("  number {}\n", m_editorsLast);
        } catch (const DataError&) {
            history += "  broken off\n";
        }
    }

    std::mt19937 m_random;
    const TemporaryFolder m_folder;
    const Path m_record = m_folder / "published.json", m_colleagues = m_folder / "colleagues.json";
    Files m_built{{prices, bytes("0")}, {levels, levelsZip(3, "0")}}, m_server, m_forTrying;
    std::vector<Game> m_games = std::vector<Game>(3);
    std::set<Bytes> m_drawnInEditor;
    int m_editorsLast = 0;
    bool m_editorBrokeOff = false;
};

TEST(PublishingAtRandom, LosesNothingThatSomebodyHasBrought) {
    const char* const given = std::getenv("QUORB_SEEDS");
    const unsigned seeds = given ? static_cast<unsigned>(std::atoi(given)) : 50;
    for (unsigned seed = 1; seed <= seeds && !testing::Test::HasFailure(); ++seed) {
        World world(seed);
        for (int step = 0; step < 14; ++step) world.step();
        world.end();
        if (testing::Test::HasFailure()) ADD_FAILURE() << "seed " << seed << "\n" << world.history;
    }
}

}  // namespace
