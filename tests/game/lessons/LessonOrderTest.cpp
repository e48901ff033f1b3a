/*
 * Walks through the level list in order and keeps the set of piece types met so far, so that each
 * level can be checked for what is new in it. The types come from each level's starting board, the
 * lessons from the tutorial records in the balance texts. A new type must speak for itself or have
 * a text, and a level may bring one lesson at most. The order of the list matters, since a type
 * counts as new only in the first level that holds it.
 */
#include "OwnFolders.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"
#include "content/BalanceData.h"
#include "design/LevelPicture.h"
#include "files/Files.h"
#include "lessons/BlockersTutorial.h"
#include "run/LevelRunner.h"
#include "text/Text.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

using enum EPieceType;

namespace {

const Path content = contentFolder();

// Types are collected under the key that the tutorials use, so pieces that share a key count as
// one element.
std::set<EPieceType> kindsIn(const std::string& level) {
    const std::string text = readTextFile(content / "levels" / (level + ".level")).value();
    LevelRunner runner(readLevelPicture(text, level), 1);
    std::set<EPieceType> kinds;
    for (const Slot* slot : runner.board().grid().slots()) {
        // A blanket hides its slot's content. Such a slot gives BLANKET, and CONVEYOR if a belt
        // runs there, but the piece beneath isn't counted as met.
        if (slot->IsUnderBlanket()) kinds.insert(BLANKET);
        if (slot->ConveyorNextSlot) kinds.insert(CONVEYOR);
        if (!slot->m_filledWith || slot->IsUnderBlanket()) continue;
        kinds.insert(Quorb::BlockersTutorial::getPieceWhiteboardKey(*slot->m_filledWith));
        for (const Piece* layer : slot->layersTopDown())
            kinds.insert(Quorb::BlockersTutorial::getPieceWhiteboardKey(*layer));
    }
    return kinds;
}

// Whether an element needs no lesson: it is a tile, or differs little from an element that the player knows.
bool speaksForItself(EPieceType kind) {
    constexpr EPieceType known[] = {UNKNOWN, LINE_1_ROCKET_HORZ, DOUBLE_PACKAGE_1, STATIC_BLOCK_4_HIT_3};
    // The tiles are tested as a range, which relies on the order of the enum's values.
    return isWithin(kind, BALL_RED, BALL_ORANGE) || std::ranges::find(known, kind) != std::end(known);
}

}  // namespace

// Each level explains only one new element, so an element with a sentence of its own must not come
// together with another one.
TEST(LessonOrder, EachLevelBringsOneNewThingAtMost) {
    const auto pieces = readRecord<std::vector<PieceTutorialData>>(
        readTextFile(content / "balance/texts/ItemsNamesAndTutorialText.json").value(), "texts");
    std::set<EPieceType> known;
    int number = 0;
    for (const std::string& name :
        splitLines(readTextFile(content / "levels/LevelsDescriptor.txt").value())) {
        // Levels are numbered from 1, by their place in the list, and TutorialLevelNum is compared
        // with that number.
        ++number;
        std::string told;
        int lessons = 0;
        for (const PieceTutorialData& piece : pieces)
            if (piece.TutorialLevelNum == number) {
                told += " " + piece.InGameName;
                ++lessons;
            }
        for (const EPieceType kind : kindsIn(name)) {
            // The insertion fails for a type from an earlier level, so the checks below see each
            // type once.
            if (!known.insert(kind).second) continue;
            const auto own = std::ranges::find(pieces, kind, &PieceTutorialData::pieceType);
            EXPECT_TRUE(speaksForItself(kind) || (own != pieces.end() && !own->Texts.empty()))
                << "level " << number << ", " << name << " says nothing of " << enumName(kind);
            // Such a lesson comes with the type itself, whatever its TutorialLevelNum. A level
            // that has one record by number and also one new type of this sort reaches 2 and
            // fails, with both named in the message.
            if (own != pieces.end() && own->BlockerTutorial) {
                told += " " + std::string(enumName(kind));
                ++lessons;
            }
        }
        EXPECT_LE(lessons, 1) << "level " << number << ", " << name << ":" << told;
    }
}
