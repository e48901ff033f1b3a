/*
 * Finds templates, pictures and texts by key in packs that are mostly opened on first use, and
 * decides which islands' packs to fetch. A request goes through `opened`, which fills the bundle
 * from the shipped or writable folder, or from the offers' zip, and then to the asset store.
 * Downloaded balance texts must pass a comparison with the built-in ones before they replace them.
 * Init has to run before the functions that choose downloads, since these judge by m_config.
 * Downloading and the resting of pictures are routines that go on over many frames.
 */
#include "content/AssetManager.h"

#include "base/FreeMemory.h"
#include "base/Log.h"
#include "content/BalanceFaults.h"
#include "content/CanvasSetup.h"
#include "content/FailedPacks.h"
#include "content/Islands.h"
#include "content/ShownPopups.h"
#include "content/SpecialOfferText.h"
#include "data/Digest.h"
#include "data/Json.h"
#include "text/Text.h"
#include "time/Worker.h"

#include <array>

namespace {
constexpr std::string_view ASSET_BUNDLES_CFG = "AssetBundlesCfg";
// Pictures with this character in their keys aren't read with their island, but when something shows them.
// See `byTime` in content/packs.json.
constexpr char seenLater = '~';

// Whether a downloaded text may replace the built-in one: values that both have must be of the same kind.
bool hasFormOf(const Json& known, const Json& fresh) {
    // Null on either side fits everything. `balanceInPlaceOf` relies on this: it passes "null" as
    // the known text when there is no built-in one.
    if (known.is_null() || fresh.is_null()) return true;
    // The JSON library has separate types for whole, unsigned and floating numbers. Without this
    // line, 1.5 in place of 1 would be refused by the comparison of types below.
    if (known.is_number() && fresh.is_number()) return true;
    if (known.type() != fresh.type()) return false;
    // The first known element is the pattern for all fresh ones: with [1, 2] known, [3, 4, 5] fits
    // and [3, "a"] doesn't. An empty known array has no pattern and accepts any elements.
    if (known.is_array())
        return known.empty() ||
               std::ranges::all_of(fresh, [&](const Json& each) { return hasFormOf(known.front(), each); });
    if (known.is_object())
        for (const auto& member : fresh.items())
            if (known.contains(member.key()) && !hasFormOf(known[member.key()], member.value())) return false;
    return true;
}

// The text to use once `fresh` has been downloaded in place of `known`. `fresh` may be older than this
// program: members that it lacks are taken from `known`. Throws DataError when the game can't use it.
std::string inPlaceOf(std::string_view known, std::string_view fresh) {
    const Json old = parseJson(known, "built-in balance");
    Json now = parseJson(fresh, "downloaded balance");
    if (!hasFormOf(old, now)) throw DataError("downloaded balance: hasn't the form of the built-in one");
    if (!old.is_object() || !now.is_object()) return std::string(fresh);
    const std::size_t said = now.size();
    // Fills in the top level only. If {"a": 1, "b": {"c": 2}} is known and {"b": {}} is fresh, "a"
    // is added, but "b" stays empty.
    for (const auto& member : old.items())
        if (!now.contains(member.key())) now[member.key()] = member.value();
    // Members were only ever added, so an equal count means that nothing changed, and the
    // downloaded text is returned character for character instead of being written anew.
    return now.size() == said ? std::string(fresh) : now.dump();
}

// Makes each template on trial and stops at the first that fails. The pack is then closed together
// with what was made from it, so that the trial leaves nothing behind in the store.
bool canBeMade(AssetStore& store, Bytes content) {
    const std::shared_ptr<Pack> pack = store.open(std::move(content), "special_offers.uab");
    if (!pack) return false;
    const bool sound = std::ranges::all_of(pack->keys(), [&](std::string_view key) {
        return pack->type(key) != "template" || store.loadFrom<Template>(*pack, key);
    });
    store.close(pack, true);
    return sound;
}

// Adds a check that all templates of the offers can be made. Otherwise a faulty template would be noticed
// only when its offer is due.
ZipDataManager::Settings offersThat(std::function<bool(Bytes)> areSound) {
    ZipDataManager::Settings settings = specialOfferZip();
    // The old check is copied into the new function before the assignment replaces it. It also
    // runs first, so the pack is only read from a zip that has passed it; `value()` would throw if
    // the entry were missing.
    settings.VerifiyFunc = [isComplete = settings.VerifiyFunc, areSound = std::move(areSound)](
                               const Zip& zip) {
        return isComplete(zip) && areSound(zip.read("special_offers.uab").value());
    };
    return settings;
}

}  // namespace

