#pragma once

#include "lessons/Lesson.h"

#include <memory>

namespace Quorb {

// Explains an element that the player meets for the first time, in one sentence. He is told once,
// whether he then wins or not.
class BlockersTutorial final : public Lesson {
public:
    // Returns null when the board has no element that is new to the player.
    [[nodiscard]] static std::unique_ptr<BlockersTutorial> CheckForTutorial(
        LevelTutorials& lessons, LevelManager& level, const std::vector<PieceTutorialData>& pieces);

    void Start() override;
    void endWhithWon() override;
    void onDestroy() override;

    // Elements that play alike share one sentence.
    [[nodiscard]] static EPieceType getPieceWhiteboardKey(const Piece& piece);
    // The key under which the player's state remembers that a sentence was said.
    [[nodiscard]] static std::string shownKey(EPieceType kind);

private:
    BlockersTutorial(LevelTutorials& lessons, LevelManager& level, const PieceTutorialData& first,
        std::vector<EPieceType> found)
        : Lesson(lessons, level, first), m_newBlockerPiecesTypes(std::move(found)) {}
    void ShowTutorialPopup();
    void createOnBlockersTutorialObjects(const std::vector<Vec2>& cells);

    std::vector<EPieceType> m_newBlockerPiecesTypes;  // the lesson explains the first one
    std::vector<Ref<SceneObject>> m_onBlockersTutorialObjects;
};

}  // namespace Quorb
