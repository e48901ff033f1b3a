#pragma once

#include "render/SpriteRenderer.h"
#include "scene/ComponentType.h"

#include <vector>

// Shows one of several pictures on its object: the number of hits that a piece still takes, the way
// water meets its neighbours, ...
class PictureChoice : public Component {
public:
    void Show(int number);  // no picture for numbers beyond the last one

    RECORD(PictureChoice, pictures, first, on)
    static constexpr auto methods() { return std::tuple{method("Show", &PictureChoice::Show)}; }

private:
    std::vector<Asset<Sprite>> pictures;
    int first = 0;   // the number that stands for the first picture
    std::string on;  // the name of the child that shows the picture; empty: this object
};

// Turns its object round, and a new colour comes to the front.
class ColorChanger : public Component {
public:
    void ChangeColor(int color);  // 0 to 5

    RECORD(ColorChanger, pictures, TransitionTimeInSeconds)
    static constexpr auto methods() { return std::tuple{method("ChangeColor", &ColorChanger::ChangeColor)}; }

private:
    std::vector<Asset<Sprite>> pictures;
    float TransitionTimeInSeconds = 0.5f;
};

// The object's children Leaf0, Leaf1, ... appear one by one.
class LeafByLeaf : public Component {
public:
    void ShowLeaf(int place);

    static constexpr auto methods() { return std::tuple{method("ShowLeaf", &LeafByLeaf::ShowLeaf)}; }
};

// The jellyfish of a tank, in the object's children Leaf0, Leaf1, ... Free places show the colour that the
// tank waits for. When that colour changes, they turn round.
class ColorChangerJellyFishTank : public Component {
public:
    void ChangeColor(int color);
    void ShowJellyFish(int place);  // one of the present colour swims in

    RECORD(ColorChangerJellyFishTank, places, jellyfish)
    static constexpr auto methods() {
        using T = ColorChangerJellyFishTank;
        return std::tuple{method("ChangeColor", &T::ChangeColor), method("ShowJellyFish", &T::ShowJellyFish)};
    }

private:
    std::vector<Asset<Sprite>> places, jellyfish;  // by colour
    int m_color = 0;
    int m_shown = 0;
};
