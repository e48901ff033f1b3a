// Sends mail to a real server, which accepts nothing before TLS has begun.

#include "TestMailServer.h"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

TEST(ReportMail, ArrivesAsItWasWritten) {
    const TestMailServer server;
    const std::string subject = "Quests tests - M\u00fcllers Ger\u00e4t, das einen sehr langen Namen hat";
    // Each part is hard on mail: a line with just a dot ends a message in SMTP, 3000 characters
    // are more than its lines may have, and the last line isn't ASCII.
    const std::string body =
        "Test completed!\n\n.\nClient ver 1.0\n" + std::string(3000, 'x') + "\n\u305d\u306e\u5f8c\n";
    sendMail(server.settings, subject, body);
    EXPECT_EQ(server.inbox(), "robot@example.org to ana@example.org: " + subject + "\n" + body);
}

TEST(ReportMail, GoesToNoServerThatNobodyVouchesForAndTellsNothingOfTheAccount) {
    TestMailServer server;
    // Each case spoils one setting of an account that otherwise works, and sendMail must throw a
    // DataError for it.
    const std::pair<const char*, void (*)(MailSettings&)> cases[] = {
        {"an authority that doesn't know it", [](MailSettings& it) { it.authority.clear(); }},
        {"a name that the certificate doesn't have", [](MailSettings& it) { it.server = "127.0.0.1"; }},
        {"a wrong password", [](MailSettings& it) { it.password = "otherchars"; }},
        {"nobody there", [](MailSettings& it) { it.port = 9; }},
        {"a second command in an address",
            [](MailSettings& it) { it.recipient += ">\r\nRCPT TO:<bo@example.org"; }},
    };
    for (const auto& [what, change] : cases) {
        MailSettings other = server.settings;
        change(other);
        try {
            sendMail(other, "subject", "body");
            ADD_FAILURE() << what;
        } catch (const DataError& error) {
            // These are the settings after the change, so the spoiled values must not show up in
            // the error either.
            for (const std::string& secret : {other.server, other.account, other.password, other.recipient})
                EXPECT_THAT(error.what(), testing::Not(HasSubstr(secret))) << what;
        }
    }
    // Unlike the cases above, this must not throw, as that would end the test here. The inbox is
    // read only after it, so it also shows that none of the earlier mails got through.
    server.settings.recipient = "nobody";  // this is no address
    sendMail(server.settings, "subject", "body");
    EXPECT_EQ(server.inbox(), "nothing");
}

}  // namespace
