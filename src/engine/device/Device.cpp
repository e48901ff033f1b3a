#include "device/Device.h"

#include "base/Log.h"
#include "device/Desktop.h"

#include <algorithm>
#include <fstream>

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>

namespace {

constexpr float usualDpi = 96;
// How long an answer about the network is used again, since asking in every frame would cost too much.
constexpr Seconds networkHolds = 1;

std::string machineModel() {
    std::string model;
    std::ifstream file("/sys/devices/virtual/dmi/id/product_name");
    std::getline(file, model);
    if (!model.empty()) return model;
    utsname name{};
    uname(&name);
    return name.machine;
}

std::string machineSystem() {
    utsname name{};
    uname(&name);
    return fmt::format("{} {}", name.sysname, name.release);
}

SystemLanguage machineLanguage() {
    SDL_Locale* const preferred = SDL_GetPreferredLocales();
    SystemLanguage language = SystemLanguage::Unknown;
    for (const SDL_Locale* one = preferred; one && one->language && language == SystemLanguage::Unknown;
         ++one)
        language = systemLanguage(one->language, one->country ? one->country : "");
    SDL_free(preferred);
    return language == SystemLanguage::Unknown ? SystemLanguage::English : language;
}

float screenDpi() {
    float dpi = 0;
    const bool known = SDL_WasInit(SDL_INIT_VIDEO) && SDL_GetDisplayDPI(0, &dpi, nullptr, nullptr) == 0;
    return known && dpi > 0 ? dpi : usualDpi;
}

bool networkIsUp() {
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return false;
    bool up = false;
    for (const ifaddrs* one = all; one; one = one->ifa_next) {
        const int family = one->ifa_addr ? one->ifa_addr->sa_family : AF_UNSPEC;
        up |= (family == AF_INET || family == AF_INET6) && (one->ifa_flags & IFF_RUNNING) &&
              !(one->ifa_flags & IFF_LOOPBACK);
    }
    freeifaddrs(all);
    return up;
}

}  // namespace

SystemLanguage systemLanguage(std::string_view language, std::string_view country) {
    using enum SystemLanguage;
    if (language == "zh") {
        const bool traditional = country == "TW" || country == "HK" || country == "MO" || country == "Hant";
        return traditional ? ChineseTraditional : ChineseSimplified;
    }
    constexpr std::pair<std::string_view, SystemLanguage> codes[] = {{"en", English}, {"fr", French},
        {"de", German}, {"it", Italian}, {"ja", Japanese}, {"ko", Korean}, {"pt", Portuguese},
        {"ru", Russian}, {"es", Spanish}, {"tr", Turkish}};
    const auto* found =
        std::ranges::find(codes, language, &std::pair<std::string_view, SystemLanguage>::first);
    return found == std::end(codes) ? Unknown : found->second;
}

Device::Device(const Settings& settings, const Clock& clock, std::string appVersion, OpenLink openLink)
    : m_clock(clock),
      m_openLink(std::move(openLink)),
      m_model(settings.model ? *settings.model : machineModel()),
      m_system(settings.system ? *settings.system : machineSystem()),
      m_appVersion(std::move(appVersion)),
      m_language(settings.language ? *settings.language : machineLanguage()),
      m_margins(settings.screen.margins),
      m_dpi(settings.screen.dpi > 0 ? settings.screen.dpi : screenDpi()),
      m_width(settings.screen.width),
      m_height(settings.screen.height),
      m_onlineSetting(settings.online) {}

void Device::setScreen(int width, int height) {
    m_width = std::max(width, 1);
    m_height = std::max(height, 1);
}

ScreenArea Device::safeArea() const {
    const auto [left, top, right, bottom] = m_margins;
    return {left, bottom, std::max(m_width - left - right, 1), std::max(m_height - top - bottom, 1)};
}

ScreenOrientation Device::orientation() const {
    if (SDL_WasInit(SDL_INIT_VIDEO)) switch (SDL_GetDisplayOrientation(0)) {
        case SDL_ORIENTATION_LANDSCAPE: return ScreenOrientation::LandscapeLeft;
        case SDL_ORIENTATION_LANDSCAPE_FLIPPED: return ScreenOrientation::LandscapeRight;
        case SDL_ORIENTATION_PORTRAIT: return ScreenOrientation::Portrait;
        case SDL_ORIENTATION_PORTRAIT_FLIPPED: return ScreenOrientation::PortraitUpsideDown;
        default: break;
        }
    return m_width >= m_height ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait;
}

bool Device::online() const {
    if (m_onlineSetting) return *m_onlineSetting;
    if (m_clock.real() >= m_askAgainAt) {
        m_askAgainAt = m_clock.real() + networkHolds;
        m_online = networkIsUp();
    }
    return m_online;
}

LinkAnswer Device::openLink(const std::string& url) const {
    if (url.empty()) return false;
    constexpr std::string_view kinds[] = {"https://", "http://", "mailto:", "market://", "itms-apps://"};
    if (std::ranges::none_of(kinds, [&](std::string_view kind) { return url.starts_with(kind); })) {
        logWarning("not opened, neither a web address nor a page of the store: {}", url);
        return false;
    }
    return m_openLink ? m_openLink(url) : openOnDesktop(url);
}
