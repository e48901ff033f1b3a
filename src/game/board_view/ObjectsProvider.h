#pragma once

#include "AssetStore.h"
#include "catalogue/PieceTypes.h"
#include "catalogue/ViewTypes.h"
#include "render/Sprite.h"
#include "scene/Template.h"

#include <unordered_map>

// Finds the template that shows a piece, an icon or an item. There is no list: a template bears the name of
// what it shows, so content alone decides what exists. `board/pieces/ice-2-hit` shows the piece ICE_2_HIT,
// and `board/pops/ice-2-hit` shows how this piece disappears.
class ObjectsProvider {
public:
    explicit ObjectsProvider(AssetStore& assets);

    // The template of a piece on the board. A type without a template gets the fallback, with a line in
    // the log.
    [[nodiscard]] const Template& getObjectByPieceType(EPieceType type);
    [[nodiscard]] const Template& getExtraObjectByType(ExtraItem item);
    [[nodiscard]] const Template& getItem(std::string_view name);  // an item that isn't in `ExtraItem`
    // How a type is shown as a goal: its template and its picture. The third function returns the type on the
    // board that the goal stands for.
    [[nodiscard]] const Template& getGoalObjectByPieceType(EPieceType type);
    [[nodiscard]] Asset<Sprite> pictureOfGoal(EPieceType type);
    [[nodiscard]] static EPieceType getIngameTypeByGoalType(EPieceType type);

    // The effect with which a piece disappears. This function and those below return null if there is no
    // such template.
    [[nodiscard]] const Template* getEffectByPieceType(EPieceType type);
    // The effect with which a piece disappears when a power-up hits it.
    [[nodiscard]] const Template* getHitByPieceType(EPieceType type);
    [[nodiscard]] const Template* getIcon(IconType type);
    [[nodiscard]] const Template* getblockingObjectByType(EPieceType type);

private:
    const Template* find(std::string_view folder, std::string_view name);
    const Template& findPiece(EPieceType type, EPieceType askedFor);

    AssetStore& m_assets;
    Asset<Template> m_fallback;
    std::unordered_map<std::string, Asset<Template>> m_known;  // null for names without a template
};
