#pragma once

#include "data/Record.h"
#include "files/Files.h"

#include <functional>
#include <optional>

// The server from which players fetch new content, as those who publish it reach it. None of this is ever logged or shown.
struct UploadServer {
    std::string sftpHost;
    int sftpPort = 22;
    // The fingerprint of the server's ECDSA key, "SHA256:...", as `ssh-keyscan -t ecdsa HOST | ssh-keygen -lf -` says it; that of its
    // ED25519 key where it has no such one. An upload goes to no other server.
    std::string hostKey;
    std::string ftpHost;
    int ftpPort = 21;
    std::string user, password;
    std::string contentRoot;  // the folder on the server in which all lies
    // Why nothing can go there by SFTP, where the settings lack something; else nothing.
    [[nodiscard]] std::string lack() const;
    RECORD(UploadServer, sftpHost, sftpPort, hostKey, ftpHost, ftpPort, user, password, contentRoot)
};

// Each takes its time, and returns nothing when the whole file is there, else what went wrong. The old file stays until then.
// The first one makes the folders that lack.
std::string uploadSFTP(const UploadServer& server, const std::string& remotePath, const Path& file);
std::string uploadFTP(const UploadServer& server, const std::string& remotePath, const Path& file);
// Like the first one, but only as long as it may: that is asked again and again until all is sent.
std::string uploadSFTPWhile(const std::function<bool()>& mayGoOn, const UploadServer& server,
    const std::string& remotePath, const Path& file);

// None where the server has no such file. Throws DataError when it can't be asked.
std::optional<Bytes> downloadSFTP(const UploadServer& server, const std::string& remotePath);

// Fetches a file from the web; whatever goes wrong leaves the old one as it was.
bool downloadFile(const std::string& url, const Path& file);

// Files on an FTP server. `host` begins each address: "ftp://example.org/".
class Ftp {
public:
    Ftp(std::string host, std::string user, std::string pass);

    void Upload(const std::string& remoteFile, const Path& localFile) const;  // a failure is logged
    void Delete(const std::string& remoteFile) const;                         // likewise
    void CreateDirectory(const std::string& folder) const;                    // throws DataError
    // The names in it, and an empty one behind them; none when there is no such folder.
    [[nodiscard]] std::optional<std::vector<std::string>> ListDirectoryContent(
        const std::string& folder) const;
    [[nodiscard]] bool IsDirectoryExist(const std::string& folder) const;
    void DeleteAllFilesInDirectoryRecursive(const std::string& folder) const;  // the folders stay

private:
    [[nodiscard]] std::string order(const std::string& command) const;  // what went wrong, or nothing
    std::string m_host, m_user, m_pass;
};
