#include "Sounds.h"

#include "Parallel.h"
#include "Programs.h"
#include "Recording.h"
#include "Sources.h"
#include "data/Digest.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

namespace {

// Of sox: the higher, the larger. Music is long, and lies under everything else.
constexpr const char *soundQuality = "4", *musicQuality = "-0.3";

// One source file, and the sounds that it plays.
struct Source {
    std::string file, text;
    std::set<std::string> plays;
    std::optional<Recording> recording;  // of a tune
    bool loop = false;
    std::string hash;  // of all that it is made of
};

struct Settings {
    std::string from;
    double pitch = 0, volume = 0;
    static constexpr auto record() {
        return fields(field(&Settings::from, "from"), field(&Settings::pitch, "pitch"),
            field(&Settings::volume, "volume"));
    }
};

class SoundBuilder {
public:
    SoundBuilder(Path content, Path cache)
        : m_folder(std::move(content) / "sounds"), m_cache(std::move(cache)) {
        std::filesystem::create_directories(m_cache);
        for (const auto& entry : std::filesystem::recursive_directory_iterator(m_folder)) {
            const std::string ending = entry.path().extension();
            if (ending != ".sound" && ending != ".tune") continue;
            const std::string file = entry.path().filename(), name = entry.path().stem();
            const std::string text = readTextFile(entry.path()).value_or("");
            if (ending == ".tune")
                addTune(name, file, text);
            else
                addMixtures(name, file, text);
        }
        putInOrder();
    }

    // The sounds that the game asks for, those made from others included, as Ogg files.
    std::map<std::string, Bytes> all() {
        const std::vector<Product> products = listProducts();
        std::set<std::string> needed;
        for (const Product& product : products)
            if (!std::filesystem::exists(product.ogg)) need(product.from, needed);
        for (const std::vector<std::string>& wave : m_waves)
            eachInParallel(wave.size(), [&](std::size_t i) {
                if (needed.contains(wave[i])) makeWav(wave[i]);
            });
        std::vector<Bytes> built(products.size());
        eachInParallel(products.size(), [&](std::size_t i) {
            if (!std::filesystem::exists(products[i].ogg)) makeOgg(products[i]);
            built[i] = readFile(products[i].ogg).value_or(Bytes());
        });
        for (const std::string& name : needed)
            std::filesystem::remove(wav(name));  // large, and soon made anew
        std::map<std::string, Bytes> result;
        for (std::size_t i = 0; i < products.size(); ++i) result[products[i].name] = std::move(built[i]);
        return result;
    }

private:
    struct Product {
        std::string name, from;
        Words effects;
        Path ogg;
    };

    void addTune(const std::string& name, const std::string& file, const std::string& text) {
        const Tune tune = readTune(text, file);
        m_sources[name] = {.file = file, .recording = Recording(tune, file), .loop = tune.loop};
    }

    // One file may hold the sounds of one thing, each after a line with its name.
    void addMixtures(std::string name, const std::string& file, const std::string& text) {
        for (const std::string& line : splitLines(text)) {
            const Words words = wordsOf(line.substr(0, line.find("//")));
            if (words.size() == 2 && words[0] == "sound") name = words[1];
            if (words.size() < 2 || words[0] == "sound") continue;
            Source& source = m_sources[name];
            source.file = file.starts_with(name + ".") ? file : fmt::format("{}, {}", file, name);
            source.text += line.substr(0, line.find("//")) + "\n";
            if (words.size() < (words[1] == "play" ? 3u : words[1] == "note" ? 5u : 2u))
                throw DataError(fmt::format("sounds/{}: '{}' doesn't say what to play", file, line));
            if (words[1] == "play") source.plays.insert(words[2]);
            if (words[1] == "note") source.plays.insert(addNote(words[2], words[3]));
        }
    }

    // Material: one note of an instrument.
    static std::string noteOf(const std::string& program, const std::string& pitch) {
        return fmt::format("_note-{}-{}", program, pitch);
    }
    std::string addNote(const std::string& program, const std::string& pitch) {
        std::string name = noteOf(program, pitch);
        if (!m_sources.contains(name))
            addTune(name, name,
                fmt::format("track one {} 127\nA | {} _ _ _ |\nthen channels 1 gain -n -3", program, pitch));
        return name;
    }

