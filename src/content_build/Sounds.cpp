#include "Sounds.h"

#include "Parallel.h"
#include "Program.h"
#include "Sources.h"
#include "Tune.h"
#include "data/Digest.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

namespace {

constexpr const char* soundFont = "/usr/share/sounds/sf2/TimGM6mb.sf2";

using Words = std::vector<std::string>;

void run(const Words& command, const Path& said, std::string_view what) {
    runProgram(command, said, fmt::format("sounds/{}", what));
}

// One source file, and the sounds that it plays.
struct Source {
    std::string file, text;
    std::set<std::string> plays;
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
            Source& source = m_sources[entry.path().stem()];
            source.file = entry.path().filename();
            source.text = readTextFile(entry.path()).value_or("");
            for (const std::string& line : splitLines(source.text))
                if (const Words words = wordsOf(line);
                    ending == ".sound" && words.size() > 2 && words[1] == "play")
                    source.plays.insert(words[2]);
        }
    }

    std::map<std::string, Bytes> all() {
        // Wave by wave: what a sound plays has to be there before it.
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
                std::string all = source.file + source.text;
                for (const std::string& other : source.plays) all += m_sources[other].hash;
                source.hash = toHex(md5(bytesOf(all)));
            }
            eachInParallel(wave.size(), [&](std::size_t i) { makeWav(wave[i]); });
            made.insert(wave.begin(), wave.end());
        }
        return packed();
    }

private:
    [[nodiscard]] Path wav(const std::string& name) const {
        return m_cache / (m_sources.at(name).hash + ".wav");
    }

    void makeWav(const std::string& name) const {
        if (std::filesystem::exists(wav(name))) return;
        const Source& source = m_sources.at(name);
        const Path beside = m_cache / (source.hash + "_new.wav");
        if (source.file.ends_with(".tune"))
            playTune(source, beside);
        else
            mixVoices(source, beside);
        std::filesystem::rename(beside, wav(name));
    }

    void mixVoices(const Source& source, const Path& result) const {
        const Path said = m_cache / (source.hash + ".txt");
        Words mix{"sox", "-R"}, voices;
        std::string effects;
        for (std::string line : splitLines(source.text)) {
            line = line.substr(0, line.find("//"));
            const Words words = wordsOf(line);
            if (words.empty()) continue;
            if (words[0] == "then") {
                effects = line.substr(line.find("then") + 4);
                continue;
            }
            const std::string voice = m_cache / fmt::format("{}-{}.wav", source.hash, voices.size());
            Words command{"sox", "-R"};
            if (words.size() > 2 && words[1] == "play") {
                command.insert(command.end(), {wav(words[2]), "-c", "1", voice});
                command.insert(command.end(), words.begin() + 3, words.end());
            } else {
                command.insert(command.end(), {"-n", "-r", "44100", "-c", "1", voice});
                command.insert(command.end(), words.begin() + 1, words.end());
            }
            command.insert(command.end(), {"pad", words[0]});
            run(command, said, source.file);
            voices.push_back(voice);
        }
        if (voices.empty()) throw DataError(fmt::format("sounds/{} has no voice", source.file));
        if (voices.size() > 1) mix.emplace_back("-m");
        mix.insert(mix.end(), voices.begin(), voices.end());
        mix.push_back(result);
        for (const std::string& word : wordsOf(effects)) mix.push_back(word);
        run(mix, said, source.file);
        for (const std::string& voice : voices) std::filesystem::remove(voice);
        std::filesystem::remove(said);
    }

    void playTune(const Source& source, const Path& result) const {
        const Tune tune = readTune(source.text, source.file);
        const Path said = m_cache / (source.hash + ".txt"), midi = m_cache / (source.hash + ".mid"),
                   played = m_cache / (source.hash + "-0.wav");
        replaceFile(midi, tune.midi);
        run({"fluidsynth", "-ni", "-r", "44100", "-g", "0.7", "-R", "1", "-C", "0", "-F", played, soundFont,
                midi},
            said, source.file);
        Words command{"sox", "-R", played, result};
        if (tune.loop)
            command.insert(command.end(),
                {"trim", fmt::format("{:.6f}", tune.seconds), fmt::format("{:.6f}", tune.seconds)});
        for (const std::string& word : wordsOf(tune.effects)) command.push_back(word);
        run(command, said, source.file);
        for (const Path& file : {said, midi, played}) std::filesystem::remove(file);
    }

    // The sounds that the game asks for, those made from others included, as Ogg files.
    std::map<std::string, Bytes> packed() const {
        const auto table = recordFrom<FileMap<std::string, Settings>>(
            readJsonFile(m_folder / "sounds.json"), "sounds/sounds.json");
        std::map<std::string, Settings> rows;
        for (const auto& [name, source] : m_sources)
            if (!name.starts_with('_')) rows[name] = {};
        for (const auto& [name, settings] : table) rows[name] = settings;

        std::vector<std::pair<std::string, Settings>> list(rows.begin(), rows.end());
        std::vector<Bytes> built(list.size());
        eachInParallel(list.size(), [&](std::size_t i) {
            const auto& [name, settings] = list[i];
            const std::string from = settings.from.empty() ? name : settings.from;
            if (!m_sources.contains(from))
                throw DataError(fmt::format(
                    "sounds/sounds.json: '{}' is made from '{}', which does not exist", name, from));
            Words effects;
            if (settings.pitch != 0)
                effects.insert(effects.end(),
                    {"speed", fmt::format("{:.6f}", std::exp2(settings.pitch / 12)), "rate", "44100"});
            if (settings.volume != 0)
                effects.insert(effects.end(), {"gain", fmt::format("{}", settings.volume)});
            std::string id = m_sources.at(from).hash;
            for (const std::string& word : effects) id += word;
            const std::string hash = toHex(md5(bytesOf(id)));
            const Path ogg = m_cache / (hash + ".ogg"), beside = m_cache / (hash + "_" + name + ".ogg");
            if (!std::filesystem::exists(ogg)) {
                Words command{"sox", "-R", wav(from), "-C", "4", beside};
                command.insert(command.end(), effects.begin(), effects.end());
                run(command, m_cache / (hash + "_" + name + ".txt"), name);
                std::filesystem::remove(m_cache / (hash + "_" + name + ".txt"));
                std::filesystem::rename(beside, ogg);
            }
            built[i] = readFile(ogg).value_or(Bytes());
        });
        std::map<std::string, Bytes> result;
        for (std::size_t i = 0; i < list.size(); ++i) result[list[i].first] = std::move(built[i]);
        return result;
    }

    Path m_folder, m_cache;
    std::map<std::string, Source> m_sources;
};

}  // namespace

std::map<std::string, Bytes> buildSounds(const Path& content, const Path& cache) {
    return SoundBuilder(content, cache).all();
}
