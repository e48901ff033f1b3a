#pragma once

#include "data/Record.h"
#include "device/SystemLanguage.h"
#include "files/Files.h"

struct ScreenSettings {
    int width = 1560;  // by default the window is like a phone held sideways
    int height = 720;
    bool fullScreen = false;
    float dpi = 320;                  // 0: the device's own value
    std::array<int, 4> margins = {};  // left, top, right, bottom: pixels behind notches and round corners
    RECORD(ScreenSettings, width, height, fullScreen, dpi, margins)
};

// Settings that differ between machines, from one JSON file. Every member may be missing, and so may the
// file: with the defaults the program works without any server.
struct Settings {
    FileMap<std::string, std::string> servers;  // addresses, each by the name of its service
    FileMap<std::string, std::string> keys;     // secrets for those services; never logged
    std::string storeId;
    // A file of prices. With it, purchases are only simulated on this machine.
    std::string localStore;
    bool localVideos = false;                // a panel stands in for videos that pay a reward
    std::optional<SystemLanguage> language;  // this and the next three: without a value, what the device says
    std::optional<std::string> model;
    std::optional<std::string> system;
    std::optional<bool> online;
    ScreenSettings screen;

    // The address of a service, and the key for it. Empty when the settings have none: the service is
    // then off.
    [[nodiscard]] std::string server(std::string_view what) const { return find(servers, what); }
    [[nodiscard]] std::string key(std::string_view what) const { return find(keys, what); }

    RECORD(Settings, servers, keys, storeId, localStore, localVideos, language, model, system, online, screen)

private:
    static std::string find(const FileMap<std::string, std::string>& map, std::string_view what);
};

// Reads the settings from a file. If there is no such file, all settings have their defaults. A broken
// file throws DataError, which names the file, the member and the reason. So does an unknown member,
// since it is probably misspelt.
Settings readSettings(const Path& file);
