// Another program answers at the database's address, and must not do any harm.

#include "LevelsDb.h"
#include "LocalDatabase.h"
#include "OwnFolders.h"
#include "TemporaryFolder.h"
#include "support/ExpectLog.h"

#include <gmock/gmock.h>

#include <thread>

namespace {

// Returns only when the text ends with a line break, so a number that is half written isn't taken
// for the whole: "33" is read again until it is "33917\n". A file that isn't there yet counts as
// empty. There is no limit of time, so a program that never ends a line holds the test up.
std::string saidIn(const Path& file) {
    std::string said;
    while (!said.ends_with('\n')) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        said = readTextFile(file).value_or("");
    }
    return said;
}

// A program that answers in place of the database.
class Stranger {
public:
    // Members are set in the order of their declaration: the folder, then the program that writes
    // into it, then the settings, whose port is the first thing that the program says. If `server`
    // were declared before m_program, it would wait for a port that nobody writes.
    Stranger(const char* program, std::vector<std::string> arguments)
        : m_program(command(program, std::move(arguments)), m_folder / "said"),
          server{.host = "127.0.0.1",
              .port = std::stoi(saidIn(m_folder / "said")),
              .user = "ana",
              .password = "ninechars"} {}
    [[nodiscard]] std::string said() const { return readTextFile(m_folder / "said").value(); }

private:
    // Puts the interpreter and the script before the script's own arguments, so {"dialog"} becomes
    // python3, the script's path, dialog.
    static std::vector<std::string> command(const char* program, std::vector<std::string> arguments) {
        arguments.insert(arguments.begin(), {"/usr/bin/python3", testsFolder() / "level_db" / program});
        return arguments;
    }
    // Declared before the program and so destroyed after it, as the program's output lies in here.
    const TemporaryFolder m_folder;
    const ChildProgram m_program;

public:
    DatabaseServer server;  // settings that lead to this program instead of a database
};

}  // namespace

// The other program may ask for the password in any way that the protocol has. Two of these ways
// encrypt it, but with the other program's own key.
TEST(SqlConnection, TellsNoStrangerThePassword) {
    for (const char* way : {"mysql_clear_password", "caching_sha2_password", "sha256_password", "dialog"}) {
        Stranger stranger("asks_for_password.py", {way});
        try {
            SqlConnection{stranger.server};
            // Reached only if the connection was made without an exception.
            ADD_FAILURE() << way;
        } catch (const DatabaseError& error) {
            EXPECT_EQ(error.cause(), "Its certificate is needed") << way;
            EXPECT_THAT(error.what(), testing::HasSubstr("`certificate`")) << way;
        }
        // With a certificate named, the first refusal no longer applies, and the connection has to
        // fail for another reason.
        stranger.server.certificate = "67:89:EC:01:04:50:F8:AE:4E:CE:87:82:69:C6:0F:92:C0:61:F5:DA";
        EXPECT_THROW(SqlConnection{stranger.server}, DatabaseError);  // the stranger has no certificate
        // The stranger's output covers both attempts, the one without a certificate and the one
        // with it.
        EXPECT_THAT(stranger.said(), testing::Not(testing::HasSubstr("ninechars"))) << way;
    }
}

// The editor asks the database all the time while a designer draws, also from a thread of its own.
// Whatever is answered, the editor must not crash.
TEST(SqlConnection, NoAnswerEndsWhoeverHasAsked) {
    struct {
        // From no columns at all, over fewer columns than a query asks for, to full rows whose
        // value is negative, no number, or too large for an int of 32 bits.
        const char *columns, *rows, *value;
    } constexpr answers[] = {{"0", "0", ""}, {"1", "0", ""}, {"1", "1", "1"}, {"2", "3", "levels_new"},
        {"12", "2", "-1"}, {"12", "2", "99999999999"}, {"12", "2", "{}"}};
    expectLog("the server answers with");
    expectLog("bees.json");
    for (const auto& [columns, rows, value] : answers) {
        const Stranger stranger("answers_anything.py", {columns, rows, value});
        LevelsDb levels(stranger.server);
        // The monitor asks from its own thread while the calls below are made, so both meet the
        // same answers.
        levels.StartMonitor(std::chrono::milliseconds(1));
        const std::string file = "bees.json";
        // The ids and the file name fit together, so that the group, its level, its configuration
        // and its data refer to each other.
        NewLevels added{.groups = {{1, "1-10", 0}},
            .levels = {{1, "bees", 1, 0, 0}},
            .configs = {{.id = 1, .level_id = 1, .filename = file}},
            .data = {{file, "{}"}}};
        // Results don't matter here, only that nothing is thrown. The pump runs last, within the
        // check, so that work queued by the calls before it is covered too.
        EXPECT_NO_THROW({
            levels.PrefetchDbNames();
            levels.PrefetchData();
            levels.AddGroupsLevelsConfigs(added);
            levels.SaveLevelDataToFile("{}", file, 0);
            levels.SaveLevelDataToFile("{}", file, 1);
            (void)levels.LoadLevelJsonDataFromFile(file, 1);
            levels.ApproveConfiguration(1, "2026-12-24 18:00:00");
            (void)levels.GetQAMarkedConfigurationsFromDatabase();
            (void)levels.GetAllPublishedLevels();
            (void)levels.GetLastPublishId();
            (void)levels.GetLastPublishData();
            (void)levels.GetLastSent();
            levels.publishingTurn().ask();
            levels.CreateEmptyDb("levels_new");
            levels.CloneDb("levels_production", "levels_copy");
            levels.pump.run();
        }) << columns
           << " columns, " << rows << " rows of " << value;
    }
}

TEST(SqlConnection, TalksOnlyToTheServerWhoseCertificateIsNamed) {
    const TemporaryFolder folder;
    const std::string key = folder / "key.pem", certificate = folder / "certificate.pem";
    // With -nodes the key is written without a passphrase, so the server can read it unasked.
    ASSERT_TRUE(ChildProgram({"openssl", "req", "-x509", "-newkey", "rsa:2048", "-nodes", "-keyout", key,
                                 "-out", certificate, "-subj", "/CN=db.example.org"},
        folder / "made")
                    .finish());
    ASSERT_TRUE(ChildProgram(
        {"openssl", "x509", "-in", certificate, "-noout", "-fingerprint", "-sha1"}, folder / "fingerprint")
                    .finish());
    const std::string said = saidIn(folder / "fingerprint");
    // openssl prints a name, "=" and the fingerprint. A SHA-1 has 20 bytes, which makes 40 digits
    // and 19 colons, 59 characters in all; the line break after them is left out.
    const std::string fingerprint = said.substr(said.find('=') + 1, 59);

    LocalDatabase database(folder / "database", LocalDatabase::Lasts::forThisRun,
        {"--ssl-cert=" + certificate, "--ssl-key=" + key});
    DatabaseServer server = database.server();
    server.certificate = fingerprint;
    // The server gives an empty cipher for a connection that isn't encrypted.
    EXPECT_NE(SqlConnection(server).run("SHOW STATUS LIKE 'Ssl_cipher'").at(0).text(1), "");
    std::string other = fingerprint;
    // The first digit differs from the true one in either case.
    other[0] = other[0] == 'A' ? 'B' : 'A';
    // 29 characters are the first ten bytes with their nine colons, so even a true beginning must
    // not be enough.
    for (const std::string& wrong : {other, fingerprint.substr(0, 29), std::string("certificate.pem")}) {
        server.certificate = wrong;
        EXPECT_THROW(SqlConnection{server}, DatabaseError) << wrong;
    }
}
