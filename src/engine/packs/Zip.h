#pragma once

#include "files/Files.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

// How much a zip from outside may hold when it is unpacked.
struct ZipLimits {
    std::uint64_t memberSize = 64 << 20;
    std::uint64_t totalSize = 256 << 20;
    std::uint64_t members = 100'000;
};

// An ordinary zip, in memory. Broken ones throw a DataError that names the zip, the member and the reason.
class Zip {
public:
    Zip(Bytes content, std::string name, ZipLimits limits = {});  // `name` stands in messages
    explicit Zip(const Path& path, ZipLimits limits = {});
    Zip(Zip&&) noexcept;
    Zip& operator=(Zip&&) noexcept;
    ~Zip();

    [[nodiscard]] std::vector<std::string> names() const;  // of its files, in the zip's order
    // Returns the content of a file in the zip; none if there is no such file.
    [[nodiscard]] std::optional<Bytes> read(const std::string& member) const;

    // Writes all files into the folder, and replaces those that have the same names. All files are read and
    // their names checked first, so a bad zip changes nothing. False, with a line in the log, when the folder
    // can't be written.
    [[nodiscard]] bool unpack(const Path& folder) const;

private:
    struct Opened;
    [[nodiscard]] Bytes readAt(std::uint64_t index) const;
    std::unique_ptr<Opened> m_zip;
};

// Makes a zip of these files, in the order of their names.
Bytes zipOf(const std::map<std::string, Bytes>& members);
