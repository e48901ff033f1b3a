#include "files/Files.h"

#include "base/Log.h"
#include "data/Json.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstring>
#include <fstream>
#include <thread>

namespace {

std::function<void(std::string_view)> operationWatcher;
Path resourceFolder = "resources";

void operationDone(std::string_view name) {
    if (operationWatcher) operationWatcher(name);
}

// An open file that closes itself.
class Descriptor {
public:
    Descriptor(const Path& path, int flags) : m_number(::open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;
    ~Descriptor() {
        if (m_number >= 0) ::close(m_number);
    }
    [[nodiscard]] bool isOpen() const { return m_number >= 0; }
    bool writeAll(std::span<const std::uint8_t> content) const {
        while (!content.empty()) {
            const ssize_t written = ::write(m_number, content.data(), content.size());
            if (written < 0 && errno == EINTR) continue;
            if (written <= 0) return false;
            content = content.subspan(static_cast<std::size_t>(written));
        }
        return true;
    }
    [[nodiscard]] bool flush() const { return ::fsync(m_number) == 0; }
    // Begins to write the content to the disk, and doesn't wait for the end.
    [[nodiscard]] bool beginFlush() const {
        return ::sync_file_range(m_number, 0, 0, SYNC_FILE_RANGE_WRITE) == 0 || errno != EIO;
    }

private:
    int m_number;
};

// Reads a file into `content`. Returns false if the file is there but can't be read. If there is no file, it
// returns true, and `content` stays empty.
template <class Content>
bool tryToRead(const Path& path, std::optional<Content>& content) {
    std::error_code error;
    const std::filesystem::file_type type = std::filesystem::status(path, error).type();
    if (type == std::filesystem::file_type::none) return false;
    if (type != std::filesystem::file_type::regular) return true;
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    const std::streamoff size = file ? static_cast<std::streamoff>(file.tellg()) : -1;
    if (size < 0) return false;
    content.emplace().resize(static_cast<std::size_t>(size));
    file.seekg(0);
    file.read(reinterpret_cast<char*>(content->data()), size);
    return static_cast<bool>(file);
}

template <class Content>
std::optional<Content> readWhole(const Path& path) {
    constexpr int tries = 4;
    for (int tried = 1; tried <= tries; ++tried) {
        std::optional<Content> content;
        if (tryToRead(path, content)) return content;
        operationDone("failed read");
        std::this_thread::sleep_for(std::chrono::milliseconds(tried * 10));
    }
    throw DataError(path.string() + ": can't be read");
}

template <class Content>
std::optional<Content> readOrLog(const Path& path) {
    try {
        return readWhole<Content>(path);
    } catch (const DataError& error) {
        logError("{}", error.what());
        return std::nullopt;
    }
}

}  // namespace

bool isThere(const Path& path) {
    std::error_code unreachable;
    return std::filesystem::exists(path, unreachable);
}

std::optional<Bytes> readFile(const Path& path) { return readOrLog<Bytes>(path); }
std::optional<std::string> readTextFile(const Path& path) { return readOrLog<std::string>(path); }
std::optional<Bytes> readFileOrThrow(const Path& path) { return readWhole<Bytes>(path); }
std::optional<std::string> readTextFileOrThrow(const Path& path) { return readWhole<std::string>(path); }

bool replaceFile(const Path& path, std::span<const std::uint8_t> content, Flush flush) {
    const Path beside = path.string() + "_tmp";
    const auto fail = [&](const char* what) {
        logError("{}: not saved, {} failed: {}", path.string(), what, std::strerror(errno));
        ::unlink(beside.c_str());
        return false;
    };
    {
        const Descriptor file(beside, O_WRONLY | O_CREAT | O_TRUNC);
        if (!file.isOpen()) return fail("opening");
        operationDone("open");
        if (!file.writeAll(content)) return fail("writing");
        operationDone("write");
        if (flush == Flush::now ? !file.flush() : !file.beginFlush()) return fail("flushing");
        operationDone("flush");
    }
    if (::rename(beside.c_str(), path.c_str()) != 0) return fail("renaming");
    operationDone("rename");
    if (flush == Flush::bySystem) return true;
    // Flushes the folder, so that the file's new name survives a loss of power, too. Not every file system
    // can do this. Then the old file may come back, but it is whole.
    const Descriptor folder(path.has_parent_path() ? path.parent_path() : Path("."), O_RDONLY | O_DIRECTORY);
    if (folder.isOpen()) (void)folder.flush();
    return true;
}

bool replaceFile(const Path& path, std::string_view content) { return replaceFile(path, bytesOf(content)); }

void setAside(const Path& path) {
    Path aside;
    for (int number = 1; number <= 9; ++number) {
        aside = path.string() + "_aside" + std::to_string(number);
        std::error_code none;
        if (!std::filesystem::exists(std::filesystem::symlink_status(aside, none))) break;
    }
    if (::rename(path.c_str(), aside.c_str()) == 0)
        return logWarning("{}: set aside as {}", path.string(), aside.string());
    if (errno != ENOENT) logError("{}: can't be set aside: {}", path.string(), std::strerror(errno));
}

bool removeAll(const Path& path) {
    std::error_code error;
    std::filesystem::remove_all(path, error);
    if (error) logError("{}: can't be deleted: {}", path.string(), error.message());
    return !error;
}

bool staysInside(const Path& folder, const Path& inner) {
    if (inner.is_absolute() || inner.empty()) return false;
    const Path base = folder.lexically_normal();
    const Path way = (base / inner).lexically_normal().lexically_relative(base);
    return !way.empty() && *way.begin() != ".." && way != ".";
}

void watchFileOperations(std::function<void(std::string_view)> watcher) {
    operationWatcher = std::move(watcher);
}

void setResourceFolder(Path folder) { resourceFolder = std::move(folder); }

std::optional<std::string> readResource(std::string_view name) {
    if (!staysInside(resourceFolder, name)) return std::nullopt;
    return readTextFile(resourceFolder / name);
}
