#include "OfferPack.h"

#include "text/Text.h"

#include <fmt/format.h>

#include <cstdlib>

namespace {

constexpr const char* ZIP = "special_offer.zip";
constexpr const char* VERSION = "special_offer_version.txt";

int numberIn(const std::string& text, std::string_view source) {
    const std::optional<int> number = numberFrom<int>(text);
    if (!number) throw DataError(fmt::format("{}: '{}' is no number", source, text));
    return *number;
}

}  // namespace

std::string UploadToCdn(const UploadServer& server, const Path& zip, const Path& version, bool live,
    const std::string& platform) {
    const Path folder = Path(server.contentRoot) / (live ? "live" : "inHouse") / "SpecialOffers" / platform;
    const std::string fault = uploadSFTP(server, folder / ZIP, zip);
    return fault + " " + (fault.empty() ? uploadSFTP(server, folder / VERSION, version) : "");
}

void ChangeVersionNumberInBundle(const Path& file) {
    const char* build = std::getenv("BUILD_NUMBER");
    const int by = build && *build ? numberIn(build, "BUILD_NUMBER") : 1;
    const int version = numberIn(readTextFile(file).value_or(""), file.string());
    if (!replaceFile(file, std::to_string(version + by)))
        throw DataError(file.string() + " can't be written");
}

bool DownloadLatestZipSync(const std::string& url, const Path& folder) {
    return downloadFile(url + "/" + ZIP, folder / ZIP);
}
bool DownloadLatestVersionSync(const std::string& url, const Path& folder) {
    return downloadFile(url + "/" + VERSION, folder / VERSION);
}
