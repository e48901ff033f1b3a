#pragma once

#include "packs/Pack.h"
#include "scene/Asset.h"
#include "scene/ComponentType.h"

#include <functional>
#include <typeindex>

class Texture;
class Worker;

// Makes the things in the open packs when they are first asked for, and shares them from then on.
// What a thing names by key, as a template does its pictures, may lie in any open pack.
class AssetStore : public AssetSource {
public:
    // Pictures are read on the worker where there is one.
    explicit AssetStore(const ComponentTypes& types, Worker* worker = nullptr);

    // Null, and a line in the log, when the file is missing or no pack.
    std::shared_ptr<Pack> open(const Path& file);
    // A pack in memory came from elsewhere. It may bring things that this program has too, perhaps
    // in another version, so only what no file has is taken from there.
    std::shared_ptr<Pack> open(Bytes content, std::string name);
    // Things made from the pack live on with their users, or are unloaded with it: then every
    // holder reads none.
    void close(const std::shared_ptr<Pack>& pack, bool withWhatWasMade);
    void dropUnused();  // drops what nobody holds any more; it is made again when somebody asks

    // Pictures go to the graphics card when they are first drawn, and rest while others need the room.
    void sendPicture();  // sends one that has been read: each may cost a good part of a frame
    [[nodiscard]] bool awaitsPictures() const;
    void watchPictures();  // notes from here on which ones are drawn
    bool restPicture();    // lets one rest that hasn't been drawn since; false: there is none
    void wakePictures();   // brings back those that rest, since they are soon to be seen again

    [[nodiscard]] bool has(std::string_view key) const;  // whether any open pack has it

    // Loads from this pack alone. None, without a line in the log, when it has no such key.
    template <class T>
    Asset<T> loadFrom(Pack& pack, std::string_view key) {
        return std::dynamic_pointer_cast<T>(make(pack, typeid(T), key));
    }

    // A kind of asset is made from the pack entries of one type.
    using Maker =
        std::function<std::shared_ptr<AssetBase>(Pack& pack, std::string_view key, AssetSource& others)>;
    template <class T>
    void teach(std::string packType, Maker maker) {
        m_makers[typeid(T)] = {std::move(packType), std::move(maker)};
    }

    // The key without a file's ending and with plain slashes. Templates, pictures and materials are
    // asked for in both ways.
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

// A sprite as packs hold it: a rectangle of an atlas, in its points from the lower left corner.
struct SpriteEntry {
    std::string atlas;
    std::array<float, 2> page{};  // size of the atlas
    std::array<float, 4> area{};  // x, y, width, height
    glm::vec2 size{0, 0};         // the drawing's size in its own units
    glm::vec2 pivot{0.5f, 0.5f};
    std::array<float, 4> border{};  // left, bottom, right, top
    bool hollow = false;            // clear between the borders
    std::array<float, 4> around{};  // room for outline and shadow, in the same order
    // The parts of the picture that aren't clear; none: all of it is filled. Its pieces may lie
    // anywhere on the page.
    struct Piece {
        std::array<float, 2> at{};                // where the lower left corner of the whole picture would be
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
