#pragma once

#include "scene/ComponentType.h"

class ShopLayoutController;
struct SpecialOffer;

// A page of the shop fills the holders of its template when it is first shown.
class ShopPage : public Component {
public:
    ShopLayoutController* shopLayoutController = nullptr;

protected:
    void frame() override;              // a new day's packs appear even while the player looks
    virtual bool showChallenges() = 0;  // returns false if there are no packs

    using Holders = std::vector<Ref<SceneObject>>;
    Holders packHolders, goldHolders;
};

// The first, short page. Its cards suit the largest sum that the player has spent.
class ShopLayoutMiniScroll : public ShopPage {
public:
    RECORD(ShopLayoutMiniScroll, packHolders, goldHolders)

protected:
    void start() override;
    bool showChallenges() override;
};

// The second page, with the whole range.
class ShopLayoutExtendedScroll : public ShopPage {
public:
    RECORD(ShopLayoutExtendedScroll, packHolders, goldHolders, chelHolders, specHolder)

protected:
    void start() override;
    bool showChallenges() override;

private:
    Holders chelHolders;  // for packs that are paid with the points of challenges
    Ref<SceneObject> specHolder;
};