    // In waves: what a sound plays has to be there before it.
    void putInOrder() {
        std::set<std::string> made;
        while (made.size() < m_sources.size()) {
            std::vector<std::string> wave;
            for (const auto& [name, source] : m_sources)
                if (!made.contains(name) && std::ranges::all_of(source.plays, [&](const std::string& other) {
                        return made.contains(other);
                    }))
                    wave.push_back(name);
            if (wave.empty()) throw DataError("sounds: some play each other, or one that does not exist");
            for (const std::string& name : wave) {
                Source& source = m_sources[name];
                std::string all = source.recording ? source.recording->hash() : source.text;
                for (const std::string& other : source.plays) all += m_sources[other].hash;
                source.hash = toHex(md5(bytesOf(all)));
            }
            made.insert(wave.begin(), wave.end());
            m_waves.push_back(std::move(wave));
        }
    }

    void need(const std::string& name, std::set<std::string>& needed) const {
        if (needed.insert(name).second)
            for (const std::string& other : m_sources.at(name).plays) need(other, needed);
    }

    [[nodiscard]] Path wav(const std::string& name) const {
        return m_cache / (m_sources.at(name).hash + ".wav");
    }

    void makeWav(const std::string& name) const {
        if (std::filesystem::exists(wav(name))) return;
        const Source& source = m_sources.at(name);
        const Path beside = m_cache / (source.hash + "_new.wav");
        if (source.recording)
            source.recording->write(beside);
        else
            mixVoices(source, beside);
        std::filesystem::rename(beside, wav(name));
    }

    void mixVoices(const Source& source, const Path& result) const {
        Words mix{"sox", "-R"}, voices;
        std::string effects;
        std::optional<double> loudness;
        for (const std::string& line : splitLines(source.text)) {
            const Words words = wordsOf(line);
            if (words.empty()) continue;
            if (words[0] == "then") {
                effects = line.substr(line.find("then") + 4);
                continue;
            }
            if (words[0] == "loudness") {
                loudness = numberFrom<double>(words[1]);
                continue;
            }
            const std::string voice = m_cache / fmt::format("{}-{}.wav", source.hash, voices.size());
            Words command{"sox", "-R"};
            if (words[1] == "play") {
                command.insert(command.end(), {wav(words[2]), "-c", "1", voice});
                command.insert(command.end(), words.begin() + 3, words.end());
            } else if (words[1] == "note") {
                const double length = numberFrom<double>(words[4]).value_or(1);
                command.insert(command.end(), {wav(noteOf(words[2], words[3])), "-c", "1", voice, "fade", "l",
                                                  "0", words[4], fmt::format("{:.3f}", length * 0.8)});
                command.insert(command.end(), words.begin() + 5, words.end());
            } else {
                command.insert(command.end(), {"-n", "-r", "44100", "-c", "1", voice});
                command.insert(command.end(), words.begin() + 1, words.end());
            }
            command.insert(command.end(), {"pad", words[0]});
            runProgram(command, "sounds/" + source.file);
            voices.push_back(voice);
        }
        if (voices.empty()) throw DataError(fmt::format("sounds/{} has no voice", source.file));
        if (voices.size() > 1) mix.emplace_back("-m");
        mix.insert(mix.end(), voices.begin(), voices.end());
        mix.insert(mix.end(), {"-e", "floating-point", "-b", "32", result});
        for (const std::string& word : wordsOf(effects)) mix.push_back(word);
        runProgram(mix, "sounds/" + source.file);
        for (const std::string& voice : voices) std::filesystem::remove(voice);
        if (!loudness) return;
        Wave sound = Wave::read(result);
        sound.setLoudness(*loudness, "sounds/" + source.file);
        sound.write(result);
    }

    [[nodiscard]] std::vector<Product> listProducts() const {
        const auto table = recordFrom<FileMap<std::string, Settings>>(
            readJsonFile(m_folder / "sounds.json"), "sounds/sounds.json");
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
            if (settings.pitch != 0)
                product.effects.insert(product.effects.end(),
                    {"speed", fmt::format("{:.6f}", std::exp2(settings.pitch / 12)), "rate", "44100"});
            if (settings.volume != 0)
                product.effects.insert(product.effects.end(), {"gain", fmt::format("{}", settings.volume)});
            std::string id = source.hash;
            for (const std::string& word : product.effects) id += word;
            product.ogg = m_cache / (toHex(md5(bytesOf(id))) + ".ogg");
        }
        return products;
    }

    void makeOgg(const Product& product) const {
        const Path beside = product.ogg.native() + "_" + product.name + ".ogg";  // two may be made alike
        Words command{"sox", "-R", wav(product.from), product.effects[0], product.effects[1], beside};
        command.insert(command.end(), product.effects.begin() + 2, product.effects.end());
        runProgram(command, "sounds/" + product.name);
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
