#pragma once

#include "base/Ref.h"
#include "data/Record.h"

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

// Something made from content and shared: a template, a sprite, a font, a clip, a sound.
class AssetBase {
public:
    virtual ~AssetBase() = default;
    [[nodiscard]] const std::string& key() const { return m_key; }
    [[nodiscard]] bool unloaded() const { return m_unloaded; }

    // Called when the asset's pack is unloaded together with all that was made from it. Every Asset that
    // holds this one is then empty.
    virtual void unload() { m_unloaded = true; }
    void setKey(std::string key) { m_key = std::move(key); }

private:
    std::string m_key;
    bool m_unloaded = false;
};

// Holds an asset. Reads as none when it is empty, or when the asset was unloaded with its pack.
template <class T>
class Asset {
public:
    Asset() = default;
    Asset(std::nullptr_t) {}
    Asset(std::shared_ptr<T> thing) : m_thing(std::move(thing)) {}
    [[nodiscard]] T* get() const { return m_thing && !m_thing->unloaded() ? m_thing.get() : nullptr; }
    explicit operator bool() const { return get() != nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    // A pointer that keeps the asset even beyond the end of its pack, as for a sound that still plays.
    [[nodiscard]] std::shared_ptr<T> shared() const { return get() ? m_thing : nullptr; }
    friend bool operator==(const Asset& a, const Asset& b) { return a.get() == b.get(); }

private:
    std::shared_ptr<T> m_thing;
};

// Loads assets by key. `load` gives none, with a line in the log, when the key is unknown or its
// content broken.
class AssetSource {
public:
    virtual ~AssetSource() = default;
    template <class T>
    Asset<T> load(std::string_view key) {
        return std::dynamic_pointer_cast<T>(loadAsset(typeid(T), key));
    }

protected:
    virtual std::shared_ptr<AssetBase> loadAsset(const std::type_info& type, std::string_view key) = 0;
};
