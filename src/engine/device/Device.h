#pragma once

#include "device/LinkAnswer.h"
#include "device/Settings.h"
#include "time/Clock.h"

#include <functional>
#include <string>

enum class ScreenOrientation { Portrait = 1, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

// A part of the screen, in pixels from its lower left corner.
struct ScreenArea {
    int x = 0, y = 0, width = 0, height = 0;
    friend bool operator==(const ScreenArea&, const ScreenArea&) = default;
};

// The screen, for objects in the scene: `scene.shared<ShownScreen>()`. The engine keeps it up to date.
struct ShownScreen {
    int width = 1920, height = 1080;
    ScreenArea safeArea{0, 0, 1920, 1080};  // free of notches and round corners
    ScreenOrientation orientation = ScreenOrientation::LandscapeLeft;
};

// What the program knows of the machine that it runs on. Values from the settings replace the machine's own.
class Device {
public:
    using OpenLink = std::function<LinkAnswer(const std::string& url)>;

    // `openLink` stands in for the device's own way of opening links.
    Device(const Settings& settings, const Clock& clock, std::string appVersion, OpenLink openLink = {});

    [[nodiscard]] const std::string& model() const { return m_model; }
    [[nodiscard]] const std::string& system() const { return m_system; }
    [[nodiscard]] const std::string& appVersion() const { return m_appVersion; }
    [[nodiscard]] SystemLanguage language() const { return m_language; }

    // Takes the size of the window's picture, at first and whenever it changes.
    void setScreen(int width, int height);
    [[nodiscard]] int screenWidth() const { return m_width; }
    [[nodiscard]] int screenHeight() const { return m_height; }
    [[nodiscard]] float dpi() const { return m_dpi; }  // never 0
    [[nodiscard]] ScreenArea safeArea() const;
    [[nodiscard]] ScreenOrientation orientation() const;

    // Whether there is any network at all, not whether a certain server answers. Cheap enough for
    // every frame.
    [[nodiscard]] bool online() const;

    // Opens web and mail addresses and pages of a store. Nothing else is opened, since links also come from
    // outside. The empty address isn't opened either, without a word, since settings may name none.
    LinkAnswer openLink(const std::string& url) const;

private:
    const Clock& m_clock;
    OpenLink m_openLink;
    std::string m_model, m_system, m_appVersion;
    SystemLanguage m_language;
    std::array<int, 4> m_margins;
    float m_dpi;
    int m_width, m_height;
    std::optional<bool> m_onlineSetting;
    mutable bool m_online = false;
    mutable Seconds m_askAgainAt = 0;
};
