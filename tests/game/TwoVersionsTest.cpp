// Updates the program from one version to the next. The player's files, and all that a content server has
// brought to the older version, must survive this.

#include "GameServer.h"
#include "GameStage.h"

#include "OwnFolders.h"
#include "content/AssetManager.h"
#include "content/DynamicBallanceLoader.h"
#include "data/Digest.h"
#include "meta/MetaGame.h"
#include "player/PurchaseManager.h"
#include "player/ids/StoryIds.h"
#include "purchases/PurchaseService.h"
#include "text/Text.h"
#include "widgets/LocalizationManager.h"

#include <gmock/gmock.h>

namespace {

using enum WhiteboardPredefinedId;

constexpr std::int64_t quietDay = 1'767'312'000'000;  // no event runs then
constexpr std::string_view corrected = "700103", withdrawn = "700002";

Path today() { return programFolder() / "content"; }

std::map<std::string, Bytes> membersOf(const Path& file) {
    const Zip zip(file);
    std::map<std::string, Bytes> members;
    for (const std::string& name : zip.names()) members[name] = zip.read(name).value();
    return members;
}
Bytes bytesFrom(std::string_view text) { return {bytesOf(text).begin(), bytesOf(text).end()}; }

Bytes levels(std::size_t count) {
    std::map<std::string, Bytes> members = membersOf(today() / "levels.zip");
    Bytes& list = members[std::string(LEVEL_DESCRIPTOR)];
    std::vector<std::string> names = splitLines(textOf(list));
    names.resize(count);
    list = bytesFrom(fmt::format("{}\n", fmt::join(names, "\n")));
    return zipOf(members);
}

Bytes offers(const std::function<void(Json& list)>& change) {
    std::map<std::string, Bytes> members = membersOf(today() / "special_offer.zip");
    Bytes& text = members["SpecialOffers_SpecialOffers.json"];
    Json file = parseJson(textOf(text), "offers");
    change(file["SpecialOffers"]);
    text = bytesFrom(file.dump());
    return zipOf(members);
}
Json& offer(Json& list, std::string_view id) {
    return *std::ranges::find_if(list, [&](const Json& each) { return each["backOfficeID"] == id; });
}

// A balance pack with texts of its own. So its table of text keys differs from the program's.
Bytes balance() {
    std::map<std::string, Bytes> files{{"Assets/Bundles/CostData.json", {}}};
    const auto pack = Pack::open(today() / "ballance.uab");
    Json costs = parseJson(*pack->text("Assets/Bundles/CostData.json"), "costs");
    costs["ballanceValues"]["Pickaxe"] = 77;
    files["Assets/Bundles/CostData.json"] = bytesFrom(costs.dump());
    ByteWriter table;
    table.i32(static_cast<std::int32_t>(murmur3(bytesOf("Play"), 564)));
    files["Assets/Resources/Language/LocalizationHash.bytes"] = table.take();
    files["Assets/Resources/Language/Fr Text.txt"] = bytesFrom("Vas-y\n");
    for (auto& [name, content] : files) scrambleFile(name, content);
    return packToStoredForm(zipOf(files));
}

class TwoVersions : public testing::Test {
protected:
    TwoVersions() { m_game.pushOn(static_cast<Seconds>(quietDay - m_game.utcMilliseconds()) / 1000); }
    struct Packs {
        Bytes levels, offers;
        int levelsNumber, offersNumber;
        std::string balanceNumber;
    };
    // Fills a folder with the content of a program that has the given packs. All else is as in the
    // present version.
    static Path program(const Path& folder, const Packs& packs) {
        std::filesystem::create_directories(folder);
        for (const auto& file : std::filesystem::directory_iterator(today()))
            if (file.path().extension() == ".uab")
                std::filesystem::create_symlink(file.path(), folder / file.path().filename());
        replaceFile(folder / "levels.zip", packs.levels);
        replaceFile(folder / "levels_version.txt", std::to_string(packs.levelsNumber));
        replaceFile(folder / "special_offer.zip", packs.offers);
        replaceFile(folder / "special_offer_version.txt", std::to_string(packs.offersNumber));
        replaceFile(folder / "DynamicBalance_version.txt", packs.balanceNumber);
        return folder;
    }
    void serve(const std::string& path, const auto& content) {
        m_served[path] = std::string(content.begin(), content.end());
    }
    struct Stage : GameStage {
        explicit Stage(const GameStageOptions& options) : GameStage(options) {
            driver.waitFor("the store", [&] { return game().feature<PurchaseService>()->IsInitialized(); });
            driver.wait(1);
        }
    };
    [[nodiscard]] GameStageOptions options(const Path& content, const Path& player) const {
        return {.wholeIsland = true,
            .player = player,
            .gameServer = m_game.url(),
            .servers = {{"content", m_content.url("")}},
            .localStore = m_folder / "prices.json",
            .content = content,
            .language = SystemLanguage::French};
    }

