#include "packs/Picture.h"

#include "data/Json.h"

namespace {
constexpr std::size_t sizeBytes = 8;  // width and height, behind the points so that those need not be moved
constexpr std::uint32_t largestSide = 16384;
}  // namespace

Bytes packedPicture(const Picture& picture) {
    const auto width = static_cast<std::uint32_t>(picture.width),
               height = static_cast<std::uint32_t>(picture.height);
    if (picture.rgba.size() != std::size_t{width} * height * 4)
        throw DataError(
            fmt::format("a picture of {} x {} can't have {} bytes", width, height, picture.rgba.size()));
    ByteWriter out;
    out.bytes(picture.rgba);
    out.u32(width);
    out.u32(height);
    return out.take();
}

Picture pictureFrom(Bytes packed, std::string_view source) {
    if (packed.size() < sizeBytes) throw DataError(fmt::format("{}: is no picture", source));
    const std::size_t points = packed.size() - sizeBytes;
    ByteReader end(std::span<const std::uint8_t>(packed).subspan(points), source);
    const std::uint32_t width = end.u32(), height = end.u32();
    if (width > largestSide || height > largestSide || std::size_t{width} * height * 4 != points)
        throw DataError(
            fmt::format("{}: a picture of {} x {} can't have {} bytes", source, width, height, points));
    packed.resize(points);
    return {static_cast<int>(width), static_cast<int>(height), std::move(packed)};
}
