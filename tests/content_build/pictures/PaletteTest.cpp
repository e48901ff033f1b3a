#include "pictures/Palette.h"

#include "OwnFolders.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

// How bright a colour looks, from 0 to 1.
double lightOf(const std::string& colour) {
    constexpr double shares[] = {0.2126, 0.7152, 0.0722};
    double light = 0;
    for (std::size_t i = 0; i < 3; ++i)
        light += shares[i] * std::pow(std::stoi(colour.substr(1 + 2 * i, 2), nullptr, 16) / 255.0, 2.2);
    return light;
}

// Phones are small and are used in sunlight, so texts need a strong contrast.
TEST(Palette, TextsStandOutFromPaper) {
    constexpr double least = 4.5;  // 1 is no difference, 21 black on white
    const Palette palette(contentFolder() / "palette.json");
    const double paper = lightOf(*palette.find("paper"));
    for (const char* text : {"text.dark", "text.soft", "text.good", "text.bad"})
        EXPECT_GE((paper + 0.05) / (lightOf(*palette.find(text)) + 0.05), least) << text;
}

}  // namespace
