#pragma once

#include "content/SpecialOffer.h"
#include "files/Files.h"
#include "player/Whiteboard.h"

// What was once shown as on sale stays so until the end that it had then, also when the list of offers has changed.
class OfferCache {
public:
    OfferCache(Path folder, Whiteboard& player)
        : m_file(std::move(folder) / "CachedOffersData.json"), m_player(player) {}

    struct Listed {
        const SpecialOffer* offer;
        int ends;
    };
    // With what is listed now: all that is on sale.
    std::vector<SpecialOffer> verify(const std::vector<Listed>& listed, int now);
    [[nodiscard]] int endOf(const SpecialOffer& offer) const;
    void ClearCache() const;  // there is a new list

private:
    [[nodiscard]] bool soldOut(const SpecialOffer& offer) const;
    Path m_file;
    Whiteboard& m_player;
};
