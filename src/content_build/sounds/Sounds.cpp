/*
 * Builds Ogg files from tunes, mixtures and the table in sounds.json, and makes again just what
 * the cache lacks. The constructor reads the sources, adds the notes that mixtures play, and then
 * finds the order and the hashes, which name the files in the cache. all() works backwards from
 * the products: it looks for missing Ogg files, records the waves that these need, group by group,
 * and packs them. The waves are removed afterwards, while the Ogg files stay for the next build.
 */
#include "sounds/Sounds.h"

#include "common/Progress.h"
#include "common/Sources.h"
#include "data/Digest.h"
#include "sounds/Mixture.h"
#include "sounds/Recording.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

namespace {

// Qualities of sox: a higher one makes a larger file. Music gets a low quality, because it is long and only
// in the background.
constexpr const char *soundQuality = "3", *musicQuality = "-0.4";
// Samples a second. Music needs fewer, because at its low quality it has hardly any high tones.
constexpr const char *soundRate = "44100", *musicRate = "32000";

// The source of a sound: a tune or a mixture.
struct Source {
    std::optional<Recording> recording;
    std::optional<Mixture> mixture;
    bool loop = false;
    // Empty until putInOrder() fills it in; wav() and listProducts() name their files by it.
    std::string hash = {};  // hash of everything that the sound is made from
    [[nodiscard]] std::set<std::string> plays() const {
        return mixture ? mixture->plays() : std::set<std::string>();
    }
};

struct Settings {
    // The source that the sound is made from. Empty means the source with the sound's own name.
    std::string from;
    // Pitch is in semitones and volume in decibels. At 0 the effect is left out of the command.
    double pitch = 0, volume = 0;
    RECORD(Settings, from, pitch, volume)
};

class SoundBuilder {
public:
    SoundBuilder(Path content, Path cache)
        : m_folder(std::move(content) / "sounds"), m_cache(std::move(cache)) {
        std::filesystem::create_directories(m_cache);
        for (const auto& entry : std::filesystem::recursive_directory_iterator(m_folder)) {
            const std::string ending = entry.path().extension();
            if (!isContent(entry) || (ending != ".sound" && ending != ".tune")) continue;
            const std::string file = entry.path().filename(), name = entry.path().stem();
            const std::string text = readTextFile(entry.path()).value_or("");
            if (ending == ".tune")
                addTune(name, file, text);
            else
                addMixtures(name, file, text);
        }
        // A mixture can play a note that has no file. Such notes become tunes of their own here,
        // before putInOrder(), which would otherwise report them as sounds that don't exist. The
        // set keeps a note that several mixtures play from being added twice.
        std::set<std::string> notes;
        for (const auto& [name, source] : m_sources)
            for (const std::string& sound : source.plays())
                if (Mixture::isNote(sound)) notes.insert(sound);
        for (const std::string& note : notes) addTune(note, note, Mixture::tuneOfNote(note));
        putInOrder();
    }

    // All sounds as Ogg files, by their keys.
    std::map<std::string, Bytes> all() {
        const std::vector<Product> products = listProducts();
        std::set<std::string> needed;
        // A product whose Ogg file is in the cache needs no wave, and neither do the sounds that
        // went into it.
        for (const Product& product : products)
            if (!std::filesystem::exists(product.ogg)) need(product.from, needed);
        // The group is copied, because the names that aren't needed are erased from it. The groups
        // must be made in this order: a mixture reads the waves of the sounds that it plays, and
        // these come from earlier groups.
        for (std::vector<std::string> wave : m_waves) {
            std::erase_if(wave, [&](const std::string& name) { return !needed.contains(name); });
            eachWithProgress("Recording sounds", wave.size(), [&](std::size_t i) { makeWav(wave[i]); });
        }
        // One place for each product, filled by index, so that the result doesn't depend on the
        // order of packing.
        std::vector<Bytes> built(products.size());
        eachWithProgress("Packing sounds", products.size(), [&](std::size_t i) {
            if (!std::filesystem::exists(products[i].ogg)) makeOgg(products[i]);
            built[i] = readFile(products[i].ogg).value_or(Bytes());
        });
        // This has to wait until the packing is done, because makeOgg() reads these waves.
        for (const std::string& name : needed)
            std::filesystem::remove(wav(name));  // the file is large, and quickly made again
        std::map<std::string, Bytes> result;
        for (std::size_t i = 0; i < products.size(); ++i) result[products[i].name] = std::move(built[i]);
        return result;
    }

private:
    struct Product {
        std::string name, from;
        // Begins with "-C" and the quality, which makeOgg() takes by their places; the effects of
        // sox follow.
        Words effects;
        Path ogg;
    };

    void addTune(const std::string& name, const std::string& file, const std::string& text) {
        const Tune tune = readTune(text, file);
        m_sources[name] = {.recording = Recording(tune, file), .loop = tune.loop};
    }

    // A file may hold all sounds of one thing. Each begins with a line that has its name.
    void addMixtures(std::string name, const std::string& file, const std::string& text) {
        // Lines before the first "sound" line belong to the name of the file, so a file with a
        // single sound needs no such line.
        for (const std::string& line : splitLines(text)) {
            const Words words = wordsOf(line.substr(0, line.find("//")));
            if (words.empty()) continue;
            if (words[0] == "sound" && words.size() == 2) {
                name = words[1];
                continue;
            }
            std::optional<Mixture>& mixture = m_sources[name].mixture;
            // The mixture is made at its first command, so a "sound" line with nothing after it
            // adds no sound.
            if (!mixture) mixture.emplace(fmt::format("sounds/{}, {}", file, name));
            mixture->add(words);
        }
    }

