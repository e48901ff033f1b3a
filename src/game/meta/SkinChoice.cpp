/*
 * Fills and reads the popup for choosing a look through the fixed names of its objects; no state
 * is kept here between calls. A look is its index in the list given to `show`, the same number
 * that `listen` reports and `placeOf` turns into an object, so the list's order matters.
 */
#include "meta/SkinChoice.h"

#include "base/Log.h"
#include "content/AssetManager.h"
#include "meta/MetagameItem.h"
#include "render/Visuals.h"
#include "ui/Canvas.h"
#include "ui/Image.h"
#include "ui/Toggle.h"

ItemsSelectionSkins SkinChoice::readTable(AssetManager& assets) {
    constexpr std::string_view table = "Assets/Bundles/Quest/QuestData/json/ImageSkins.json";
    const std::string text = assets.GetDynamicTextAsset(std::string(table));
    ItemsSelectionSkins skins;
    try {
        ByteReader reader(bytesOf(text), table);
        skins.LoadFromStream(reader);
    } catch (const DataError& error) {
        logError("{}", error.what());
    }
    return skins;
}

SceneObject* SkinChoice::placeOf(const SceneObject& popup, int skin) {
    // The objects count from 1: look 0 is `Toggle1`.
    return popup.find(fmt::format("ImageBgBoardTGgroup/Toggle{}", skin + 1));
}

float SkinChoice::coveredBy(const SceneObject& popup) {
    const auto* canvas = popup.get<Canvas>();
    const SceneObject* panel = popup.find("ImageBgBoardTGgroup");
    if (!canvas || !panel) return 0;
    const float top = canvas->worldToScreen(panel->worldCorners()[2]).y;
    return top / static_cast<float>(popup.scene()->shared<Visuals>().screen.y);
}

CameraHandler::View SkinChoice::viewOf(const MetagameItem& item, float covered, const CameraHandler& camera) {
    constexpr float half = 0.5f, nearlyAll = 0.9f;
    Bounds area = item.areaBefore(camera.object().need<Camera>());
    // Keeps only the upper part, as much as `Differs` says: of an area from 2 to 10, 0.25 leaves 8
    // to 10.
    area.min.y = glm::mix(area.max.y, area.min.y, item.Differs);
    return camera.viewAbove(covered, area, item.Differs < 1 ? nearlyAll : half);
}

void SkinChoice::listen(
    const SceneObject& popup, const Tracked& owner, const std::function<void(int)>& chosen) {
    for (int skin = 0; skin < places; ++skin)
        if (const SceneObject* place = placeOf(popup, skin))
            place->need<Toggle>().OnChange.connect(owner, [chosen, skin](bool on) {
                // A toggle that goes off reports too; passing that on would name the look just
                // left.
                if (on) chosen(skin);
            });
}

void SkinChoice::show(
    AssetManager& assets, const SceneObject& popup, std::span<const ItemSkin> skins, int on) {
    for (int skin = 0; skin < places; ++skin) {
        SceneObject* const place = placeOf(popup, skin);
        if (!place) continue;
        const bool used = skin < static_cast<int>(skins.size());
        place->setActive(used);
        if (!used) continue;
        // Set quietly, so that filling the popup doesn't count as a choice for `listen`.
        place->need<Toggle>().setOnQuietly(skin == on);
        const std::string key =
            "Assets/Bundles/Quest/questPreviews/skinNames/" + skins[static_cast<std::size_t>(skin)].name;
        auto* image = place->find<Image>("Background");
        // Without a picture, the place keeps the one it has.
        if (const auto picture = assets.LoadReloadableMetaAsset<Sprite>(key); image && picture)
            image->setSprite(picture);
    }
}
