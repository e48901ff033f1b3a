#include "meta/Shelf.h"

#include "GameStage.h"
#include "content/AssetManager.h"
#include "player/MonotonicTimer.h"

#include <gtest/gtest.h>

namespace {

constexpr std::string_view asset = "Assets/Bundles/kit/ShelfButton";

class ShelfTest : public testing::Test, protected GameStage {
protected:
    ShelfButton& made(const std::string& name, int order) {
        SceneObject& object = *game().assetManager.instantiate(asset);
        object.setName(name);
        return shelf.take(object, order);
    }
    std::string standing() {
        std::string names;
        for (const auto& each : driver.need("MessageButtonsHolder2").children())
            if (each->active()) names += each->name();
        return names;
    }
    float column(std::string_view name) { return driver.need(name).anchoredPosition().x; }
    Shelf& shelf = *game().feature<Shelf>();
};

TEST_F(ShelfTest, ButtonsStandInTheirOrderAndWhoIsHiddenLeavesNoGap) {
    std::vector<ShelfButton*> buttons;
    for (const auto& [name, order] :
        {std::pair("C", 30), std::pair("A", 10), std::pair("D", 40), std::pair("B", 20)})
        buttons.push_back(&made(name, order));
    EXPECT_EQ(standing(), "");
    for (ShelfButton* each : buttons) each->show();
    driver.wait(0.1);
    EXPECT_EQ(standing(), "ABCD");
    EXPECT_GT(column("D"), column("A"));  // D stands in the second column
    buttons[1]->hide();
    driver.wait(0.1);
    EXPECT_EQ(standing(), "BCD");
    EXPECT_EQ(column("D"), column("B"));
}

TEST_F(ShelfTest, AButtonIsMadeWhenItIsFirstShownAndIsPressedOnce) {
    int pressed = 0;
    ShelfButton& button = shelf.add(asset, 10, shelf, [&pressed] { ++pressed; });
    EXPECT_FALSE(shown("ShelfButton"));
    button.show({.endsAt = game().clock.getTotalSecondsNow() + 7230, .place = 7});
    driver.wait(0.1);
    press("ShelfButton");
    EXPECT_EQ(pressed, 1);
    EXPECT_EQ(textOf("DayCounter"), "2h:0m");
    EXPECT_EQ(textOf("PlacementLable"), "7");
    button.gain(12);
    driver.wait(1);
    EXPECT_EQ(textOf("ScoreIcon"), "+12");
    button.show({.results = true});
    driver.wait(0.1);
    EXPECT_FALSE(shown("DayCounter"));
    EXPECT_TRUE(shown("Result"));
}

}  // namespace
