#pragma once

#include "lessons/Lesson.h"

#include <memory>

namespace Quorb {

// Says the sentence of an element that the player meets for the first time: once, whether he wins then or not.
class BlockersTutorial final : public Lesson {
public:
    // None when the board has nothing new.
    [[nodiscard]] static std::unique_ptr<BlockersTutorial> CheckForTutorial(
        LevelTutorials& lessons, LevelManager& level, const std::vector<PieceTutorialData>& pieces);

    void Start() override;
    void endWhithWon() override;
    void onDestroy() override;

    // Elements that play alike have one sentence together.
    [[nodiscard]] static EPieceType getPieceWhiteboardKey(const Piece& piece);
    // Under which the player's state remembers that a sentence was said.
    [[nodiscard]] static std::string shownKey(EPieceType kind);

private:
    BlockersTutorial(LevelTutorials& lessons, LevelManager& level, const PieceTutorialData& first,
        std::vector<EPieceType> found)
        : Lesson(lessons, level, first), m_newBlockerPiecesTypes(std::move(found)) {}
    void ShowTutorialPopup();
    void createOnBlockersTutorialObjects(const std::vector<Vec2>& cells);

    std::vector<EPieceType> m_newBlockerPiecesTypes;  // the first one is told of
    std::vector<Ref<SceneObject>> m_onBlockersTutorialObjects;
};

}  // namespace Quorb
