#pragma once

#include <cstdint>
#include <functional>
#include <type_traits>
#include <utility>

// Tells whether an object still lives. Cheap to copy; main thread only.
class LifeToken {
public:
    LifeToken() = default;
    LifeToken(const LifeToken& other) : m_life(other.m_life) { hold(); }
    LifeToken(LifeToken&& other) noexcept : m_life(std::exchange(other.m_life, nullptr)) {}
    LifeToken& operator=(LifeToken other) noexcept {
        std::swap(m_life, other.m_life);
        return *this;
    }
    ~LifeToken() { release(); }

    // An empty token belongs to no object: it is neither alive nor gone.
    [[nodiscard]] bool alive() const { return m_life && m_life->alive; }
    [[nodiscard]] bool gone() const { return m_life && !m_life->alive; }
    friend bool operator==(const LifeToken&, const LifeToken&) = default;

private:
    friend class Tracked;
    struct Life {
        std::uint32_t holders;
        bool alive;
    };
    explicit LifeToken(Life* life) : m_life(life) { hold(); }
    void hold() const {
        if (m_life) ++m_life->holders;
    }
    void release() {
        if (m_life && --m_life->holders == 0) delete m_life;
        m_life = nullptr;
    }
    Life* m_life = nullptr;
};

// Base of everything that others remember by Ref, and of every owner of event handlers and tweens.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {}  // references to the original don't lead to its copy
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked() { endLife(); }

    [[nodiscard]] LifeToken lifeToken() const {
        if (!m_token.m_life) m_token = LifeToken(new LifeToken::Life{0, true});
        return m_token;
    }

protected:
    // Lets every reference to this object read as none. A destructor that calls other code does this first.
    void endLife() {
        if (m_token.m_life) m_token.m_life->alive = false;
    }

private:
    mutable LifeToken m_token;
};

// Remembers a thing without owning it: a weak reference, which reads as none once the thing is gone.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* thing) : m_thing(thing), m_life(thing ? thing->lifeToken() : LifeToken()) {}
    Ref(T& thing) : Ref(&thing) {}
    template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other)
        : m_thing(other.get()), m_life(other.m_life) {}

    [[nodiscard]] T* get() const { return m_life.alive() ? m_thing : nullptr; }
    explicit operator bool() const { return m_life.alive(); }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }

private:
    template <class U>
    friend class Ref;
    T* m_thing = nullptr;
    LifeToken m_life;
};

template <class T>
struct std::hash<Ref<T>> {
    std::size_t operator()(const Ref<T>& ref) const { return std::hash<T*>()(ref.get()); }
};
