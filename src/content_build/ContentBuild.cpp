#include "ContentBuild.h"

#include "Atlas.h"
#include "Drawings.h"
#include "Sounds.h"
#include "Templates.h"

#include "app/Components.h"
#include "base/Log.h"
#include "content/BalanceSheets.h"
#include "data/Digest.h"
#include "level/LevelPicture.h"
#include "packs/AssetStore.h"
#include "packs/Zip.h"
#include "scene/Template.h"
#include "text/Text.h"

#include <algorithm>

namespace {

constexpr int largestPage = 2048;
constexpr int gap = 4;  // between the pictures of a page

struct PackRules {
    FileMap<std::string, std::vector<std::string>> atlases;  // which pictures lie together
    FileMap<std::string, std::vector<std::string>> packs;  // which keys go where; the others into common.uab
    static constexpr auto record() {
        return fields(field(&PackRules::atlases, "atlases"), field(&PackRules::packs, "packs"));
    }

    static std::string find(
        const FileMap<std::string, std::vector<std::string>>& rules, std::string_view key) {
        for (const auto& [name, patterns] : rules)
            if (std::ranges::any_of(
                    patterns, [&](const std::string& pattern) { return fitsPattern(key, pattern); }))
                return name;
        return {};
    }
};

PackRules readRules(const Path& content) {
    return recordFrom<PackRules>(readJsonFile(content / "packs.json"), "packs.json");
}

Bytes bytesFrom(std::string_view text) { return {bytesOf(text).begin(), bytesOf(text).end()}; }

}  // namespace

ContentBuild::ContentBuild(Path content, Path output)
    : content_(std::move(content)), output_(std::move(output)), cache_(output_ / "content-cache") {
    std::filesystem::create_directories(cache_);
}

void ContentBuild::run() {
    addPictures();
    addTemplates();
    addFolder("materials", ".json", "material", "");
    addFolder("clips", ".json", "clip", "");
    addFolder("balance/texts", ".json", "text", "Assets/Bundles/");
    addBalance();
    addSounds();
    addLanguages();
    addResources();
    addZip("levels", "levels.zip");
    const std::map<std::string, Bytes> built = packs();
    check(built);
    for (const auto& [name, pack] : built) files_["content/" + name] = pack;
    for (const auto& [name, content] : files_) {
        std::filesystem::create_directories((output_ / name).parent_path());
        if (readFile(output_ / name) != content && !replaceFile(output_ / name, content))
            throw DataError(name.string() + " can't be written");
    }
}

