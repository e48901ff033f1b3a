/*
 * Keeps a list of entered components, each numbered from one rising count, so that entering again
 * is distinguishable.
 */
#include "render/Cuts.h"

#include <algorithm>

void Cuts::enter(const Component& component, bool fadesIn) {
    static std::uint64_t last = 0;
    m_entered.push_back({&component, fadesIn, ++last});
}

void Cuts::leave(const Component& component) {
    std::erase_if(m_entered, [&](const Entered& each) { return each.component == &component; });
}
