#pragma once

#include "data/Record.h"
#include "files/Files.h"

#include <chrono>
#include <functional>
#include <optional>

// The servers and the account for publishing new content. None of this is ever logged or shown.
struct UploadServer {
    std::string sftpHost;
    int sftpPort = 22;
    // The fingerprint of the server's ECDSA key, "SHA256:...", as `ssh-keyscan -t ecdsa HOST | ssh-keygen -lf
    // -` says it; that of its ED25519 key if it has no ECDSA key. An upload goes to no other server.
    std::string hostKey;
    std::string ftpHost;
    int ftpPort = 21;
    std::string user, password;
    std::string contentRoot;                                        // the server's folder for all content
    std::chrono::milliseconds patience = std::chrono::seconds(30);  // for a server that falls silent
    // The setting that is missing for uploads by SFTP, as a message; empty if none is.
    [[nodiscard]] std::string lack() const;
    RECORD(UploadServer, sftpHost, sftpPort, hostKey, ftpHost, ftpPort, user, password, contentRoot)
};

// The upload server that the level editor's settings name. Throws DataError if they can't be read.
UploadServer readUploadServer(const Path& editorSettings);

// These functions wait until the upload has ended. They return an error message, or nothing. The old file
// stays until the whole new one is there. `uploadSFTP` makes missing folders.
std::string uploadSFTP(const UploadServer& server, const std::string& remotePath, const Path& file);
std::string uploadFTP(const UploadServer& server, const std::string& remotePath, const Path& file);
// Like `uploadSFTP`, but stops as soon as `mayGoOn` returns false. It is asked again and again until the
// whole file is sent.
std::string uploadSFTPWhile(const std::function<bool()>& mayGoOn, const UploadServer& server,
    const std::string& remotePath, const Path& file);
// Writes into the old file, so that there is one at any time: `uploadSFTP` has to remove the old file before
// the new one can get its name. But if the connection breaks, the file may stay empty. This is for the
// numbers of packs, since games that find an empty one keep what they have.
std::string overwriteSFTP(const UploadServer& server, const std::string& remotePath, const Path& file);

// Fetches a file. Returns none if the server has no such file, and throws DataError when it can't be asked.
std::optional<Bytes> downloadSFTP(const UploadServer& server, const std::string& remotePath);

// Folders on the SFTP server. Making one fails if it is there already, or if the one above it isn't.
std::string makeFolderSFTP(const UploadServer& server, const Path& folder);
std::string removeFolderSFTP(const UploadServer& server, const Path& folder);  // only an empty one
// The names in a folder; none if there is no such folder. Throws DataError when the server can't be asked.
std::optional<std::vector<std::string>> namesSFTP(const UploadServer& server, const Path& folder);

// A name for a file or folder of this machine that no other one has on the server.
std::string nameOfPlace(const Path& path);

// Fetches a file from the web; whatever goes wrong leaves the old one as it was.
bool downloadFile(const std::string& url, const Path& file);

// Files on an FTP server. `host` begins each address: "ftp://example.org/".
class Ftp {
public:
    Ftp(std::string host, std::string user, std::string pass);

    void Upload(const std::string& remoteFile, const Path& localFile) const;  // a failure is logged
    void Delete(const std::string& remoteFile) const;                         // a failure is logged
    void CreateDirectory(const std::string& folder) const;                    // throws DataError
    // The names in a folder, and an empty one behind them; none when there is no such folder.
    [[nodiscard]] std::optional<std::vector<std::string>> ListDirectoryContent(
        const std::string& folder) const;
    [[nodiscard]] bool IsDirectoryExist(const std::string& folder) const;
    void DeleteAllFilesInDirectoryRecursive(const std::string& folder) const;  // the folders stay

private:
    [[nodiscard]] std::string order(const std::string& command) const;  // an error message, or nothing
    std::string m_host, m_user, m_pass;
};
