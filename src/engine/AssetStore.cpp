#include "AssetStore.h"

#include "base/Faults.h"
#include "base/Log.h"
#include "clips/AnimationClip.h"
#include "render/Material.h"
#include "render/Sprite.h"
#include "scene/Template.h"
#include "sound/SoundClip.h"
#include "text/Font.h"
#include "text/Text.h"

#include <algorithm>

namespace {

// The number of assets that this thread has begun to make and not finished. There may be several, since a
// template needs a sprite, and the sprite its atlas.
thread_local int within = 0;

std::shared_ptr<AssetBase> makeSprite(Pack& pack, std::string_view key, AssetSource& others) {
    const auto entry = readRecord<SpriteEntry>(*pack.text(key), key);
    const Asset<Texture> atlas = others.load<Texture>(entry.atlas);
    if (!atlas) throw DataError(fmt::format("{}: its atlas '{}' is missing", key, entry.atlas));
    const auto& [x, y, width, height] = entry.area;
    const auto borders = [](const std::array<float, 4>& given) {
        return Borders{.left = given[0], .bottom = given[1], .right = given[2], .top = given[3]};
    };
    const glm::vec2 page(entry.page[0], entry.page[1]);
    const TextureArea area{glm::vec2(x, y) / page, glm::vec2(x + width, y + height) / page};
    Borders border = borders(entry.border);
    border.hollow = entry.hollow;
    const auto sprite = std::make_shared<Sprite>(atlas, area, entry.size, entry.pivot, border, entry.unit);
    sprite->setAround(borders(entry.around));
    std::vector<Sprite::Part> parts;
    for (const SpriteEntry::Piece& piece : entry.pieces)
        for (const auto& [left, low, wide, high] : piece.parts) {
            const glm::vec2 from(left, low), to = from + glm::vec2(wide, high), at(piece.at[0], piece.at[1]);
            parts.push_back({{from / glm::vec2(width, height), to / glm::vec2(width, height)},
                {(at + from) / page, (at + to) / page}});
        }
    if (!parts.empty()) sprite->setParts(parts);
    return sprite;
}

// Makes a font from an entry that lists typefaces of the same pack.
std::shared_ptr<AssetBase> makeFont(Pack& pack, std::string_view key, AssetSource&) {
    std::vector<std::shared_ptr<Typeface>> faces;
    for (const auto& face : readRecord<std::vector<std::string>>(*pack.text(key), key)) {
        std::optional<Bytes> content = pack.read(face);
        if (!content) throw DataError(fmt::format("{}: its typeface '{}' is missing", key, face));
        faces.push_back(Typeface::open(std::move(*content), face));
    }
    return std::make_shared<Font>(std::move(faces));
}

}  // namespace

AssetStore::AssetStore(const ComponentTypes& types, Worker* worker) : m_worker(worker) {
    teach<Template>("template", [&types](Pack& pack, std::string_view key, AssetSource& others) {
        return Template::read(parseJson(*pack.text(key), key), key, types, &others);
    });
    teach<Sprite>("sprite", makeSprite);
    teach<Texture>(
        "picture", [this](Pack& pack, std::string_view key, AssetSource&) { return makePicture(pack, key); });
    teach<Material>("material", [](Pack& pack, std::string_view key, AssetSource& others) {
        return Material::read(parseJson(*pack.text(key), key), key, &others);
    });
    teach<AnimationClip>("clip", [](Pack& pack, std::string_view key, AssetSource&) {
        return AnimationClip::read(parseJson(*pack.text(key), key), key);
    });
    teach<Font>("font", makeFont);
    teach<SoundClip>("sound",
        [](Pack& pack, std::string_view key, AssetSource&) { return SoundClip::read(*pack.read(key), key); });
}

std::shared_ptr<Pack> AssetStore::open(const Path& file) {
    try {
        return m_packs.emplace_back(Pack::open(file));
    } catch (const std::exception& error) {
        logError("{}", error.what());
        return nullptr;
    }
}

std::shared_ptr<Pack> AssetStore::open(Bytes content, std::string name) {
    try {
        const auto firstFile = std::ranges::find_if(m_packs, &Pack::isFile);
        return *m_packs.insert(firstFile, Pack::open(std::move(content), std::move(name)));
    } catch (const std::exception& error) {
        logError("{}", error.what());
        return nullptr;
    }
}

void AssetStore::close(const std::shared_ptr<Pack>& pack, bool withWhatWasMade) {
    if (const auto made = m_made.extract(pack.get()); made && withWhatWasMade)
        for (const auto& [key, thing] : made.mapped()) thing->unload();
    std::erase(m_packs, pack);
}

