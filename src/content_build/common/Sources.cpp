#include "common/Sources.h"

#include "data/Digest.h"
#include "text/Text.h"

Json readJsonFile(const Path& file) {
    const std::optional<std::string> text = readTextFile(file);
    if (!text) throw DataError(file.string() + " is missing");
    return parseJson(*text, file.string());
}

void writeFile(const Path& file, std::span<const std::uint8_t> content) {
    if (!replaceFile(file, content, Flush::bySystem)) throw DataError(file.string() + " can't be written");
}

bool isContent(const std::filesystem::directory_entry& entry, std::string_view ending) {
    const std::string name = entry.path().filename();
    return entry.is_regular_file() && !name.starts_with('.') && !name.starts_with('#') &&
           !name.ends_with('~') && name.ends_with(ending);
}

std::string textsOf(const std::vector<Path>& sources) {
    std::string all;
    const auto add = [&](const Path& file, const Path& name) {
        all += name.string() + '\n' + readTextFile(file).value_or("") + '\n';
    };
    for (const Path& source : sources) {
        if (!std::filesystem::is_directory(source)) {
            add(source, source.filename());
            continue;
        }
        std::set<Path> files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(source))
            if (isContent(entry, ".py") || isContent(entry, ".json")) files.insert(entry.path());
        for (const Path& file : files) add(file, file.lexically_relative(source));
    }
    return all;
}

Path placeFor(std::string_view sources, std::string_view ending, const Path& cache) {
    return cache / (toHex(md5(bytesOf(sources))) + std::string(ending));
}

std::set<std::string> namesIn(const Bytes& content) {
    std::set<std::string> names;
    for (std::string& text : split(textOf(content), '"'))
        if (text.find('/') != text.npos) names.insert(std::move(text));
    return names;
}

std::vector<std::string> wordsOf(std::string_view line) {
    std::vector<std::string> words = split(line, ' ');
    std::erase(words, "");
    return words;
}

bool fitsPattern(std::string_view name, std::string_view pattern) {
    const std::size_t star = pattern.find('*');
    if (star == pattern.npos) return name == pattern;
    if (!name.starts_with(pattern.substr(0, star))) return false;
    const std::string_view rest = pattern.substr(star + 1);
    for (std::size_t at = star; at <= name.size(); ++at)
        if (fitsPattern(name.substr(at), rest)) return true;
    return false;
}

using Names = FileMap<std::string, std::string>;

std::vector<std::pair<std::string, Names>> membersOf(
    const std::string& key, const FileMap<std::string, FileMap<std::string, Names>>& sets) {
    std::vector<std::pair<std::string, Names>> members{{key, {}}};
    for (const auto& [set, values] : sets) {
        const std::string mark = "{" + set + "}";
        if (key.find(mark) == key.npos) continue;
        std::vector<std::pair<std::string, Names>> more;
        for (const auto& [name, names] : members)
            for (const auto& [value, with] : values) {
                Names all = names;
                all[set] = value;
                for (const auto& [word, text] : with) all[word] = text;
                more.emplace_back(replaceEach(name, mark, value), all);
            }
        members = std::move(more);
    }
    return members;
}
