/*
 * Reads the wanted templates through a chain of delayed calls, one asset each; the chain ends when
 * the list is done or metagame mode is left, and `want` or the `shown` event starts it again.
 */
#include "meta/ReadAhead.h"

#include "Engine.h"
#include "IslandMoments.h"
#include "content/AssetManager.h"

ReadAhead::ReadAhead(Heart& game) : m_game(game) {
    game.islandMoments.shown.connect(*this, [this](int) { goOn(); });
}

void ReadAhead::want(std::initializer_list<std::string> templates) {
    for (const std::string& key : templates)
        if (std::ranges::find(m_wanted, key) == m_wanted.end()) m_wanted.push_back(key);
    goOn();
}

void ReadAhead::goOn() {
    constexpr Seconds apart = 0.15;
    if (m_goesOn || m_read.size() == m_wanted.size() || m_game.Mode() != GameMode::Metagame) return;
    m_goesOn = true;
    const auto readNext = [this] {
        m_goesOn = false;
        if (m_game.Mode() != GameMode::Metagame) return;  // a level has enough to do
        // How many are read is also the next one's index.
        m_read.push_back(m_game.assetManager.LoadCommonAsset(m_wanted[m_read.size()]));
        goOn();
    };
    m_game.engine.tweens.call(apart, readNext, this);
}
