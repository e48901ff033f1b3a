#include "friends/FriendPictures.h"

#include "Engine.h"

// A picture that was still coming when the last game ended is fetched again.
void FriendPictures::begin(Heart&) {
    m_coming.reset();
    fetchNext();
}

Asset<Sprite> FriendPictures::find(const std::string& address) {
    constexpr std::size_t mostInSight = 24;
    if (address.empty()) return nullptr;
    if (const auto found = m_cachedSprites.find(address); found != m_cachedSprites.end())
        return found->second;
    if (std::ranges::count(m_wanted, address) > 0) return nullptr;
    m_wanted.push_back(address);
    if (m_wanted.size() > mostInSight) m_wanted.pop_front();  // its row was scrolled out of sight long ago
    fetchNext();
    return nullptr;
}

void FriendPictures::fetchNext() {
    constexpr std::size_t largest = 1 << 20;
    if (m_coming || m_wanted.empty()) return;
    const std::string address = m_wanted.front();
    m_coming = m_program.engine.web.send({.url = address, .largestReply = largest});
    m_coming->ended.connect(*this, [this, address](const WebCall& call) {
        const auto texture = call.ok() ? textureFromOutside(call.body(), address) : nullptr;
        m_cachedSprites[address] = texture ? Sprite::ofWhole(texture) : nullptr;
        std::erase(m_wanted, address);
        m_coming.reset();
        fetchNext();
        OnArrive();
    });
}