// Draws what has changed, and lays the pictures of each atlas together.
void ContentBuild::addPictures() {
    const std::map<std::string, Drawing> drawings = readDrawings(content_);
    const PackRules rules = readRules(content_);
    std::vector<const std::pair<const std::string, Drawing>*> list;
    for (const auto& drawing : drawings) list.push_back(&drawing);

    std::vector<std::shared_ptr<Picture>> drawn(list.size());
    eachInParallel(list.size(), [&](std::size_t i) {
        const auto& [key, drawing] = *list[i];
        const Path cached =
            cache_ / (toHex(md5(bytesOf(drawing.svg + std::to_string(drawing.settings.scale)))) + ".picture");
        if (std::optional<Bytes> bytes = readFile(cached)) {
            drawn[i] = std::make_shared<Picture>(pictureFrom(std::move(*bytes), key));
        } else {
            drawn[i] = std::make_shared<Picture>(drawPicture(drawing.svg, drawing.settings.scale, key));
            replaceFile(cached, packedPicture(*drawn[i]));
        }
    });

    std::map<std::string, std::vector<std::size_t>> together;
    for (std::size_t i = 0; i < list.size(); ++i) {
        const std::string atlas =
            list[i]->second.settings.repeat ? "" : PackRules::find(rules.atlases, list[i]->first);
        together[atlas.empty() ? "/" + list[i]->first : atlas].push_back(i);  // or has a picture to itself
    }
    for (const auto& [atlas, members] : together) {
        const bool alone = atlas.starts_with('/');
        const bool repeats = alone && list[members[0]]->second.settings.repeat;
        std::vector<std::pair<int, int>> sizes;
        for (const std::size_t i : members) sizes.emplace_back(drawn[i]->width, drawn[i]->height);
        AtlasPages pages = alone ? AtlasPages{{AtlasPlace()}, sizes} : packPages(sizes, largestPage, gap);
        std::vector<std::shared_ptr<Picture>> pictures;
        std::vector<std::string> keys;
        for (std::size_t page = 0; page < pages.sizes.size(); ++page) {
            const auto [width, height] = pages.sizes[page];
            keys.push_back(
                alone ? (repeats ? "tiled" : "picture") + atlas : fmt::format("atlas/{}-{}", atlas, page));
            pictures.push_back(std::make_shared<Picture>(Picture{width, height,
                Bytes(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4)}));
            entries_[keys.back()] = {"picture", {}, pictures.back()};
        }
        for (std::size_t m = 0; m < members.size(); ++m) {
            const auto& [key, drawing] = *list[members[m]];
            const Picture& picture = *drawn[members[m]];
            const AtlasPlace& place = pages.places[m];
            const auto page = static_cast<std::size_t>(place.page);
            copyInto(*pictures[page], picture, place.x, place.y, alone ? 0 : gap);
            const float scale = drawing.settings.scale;
            const SpriteEntry sprite{.atlas = keys[page],
                .area = {static_cast<float>(place.x),
                    static_cast<float>(pictures[page]->height - place.y - picture.height),
                    static_cast<float>(picture.width), static_cast<float>(picture.height)},
                .size = {static_cast<float>(picture.width) / scale,
                    static_cast<float>(picture.height) / scale},
                .pivot = {drawing.settings.pivot[0], drawing.settings.pivot[1]},
                .border = drawing.settings.border,
                .unit = drawing.settings.unit};
            entries_[key] = {"sprite", bytesFrom(writeRecord(sprite))};
        }
    }
}

void ContentBuild::addTemplates() {
    if (!std::filesystem::exists(content_ / "templates")) return;
    for (const auto& [key, json] : readTemplates(content_))
        entries_[key] = {"template", bytesFrom(json.dump())};
}

void ContentBuild::addFolder(
    const Path& folder, std::string_view ending, std::string_view type, std::string_view before) {
    if (!std::filesystem::exists(content_ / folder)) return;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(content_ / folder)) {
        if (entry.path().extension() != ending) continue;
        const Json json = readJsonFile(entry.path());  // checks it, and drops what only people read
        std::string key =
            std::string(before) + entry.path().lexically_relative(content_ / folder).generic_string();
        if (type != "text") key.resize(key.size() - ending.size());
        entries_[key] = {std::string(type), bytesFrom(json.dump())};
    }
}

// What the sheets make. The order of tiles goes with the levels.
void ContentBuild::addBalance() {
    if (!std::filesystem::exists(content_ / "balance")) return;
    for (const auto& [name, json] : convertBalance(content_ / "balance"))
        if (name == "LevelsEmitOrder.json")
            levelsEmitOrder_ = bytesFrom(json.dump(4));
        else
            entries_["Assets/Bundles/" + name] = {"text", bytesFrom(json.dump())};
}

void ContentBuild::addSounds() {
    if (!std::filesystem::exists(content_ / "sounds")) return;
    for (auto& [name, sound] : buildSounds(content_, cache_))
        entries_["sounds/" + name] = {"sound", std::move(sound.ogg)};
}

