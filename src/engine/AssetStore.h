#pragma once

#include "packs/Pack.h"
#include "scene/Asset.h"
#include "scene/ComponentType.h"

#include <functional>
#include <typeindex>

class Texture;
class Worker;

// Makes assets from the open packs when they are first asked for, and shares them from then on. An
// asset may name others by key, as a template names its pictures: they may lie in any open pack.
class AssetStore : public AssetSource {
public:
    // With a worker, pictures are read on its thread.
    explicit AssetStore(const ComponentTypes& types, Worker* worker = nullptr);

    // Opens a pack file. Null, and a line in the log, when the file is missing or no pack.
    std::shared_ptr<Pack> open(const Path& file);
    // Opens a pack that was fetched into memory. An asset that is also in a pack file is still taken from
    // that file, since the fetched pack may hold another version of it.
    std::shared_ptr<Pack> open(Bytes content, std::string name);
    // Closes a pack. Assets that were made from it stay usable as long as somebody holds them. With
    // `withWhatWasMade` they are unloaded, too, and every Asset that holds one is then empty.
    void close(const std::shared_ptr<Pack>& pack, bool withWhatWasMade);
    void dropUnused();  // drops assets that nobody holds; they are made again when somebody asks

    // Pictures are sent to the graphics card when they are first drawn. A picture can rest while others need
    // the card's memory.
    void sendPicture();  // sends one picture that has been read: each may cost a good part of a frame
    [[nodiscard]] bool awaitsPictures() const;
    void watchPictures();  // from now on, notes which pictures are drawn
    // Lets one picture rest that hasn't been drawn since `watchPictures`. False when there is none.
    bool restPicture();
    void wakePictures();  // reads resting pictures again, since they are soon to be seen

    [[nodiscard]] bool has(std::string_view key) const;  // whether any open pack has it

    // Loads an asset from this pack alone. If the pack has no such key, it returns none and logs nothing.
    template <class T>
    Asset<T> loadFrom(Pack& pack, std::string_view key) {
        return std::dynamic_pointer_cast<T>(make(pack, typeid(T), key));
    }

    // `maker` makes assets of this kind from pack entries of the type `packType`.
    using Maker =
        std::function<std::shared_ptr<AssetBase>(Pack& pack, std::string_view key, AssetSource& others)>;
    template <class T>
    void teach(std::string packType, Maker maker) {
        m_makers[typeid(T)] = {std::move(packType), std::move(maker)};
    }

    // Returns the key as packs write it: without a file's ending, and with plain slashes. Some files name
    // templates, pictures and materials in another way.
    static std::string plainKey(std::string_view key);

protected:
    std::shared_ptr<AssetBase> loadAsset(const std::type_info& type, std::string_view key) override;

private:
    struct Known {
        std::string packType;
        Maker maker;
    };
    std::shared_ptr<AssetBase> make(Pack& pack, const std::type_info& type, std::string_view key);
    std::shared_ptr<Texture> makePicture(const Pack& pack, std::string_view key);

    std::unordered_map<std::type_index, Known> m_makers;
    std::vector<std::shared_ptr<Pack>> m_packs;  // the last one is asked first
    std::unordered_map<const Pack*, std::unordered_map<std::string, std::shared_ptr<AssetBase>>> m_made;
    Worker* m_worker;
    std::vector<std::weak_ptr<Texture>> m_pictures, m_resting;
};

// A sprite as packs hold it: a rectangle of an atlas. Lengths are in the atlas's points, counted from its
// lower left corner.
struct SpriteEntry {
    std::string atlas;
    std::array<float, 2> page{};  // size of the atlas
    std::array<float, 4> area{};  // x, y, width, height
    glm::vec2 size{0, 0};         // the drawing's size in its own units
    glm::vec2 pivot{0.5f, 0.5f};
    std::array<float, 4> border{};  // left, bottom, right, top
    bool hollow = false;            // clear between the borders
    std::array<float, 4> around{};  // room for outline and shadow: left, bottom, right, top
    // Pictures can be cut into pieces, so that their clear parts take no room on the page. Each piece may lie
    // anywhere on the page. Without pieces the whole picture is drawn.
    struct Piece {
        // The distance from a place in the picture to the same place on the page.
        std::array<float, 2> at{};
        std::vector<std::array<float, 4>> parts;  // in the picture: x, y, width, height
        RECORD(Piece, at, parts)
    };
    std::vector<Piece> pieces;
    float unit = 100;  // drawing units in a unit of the world
    static constexpr auto record() {
        constexpr std::array<float, 4> none{};
        return fields(field(&SpriteEntry::atlas, "atlas"), field(&SpriteEntry::page, "page"),
            field(&SpriteEntry::area, "area"), field(&SpriteEntry::size, "size"),
            field(&SpriteEntry::pivot, "pivot", glm::vec2(0.5f)), field(&SpriteEntry::border, "border", none),
            field(&SpriteEntry::hollow, "hollow", false), field(&SpriteEntry::around, "around", none),
            field(&SpriteEntry::pieces, "pieces"), field(&SpriteEntry::unit, "unit", 100.f));
    }
};
