// Mail to a real server, which takes nothing before TLS has begun.

#include "ReportMail.h"

#include "ChildProgram.h"
#include "support/TemporaryFolder.h"
#include "text/Text.h"

#include <gmock/gmock.h>

#include <chrono>
#include <thread>

namespace {

using testing::HasSubstr;

class ReportMailTest : public testing::Test {
protected:
    ReportMailTest() {
        for (std::string said; !said.ends_with('\n'); said = readTextFile(folder / "said").value_or("")) {
            if (!server.running()) throw std::runtime_error("no mail server: " + said);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        settings.port = numberFrom<int>(splitLines(readTextFile(folder / "said").value()).front()).value();
    }
    [[nodiscard]] std::string inbox() const { return readTextFile(folder / "mail").value_or("nothing"); }

    TemporaryFolder folder;
    MailSettings settings{.server = "localhost",
        .authority = folder / "authority.pem",
        .account = "robot@example.org",
        .password = "elevenchars",
        .recipient = "ana@example.org"};
    ChildProgram server{{"/usr/bin/python3", TESTS_FOLDER "/tools/mail_server.py", folder.path(),
                            settings.account, settings.password},
        folder / "said"};
};

TEST_F(ReportMailTest, ArrivesAsItWasWritten) {
    const std::string subject = "Quests tests - M\u00fcllers Ger\u00e4t, das einen sehr langen Namen hat";
    const std::string body =
        "Test completed!\n\n.\nClient ver 1.0\n" + std::string(3000, 'x') + "\n\u305d\u306e\u5f8c\n";
    sendMail(settings, subject, body);
    EXPECT_EQ(inbox(), "robot@example.org to ana@example.org: " + subject + "\n" + body);
}

TEST_F(ReportMailTest, GoesToNoServerThatNobodyVouchesForAndTellsNothingOfTheAccount) {
    const std::pair<const char*, void (*)(MailSettings&)> cases[] = {
        {"an authority that doesn't know it", [](MailSettings& it) { it.authority.clear(); }},
        {"a name that the certificate doesn't have", [](MailSettings& it) { it.server = "127.0.0.1"; }},
        {"a wrong password", [](MailSettings& it) { it.password = "otherchars"; }},
        {"nobody there", [](MailSettings& it) { it.port = 9; }},
        {"a second command in an address",
            [](MailSettings& it) { it.recipient += ">\r\nRCPT TO:<bo@example.org"; }},
    };
    for (const auto& [what, change] : cases) {
        MailSettings other = settings;
        change(other);
        try {
            sendMail(other, "subject", "body");
            ADD_FAILURE() << what;
        } catch (const DataError& error) {
            for (const std::string& secret : {other.server, other.account, other.password, other.recipient})
                EXPECT_THAT(error.what(), testing::Not(HasSubstr(secret))) << what;
        }
    }
    settings.recipient = "nobody";  // is no address
    sendMail(settings, "subject", "body");
    EXPECT_EQ(inbox(), "nothing");
}

}  // namespace
