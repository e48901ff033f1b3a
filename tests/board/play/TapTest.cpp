#include "board/support/Film.h"
#include "catalogue/BlockTypes.h"

#include <gtest/gtest.h>

namespace {

// A booster that takes every tile on which it is used.
struct Spoon : BoosterActivator {
    explicit Spoon(BoosterKind what = BoosterKind::other) : kind(what) {}
    [[nodiscard]] BoosterKind Kind() const override { return kind; }
    bool TryActivate(Slot*& slot) override {
        ++uses;
        slot->removeFilled();
        return true;
    }
    void ForceDeactivation() override { ++forced; }
    [[nodiscard]] std::string_view ProductId() const override { return "spoon"; }
    BoosterKind kind;
    int uses = 0, forced = 0;
};

}  // namespace

TEST(Tap, AnArmedBoosterTakesItAndTheNextOneWaits) {
    Film film("R R B", "G Y G", "G P P");
    const auto spoon = std::make_shared<Spoon>();
    film.board.boosters().SetActiveBooster(spoon);
    film.touch(1, 0);
    EXPECT_EQ(spoon->uses, 1);
    EXPECT_EQ(film.moves(), 20);
    film.run(0.2);
    film.touch(1, 2);
    EXPECT_EQ(film.moves(), 20) << "too early";
    film.settle();
    film.tap(1, 2);
    EXPECT_EQ(film.moves(), 19);
    EXPECT_EQ(spoon->uses, 1) << "it was used up";
}

// A second finger taps before the board has read the first tap.
TEST(Tap, InTheSameFrameDoesNotHideTheOneBefore) {
    Film film(
        {.marks = {{'t', {TOTEM_LOCK_BLOCKER_LOCKED}}, {'T', {TOTEM_LOCK_BLOCKER_UNLOCKED}}}}, "R R B t");
    film.touch(0, 0);
    film.touch(2, 0);
    film.settle();
    EXPECT_EQ(film.picture(), "O O B T") << "the turn has ended";
}

TEST(Tap, IsNotTakenBehindAPopup) {
    Film film("R R", "G Y");
    film.level.popup = true;
    film.tap(0, 0);
    EXPECT_EQ(film.moves(), 20);
    film.level.popup = false;
    film.tap(0, 0);
    EXPECT_EQ(film.moves(), 19);
}

TEST(Tap, OutsideTheBoardDisarmsABoosterUnlessThatIsLocked) {
    struct Case {
        BoosterKind kind;
        int forced;
    };
    for (const Case& c : {Case{BoosterKind::chibi, 1}, {BoosterKind::shovel, 1}, {BoosterKind::other, 0}}) {
        Film film("R R", "G Y");
        const auto booster = std::make_shared<Spoon>(c.kind);
        film.board.boosters().SetActiveBooster(booster);
        film.board.lockClickOutsideBoardArea(true);
        film.board.HandleClickOutsideBoardArea();
        EXPECT_TRUE(film.board.boosters().active());
        film.board.lockClickOutsideBoardArea(false);
        film.board.HandleClickOutsideBoardArea();
        EXPECT_FALSE(film.board.boosters().active());
        EXPECT_EQ(booster->forced, c.forced);
    }
}
