#include "PublishedPacks.h"

#include <fmt/format.h>

#include <algorithm>

bool PublishedPack::isOurs(std::span<const std::uint8_t> pack) const {
    return is(pack) || std::ranges::find(ours, crc32(pack)) != ours.end();
}

PublishedPacks readPublishedPacks(const Path& file) {
    const std::optional<std::string> text = readTextFileOrThrow(file);
    return text ? readRecord<PublishedPacks>(*text, file.string(), {.knownOnly = true}) : PublishedPacks();
}

Path numberFileOf(const Path& pack) {
    return pack.parent_path() / fmt::format("{}_version.txt", pack.stem().string());
}