    // Sorts the sounds into groups that are made one after another. The sounds that a sound plays are in an
    // earlier group.
    void putInOrder() {
        std::set<std::string> made;
        // If 'a' plays 'b' and 'b' plays the note 'n', the groups are {n}, {b} and {a}. A source
        // that plays nothing is in the first group.
        while (made.size() < m_sources.size()) {
            std::vector<std::string> wave;
            for (const auto& [name, source] : m_sources)
                if (!made.contains(name) &&
                    std::ranges::all_of(
                        source.plays(), [&](const std::string& other) { return made.contains(other); }))
                    wave.push_back(name);
            // Sources are left, but none of them can be made: one plays a missing sound, or some
            // play each other in a circle. Without this check the loop would never end.
            if (wave.empty()) {
                const auto stuck = std::ranges::find_if(
                    m_sources, [&](const auto& source) { return !made.contains(source.first); });
                throw DataError(
                    fmt::format("sounds: '{}' plays one that does not exist, or that plays it in its turn",
                        stuck->first));
            }
            // The played sounds are in earlier groups, so their hashes are ready. As these hashes
            // go into this one, a change to a note also changes the names of the files for the
            // sounds that play it, directly or through others.
            for (const std::string& name : wave) {
                Source& source = m_sources[name];
                std::string all = source.recording ? source.recording->hash() : source.mixture->text();
                for (const std::string& other : source.plays()) all += m_sources[other].hash;
                source.hash = toHex(md5(bytesOf(all)));
            }
            // The names are added after the search of the whole group. Otherwise a sound could get
            // into the same group as one that it plays.
            made.insert(wave.begin(), wave.end());
            m_waves.push_back(std::move(wave));
        }
    }

    void need(const std::string& name, std::set<std::string>& needed) const {
        // A name that is in the set already has been followed before, so shared sounds are visited
        // once.
        if (needed.insert(name).second)
            for (const std::string& other : m_sources.at(name).plays()) need(other, needed);
    }

    [[nodiscard]] Path wav(const std::string& name) const {
        return m_cache / (m_sources.at(name).hash + ".wav");
    }

    void makeWav(const std::string& name) const {
        // The name contains the hash, so a file that exists was made from the same content.
        if (std::filesystem::exists(wav(name))) return;
        const Source& source = m_sources.at(name);
        // Written under another name and renamed when it is complete, so that a build that stops
        // halfway leaves no broken file that the next one would take for finished.
        const Path beside = m_cache / (source.hash + "_new.wav");
        if (source.recording)
            source.recording->write(beside);
        else
            source.mixture->write(beside, [this](const std::string& sound) { return wav(sound); });
        std::filesystem::rename(beside, wav(name));
    }

    [[nodiscard]] std::vector<Product> listProducts() const {
        const auto table = recordFrom<FileMap<std::string, Settings>>(
            readJsonFile(m_folder / "sounds.json"), "sounds/sounds.json", {.knownOnly = true});
        // Sources become products under their own names, except those that begin with '_', which
        // are material for others. Rows of the table then replace these default settings or add
        // further products, such as a second sound from one source.
        std::map<std::string, Settings> rows;
        for (const auto& [name, source] : m_sources)
            if (!name.starts_with('_')) rows[name] = {};
        for (const auto& [name, settings] : table) rows[name] = settings;

        std::vector<Product> products;
        for (const auto& [name, settings] : rows) {
            Product& product =
                products.emplace_back(Product{name, settings.from.empty() ? name : settings.from, {}, {}});
            if (!m_sources.contains(product.from))
                throw DataError(fmt::format(
                    "sounds/sounds.json: '{}' is made from '{}', which does not exist", name, product.from));
            const Source& source = m_sources.at(product.from);
            product.effects = {"-C", source.loop ? musicQuality : soundQuality};
            // A pitch of 12 gives a speed of 2, an octave higher and half as long; -12 gives 0.5.
            if (settings.pitch != 0)
                product.effects.insert(
                    product.effects.end(), {"speed", fmt::format("{:.6f}", std::exp2(settings.pitch / 12))});
            // "speed" changes the sample rate along with the pitch, so "rate" has to follow it and
            // bring back a common one. Loops get their lower rate even without a change of pitch.
            if (settings.pitch != 0 || source.loop)
                product.effects.insert(product.effects.end(), {"rate", source.loop ? musicRate : soundRate});
            if (settings.volume != 0)
                product.effects.insert(product.effects.end(), {"gain", fmt::format("{}", settings.volume)});
            // The effects are part of the name, so new settings lead to a new file. The product's
            // own name is not, so products with the same source and effects share one.
            std::string id = source.hash;
            for (const std::string& word : product.effects) id += word;
            product.ogg = m_cache / (toHex(md5(bytesOf(id))) + ".ogg");
        }
        return products;
    }

    void makeOgg(const Product& product) const {
        // Two sounds may lead to the same file, so each is first written under its own name.
        const Path beside = product.ogg.native() + "_" + product.name + ".ogg";
        // The quality is an option of the output file and must stand before it, while the effects
        // must come after it.
        Words command{
            "sox", "-R", wav(product.from), product.effects[0], product.effects[1], "-t", "ogg", newFile};
        command.insert(command.end(), product.effects.begin() + 2, product.effects.end());
        makeFile(beside, command, "sounds/" + product.name);
        std::filesystem::rename(beside, product.ogg);
    }

    Path m_folder, m_cache;
    std::map<std::string, Source> m_sources;
    std::vector<std::vector<std::string>> m_waves;
};

}  // namespace

std::map<std::string, Bytes> buildSounds(const Path& content, const Path& cache) {
    return SoundBuilder(content, cache).all();
}
