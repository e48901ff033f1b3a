#include "render/Jpeg.h"

#include "data/Json.h"

#include <fmt/format.h>

#include <array>
#include <csetjmp>
#include <cstdio>

#include <jpeglib.h>

namespace {

// The most scans that a file may have. A small file can hold thousands, and each takes as long as a
// whole picture.
constexpr int mostScans = 100;

// When a file is broken, the library calls one of these functions, which must not return. The library's own
// ones would end the program.
struct Reading {
    jpeg_decompress_struct file{};
    jpeg_error_mgr errors{};
    jpeg_progress_mgr progress{};
    std::jmp_buf out{};
    std::array<char, JMSG_LENGTH_MAX> reason{};
    bool inPicture = false;  // warnings before the picture itself don't matter

    Reading() {
        file.err = jpeg_std_error(&errors);
        file.client_data = this;
        errors.error_exit = [](j_common_ptr of) { leave(*static_cast<Reading*>(of->client_data)); };
        errors.emit_message = [](j_common_ptr of, int level) {
            auto& reading = *static_cast<Reading*>(of->client_data);
            if (level < 0 && reading.inPicture) leave(reading);
        };
        progress.progress_monitor = [](j_common_ptr of) {
            auto& reading = *static_cast<Reading*>(of->client_data);
            if (reading.file.input_scan_number <= mostScans) return;
            std::snprintf(reading.reason.data(), reading.reason.size(), "more than %d scans", mostScans);
            std::longjmp(reading.out, 1);
        };
    }
    ~Reading() { jpeg_destroy_decompress(&file); }
    Reading(const Reading&) = delete;
    Reading& operator=(const Reading&) = delete;

    [[noreturn]] static void leave(Reading& reading) {
        reading.errors.format_message(reinterpret_cast<j_common_ptr>(&reading.file), reading.reason.data());
        std::longjmp(reading.out, 1);
    }
};

// These two functions own nothing that would need a destructor, since the library may jump out of them.
bool readHeader(Reading& reading, std::span<const std::uint8_t> jpeg) {
    if (setjmp(reading.out)) return false;
    jpeg_create_decompress(&reading.file);
    reading.file.progress = &reading.progress;
    jpeg_mem_src(&reading.file, jpeg.data(), static_cast<unsigned long>(jpeg.size()));
    jpeg_read_header(&reading.file, TRUE);
    return true;
}

bool readPoints(Reading& reading, std::uint8_t* rgba) {
    if (setjmp(reading.out)) return false;
    reading.inPicture = true;
    reading.file.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&reading.file);
    while (reading.file.output_scanline < reading.file.output_height) {
        JSAMPROW row = rgba + std::size_t{reading.file.output_scanline} * reading.file.output_width * 4;
        jpeg_read_scanlines(&reading.file, &row, 1);
    }
    return true;
}

}  // namespace

Picture readJpeg(std::span<const std::uint8_t> jpeg, std::string_view source, int largestSide) {
    Reading reading;
    const auto check = [&](bool good) {
        if (!good)
            throw DataError(fmt::format("{}: no picture can be read: {}", source, reading.reason.data()));
    };
    check(readHeader(reading, jpeg));
    const auto width = static_cast<int>(reading.file.image_width);
    const auto height = static_cast<int>(reading.file.image_height);
    if (width > largestSide || height > largestSide)
        throw DataError(fmt::format(
            "{}: is {} x {}, a picture has at most {} a side", source, width, height, largestSide));
    Picture picture{
        width, height, Bytes(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4)};
    check(readPoints(reading, picture.rgba.data()));
    return picture;
}
