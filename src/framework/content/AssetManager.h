#pragma once

#include "AssetStore.h"
#include "content/AssetBundlesDownloader.h"
#include "content/OpenPopups.h"
#include "content/SpecialOffer.h"
#include "content/ZipDataManager.h"
#include "render/Texture.h"
#include "scene/Scene.h"
#include "scene/Template.h"

// The one owner of what the program loads while it runs: templates and texts by key, open popups, the packs
// of the shown island. One for the whole process; every Game uses the same.
//
// Balance texts that were downloaded take the place of the built-in ones of the same key.
class AssetManager : public Tracked {
public:
    AssetManager(Scene& scene, ContentServices services, const ComponentTypes& types);

    // Templates, sprites, clips, sounds. None, logged and reported, when the key is unknown.
    template <class T = Template>
    Asset<T> LoadCommonAsset(std::string_view key) {
        return load<T>(m_common, key, "Common asset {0} not found");
    }
    template <class T = Template>
    Asset<T> LoadSpecialOfferAsset(std::string_view key) {
        return load<T>(m_specialOffer, key, "SpecialOffer asset {0} not found");
    }
    [[nodiscard]] bool SpecialOfferAssetBundleContains(std::string_view key);

    // The pack that only the island needs: open there, and closed in a level, with all that was made from it.
    void LoadReloadableMetaBundle() { opened(m_reloadableMeta); }
    void UnloadReloadableMetaBundle() { close(m_reloadableMeta, true); }
    template <class T>
    Asset<T> LoadReloadableMetaAsset(std::string_view key) {
        return load<T>(m_reloadableMeta, key, "Reloadable asset {0} not found");
    }

    // Balance texts; empty, logged and reported, when there is neither a downloaded nor a built-in one.
    [[nodiscard]] std::string GetDynamicTextAsset(const std::string& key);
    // The built-in text, also when there is a downloaded one.
    [[nodiscard]] std::string LoadFallbackBalanceAsset(const std::string& key);
    [[nodiscard]] bool CanLoadBalanceAsset(std::string_view key);
    [[nodiscard]] bool HasDynamicTextAsset(const std::string& key) const {
        return m_dynamicAssets.contains(key);
    }
    // A text that the game can't use is reported, and the built-in one holds.
    void SetDynamicAssets(std::map<std::string, Bytes> files);
    [[nodiscard]] bool canUse(const std::string& key, const Bytes& downloaded);

    // Popups. One that is open already is not opened again, and none is returned. The mode's camera
    // shows their canvas.
    SceneObject* OpenPopup(std::string_view key, SceneObject* parent = nullptr);
    // None when there is no such template.
    SceneObject* instantiate(std::string_view key, SceneObject* parent = nullptr);
    void ClosePopup(const std::string& name, SceneObject& popup) { popups().ClosePopup(name, popup); }
    void ClosePopupWithTemplateName(std::string_view key, SceneObject& popup) {
        popups().ClosePopup(instanceName(key), popup);
    }
    [[nodiscard]] bool IsOpenPopup(std::string_view name) { return popups().IsOpenPopup(name); }
    void DestroyAsset(SceneObject* object);
    void dropUnused() { m_store.dropUnused(); }  // once a loading screen has done its work
    // Called once the new screen is shown: pictures that aren't drawn soon give back their room
    // until `wakePictures`.
    void restPictures();
    void wakePictures() { m_store.wakePictures(); }
    [[nodiscard]] static std::string instanceName(std::string_view key);  // "Quit(Clone)" of ".../popup/Quit"

