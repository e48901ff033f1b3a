/*
 * Opens the device's mail program with a letter to support, already filled with details of the
 * installation, and reports through `begun` or a message whether that worked.
 */
#include "settings/Mail.h"

#include "Engine.h"
#include "Feature.h"

bool Mail::canWrite(const Heart& game) { return !game.engine.settings.server("support").empty(); }

void Mail::write(Heart& game, std::string_view subject, std::function<void()> begun) {
    constexpr Seconds patience = 3;
    Engine& engine = game.engine;
    // A press is ignored only while an answer is awaited and three seconds have not passed. After
    // a press at 10, one at 12 does nothing and one at 14 tries again.
    if (engine.routines.running(m_waits) && engine.clock.real() < m_again) return;  // one letter is enough
    m_again = engine.clock.real() + patience;
    const Device& device = engine.device;
    const std::string body = fmt::format(
        "Please Enter your message here\n\n\n\n________\n\nPlease Do Not Modify This\n\nInstallId: {}\n\n"
        "Model: {}\n\nOS: {}\n\nGame Version: {}\n\n________",
        game.installation.InstallId(), device.model(), device.system(), device.appVersion());
    const LinkAnswer opens = device.openLink(fmt::format("mailto:{}?subject={}&body={}",
        engine.settings.server("support"), MyEscapeURL(subject), MyEscapeURL(body)));
    // The old wait ends first, so a late answer to it cannot call its `begun` as well.
    engine.routines.stop(m_waits);
    m_waits = engine.routines.start(await(&game, opens, std::move(begun)), this);
}

// The arguments are taken by value because the routine outlives the call to write.
Routine Mail::await(Heart* game, LinkAnswer opens, std::function<void()> begun) {
    const auto isKnown = [opens] { return opens.opens().has_value(); };
    co_await until(isKnown);  // in a later frame, since `begun` may destroy this letter
    if (*opens.opens())
        begun();
    else
        game->popups.ShowFlyingMessage("No mail program opens. Please write to the address below.");
}

std::string Mail::MyEscapeURL(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        // The unsigned byte keeps isalnum within its valid range. A space becomes %20, and "é" in
        // UTF-8 becomes %C3%A9, byte by byte.
        const bool plain =
            (byte < 128 && std::isalnum(byte)) || std::string_view("-_.~").find(c) != std::string_view::npos;
        escaped += plain ? std::string(1, c) : fmt::format("%{:02X}", byte);
    }
    return escaped;
}
