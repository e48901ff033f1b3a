#include "settings/Mail.h"

#include "Engine.h"
#include "Feature.h"

bool Mail::canWrite(const Heart& game) { return !game.engine.settings.server("support").empty(); }

void Mail::write(const Heart& game, std::string_view subject) {
    const Device& device = game.engine.device;
    const std::string body = fmt::format(
        "Please Enter your message here\n\n\n\n________\n\nPlease Do Not Modify This\n\nInstallId: {}\n\n"
        "Model: {}\n\nOS: {}\n\nGame Version: {}\n\n________",
        game.installation.InstallId(), device.model(), device.system(), device.appVersion());
    device.openLink(fmt::format("mailto:{}?subject={}&body={}", game.engine.settings.server("support"),
        MyEscapeURL(subject), MyEscapeURL(body)));
}

std::string Mail::MyEscapeURL(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        const bool plain =
            (byte < 128 && std::isalnum(byte)) || std::string_view("-_.~").find(c) != std::string_view::npos;
        escaped += plain ? std::string(1, c) : fmt::format("%{:02X}", byte);
    }
    return escaped;
}