// The offers' check uses m_common and m_store, which are constructed after specialOffers, so it
// mustn't be called before the constructor is through. `services` is moved from only in the last
// initializer, after the other members have taken theirs.
AssetManager::AssetManager(Scene& scene, ContentServices services, const ComponentTypes& types)
    : levels(services, levelsZip()),
      specialOffers(services, offersThat([this](Bytes pack) {
          opened(m_common);  // the offers' templates use pictures of this pack
          return canBeMade(m_store, std::move(pack));
      })),
      m_scene(scene),
      m_services(services),
      m_store(types, services.worker),
      m_downloader(std::move(services)) {
    scene.BeforeDrawing.connect(*this, [this] { m_store.sendPicture(); });
}

// The shipped folder is searched first, so a shipped pack wins over a downloaded one of the same
// name.
Path AssetManager::getBundlePath(const std::string& file) const {
    for (const Path& folder : {m_services.shipped, m_services.writable})
        if (isThere(folder / file)) return folder / file;
    return {};
}

// Returns null when the pack can't be had, and doesn't remember the failure: the next request
// tries again, so a pack that was downloaded meanwhile is found. The island bundles have no file
// name until LoadIslandBundlesFiles gives them one, and count as missing until then.
Pack* AssetManager::opened(Bundle& bundle) {
    if (bundle.pack || bundle.file.empty()) return bundle.pack.get();
    if (&bundle == &m_specialOffer) {
        if (std::optional<Bytes> content = specialOffers.TryGetFileStreamBufferFromZip(bundle.file))
            bundle.pack = m_store.open(std::move(*content), bundle.file);
    } else if (const Path path = getBundlePath(bundle.file); !path.empty()) {
        bundle.pack = m_store.open(path);
    }
    return bundle.pack.get();
}

// Empties the bundle but keeps its file name, so the next request opens the pack again.
void AssetManager::close(Bundle& bundle, bool withWhatWasMade) {
    if (const std::shared_ptr<Pack> pack = std::exchange(bundle.pack, nullptr))
        m_store.close(pack, withWhatWasMade);
}

void AssetManager::report(std::string_view message, std::string_view key) const {
    const std::string text = fillText(message, std::string(key));
    logError("{}", text);
    m_services.crashes.reportException(text);
}

bool AssetManager::IsVisibleAsset(std::string_view key) {
    return key.find("0_Null") == std::string_view::npos && !AssetStore::plainKey(key).ends_with("_EA");
}

bool AssetManager::SpecialOfferAssetBundleContains(std::string_view key) {
    const Pack* pack = opened(m_specialOffer);
    return pack && pack->has(AssetStore::plainKey(key));
}

bool AssetManager::CanLoadBalanceAsset(std::string_view key) {
    const Pack* pack = opened(m_balance);
    return pack && pack->has(key);
}

// Throws DataError when the game can't use the downloaded text.
std::string AssetManager::balanceInPlaceOf(const std::string& key, std::string_view downloaded) {
    if (!key.ends_with(".json")) return std::string(downloaded);
    // CanLoadBalanceAsset has to come first, because it opens the pack that `m_balance.pack` then
    // points to.
    std::string text = inPlaceOf(CanLoadBalanceAsset(key) ? *m_balance.pack->text(key) : "null", downloaded);
    std::vector<std::string> faults = balanceFaults(key, text);
    // The scene's judge is optional and is asked only if the general check found no fault.
    if (const auto& judge = m_scene.shared<BalanceJudge>(); faults.empty() && judge.faults)
        faults = judge.faults(key, text);
    if (!faults.empty()) throw DataError("downloaded balance: " + faults.front());
    return text;
}

bool AssetManager::canUse(const std::string& key, const Bytes& downloaded) {
    try {
        (void)balanceInPlaceOf(key, textOf(downloaded));
        return true;
    } catch (const DataError& error) {
        logWarning("{}", error.what());
        return false;
    }
}

// Replaces the whole set: a key that isn't among `files` goes back to its built-in text. One
// refused text doesn't stop the others.
void AssetManager::SetDynamicAssets(std::map<std::string, Bytes> files) {
    m_dynamicAssets.clear();
    for (const auto& [key, downloaded] : files) {
        try {
            const std::string text = balanceInPlaceOf(key, textOf(downloaded));
            // The entry is created only after the check has passed. A refused text leaves none,
            // and so GetDynamicTextAsset falls back to the built-in one.
            m_dynamicAssets[key].assign(text.begin(), text.end());
        } catch (const DataError& error) {
            logWarning("{}", error.what());
            report("Downloaded balance {0} can't be used, the built-in one holds", key);
        }
    }
}

