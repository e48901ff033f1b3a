#include "PackThere.h"

#include "PublishedPacks.h"
#include "data/CredibleVersion.h"
#include "design/LevelGroups.h"
#include "packs/Zip.h"
#include "text/Text.h"

PackThere packAt(const ContentPlace& place, const Path& pack, int known) {
    PackThere there{.content = place.read(pack)};
    if (const std::optional<Bytes> text = place.read(numberFileOf(pack)))
        there.number =
            credibleVersion(numberFrom<int>(split(trim(textOf(*text)), '.').back()).value_or(-1), known);
    return there;
}

std::size_t levelCountIn(const Bytes& zip) try {
    return splitLines(textOf(Zip(zip, "").read(levelGroups[0].desc).value_or(Bytes()))).size();
} catch (const DataError&) {
    return 0;
}
