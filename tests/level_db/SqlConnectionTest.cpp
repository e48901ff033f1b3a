// Who hears the database's password.

#include "LocalDatabase.h"
#include "OwnFolders.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>

#include <thread>

namespace {

std::string saidIn(const Path& file) {
    std::string said;
    while (!said.ends_with('\n')) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        said = readTextFile(file).value_or("");
    }
    return said;
}

}  // namespace

// Whoever answers at its address may ask in any way that there is. Two of them encrypt the password, with his own key.
TEST(SqlConnection, TellsNoStrangerThePassword) {
    for (const char* way : {"mysql_clear_password", "caching_sha2_password", "sha256_password", "dialog"}) {
        const TemporaryFolder folder;
        const ChildProgram stranger(
            {"/usr/bin/python3", testsFolder() / "level_db/asks_for_password.py", way}, folder / "said");
        DatabaseServer server{.host = "127.0.0.1", .user = "ana", .password = "ninechars"};
        server.port = std::stoi(saidIn(folder / "said"));
        try {
            SqlConnection{server};
            ADD_FAILURE() << way;
        } catch (const DatabaseError& error) {
            EXPECT_EQ(error.cause(), "Its certificate is needed") << way;
            EXPECT_THAT(error.what(), testing::HasSubstr("`certificate`")) << way;
        }
        server.certificate = "67:89:EC:01:04:50:F8:AE:4E:CE:87:82:69:C6:0F:92:C0:61:F5:DA";
        EXPECT_THROW(SqlConnection{server}, DatabaseError);  // he has none at all
        EXPECT_THAT(readTextFile(folder / "said").value(), testing::Not(testing::HasSubstr("ninechars")))
            << way;
    }
}

TEST(SqlConnection, TalksOnlyToTheServerWhoseCertificateIsNamed) {
    const TemporaryFolder folder;
    const std::string key = folder / "key.pem", certificate = folder / "certificate.pem";
    ASSERT_TRUE(ChildProgram({"openssl", "req", "-x509", "-newkey", "rsa:2048", "-nodes", "-keyout", key,
                                 "-out", certificate, "-subj", "/CN=db.example.org"},
        folder / "made")
                    .finish());
    ASSERT_TRUE(ChildProgram(
        {"openssl", "x509", "-in", certificate, "-noout", "-fingerprint", "-sha1"}, folder / "fingerprint")
                    .finish());
    const std::string said = saidIn(folder / "fingerprint");
    const std::string fingerprint = said.substr(said.find('=') + 1, 59);

    LocalDatabase database(folder / "database", LocalDatabase::Lasts::forThisRun,
        {"--ssl-cert=" + certificate, "--ssl-key=" + key});
    DatabaseServer server = database.server();
    server.certificate = fingerprint;
    EXPECT_NE(SqlConnection(server).run("SHOW STATUS LIKE 'Ssl_cipher'").at(0).text(1), "");
    std::string other = fingerprint;
    other[0] = other[0] == 'A' ? 'B' : 'A';
    for (const std::string& wrong : {other, fingerprint.substr(0, 29), std::string("certificate.pem")}) {
        server.certificate = wrong;
        EXPECT_THROW(SqlConnection{server}, DatabaseError) << wrong;
    }
}
