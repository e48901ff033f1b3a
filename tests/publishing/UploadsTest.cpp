// Files on their way to the server from which players fetch them.

#include "LoopbackServer.h"
#include "OfferPack.h"
#include "TestUploadServer.h"
#include "support/ExpectLog.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <cstdlib>
#include <thread>

extern "C" {  // there in builds with the sanitizers alone
[[gnu::weak]] void __lsan_disable();
[[gnu::weak]] void __lsan_enable();
}

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class UploadsTest : public testing::Test {
protected:
    UploadsTest() {
        std::filesystem::create_directories(server.folder() / "live");
        replaceFile(file, "new and longer");
    }
    [[nodiscard]] Path local(const char* name, std::string_view text) const {
        replaceFile(folder / name, text);
        return folder / name;
    }
    const TestUploadServer& server = TestUploadServer::shared();
    TemporaryFolder folder;
    const Path file = folder / "a file";
};

TEST_F(UploadsTest, OnlyAWholeFileReplacesTheOldOne) {
    for (const auto& upload : {uploadSFTP, uploadFTP}) {
        replaceFile(server.folder() / "live/it's new", "old");
        EXPECT_EQ(upload(server.settings, "live/it's new", file), "");
        EXPECT_EQ(server.at("live/it's new"), "new and longer");
        EXPECT_NE(upload(server.settings, "live/it's new", folder / "nothing"), "");
        EXPECT_EQ(server.at("live/it's new"), "new and longer");
    }
    EXPECT_NE(uploadFTP(server.settings, "nowhere/it's new", file), "");
    EXPECT_EQ(uploadSFTP(server.settings, "first/of all/it's new", file), "") << "it makes its folders";
    EXPECT_EQ(server.at("first/of all/it's new"), "new and longer");
    server.breakAfter(5);
    EXPECT_NE(uploadSFTP(server.settings, "live/it's new", local("next", "newer still")), "");
    EXPECT_EQ(server.at("live/it's new"), "new and longer");
    EXPECT_NE(
        uploadSFTPWhile([] { return false; }, server.settings, "live/it's new", local("next", "new")), "");
    EXPECT_EQ(server.at("live/it's new"), "new and longer");
}

// libssh2 never gives back a connection whose server has fallen silent, and the sanitizers would blame us.
class LeaksOfOthers {
public:
    LeaksOfOthers() {
        if (__lsan_disable) __lsan_disable();
    }
    ~LeaksOfOthers() {
        if (__lsan_enable) __lsan_enable();
    }
};

// Who waits for ever holds up the whole level editor.
TEST_F(UploadsTest, AServerThatFallsSilentIsGivenUp) {
    const LeaksOfOthers allowed;
    UploadServer impatient = server.settings;
    impatient.patience = std::chrono::milliseconds(500);
    for (const char* request : {"open", "write", "rename"}) {
        server.neverAnswer(request);
        EXPECT_THAT(uploadSFTP(impatient, "live/levels.zip", file), HasSubstr("doesn't answer")) << request;
    }
    server.neverAnswer("open");
    EXPECT_THROW((void)downloadSFTP(impatient, "live/levels.zip"), DataError);
    server.neverAnswer("");
    EXPECT_EQ(uploadSFTP(server.settings, "live/levels.zip", file), "");
}

TEST_F(UploadsTest, OfSeveralAtOnceOneStaysWhole) {
    for (const auto& upload : {uploadSFTP, uploadFTP}) {
        constexpr std::size_t large = 2'000'000;
        std::vector<std::jthread> people;
        for (const char letter : {'a', 'b', 'c'})
            people.emplace_back([&, own = local(std::string(1, letter).c_str(), std::string(large, letter))] {
                upload(server.settings, "live/levels.zip", own);
            });
        people.clear();
        const std::string there = server.at("live/levels.zip");
        EXPECT_EQ(there, std::string(large, there[0]));
    }
}