void AssetStore::dropUnused() {
    const auto isUnused = [](const auto& entry) { return entry.second.use_count() == 1; };
    // Goes through all assets until none is dropped any more: a dropped template frees its pictures, and
    // these free their atlas.
    for (bool dropped = true; dropped;) {
        dropped = false;
        for (auto& [pack, things] : m_made) dropped |= std::erase_if(things, isUnused) > 0;
    }
}

std::shared_ptr<Texture> AssetStore::makePicture(const Pack& pack, std::string_view key) {
    // The number of smaller copies that the picture gets, for when it is drawn smaller than it is. Pictures
    // under "picture/" fill the screen and need none. Those under "near/" are seen at half their size at
    // least, so one is enough.
    const int smallerLevels = key.starts_with("picture/") ? 0 : key.starts_with("near/") ? 1 : 3;
    const auto picture =
        std::make_shared<Texture>([pack = pack.shared_from_this(), key = std::string(key)](
                                      Bytes room) { return *pack->picture(key, std::move(room)); },
            Texture::Use{.smallerLevels = smallerLevels, .repeats = key.starts_with("tiled/")}, m_worker);
    m_pictures.push_back(picture);
    return picture;
}

void AssetStore::sendPicture() {
    for (const std::weak_ptr<Texture>& picture : m_pictures)
        if (const std::shared_ptr<Texture> held = picture.lock(); held && held->sendIfRead()) return;
}

bool AssetStore::awaitsPictures() const {
    return std::ranges::any_of(m_pictures, [](const std::weak_ptr<Texture>& picture) {
        const std::shared_ptr<Texture> held = picture.lock();
        return held && held->isComing();
    });
}

void AssetStore::watchPictures() {
    std::erase_if(m_pictures, [](const std::weak_ptr<Texture>& picture) { return picture.expired(); });
    for (const std::weak_ptr<Texture>& picture : m_pictures) picture.lock()->forgetDrawing();
}

bool AssetStore::restPicture() {
    const auto resting = std::ranges::find_if(m_pictures, [](const std::weak_ptr<Texture>& picture) {
        const std::shared_ptr<Texture> held = picture.lock();
        return held && held->rest();
    });
    if (resting != m_pictures.end()) m_resting.push_back(*resting);
    return resting != m_pictures.end();
}

void AssetStore::wakePictures() {
    for (const std::weak_ptr<Texture>& picture : std::exchange(m_resting, {}))
        if (const std::shared_ptr<Texture> held = picture.lock()) held->prepare();
}

bool AssetStore::has(std::string_view key) const {
    const std::string plain = plainKey(key);
    return std::ranges::any_of(m_packs, [&](const auto& pack) { return pack->has(plain); });
}

std::string AssetStore::plainKey(std::string_view key) {
    for (const std::string_view ending : {".prefab", ".png", ".mat"})
        if (key.ends_with(ending)) key.remove_suffix(ending.size());
    return replaceEach(key, "\\", "/");
}

std::shared_ptr<AssetBase> AssetStore::loadAsset(const std::type_info& type, std::string_view key) {
    const std::string plain = plainKey(key);
    const auto known = m_makers.find(type);
    bool found = false;
    for (std::size_t i = m_packs.size(); i-- > 0;) {
        if (std::shared_ptr<AssetBase> made = make(*m_packs[i], type, plain)) return made;
        found = found || (known != m_makers.end() && m_packs[i]->type(plain) == known->second.packType);
    }
    // If a pack has the key, the log already says why the asset can't be made.
    if (!found) logError("no open pack has the {} '{}'", typeName(type), key);
    return nullptr;
}

std::shared_ptr<AssetBase> AssetStore::make(Pack& pack, const std::type_info& type, std::string_view key) {
    const auto known = m_makers.find(type);
    if (known == m_makers.end() || pack.type(key) != known->second.packType) return nullptr;
    const std::string name(key);
    if (const auto made = m_made[&pack].find(name); made != m_made[&pack].end()) {
        if (!made->second) logError("{}: contains itself", key);
        return made->second;
    }
    constexpr int deepest = 100;
    m_made[&pack][name] = nullptr;  // null marks it as being made
    std::shared_ptr<AssetBase> thing;
    ++within;
    try {
        if (within > deepest) throw DataError(fmt::format("{}: lies within {} others", key, deepest));
        thing = known->second.maker(pack, key, *this);
        thing->setKey(name);
    } catch (const std::exception& error) {
        logError("{}", error.what());
    }
    --within;
    if (thing)
        m_made[&pack][name] = thing;
    else
        m_made[&pack].erase(name);
    return thing;
}
