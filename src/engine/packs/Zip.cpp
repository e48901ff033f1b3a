/*
 * Reads zips held in memory, unpacks them into a folder and builds new ones, all through libzip.
 * The constructor opens the bytes once and keeps the handle beside them in Opened; names, read and
 * unpack work on that handle. The limits apply in stages: the number of members on opening, a
 * member's size before memory is allocated for it, and the sum before unpack writes anything.
 * Failures in libzip are turned into a DataError.
 */
#include "packs/Zip.h"

#include "base/Log.h"
#include "data/Json.h"

#include <zip.h>

namespace {

// One overload for each libzip handle, so Owned also frees it when an exception leaves the
// function. For a zip that means zip_discard, which drops changes instead of writing them.
struct Release {
    void operator()(zip_file_t* file) const { zip_fclose(file); }
    void operator()(zip_source_t* source) const { zip_source_free(source); }
    void operator()(zip_t* zip) const { zip_discard(zip); }
};
template <class T>
using Owned = std::unique_ptr<T, Release>;

std::string messageOf(zip_error_t& error) {
    std::string message = zip_error_strerror(&error);
    zip_error_fini(&error);
    return message;
}

}  // namespace

// Keeps the bytes and the libzip handle together, because the handle reads from `content` without
// a copy of its own. The bytes must stay unchanged and outlive the handle; the destructor's body
// discards it before the members go.
struct Zip::Opened {
    Bytes content;
    std::string name;
    ZipLimits limits;
    zip_t* zip = nullptr;

    ~Opened() {
        if (zip) zip_discard(zip);
    }
    [[noreturn]] void fail(std::string_view member, std::string_view problem) const {
        throw DataError(fmt::format("{}: {}{}{}", name, member, member.empty() ? "" : ": ", problem));
    }
};

Zip::Zip(Bytes content, std::string name, ZipLimits limits)
    : m_zip(new Opened{std::move(content), std::move(name), limits}) {
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* source = zip_source_buffer_create(m_zip->content.data(), m_zip->content.size(), 0, &error);
    // A successful open hands the source over to the zip; only after a failed one must it be freed
    // here.
    if (source && !(m_zip->zip = zip_open_from_source(source, ZIP_RDONLY, &error))) zip_source_free(source);
    if (!m_zip->zip) m_zip->fail({}, messageOf(error));
    zip_error_fini(&error);
    if (static_cast<std::uint64_t>(zip_get_num_entries(m_zip->zip, 0)) > limits.members)
        m_zip->fail({}, "has too many members");
}

Zip::Zip(const Path& path, ZipLimits limits)
    : Zip(
          [&] {
              std::optional<Bytes> content = readFile(path);
              if (!content) throw DataError(fmt::format("{}: can't be read", path.string()));
              return std::move(*content);
          }(),
          path.string(), limits) {}

Zip::Zip(Zip&&) noexcept = default;
Zip& Zip::operator=(Zip&&) noexcept = default;
Zip::~Zip() = default;

std::vector<std::string> Zip::names() const {
    std::vector<std::string> names;
    const auto count = static_cast<std::uint64_t>(zip_get_num_entries(m_zip->zip, 0));
    // Names that end in a slash stand for folders and are left out.
    for (std::uint64_t i = 0; i < count; ++i)
        if (const char* name = zip_get_name(m_zip->zip, i, 0); name && !std::string_view(name).ends_with('/'))
            names.emplace_back(name);
    return names;
}

