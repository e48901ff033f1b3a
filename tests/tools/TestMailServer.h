#pragma once

#include "ChildProgram.h"
#include "OwnFolders.h"
#include "ReportMail.h"
#include "TemporaryFolder.h"
#include "text/Text.h"

#include <chrono>
#include <thread>

// A real mail server with one account, which takes nothing before TLS has begun.
class TestMailServer {
    TemporaryFolder m_folder;

public:
    MailSettings settings{.server = "localhost",
        .authority = m_folder / "authority.pem",
        .account = "robot@example.org",
        .password = "elevenchars",
        .recipient = "ana@example.org"};

    TestMailServer() {
        for (std::string said; !said.ends_with('\n'); said = readTextFile(m_folder / "said").value_or("")) {
            if (!m_program.running()) throw std::runtime_error("no mail server: " + said);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        settings.port = numberFrom<int>(readTextFile(m_folder / "said").value()).value();
    }
    // "sender to recipient: subject", and the text from the next line on.
    [[nodiscard]] std::string inbox() const { return readTextFile(m_folder / "mail").value_or("nothing"); }

private:
    ChildProgram m_program{{"/usr/bin/python3", testsFolder() / "tools/mail_server.py", m_folder.path(),
                               settings.account, settings.password},
        m_folder / "said"};
};