    TemporaryFolder m_folder;

private:
    std::map<std::string, std::string> m_served;
    GameServer m_game;
    LoopbackServer m_content{[this](const LoopbackServer::Request& request) -> LoopbackServer::Reply {
        const std::string path = request.path.substr(0, request.path.find('?'));
        if (const auto found = m_served.find(path); found != m_served.end()) return {.body = found->second};
        if (!path.ends_with(".uab")) return {.status = 404};
        return {.body = readTextFile(programFolder() / "server" / path.substr(1)).value_or("")};
    }};
};

TEST_F(TwoVersions, AllIsRightAtTheFirstStartOfTheNewOne) {
    replaceFile(m_folder / "prices.json", R"({"products": {"sale_700103_3.99": {"price": 3.99},
        "sale_700002_2.99": {"price": 2.99, "answer": "later"}}})");
    const auto makeOldOffers = [](Json& list) { offer(list, corrected)["coins"] = 50000; };
    const auto makeNewOffers = [](Json& list) {
        std::erase_if(list.get_ref<Json::array_t&>(),
            [](const Json& each) { return each["backOfficeID"] == withdrawn; });
    };
    const Bytes levelNames = Zip(today() / "levels.zip").read(std::string(LEVEL_DESCRIPTOR)).value();
    const std::size_t all = splitLines(textOf(levelNames)).size();
    const Path older = program(m_folder / "older", {levels(140), offers(makeOldOffers), 1, 1, "0.0.1200"}),
               newer = program(m_folder / "newer", {levels(all), offers(makeNewOffers), 2, 2, "0.0.1202"});
    serve("/levels_2.0/levels.zip", levels(160));
    serve("/levels_2.0/levels_version.txt", std::string("3"));
    serve("/SpecialOffers/Android/special_offer.zip", offers(makeNewOffers));
    serve("/SpecialOffers/Android/special_offer_version.txt", std::string("3"));
    serve("/DynamicBalance.zip", balance());
    serve("/DynamicBalance_version.txt", std::string("0.0.1201"));

    const TemporaryFolder player;
    int coins = 0;
    {
        Stage stage(options(older, {}));
        EXPECT_EQ(L::t("Play"), "Vas-y");
        EXPECT_THAT(stage.game().assetManager.GetDynamicTextAsset("Assets/Bundles/CostData.json"),
            testing::HasSubstr(R"("Pickaxe":77)"));
        EXPECT_EQ(stage.game().levels.GetMaxLevelID(), 160);
        stage.set(LAST_COMPLETED_QUEST_ID, 310010);
        stage.driver.wait(1);
        EXPECT_EQ(stage.textOf("coinsHolder2"), withThousands(50000));
        stage.press("PersonalOffer(Clone)/Panel/ButtonClose");
        const auto& list = stage.game().assetManager.specialOffersBalance();
        stage.game().feature<PurchaseService>()->BuySpecialOffer(
            *std::ranges::find(list, withdrawn, &SpecialOffer::backOfficeID));
        stage.driver.wait(2);
        coins = stage.valueOf(COINS);
        stage.set(LAST_DISCOVERED_ISLAND, 3);
        stage.game().SaveWhiteboardData();
        copyFolder(stage.engine.writable, player.path());
        for (const char* pack : {"decorations", "metagameitems", "metagameitems_ea"})
            replaceFile(player / fmt::format("island_3_{}.uab", pack), "as it was in that version");
    }
    Stage stage(options(newer, player.path()));
    EXPECT_EQ(L::t("Play"), "Jouer");
    EXPECT_EQ(stage.game().feature<PurchaseManager>()->getItemCost(PurchaseItem::PICKAXE), 100);
    EXPECT_EQ(stage.game().levels.GetMaxLevelID(), static_cast<int>(all));
    EXPECT_EQ(stage.island().ActiveIsland(), 3);
    stage.driver.waitFor("what he ordered", [&] { return stage.valueOf(COINS) > coins; });
    EXPECT_EQ(stage.valueOf(COINS), coins + 2600);
    EXPECT_EQ(readTextFile(stage.engine.writable / "open-orders.json"), "[]");
    stage.driver.wait(1);
    while (stage.shown("Bought(Clone)")) stage.press("Bought(Clone)");
    if (!stage.shown("PersonalOffer(Clone)")) stage.press("ButtonSale");
    stage.driver.wait(0.5);
    EXPECT_EQ(stage.textOf("coinsHolder2"), withThousands(3300));
    stage.press("PersonalOffer(Clone)/Panel/Slots/bg01/BtnG/bgG");
    stage.driver.waitFor("the coins", [&] { return stage.valueOf(COINS) > coins + 2600; });
    EXPECT_EQ(stage.valueOf(COINS), coins + 2600 + 3300);
}

}  // namespace