TEST_F(UploadsTest, GoNowhereElseAndTellNothingOfTheAccount) {
    struct Case {
        const char* what;
        std::function<void(UploadServer&)> change;
    };
    const Case cases[] = {
        {"another key", [](UploadServer& it) { it.hostKey = "SHA256:" + std::string(43, 'A'); }},
        {"no key", [](UploadServer& it) { it.hostKey.clear(); }},
        {"wrong password", [](UploadServer& it) { it.password = "otherchars"; }},
        {"nobody there", [](UploadServer& it) { it.sftpPort = 9; }},
        {"no such host", [](UploadServer& it) { it.sftpHost = "upload.invalid"; }},
    };
    for (const Case& each : cases) {
        UploadServer other = server.settings;
        each.change(other);
        const std::string message = uploadSFTP(other, "live/levels.zip", file);
        EXPECT_NE(message, "") << each.what;
        for (const std::string& secret : {other.sftpHost, other.user, other.password})
            EXPECT_THAT(message, testing::Not(HasSubstr(secret))) << each.what;
        EXPECT_TRUE(std::filesystem::is_empty(server.folder() / "live")) << each.what;
    }
}

TEST_F(UploadsTest, WhoNamesAnotherKeyOrNoServerLearnsIt) {
    EXPECT_THAT(uploadSFTP({}, "live/levels.zip", file), HasSubstr("name no server"));
    UploadServer other = server.settings;
    other.hostKey = "SHA256:" + std::string(43, 'A');
    EXPECT_THAT(uploadSFTP(other, "live/levels.zip", file), HasSubstr("ssh-keyscan -t ecdsa"));
}

TEST_F(UploadsTest, FoldersOfAnFtpServer) {
    const Ftp ftp(fmt::format("ftp://127.0.0.1:{}/", server.settings.ftpPort), server.settings.user,
        server.settings.password);
    ftp.CreateDirectory("live/deep");
    ftp.Upload("live/a", file);
    ftp.Upload("live/deep/b c", file);
    EXPECT_EQ(server.at("live/deep/b c"), "new and longer");
    std::vector<std::string> names = ftp.ListDirectoryContent("live").value();
    std::ranges::sort(names);
    EXPECT_THAT(names, ElementsAre("", "a", "deep"));
    EXPECT_TRUE(ftp.IsDirectoryExist("live/deep"));
    EXPECT_FALSE(ftp.IsDirectoryExist("live/a"));
    EXPECT_FALSE(ftp.IsDirectoryExist("nowhere"));
    ftp.DeleteAllFilesInDirectoryRecursive("live");
    EXPECT_THAT(ftp.ListDirectoryContent("live").value(), ElementsAre("deep", ""));
    EXPECT_TRUE(std::filesystem::is_empty(server.folder() / "live/deep"));

    expectLog("live/a isn't deleted");
    ftp.Delete("live/a");
    EXPECT_THROW(ftp.CreateDirectory("live/deep"), DataError);
    EXPECT_THROW(ftp.CreateDirectory("live/x\r\nDELE y"), DataError);
}

TEST_F(UploadsTest, AnOfferIsThereBeforeItsVersion) {
    const Path folderThere = "live/SpecialOffers/Android";
    std::filesystem::create_directories(server.folder() / folderThere);
    const Path zip = local("offer", "the offer"), version = local("version", "41");
    ChangeVersionNumberInBundle(version);
    setenv("BUILD_NUMBER", "317", 1);
    ChangeVersionNumberInBundle(version);
    unsetenv("BUILD_NUMBER");
    EXPECT_EQ(readTextFile(version), "359");
    EXPECT_THROW(ChangeVersionNumberInBundle(zip), DataError);
    EXPECT_EQ(readTextFile(zip), "the offer");

    server.breakAfter(5);
    EXPECT_THAT(UploadToCdn(server.settings, zip, version, true, "Android"), testing::EndsWith(" "));
    EXPECT_EQ(server.at(folderThere / "special_offer_version.txt"), "none");
    server.breakAfter(0);
    EXPECT_EQ(UploadToCdn(server.settings, zip, version, true, "Android"), " ");

    const LoopbackServer web([&](const LoopbackServer::Request& request) {
        const std::string text = server.at(request.path.substr(1));
        return LoopbackServer::Reply{.status = text == "none" ? 404 : 200, .body = text};
    });
    EXPECT_TRUE(DownloadLatestZipSync(web.url("/" + folderThere.string()), folder.path()));
    EXPECT_TRUE(DownloadLatestVersionSync(web.url("/" + folderThere.string()), folder.path()));
    EXPECT_FALSE(DownloadLatestVersionSync(web.url("/nowhere"), folder.path()));
    EXPECT_EQ(readTextFile(folder / "special_offer.zip"), "the offer");
    EXPECT_EQ(readTextFile(folder / "special_offer_version.txt"), "359");
}

}  // namespace
