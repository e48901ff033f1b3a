#include "scenes/SkinSelectionAction.h"

#include "Feature.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "meta/ItemsSelectionSkins.h"
#include "meta/MetaGame.h"
#include "meta/MetagameItem.h"
#include "render/Sprite.h"
#include "scenes/CinemaPlayer.h"
#include "ui/ButtonForwarder.h"
#include "ui/Image.h"
#include "ui/Toggle.h"

using enum WhiteboardPredefinedId;

namespace {

constexpr int shownSkins = 3;
constexpr std::string_view previews = "Assets/Bundles/Quest/questPreviews/skinNames/";
constexpr int lessonOfQuests = 0,
              stepOfSkins = 2;  // it leads the finger to the first choice, which isn't made yet

std::string toggleName(int skin) { return fmt::format("ImageBgBoardTGgroup/Toggle{}", skin + 1); }

std::vector<ItemSkin> skinsOf(AssetManager& assets, std::string_view item) {
    constexpr std::string_view table = "Assets/Bundles/Quest/QuestData/json/ImageSkins.json";
    const std::string text = assets.GetDynamicTextAsset(std::string(table));
    ItemsSelectionSkins skins;
    try {
        ByteReader reader(bytesOf(text), table);
        skins.LoadFromStream(reader);
    } catch (const DataError& error) {
        logError("{}", error.what());
    }
    return skins.GetSkinsForItem(item);
}

}  // namespace

void SkinSelectionAction::doWork() {
    handleSelectClick(0);
    const std::vector<ItemSkin> skins = skinsOf(game().assetManager, Cfg.MetagameItemId);
    if (skins.empty() || !openUI("Assets/Bundles/Quest/CanvasChangeItem")) return applySelectionClick();
    if (SceneObject* cancel = m_ui->findBelow("ButtonX")) cancel->setActive(false);
    if (auto* forwarder = m_ui->get<ButtonForwarder>())
        forwarder->OnButtonClicked.connect(this, &SkinSelectionAction::handleButtonClicked);
    for (int skin = 0; skin < shownSkins; ++skin)
        setButtonSkin(skin,
            skin < static_cast<int>(skins.size()) ? &skins[static_cast<std::size_t>(skin)].name : nullptr);
}

// A choice that there isn't is not shown.
void SkinSelectionAction::setButtonSkin(int skin, const std::string* picture) {
    SceneObject* choice = m_ui->find(toggleName(skin));
    if (!choice) return;
    choice->setActive(picture != nullptr);
    if (!picture) return;
    if (auto* image = choice->find<Image>("Background"))
        if (const auto sprite =
                game().assetManager.LoadReloadableMetaAsset<Sprite>(std::string(previews) + *picture))
            image->setSprite(sprite);
    auto* toggle = choice->get<Toggle>();
    if (!toggle) return;
    const Whiteboard& values = game().whiteboard;
    const bool inLesson =
        values.valueOf(TUTORIAL_ID) == lessonOfQuests && values.valueOf(TUTORIAL_STEP_ID) == stepOfSkins;
    toggle->setOnQuietly(skin == 0 && !inLesson);
    toggle->OnChange.connect(*this, [this, skin](bool on) {
        if (on) handleSelectClick(skin);
    });
}

void SkinSelectionAction::handleSelectClick(int skin) {
    m_selectedSkinIndex = skin;
    game().whiteboard.GetData(Cfg.MetagameItemId + "_State")->SetValueWithForceNotify(Cfg.TargetState);
    game().whiteboard.GetData(Cfg.MetagameItemId + "_Skin")->SetValueWithForceNotify(skin);
    if (MetagameItem* item = island().GetMetagameItem(Cfg.MetagameItemId)) item->ShowGlow();
}

void SkinSelectionAction::handleButtonClicked(const std::string& button) {
    if (button == "ButtonV") applySelectionClick();
}

void SkinSelectionAction::applySelectionClick() {
    game().whiteboard.SetKeyValue(fmt::format("{}_Purchase_{}", Cfg.MetagameItemId, m_selectedSkinIndex), 1);
    if (MetagameItem* item = island().GetMetagameItem(Cfg.MetagameItemId)) item->HideGlow();
    complete();
}
