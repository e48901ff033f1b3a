/*
 * Finds the board's templates by building a path from a folder and the name of an enum value, and
 * keeps each result in m_known. Lookups of pieces, items and goals return a reference and use the
 * fallback template when nothing is found. Lookups of effects, hits, icons and blocked tiles
 * return null instead, so their callers have to check. Goals first pass through a table that may
 * replace the type by the one whose picture is shown.
 */
#include "board_view/ObjectsProvider.h"

#include "base/Log.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"
#include "catalogue/CreatureTypes.h"
#include "catalogue/FallingTypes.h"
#include "content/ContentName.h"
#include "render/SpriteRenderer.h"

#include <fmt/format.h>

#include <stdexcept>

using enum EPieceType;

namespace {

// Goals that are shown by the picture of another type.
struct GoalPicture {
    EPieceType goal;
    EPieceType shownAs;
};
// Searched from the top, before the ranges in shownAsGoal. A type that is in neither is shown as
// itself.
constexpr GoalPicture goalPictures[] = {
    {ACORN_1, ACORN_2},
    {DOUBLE_HIT_POWERUP_BLOCKER_1, DOUBLE_HIT_POWERUP_BLOCKER_2},
    {DOUBLE_HIT_POWERUP_ONLY_BLOCKER_1, DOUBLE_HIT_POWERUP_ONLY_BLOCKER_GOAL},
    {GROUP_STATIC_BLOCKER_2, GROUP_STATIC_GOAL},
    {BUBBLE_1, BUBBLE_GOAL},
    {SWIPING_POWERUP_BLOCKER, SWIPING_POWERUP_GOAL},
    {CLIMBING_BLOCKER, CLIMBING_BLOCKER_GOAL},
    {LOCK_UNLOCK_BLOCK_GOAL, LOCK_UNLOCK_BLOCK_GOAL_GUI},
    {LINE_1_ROCKET_VERT, LINE_1_ROCKET_HORZ},
    {LINE_1_ROCKET_EITHER, LINE_1_ROCKET_HORZ},
    {LINE_3_ROCKET_VERT, LINE_3_ROCKET_HORZ},
    {LINE_3_ROCKET_EITHER, LINE_3_ROCKET_HORZ},
    {RECHARGEABLE, RECHARGEABLE_GOAL},
    {BUBBLE_SPAWNER, BUBBLE_SPAWNER_GOAL},
    {SINGLE_PACKAGE_2, PACKAGE_GOAL},
    {WATER_SPAWNER_HALF, EXPENDING_BLOCKER},
    {CRAB, CRAB_GOAL},
    {SEASHELL, SEASHELL_GOAL},
    {HIVE, HIVE_GOAL},
    {BANANA_CREATOR, BANANA_GOAL},
    {HULA_DOLL, HULA_DOLL_GOAL},
};

EPieceType shownAsGoal(EPieceType type) {
    for (const GoalPicture& row : goalPictures)
        if (row.goal == type) return row.shownAs;
    if (isWithin(type, CHARGED_TILE_RED, CHARGED_TILE_ORANGE)) return CHARGED_TILE_GOAL;
    // Keeps the colour by its offset: the third type of the "_2" run becomes the third of the run
    // without it. Both runs must therefore list their colours in the same order.
    if (isWithin(type, COLOR_BLOCKING_BLOCKER_RED_2, COLOR_BLOCKING_BLOCKER_ORANGE_2))
        return COLOR_BLOCKING_BLOCKER_RED + (type - COLOR_BLOCKING_BLOCKER_RED_2);
    return type;
}

}  // namespace

ObjectsProvider::ObjectsProvider(AssetStore& assets) : m_assets(assets) {
    // Loaded first and required, because the lookups that return a reference dereference it
    // without a test.
    m_fallback = assets.load<Template>("Assets/Bundles/board/pieces/unknown");
    if (!m_fallback) throw std::runtime_error("the content has no templates for the board");
}

const Template* ObjectsProvider::find(std::string_view folder, std::string_view name) {
    if (name.empty()) return nullptr;
    std::string key = fmt::format("Assets/Bundles/board/{}/{}", folder, contentName(name));
    auto known = m_known.find(key);
    if (known == m_known.end()) {
        // A missing template is stored as an empty asset, so the store is asked only once for each
        // path.
        Asset<Template> found;
        if (m_assets.has(key)) found = m_assets.load<Template>(key);
        known = m_known.emplace(std::move(key), std::move(found)).first;
    }
    return known->second.get();
}

// Looks up `type` but logs `askedFor`. For ACORN_1 as a goal the search is for ACORN_2, and a
// failure names ACORN_1, the type that the caller passed. A value without a name is logged as its
// number.
const Template& ObjectsProvider::findPiece(EPieceType type, EPieceType askedFor) {
    if (const Template* const found = find("pieces", enumName(type))) return *found;
    const std::string_view name = enumName(askedFor);
    logInfo("getObjectByPieceType, no object for type:{}",
        name.empty() ? std::to_string(int(askedFor)) : std::string(name));
    return *m_fallback;
}

const Template& ObjectsProvider::getObjectByPieceType(EPieceType type) { return findPiece(type, type); }
const Template& ObjectsProvider::getExtraObjectByType(ExtraItem item) { return getItem(enumName(item)); }
const Template& ObjectsProvider::getItem(std::string_view name) {
    if (const Template* const found = find("items", name)) return *found;
    logInfo("getEditorObjectByType, no object for item:{}", name);
    return *m_fallback;
}
const Template& ObjectsProvider::getGoalObjectByPieceType(EPieceType type) {
    const EPieceType shown = shownAsGoal(type);
    // Tiles and ice may look different as a goal: on the board a tile's mark is a separate icon, and ice
    // shows what lies below it.
    const Template* const marked = isColor(shown) || shown == ICE ? find("goals", enumName(shown)) : nullptr;
    // The folder "goals" is tried first for tiles and ice only; without an entry there, the
    // piece's own template is used.
    return marked ? *marked : findPiece(shown, type);
}
Asset<Sprite> ObjectsProvider::pictureOfGoal(EPieceType type) {
    // Reads the sprite from the template without making an object. A template with no
    // SpriteRenderer gives an empty sprite.
    const auto* const picture = getGoalObjectByPieceType(type).get<SpriteRenderer>();
    return picture ? picture->sprite() : Asset<Sprite>();
}
const Template* ObjectsProvider::getEffectByPieceType(EPieceType type) {
    return find("pops", enumName(type));
}
const Template* ObjectsProvider::getHitByPieceType(EPieceType type) { return find("hits", enumName(type)); }
const Template* ObjectsProvider::getIcon(IconType type) {
    return type == IconType::UNDEFINED ? nullptr : find("icons", enumName(type));
}
// Only colour tiles have a blocked look; other types give null without a search.
const Template* ObjectsProvider::getblockingObjectByType(EPieceType type) {
    return isColor(type) ? find("blocked", enumName(type)) : nullptr;
}

// Separate from the table of goal pictures: this gives the type on the board, and types not named
// here are returned unchanged.
EPieceType ObjectsProvider::getIngameTypeByGoalType(EPieceType type) {
    if (type == ACORN_1) return ACORN_2;
    return type == COLOR_RECIEVED_GOAL ? COLOR_RECIEVING_NEUTRAL : type;
}
