/*
 * Converts between PNG data in memory and pictures, using libpng's simplified interface with 8
 * bits for each of the four channels. Reading multiplies the colours by alpha last, and writing
 * divides them first, in a copy.
 */
#include "render/Png.h"

#include "data/Json.h"

#include <fmt/format.h>
#include <png.h>

#include <algorithm>

namespace {

void multiplyByAlpha(Bytes& rgba) {
    // Adding 127 rounds to the nearest number: colour 200 with alpha 128 becomes 100.
    for (std::size_t i = 0; i < rgba.size(); i += 4)
        if (const unsigned alpha = rgba[i + 3]; alpha != 255)
            for (std::size_t part = i; part < i + 3; ++part)
                rgba[part] = static_cast<std::uint8_t>((rgba[part] * alpha + 127) / 255);
}

void divideByAlpha(Bytes& rgba) {
    // Alpha 0 is left out because it can't be divided by. The way back isn't exact, as 100 with
    // alpha 128 gives 199, and a colour greater than its alpha is held at 255.
    for (std::size_t i = 0; i < rgba.size(); i += 4)
        if (const unsigned alpha = rgba[i + 3]; alpha != 255 && alpha != 0)
            for (std::size_t part = i; part < i + 3; ++part)
                rgba[part] =
                    static_cast<std::uint8_t>(std::min(255u, (rgba[part] * 255 + alpha / 2) / alpha));
}

}  // namespace

Picture readPng(std::span<const std::uint8_t> png, std::string_view source, int largestSide) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    const auto check = [&](bool good) {
        if (good) return;
        const std::string reason = image.message;
        png_image_free(&image);
        throw DataError(fmt::format("{}: no picture can be read: {}", source, reason));
    };
    check(png_image_begin_read_from_memory(&image, png.data(), png.size()) != 0);
    // Only the header has been read so far, so a picture that is too large is refused before
    // memory is taken for its pixels.
    if (std::max(image.width, image.height) > static_cast<png_uint_32>(largestSide)) {
        png_image_free(&image);
        throw DataError(fmt::format("{}: is {} x {}, a picture has at most {} a side", source, image.width,
            image.height, largestSide));
    }
    image.format = PNG_FORMAT_RGBA;
    Picture picture{
        static_cast<int>(image.width), static_cast<int>(image.height), Bytes(PNG_IMAGE_SIZE(image))};
    check(png_image_finish_read(&image, nullptr, picture.rgba.data(), 0, nullptr) != 0);
    multiplyByAlpha(picture.rgba);
    return picture;
}

Bytes writePng(const Picture& picture) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(picture.width);
    image.height = static_cast<png_uint_32>(picture.height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    Bytes rgba = picture.rgba;
    divideByAlpha(rgba);
    // The buffer has the greatest size that the PNG can need and is cut to the written size
    // afterwards.
    Bytes result(PNG_IMAGE_PNG_SIZE_MAX(image));
    png_alloc_size_t size = result.size();
    if (!png_image_write_to_memory(&image, result.data(), &size, 0, rgba.data(), 0, nullptr))
        throw DataError(fmt::format("a picture can't be written as PNG: {}", image.message));
    result.resize(size);
    return result;
}
