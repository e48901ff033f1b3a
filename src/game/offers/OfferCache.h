#pragma once

#include "content/SpecialOffer.h"
#include "files/Files.h"
#include "player/Whiteboard.h"

// Keeps offers on sale that the player has seen. They last until the end that he was told, even if the list
// of offers changes meanwhile.
class OfferCache {
public:
    OfferCache(Path folder, Whiteboard& player)
        : m_file(std::move(folder) / "CachedOffersData.json"), m_player(player) {}

    struct Listed {
        const SpecialOffer* offer;
        int ends;
    };
    // All offers that are on sale: those that are listed now, and those that are kept from before.
    std::vector<SpecialOffer> verify(const std::vector<Listed>& listed, int now);
    [[nodiscard]] int endOf(const SpecialOffer& offer) const;
    void ClearCache() const;  // to be called when there is a new list of offers

private:
    [[nodiscard]] bool soldOut(const SpecialOffer& offer) const;
    Path m_file;
    Whiteboard& m_player;
};
