#include "TestUploadServer.h"
#include "OwnFolders.h"

#include <chrono>
#include <sstream>
#include <thread>

const TestUploadServer& TestUploadServer::shared() {
    static const TestUploadServer server;
    for (const auto& old : std::filesystem::directory_iterator(server.folder())) removeAll(old.path());
    return server;
}

TestUploadServer::TestUploadServer()
    : settings{.sftpHost = "127.0.0.1",
          .ftpHost = "127.0.0.1",
          .user = "pip@example.org",
          .password = "ninechars"},
      m_program({"/usr/bin/python3", testsFolder() / "publishing/upload_server.py", folder(), settings.user,
                    settings.password},
          m_folder / "said") {
    std::filesystem::create_directories(folder());
    while (true) {
        const std::string said = readTextFile(m_folder / "said").value_or("");
        std::istringstream line(said);
        if (said.ends_with('\n') && line >> settings.sftpPort >> settings.ftpPort >> settings.hostKey) return;
        if (!m_program.running()) throw std::runtime_error("no server for uploads: " + said);
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
}

void TestUploadServer::breakAfter(int bytes) const {
    if (bytes == 0)
        removeAll(folder() / ".limit");
    else
        replaceFile(folder() / ".limit", std::to_string(bytes));
}

void TestUploadServer::neverAnswer(std::string_view request) const {
    replaceFile(folder() / ".silence", request);
}
