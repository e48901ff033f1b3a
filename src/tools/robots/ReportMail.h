#pragma once

#include "data/Record.h"

// Where robots send their reports, and from which account. None of this is ever logged or shown.
// Without a recipient nothing goes out.
struct MailSettings {
    std::string server;
    int port = 587;
    // A file with the certificate that vouches for the server; empty: what the device trusts.
    std::string authority;
    std::string account, password;  // the account is also the sender
    std::string recipient;
    RECORD(MailSettings, server, port, authority, account, password, recipient)
};

// Sends a mail, and returns when the server has taken it. It goes only over TLS, to a server whose
// certificate holds; throws DataError when it doesn't go out. If the recipient is no address,
// nothing is sent.
void sendMail(const MailSettings& settings, const std::string& subject, const std::string& body);
