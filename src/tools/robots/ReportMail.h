#pragma once

#include "data/Record.h"

// Where robots send their reports, and by whom. None of this is ever logged or shown. Without a recipient nothing goes out.
struct MailSettings {
    std::string server;
    int port = 587;
    // A file with the certificate that vouches for the server; empty: what the device trusts.
    std::string authority;
    std::string account, password;  // the account is also the sender
    std::string recipient;
    RECORD(MailSettings, server, port, authority, account, password, recipient)
};

// Takes its time, until the server has taken the mail. Only over TLS, to a server whose certificate holds; throws DataError
// when it doesn't go out. To what is no address nothing goes.
void sendMail(const MailSettings& settings, const std::string& subject, const std::string& body);