Bytes Zip::readAt(std::uint64_t index) const {
    zip_stat_t facts;
    if (zip_stat_index(m_zip->zip, index, 0, &facts) != 0 || !(facts.valid & ZIP_STAT_SIZE) || !facts.name)
        m_zip->fail({}, zip_strerror(m_zip->zip));
    // The size is only what the zip states about itself, so it is compared with the limit before
    // that much memory is allocated.
    if (facts.size > m_zip->limits.memberSize) m_zip->fail(facts.name, "is too large");
    const Owned<zip_file_t> file(zip_fopen_index(m_zip->zip, index, 0));
    if (!file) m_zip->fail(facts.name, zip_strerror(m_zip->zip));
    Bytes content(facts.size);
    // After the content, one more byte is asked for: the zip library only compares the checksum when it gets
    // to the end.
    std::uint8_t beyond = 0;
    // The extra read must return 0: 1 means that the member is longer than stated, -1 that the
    // checksum differs or reading failed. An empty member passes with two reads of 0.
    if (zip_fread(file.get(), content.data(), content.size()) != static_cast<zip_int64_t>(content.size()) ||
        zip_fread(file.get(), &beyond, 1) != 0)
        m_zip->fail(facts.name, "is damaged");
    return content;
}

std::optional<Bytes> Zip::read(const std::string& member) const {
    const zip_int64_t index = zip_name_locate(m_zip->zip, member.c_str(), 0);
    if (index < 0) return {};
    return readAt(static_cast<std::uint64_t>(index));
}

bool Zip::unpack(const Path& folder) const {
    std::map<std::string, Bytes> files;
    // What may still be unpacked. Comparing before subtracting keeps the unsigned value from
    // wrapping: with 256 MiB allowed and files of 60 MiB, 16 MiB are left after four, so the fifth
    // fails.
    std::uint64_t left = m_zip->limits.totalSize;
    for (const std::string& name : names()) {
        if (!staysInside(folder, name)) m_zip->fail(name, "would be written outside its folder");
        Bytes content = *read(name);
        if (content.size() > left) m_zip->fail(name, "the files together are too large");
        left -= content.size();
        files[name] = std::move(content);
    }
    // A failure from here on ends the loop, and files already replaced stay replaced.
    for (const auto& [name, content] : files) {
        const Path path = folder / name;
        std::error_code error;
        std::filesystem::create_directories(path.parent_path(), error);
        if (error) {
            logError("{}: {}", path.parent_path().string(), error.message());
            return false;
        }
        if (!replaceFile(path, content, Flush::bySystem)) return false;
    }
    return true;
}

Bytes zipOf(const std::map<std::string, Bytes>& members) {
    const auto fault = [](std::string_view problem) {
        return DataError(fmt::format("no zip can be made: {}", problem));
    };
    zip_error_t error;
    zip_error_init(&error);
    // libzip writes into this growing buffer instead of a file. It is declared before `zip` and so
    // destroyed after it.
    const Owned<zip_source_t> out(zip_source_buffer_create(nullptr, 0, 0, &error));
    Owned<zip_t> zip(out ? zip_open_from_source(out.get(), ZIP_CREATE | ZIP_TRUNCATE, &error) : nullptr);
    if (!zip) throw fault(messageOf(error));
    zip_source_keep(out.get());  // otherwise the zip would free it once it is written
    for (const auto& [name, content] : members) {
        // The source borrows the bytes, and they are read when the zip is closed, so `members`
        // must stay unchanged until then.
        Owned<zip_source_t> member(zip_source_buffer(zip.get(), content.data(), content.size(), 0));
        const zip_int64_t index = zip_file_add(zip.get(), name.c_str(), member.get(), ZIP_FL_ENC_UTF_8);
        if (index < 0) throw fault(fmt::format("{}: {}", name, zip_strerror(zip.get())));
        member.release();  // it belongs to the zip now
        // Gives each file the same date, so that the same files always make the same zip.
        zip_file_set_dostime(zip.get(), static_cast<std::uint64_t>(index), 0, 0x21, 0);
    }
    if (zip_close(zip.get()) != 0) throw fault(zip_strerror(zip.get()));
    zip.release();  // closing has freed it

    zip_stat_t facts;
    if (zip_source_stat(out.get(), &facts) != 0 || zip_source_open(out.get()) != 0)
        throw fault("it can't be read");
    Bytes content(facts.size);
    const zip_int64_t read = zip_source_read(out.get(), content.data(), content.size());
    zip_source_close(out.get());
    if (read != static_cast<zip_int64_t>(content.size())) throw fault("it is cut off");
    return content;
}