std::string AssetManager::GetDynamicTextAsset(const std::string& key) {
    const auto downloaded = m_dynamicAssets.find(key);
    return downloaded == m_dynamicAssets.end() ? LoadFallbackBalanceAsset(key)
                                               : std::string(textOf(downloaded->second));
}

// Reads and filters the offers once, and tries again on the next call if they couldn't be read.
// The returned list is gone after OnReload, so don't keep the reference across it.
const std::vector<SpecialOffer>& AssetManager::specialOffersBalance() {
    if (!m_specialOffersBalance) {
        const auto text = specialOffers.TryGetTextAssetFromZip("SpecialOffers_SpecialOffers.json");
        if (text) m_specialOffersBalance = offersFrom(*text);
        if (m_specialOffersBalance)
            std::erase_if(m_specialOffersBalance->SpecialOffers, [this](const SpecialOffer& offer) {
                const std::string fault =
                    offerFault(offer, [this](std::string_view key) { return hasTemplate(key); });
                if (!fault.empty()) logWarning("offer {}: {}", offer.backOfficeID, fault);
                return !fault.empty();
            });
    }
    static const std::vector<SpecialOffer> none;
    return m_specialOffersBalance ? m_specialOffersBalance->SpecialOffers : none;
}

std::string AssetManager::LoadFallbackBalanceAsset(const std::string& key) {
    if (CanLoadBalanceAsset(key)) return *m_balance.pack->text(key);
    report("Fallback Balance asset {0} not found", key);
    return {};
}

// A key without a slash is kept whole, since `npos + 1` wraps around to 0.
std::string AssetManager::instanceName(std::string_view key) {
    const std::string plain = AssetStore::plainKey(key);
    return plain.substr(plain.rfind('/') + 1) + "(Clone)";
}

// Whether a template belongs to the pack of the special offers.
static bool isOffered(std::string_view key) { return key.starts_with("Assets/Bundles/specialOffers/"); }

// Must choose the pack by the same test as `instantiate`, or offers would be judged by the wrong
// pack.
bool AssetManager::hasTemplate(std::string_view key) {
    const Pack* pack = opened(isOffered(key) ? m_specialOffer : m_common);
    return pack && pack->has(AssetStore::plainKey(key));
}

SceneObject* AssetManager::instantiate(std::string_view key, SceneObject* parent) {
    const Asset<Template> found = isOffered(key) ? LoadSpecialOfferAsset(key) : LoadCommonAsset(key);
    return found ? &m_scene.instantiate(*found, parent) : nullptr;
}

// The name is noted only once the popup exists, so a failed attempt doesn't block a later one.
// Null therefore means either already open or not found.
SceneObject* AssetManager::OpenPopup(std::string_view key, SceneObject* parent) {
    const std::string name = instanceName(key);
    if (popups().IsOpenPopup(name)) return nullptr;
    SceneObject* popup = instantiate(key, parent);
    if (!popup) return nullptr;
    SetCanvasProperties(*popup);
    popups().add(name);
    m_scene.shared<ShownPopups>().OnShown(key);
    return popup;
}

void AssetManager::DestroyAsset(SceneObject* object) {
    if (object) object->destroy();
}

void AssetManager::Init() {
    const std::optional<std::string> text = readResource(ASSET_BUNDLES_CFG);
    if (!text) return logError("<AssetBundles> Missing: AssetBundlesCfg");
    try {
        m_config = readRecord<AssetBundlesConfig>(*text, ASSET_BUNDLES_CFG);
    } catch (const DataError& error) {
        logError("{}", error.what());
    }
}

void AssetManager::deleteOutdatedBundleFiles() {
    for (const std::string& name : m_config.DownloadBundles) {
        // Looks only in the writable folder, so shipped packs are never deleted. A pack that
        // hasn't been downloaded yet is passed over.
        const std::optional<Bytes> file = readFile(m_services.writable / name);
        if (file && crc32(*file) != m_config.crcOf(name)) removeAll(m_services.writable / name);
    }
}

