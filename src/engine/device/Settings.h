#pragma once

#include "data/Record.h"
#include "device/SystemLanguage.h"
#include "files/Files.h"

struct ScreenSettings {
    int width = 1560;  // a window stands for a phone held sideways
    int height = 720;
    bool fullScreen = false;
    float dpi = 320;                  // as on that phone; 0: what the device says
    std::array<int, 4> margins = {};  // left, top, right, bottom: pixels behind notches and round corners
    RECORD(ScreenSettings, width, height, fullScreen, dpi, margins)
};

// What differs from one place of running to another, read from one JSON file. Every member may be
// absent, and so may the file: the defaults work without any server.
struct Settings {
    FileMap<std::string, std::string> servers;  // addresses by what they serve
    FileMap<std::string, std::string> keys;     // what is agreed with those servers; never logged
    std::string storeId;
    std::string localStore;                  // a file of prices: purchases are played through on this machine
    bool localVideos = false;                // a panel stands in for videos that pay a reward
    std::optional<SystemLanguage> language;  // none, here and below: what the device says
    std::optional<std::string> model;
    std::optional<std::string> system;
    std::optional<bool> online;
    ScreenSettings screen;

    // Empty where none is set: then there is no such service.
    [[nodiscard]] std::string server(std::string_view what) const { return find(servers, what); }
    [[nodiscard]] std::string key(std::string_view what) const { return find(keys, what); }

    RECORD(Settings, servers, keys, storeId, localStore, localVideos, language, model, system, online, screen)

private:
    static std::string find(const FileMap<std::string, std::string>& map, std::string_view what);
};

// Gives the defaults when there is no such file. A broken file throws DataError, which names the
// file, the member and the reason; so does an unknown member, since it is a slip of the pen.
Settings readSettings(const Path& file);