    // The islands' packs.
    void Init();                       // reads where they are to be had
    void deleteOutdatedBundleFiles();  // downloaded packs whose content is no longer the right one
    // The missing packs of all islands up to this one.
    [[nodiscard]] std::vector<std::string> getMissingBundlesForIsland(int island) const;
    // The newest island up to `island` whose packs are here or can be fetched: without a server they can't.
    [[nodiscard]] int newestReachableIsland(int island) const;
    // Fetches what later islands need, while the player is busy with a level.
    void checkIfNeedToDownloadNewContent();
    [[nodiscard]] const AssetBundlesConfig& AssetBundlesCfg() const { return m_config; }
    [[nodiscard]] AssetBundlesDownloader& GetDownloader() { return m_downloader; }
    // Opens the island's packs, and begins to read their large pictures.
    void LoadIslandBundlesFiles(int island);
    [[nodiscard]] bool awaitsPictures() const { return m_store.awaitsPictures(); }
    void UnloadIslandBundles();  // closes them, with all that was made from them
    [[nodiscard]] Asset<Template> LoadIslandDecorationAsset(std::string_view key) {
        return load<Template>(m_decorations, key, "Decoration asset {0} not found");
    }
    [[nodiscard]] Asset<Template> LoadIslandMetagameItemAsset(std::string_view key) {
        return load<Template>(m_items, key, "Metagame Item asset {0} not found");
    }
    // Items come into the world by entrances: templates with the look's file name and "_EA" behind it.
    [[nodiscard]] bool HasIslandMetagameItemEAAsset(std::string_view name) {
        const Pack* pack = opened(m_itemsEA);
        return pack && pack->has(entranceKey(name));
    }
    [[nodiscard]] Asset<Template> LoadIslandMatagameItemEAAsset(std::string_view name) {
        return load<Template>(m_itemsEA, entranceKey(name), "Metagame Item EA asset {0} not found");
    }
    [[nodiscard]] static bool IsVisibleAsset(std::string_view key);  // "0_Null" in its name: shows nothing

    ZipDataManager levels;
    ZipDataManager specialOffers;
    // The offers that this program can show and sell; none while they can't be read.
    [[nodiscard]] const std::vector<SpecialOffer>& specialOffersBalance();

    void OnReload();  // closes every pack and forgets the open popups; what was made lives on with its users

    [[nodiscard]] Scene& scene() const { return m_scene; }
    [[nodiscard]] AssetStore& store() { return m_store; }
    [[nodiscard]] const ContentServices& services() const { return m_services; }

private:
    Routine updateDownloader();
    Routine restUnseenPictures();
    // A pack that is opened when something of it is first asked for.
    struct Bundle {
        std::string file;
        std::shared_ptr<Pack> pack = {};
    };
    template <class T>
    Asset<T> load(Bundle& bundle, std::string_view key, std::string_view missing) {
        const std::string plain = AssetStore::plainKey(key);
        if (Pack* pack = opened(bundle))
            if (Asset<T> found = m_store.loadFrom<T>(*pack, plain)) return found;
        report(missing, plain);
        return {};
    }
    [[nodiscard]] static std::string entranceKey(std::string_view name) {
        return "Assets/Bundles/metagameitems_ea/" + std::string(name);
    }
    Pack* opened(Bundle& bundle);
    [[nodiscard]] std::string balanceInPlaceOf(const std::string& key, std::string_view downloaded);
    [[nodiscard]] bool hasTemplate(std::string_view key);  // whether `instantiate` could make it
    void close(Bundle& bundle, bool withWhatWasMade);
    void report(std::string_view message, std::string_view key) const;
    [[nodiscard]] Path getBundlePath(const std::string& file) const;  // empty when it is nowhere
    [[nodiscard]] OpenPopups& popups() { return m_scene.shared<OpenPopups>(); }

    Scene& m_scene;
    ContentServices m_services;
    AssetStore m_store;
    std::optional<SpecialOffersBallanceData> m_specialOffersBalance;
    AssetBundlesConfig m_config;
    AssetBundlesDownloader m_downloader;
    Bundle m_common{"common.uab"}, m_balance{"ballance.uab"}, m_reloadableMeta{"reloadable_meta.uab"};
    Bundle m_specialOffer{"special_offers.uab"}, m_decorations, m_items, m_itemsEA;
    std::vector<Asset<Texture>> m_islandPictures;
    std::map<std::string, Bytes> m_dynamicAssets;
};