std::vector<std::string> AssetManager::getMissingBundlesForIsland(int island) const {
    std::vector<std::string> missing;
    // The empty list returned here looks the same as nothing missing, so callers have to keep the
    // number within islandCount.
    if (island > islandCount) {
        logError("Invalid island number");
        return missing;
    }
    for (int each = 1; each <= island; ++each)
        for (const std::string& name : islandBundles(each))
            if (getBundlePath(name).empty()) missing.push_back(name);
    return missing;
}

void AssetManager::checkIfNeedToDownloadNewContent() {
    if (!m_downloader.hasServer(m_config) || !m_services.online() || m_downloader.IsBusy()) return;
    const FailedPacks failed(m_services);
    const auto isHeldBack = [&](const std::string& name) {
        return !m_config.crcOf(name) || failed.contains(m_config.RootFolder + name);
    };
    // Leaves out islands with a pack that can't be fetched now: an island is of use only with all its packs.
    int island = islandCount;
    while (std::ranges::any_of(getMissingBundlesForIsland(island), isHeldBack)) --island;
    // The search above takes in all earlier islands too. If only a pack of island 4 is held back,
    // it goes from 5 to 4 to 3, and the packs of islands 1 to 3 are fetched. At 0 the list is
    // empty, which ends the search.
    const std::vector<std::string> missing = getMissingBundlesForIsland(island);
    if (missing.empty() || !failed.save()) return;
    m_downloader.Start(m_config, missing);
    m_services.routines.start(updateDownloader(), this);
}

void AssetManager::restPictures() { m_services.routines.start(restUnseenPictures(), this); }

Routine AssetManager::restUnseenPictures() {
    m_store.watchPictures();
    // Watching begins before this pause, so that pictures drawn during it can be told from those
    // that may rest.
    co_await seconds(1);
    while (m_store.restPicture()) co_await nextFrame();  // one a frame, since each picture may take a while
    if (!m_services.worker) co_return;
    // The task captures nothing, so it doesn't depend on this object while it runs on the worker.
    m_services.worker->start([] {
        Texture::dropSpareRoom();
        returnFreePieces();
    });
}

Routine AssetManager::updateDownloader() {
    while (m_downloader.IsBusy()) {
        m_downloader.Update();
        co_await nextFrame();
    }
    logInfo("Download content completed!! result = {}", !m_downloader.Error());
}

int AssetManager::newestReachableIsland(int island) const {
    const bool hasServer = m_downloader.hasServer(m_config);
    const auto isNowhere = [&](const std::string& name) { return !hasServer || !m_config.crcOf(name); };
    // An island beyond the last becomes the last: 9 turns into 5. The search below stops at 1,
    // which is returned even if its packs are missing.
    island = std::clamp(island, 1, islandCount);
    while (island > 1 && std::ranges::any_of(getMissingBundlesForIsland(island), isNowhere)) --island;
    return island;
}

// Opens the island's packs and begins to read its pictures, except those that aren't always seen, such as
// looks that the player didn't choose. These are read when something shows them.
void AssetManager::LoadIslandBundlesFiles(int island) {
    const std::array<std::string, 3> names = islandBundles(island);
    Bundle* bundles[] = {&m_decorations, &m_items, &m_itemsEA};
    for (std::size_t i = 0; i < names.size(); ++i) {
        // Passes false, unlike UnloadIslandBundles, so what was made from the former packs isn't
        // dropped with them.
        close(*bundles[i], false);
        bundles[i]->file = names[i];
        opened(*bundles[i]);
    }
    m_islandPictures.clear();
    const Pack* pack = opened(m_decorations);
    if (!pack) return;
    for (const std::string_view key : pack->keys())
        if (pack->type(key) == "picture" && key.find(seenLater) == key.npos)
            m_islandPictures.push_back(load<Texture>(m_decorations, key, "Island picture {0} not found"));
    for (const Asset<Texture>& picture : m_islandPictures)
        if (picture) picture->prepare();
}

void AssetManager::UnloadIslandBundles() {
    // Gives up the manager's own hold on the pictures before the packs are closed with all that
    // was made from them.
    m_islandPictures.clear();
    for (Bundle* bundle : {&m_decorations, &m_items, &m_itemsEA}) close(*bundle, true);
}

// The bundles keep their file names, so each pack is opened afresh on the next request, the
// island's packs included. Downloaded balance texts stay in use.
void AssetManager::OnReload() {
    popups().ClearOpenPopups();
    m_specialOffersBalance.reset();
    specialOffers.useNewest();
    for (Bundle* bundle :
        {&m_common, &m_balance, &m_reloadableMeta, &m_specialOffer, &m_decorations, &m_items, &m_itemsEA})
        close(*bundle, false);
}
