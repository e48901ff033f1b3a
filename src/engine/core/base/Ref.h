#pragma once

#include <cstdint>
#include <functional>
#include <type_traits>
#include <utility>

// Tells whether something still lives, to anybody who remembers it. Cheap to copy; main thread only.
class LifeToken {
public:
    LifeToken() = default;
    LifeToken(const LifeToken& other) : life_(other.life_) { hold(); }
    LifeToken(LifeToken&& other) noexcept : life_(std::exchange(other.life_, nullptr)) {}
    LifeToken& operator=(LifeToken other) noexcept { return std::swap(life_, other.life_), *this; }
    ~LifeToken() { release(); }

    // A token that was never given by anybody belongs to nobody: it is neither alive nor gone.
    [[nodiscard]] bool alive() const { return life_ && life_->alive; }
    [[nodiscard]] bool gone() const { return life_ && !life_->alive; }
    friend bool operator==(const LifeToken&, const LifeToken&) = default;

private:
    friend class Tracked;
    struct Life {
        std::uint32_t holders;
        bool alive;
    };
    explicit LifeToken(Life* life) : life_(life) { hold(); }
    void hold() const {
        if (life_) ++life_->holders;
    }
    void release() {
        if (life_ && --life_->holders == 0) delete life_;
        life_ = nullptr;
    }
    Life* life_ = nullptr;
};

// Base of everything that others remember by Ref, and of every owner of event handlers and tweens.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {}  // a copy is a thing of its own
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked() { endLife(); }

    [[nodiscard]] LifeToken lifeToken() const {
        if (!token_.life_) token_ = LifeToken(new LifeToken::Life{0, true});
        return token_;
    }

protected:
    // From now on every reference reads as none. A destructor that calls out does this first.
    void endLife() {
        if (token_.life_) token_.life_->alive = false;
    }

private:
    mutable LifeToken token_;
};

// How anything is remembered: reads as none once the thing is gone.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* thing) : thing_(thing), life_(thing ? thing->lifeToken() : LifeToken()) {}
    Ref(T& thing) : Ref(&thing) {}
    template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other)
        : thing_(other.get()), life_(other.life_) {}

    [[nodiscard]] T* get() const { return life_.alive() ? thing_ : nullptr; }
    explicit operator bool() const { return life_.alive(); }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }

private:
    template <class U>
    friend class Ref;
    T* thing_ = nullptr;
    LifeToken life_;
};

template <class T>
struct std::hash<Ref<T>> {
    std::size_t operator()(const Ref<T>& ref) const { return std::hash<T*>()(ref.get()); }
};
