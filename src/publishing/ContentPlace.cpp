#include "ContentPlace.h"

#include "ServersTurn.h"

#include <fmt/format.h>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

namespace {

// A folder of this machine that one program at a time may have.
class LockedFolder {
public:
    explicit LockedFolder(Path folder) : m_folder(std::move(folder)) {}
    ~LockedFolder() {
        if (m_opened >= 0) ::close(m_opened);
    }
    LockedFolder(const LockedFolder&) = delete;
    LockedFolder& operator=(const LockedFolder&) = delete;

    [[nodiscard]] bool take() {
        if (m_opened < 0) m_opened = ::open(m_folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
        return ::flock(m_opened, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;  // a disk may know no locks
    }

private:
    const Path m_folder;
    int m_opened = -1;
};

}  // namespace

ContentPlace contentHere(const Path& folder) {
    return {.read = [=](const Path& name) { return readFileOrThrow(folder / name); },
        .write =
            [=](const Path& name, std::span<const std::uint8_t> content) {
                const Path file = folder / name;
                std::error_code full;  // ignored, since writing the file then fails, too
                std::filesystem::create_directories(file.parent_path(), full);
                if (!replaceFile(file, content))
                    throw DataError(fmt::format("{} can't be written", file.string()));
            },
        .takeTurn = [turn = std::make_shared<LockedFolder>(folder)] { return turn->take(); }};
}

ContentPlace contentOnServer(const UploadServer& server, const Path& folder, const Path& desk) {
    const Path there = server.contentRoot / folder;
    const auto turn = std::make_shared<ServersTurn>(server, desk);
    const auto read = [=](const Path& name) { return downloadSFTP(server, there / name); };
    return {.read = read,
        .write =
            [=](const Path& name, std::span<const std::uint8_t> content) {
                const Path file = desk / name.filename();
                std::error_code full;
                std::filesystem::create_directories(desk, full);
                if (!replaceFile(file, content))
                    throw DataError(fmt::format("{} can't be written", file.string()));
                // A game that finds no number believes that the pack was taken back.
                const std::string problem =
                    turn->isLost() ? "somebody else has taken the turn"
                    : name.string().ends_with("_version.txt")
                        ? overwriteSFTP(server, there / name, file)
                        : uploadSFTPWhile([&] { return !turn->isLost(); }, server, there / name, file);
                removeAll(file);
                if (!problem.empty())
                    throw DataError(fmt::format("{} isn't uploaded: {}. Players keep what they have, and get "
                                                "nothing new until you publish again",
                        name.string(), problem));
            },
        .takeTurn = [=] { return turn->take(); }};
}
