#pragma once

#include "AssetStore.h"
#include "catalogue/PieceTypes.h"
#include "catalogue/ViewTypes.h"
#include "render/Sprite.h"
#include "scene/Template.h"

#include <unordered_map>

// Finds the template that shows a piece, an icon or an item. There is no list: a template bears the
// name of what it shows, so content alone decides what exists. `board/pieces/ice-2-hit` is
// ICE_2_HIT, `board/pops/ice-2-hit` the end of one.
class ObjectsProvider {
public:
    explicit ObjectsProvider(AssetStore& assets);

    // The object on the board. A type without a template gets the fallback, with a line in the log.
    [[nodiscard]] const Template& getObjectByPieceType(EPieceType type);
    [[nodiscard]] const Template& getExtraObjectByType(ExtraItem item);
    [[nodiscard]] const Template& getItem(std::string_view name);  // an item that isn't in `ExtraItem`
    // A type as a goal: its template, its picture, and the type on the board that it stands for.
    [[nodiscard]] const Template& getGoalObjectByPieceType(EPieceType type);
    [[nodiscard]] Asset<Sprite> pictureOfGoal(EPieceType type);
    [[nodiscard]] static EPieceType getIngameTypeByGoalType(EPieceType type);

    // The effect with which a piece disappears. This function and those below return null if there
    // is no such template.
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
