/*
 * Halves pictures on the processor and pairs a whole texture with a coarse one, a quarter as wide
 * and high. The constructor wraps the reader so that each picture it yields is halved twice, and
 * enters the object in a table under the address of `whole`. The lookups go through that table, so
 * an object must stay where it is until its destructor takes it out.
 */
#include "render/Coarse.h"

#include <algorithm>
#include <cstring>
#include <unordered_map>

namespace {

std::unordered_map<const Texture*, Coarse*> all;

}  // namespace

Picture halved(const Picture& from) {
    Picture half{std::max(from.width / 2, 1), std::max(from.height / 2, 1), {}};
    half.rgba.resize(static_cast<std::size_t>(half.width) * static_cast<std::size_t>(half.height) * 4);
    const std::size_t row = static_cast<std::size_t>(from.width) * 4;
    // A side of one point has no neighbour, so the step is 0 and the same point counts twice. An
    // odd last column or row is dropped: 5 points become 2.
    const std::size_t right = from.width > 1 ? 4 : 0, below = from.height > 1 ? row : 0;
    std::uint8_t* to = half.rgba.data();
    for (int y = 0; y < half.height; ++y) {
        const std::uint8_t* at = from.rgba.data() + static_cast<std::size_t>(y) * 2 * row;
        for (int x = 0; x < half.width; ++x, at += 8, to += 4) {
            // Two of the four parts each, and half for rounding.
            std::uint32_t even = 0x00020002, odd = 0x00020002;
            // Two bytes are added at once, each in 16 bits. The most is 4 * 255 + 2 = 1022, so
            // nothing spills over.
            for (const std::uint8_t* point : {at, at + right, at + below, at + below + right}) {
                std::uint32_t parts;
                std::memcpy(&parts, point, 4);
                even += parts & 0x00FF00FF;
                odd += parts >> 8 & 0x00FF00FF;
            }
            // For 10, 11, 12 and 14 the sum with rounding is 49, which gives 12.
            const std::uint32_t parts = (even >> 2 & 0x00FF00FF) | (odd >> 2 & 0x00FF00FF) << 8;
            std::memcpy(to, &parts, 4);
        }
    }
    return half;
}

Coarse::Coarse(Texture::Read read, Texture::Use use, Worker* worker)
    : whole(read, use, worker),
      m_coarse([read](Bytes room) { return halved(halved(read(std::move(room)))); }, use, worker) {
    all[&whole] = this;
}

Coarse::~Coarse() { all.erase(&whole); }

Coarse* Coarse::of(const Texture& whole) {
    const auto found = all.find(&whole);
    return found == all.end() ? nullptr : found->second;
}

Texture* Coarse::standInFor(const Texture& whole) {
    Coarse* const found = of(whole);
    return found && found->m_there ? &found->m_coarse : nullptr;
}

bool Coarse::prepare() {
    if (m_there) return true;
    m_coarse.prepare();
    while (m_coarse.sendIfRead()) m_there = true;
    return m_there;
}
