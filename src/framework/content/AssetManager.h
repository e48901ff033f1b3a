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

    // Loads a template, a sprite, a clip or a sound. Returns nothing when the key is unknown, which is logged
    // and reported.
    template <class T = Template>
    Asset<T> LoadCommonAsset(std::string_view key) {
        return load<T>(m_common, key, "Common asset {0} not found");
    }
    template <class T = Template>
    Asset<T> LoadSpecialOfferAsset(std::string_view key) {
        return load<T>(m_specialOffer, key, "SpecialOffer asset {0} not found");
    }
    [[nodiscard]] bool SpecialOfferAssetBundleContains(std::string_view key);

    // A pack that only the island needs. In a level it is closed, with all that was made from it.
    void LoadReloadableMetaBundle() { opened(m_reloadableMeta); }
    void UnloadReloadableMetaBundle() { close(m_reloadableMeta, true); }
    template <class T>
    Asset<T> LoadReloadableMetaAsset(std::string_view key) {
        return load<T>(m_reloadableMeta, key, "Reloadable asset {0} not found");
    }

    // A balance text: the downloaded one if there is one, else the built-in one. Empty when both are missing,
    // which is logged and reported.
    [[nodiscard]] std::string GetDynamicTextAsset(const std::string& key);
    // The built-in balance text, even if a downloaded one is in use.
    [[nodiscard]] std::string LoadFallbackBalanceAsset(const std::string& key);
    [[nodiscard]] bool CanLoadBalanceAsset(std::string_view key);
    [[nodiscard]] bool HasDynamicTextAsset(const std::string& key) const {
        return m_dynamicAssets.contains(key);
    }
    // Takes downloaded balance texts. One that the game can't use is reported, and the built-in text
    // stays in use.
    void SetDynamicAssets(std::map<std::string, Bytes> files);
    [[nodiscard]] bool canUse(const std::string& key, const Bytes& downloaded);

    // Opens a popup, which the mode's camera shows. Returns null when it is open already.
    SceneObject* OpenPopup(std::string_view key, SceneObject* parent = nullptr);
    // Returns null when there is no such template.
    SceneObject* instantiate(std::string_view key, SceneObject* parent = nullptr);
    void ClosePopup(const std::string& name, SceneObject& popup) { popups().ClosePopup(name, popup); }
    void ClosePopupWithTemplateName(std::string_view key, SceneObject& popup) {
        popups().ClosePopup(instanceName(key), popup);
    }
    [[nodiscard]] bool IsOpenPopup(std::string_view name) { return popups().IsOpenPopup(name); }
    void DestroyAsset(SceneObject* object);
    void dropUnused() { m_store.dropUnused(); }  // drops what nobody uses any more, such as loading screens
    // Frees the memory of pictures that aren't drawn soon, until `wakePictures`. Called once the new screen
    // is shown.
    void restPictures();
    void wakePictures() { m_store.wakePictures(); }
    [[nodiscard]] static std::string instanceName(std::string_view key);  // "Quit(Clone)" of ".../popup/Quit"

    // The islands' packs.
    void Init();                       // reads which packs there are, and their address
    void deleteOutdatedBundleFiles();  // deletes downloaded packs with a wrong checksum
    // The missing packs of all islands up to this one.
    [[nodiscard]] std::vector<std::string> getMissingBundlesForIsland(int island) const;
    // The newest island up to `island` whose packs are here or can be fetched. Without a server no pack can
    // be fetched.
    [[nodiscard]] int newestReachableIsland(int island) const;
    // Fetches what later islands need, while the player is busy with a level.
    void checkIfNeedToDownloadNewContent();
    [[nodiscard]] const AssetBundlesConfig& AssetBundlesCfg() const { return m_config; }
    [[nodiscard]] AssetBundlesDownloader& GetDownloader() { return m_downloader; }
    // Opens the island's packs, and begins to read their large pictures.
    void LoadIslandBundlesFiles(int island);
    [[nodiscard]] bool awaitsPictures() const { return m_store.awaitsPictures(); }
    void UnloadIslandBundles();  // closes the island's packs, with all that was made from them
    [[nodiscard]] Asset<Template> LoadIslandDecorationAsset(std::string_view key) {
        return load<Template>(m_decorations, key, "Decoration asset {0} not found");
    }
    [[nodiscard]] Asset<Template> LoadIslandMetagameItemAsset(std::string_view key) {
        return load<Template>(m_items, key, "Metagame Item asset {0} not found");
    }
    // Whether a look has an entrance: a template with the look's file name and "_EA" behind it.
    [[nodiscard]] bool HasIslandMetagameItemEAAsset(std::string_view name) {
        const Pack* pack = opened(m_itemsEA);
        return pack && pack->has(entranceKey(name));
    }
    [[nodiscard]] Asset<Template> LoadIslandMatagameItemEAAsset(std::string_view name) {
        return load<Template>(m_itemsEA, entranceKey(name), "Metagame Item EA asset {0} not found");
    }
    // False for keys with "0_Null" in them, which stand for looks that show nothing, and for entrances.
    [[nodiscard]] static bool IsVisibleAsset(std::string_view key);

    ZipDataManager levels;
    ZipDataManager specialOffers;
    // The offers that this program can show and sell; none while they can't be read.
    [[nodiscard]] const std::vector<SpecialOffer>& specialOffersBalance();

    void OnReload();  // closes all packs and forgets the open popups; what is in use stays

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
    [[nodiscard]] Path getBundlePath(const std::string& file) const;  // empty when there is no such file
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