// From sheets whose first line names the columns: the English text, then each language. All languages share the order of
// the texts' hashes.
void ContentBuild::addLanguages() {
    const Path folder = content_ / "language";
    if (!std::filesystem::exists(folder)) return;
    std::map<std::int32_t, std::pair<std::string, std::map<std::string, std::string>>> texts;
    std::vector<std::string> languages;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() != ".tsv") continue;
        const std::vector<std::string> lines = splitLines(readTextFile(entry.path()).value_or(""));
        if (lines.empty()) continue;
        const std::vector<std::string> columns = split(lines[0], '\t');
        for (const std::string& column : columns)
            if (std::ranges::find(languages, column) == languages.end()) languages.push_back(column);
        for (std::size_t i = 1; i < lines.size(); ++i) {
            const std::vector<std::string> cells = split(lines[i], '\t');
            if (cells[0].empty()) continue;
            auto& [key, translations] = texts[static_cast<std::int32_t>(murmur3(bytesOf(cells[0]), 564))];
            if (!key.empty() && key != cells[0])
                throw DataError(
                    fmt::format("language: '{}' and '{}' have the same hash; word one of them differently",
                        key, cells[0]));
            key = cells[0];
            for (std::size_t c = 1; c < cells.size() && c < columns.size(); ++c)
                if (!cells[c].empty()) translations[columns[c]] = cells[c];
        }
    }
    ByteWriter table;
    for (const auto& [hash, text] : texts) table.i32(hash);
    files_["resources/Language/LocalizationHash"] = table.take();
    for (const std::string& language : languages) {
        std::string lines;
        for (const auto& [hash, text] : texts)
            lines += (text.second.contains(language) ? text.second.at(language) : "") + "\n";
        files_[Path("resources/Language") / language] = bytesFrom(lines);
    }
}

void ContentBuild::addResources() {
    const Path folder = content_ / "resources";
    if (!std::filesystem::exists(folder)) return;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) {
            Path name = entry.path().lexically_relative(folder);
            if (name.extension() == ".json") name.replace_extension();  // the game asks for them by bare name
            files_["resources" / name] = readFile(entry.path()).value_or(Bytes());
        }
}

// Every file of a folder, but for those that stand beside the zip.
void ContentBuild::addZip(std::string_view folder, std::string_view name) {
    if (!std::filesystem::exists(content_ / folder)) return;
    std::map<std::string, Bytes> members;
    if (folder == "levels") members["LevelsEmitOrder.json"] = levelsEmitOrder_;
    for (const auto& entry : std::filesystem::directory_iterator(content_ / folder)) {
        const std::string file = entry.path().filename();
        if (!entry.is_regular_file() || entry.path().extension() == ".md") continue;
        Bytes content = readFile(entry.path()).value_or(Bytes());
        if (file.ends_with("_version.txt"))
            files_["content/" + file] = std::move(content);
        else if (entry.path().extension() == ".level")  // drawn as a picture, shipped as a level file
            members[entry.path().stem().string() + ".json"] =
                bytesFrom(readLevelPicture(textOf(content), file).ToJson());
        else
            members[file] = std::move(content);
    }
    files_[Path("content") / name] = zipOf(members);
}

std::map<std::string, Bytes> ContentBuild::packs() const {
    const PackRules rules = readRules(content_);
    std::map<std::string, PackWriter> writers;
    writers["common.uab"];
    for (const auto& [pack, patterns] : rules.packs)
        writers[pack];  // also the empty ones: the game opens them
    for (const auto& [key, entry] : entries_) {
        const std::string pack = PackRules::find(rules.packs, key);
        PackWriter& writer = writers[pack.empty() ? "common.uab" : pack];
        if (entry.picture)
            writer.add(key, *entry.picture);
        else
            writer.add(key, entry.type, entry.content);
    }
    std::map<std::string, Bytes> result;
    for (const auto& [name, writer] : writers) result[name] = writer.finish();
    return result;
}

// Makes everything once as the game would, without a screen: whatever is wrong shows here, and all of it at once.
void ContentBuild::check(const std::map<std::string, Bytes>& packs) const {
    const ComponentTypes types = gameComponents();
    AssetStore store(types);
    int faults = 0;
    const int sink =
        addLogSink([&](LogLevel level, const std::string&) { faults += level == LogLevel::error; });
    for (const auto& [name, content] : packs) store.open(content, name);
    for (const auto& [key, entry] : entries_)
        if (entry.type == "template") store.load<Template>(key);
    removeLogSink(sink);
    if (faults > 0) throw DataError(fmt::format("{} faults in the content", faults));
}
