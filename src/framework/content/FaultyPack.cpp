/*
 * Opens the required packs one after another and stops at the first that throws DataError.
 */
#include "content/FaultyPack.h"

#include "base/Log.h"
#include "content/AssetBundlesDownloader.h"
#include "packs/Pack.h"
#include "packs/Zip.h"

std::string faultyPack(const Path& shipped) {
    std::string name = "AssetBundlesCfg";
    try {
        const std::string text = readResource("AssetBundlesCfg").value_or("{}");
        std::vector<std::string> needed =
            readRecord<AssetBundlesConfig>(text, "AssetBundlesCfg").InstalledBundles;
        needed.insert(needed.end(), {"common.uab", "ballance.uab", "reloadable_meta.uab"});
        // The assignment inside the path notes which pack is being opened, so the handler can
        // return it. Until then `name` holds the configuration's name, for one that can't be read.
        for (const std::string& each : needed) Pack::open(shipped / (name = each));
        const Zip levels(shipped / (name = "levels.zip"));
        return "";
    } catch (const DataError& error) {
        logError("{}", error.what());
        return name;
    }
}
