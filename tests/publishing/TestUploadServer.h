#pragma once

#include "ChildProgram.h"
#include "TemporaryFolder.h"
#include "Uploads.h"

// A real SFTP and a real FTP server with one account, whose files lie in a folder of the test's.
class TestUploadServer {
public:
    static const TestUploadServer& shared();  // one for all tests; each call removes its files

    [[nodiscard]] Path folder() const { return m_folder / "files"; }
    [[nodiscard]] std::string at(const Path& file) const {
        return readTextFile(folder() / file).value_or("none");
    }
    void breakAfter(int bytes) const;                  // cuts off each file that comes by SFTP; 0: none
    void neverAnswer(std::string_view request) const;  // by SFTP: "open", "write" or "rename"; "": all
    UploadServer settings;

private:
    TestUploadServer();
    TemporaryFolder m_folder;
    ChildProgram m_program;
};
