/*
 * Writes a robot's notes to a file, one line per note, and reads such a file back. The first
 * character of a line tells its kind: a press, a number or a finding. Errors from the log wait in
 * a list until `look` turns them into findings, which `press` asks for before it notes anything
 * new. `read` works from the file alone and needs no living Diary.
 */
#include "Diary.h"

#include "base/Log.h"
#include "text/Text.h"

namespace {

constexpr std::size_t remembered = 12;  // the number of presses that are kept
constexpr char press = '>', counted = '+', found = '!';

}  // namespace

Diary::Diary(const Path& folder, std::string name, std::string again)
    : m_folder(folder),
      m_name(std::move(name)),
      m_again(std::move(again)),
      m_file(fileOf(folder, m_name)),
      m_sink(addLogSink([this](LogLevel level, const std::string& message) {
          const std::lock_guard lock(m_mutex);
          if (level == LogLevel::error) m_errors.push_back(message);
      })) {}

Diary::~Diary() { removeLogSink(m_sink); }

void Diary::write(char kind, const std::string& line) {
    m_file << kind << replaceEach(line, "\n", " ") << std::endl;
}

void Diary::press(const std::string& what) {
    // Errors logged so far belong to the earlier presses, so they are noted before this press
    // joins the list.
    look();
    write(::press, what);
    m_presses.push_back(what);
    if (m_presses.size() > remembered) m_presses.pop_front();
}

void Diary::count(std::string_view what, int amount) { write(counted, fmt::format("{} {}", amount, what)); }

void Diary::find(int weight, std::string title, std::string what) {
    Finding finding{.weight = weight,
        .title = std::move(title),
        .what = std::move(what),
        .presses = {m_presses.begin(), m_presses.end()},
        .again = m_again};
    if (takePicture) {
        finding.picture = fmt::format("{} {}.png", m_name, ++m_pictures);
        takePicture(m_folder / finding.picture);
    }
    write(found, writeRecord(finding));
}

void Diary::look() {
    constexpr int error = 50;
    std::vector<std::string> errors;
    {
        // The lock covers only the swap. If `find` logged an error while it was held, the sink
        // would wait for the same mutex on the same thread forever.
        const std::lock_guard lock(m_mutex);
        errors.swap(m_errors);
    }
    for (const std::string& message : errors)
        if (!isExplained || !isExplained(message)) find(error, message);
}

Diary::Read Diary::read(const Path& file) {
    Read result;
    for (const std::string& line : splitLines(readTextFile(file).value_or(""))) {
        const std::string rest = line.substr(std::min<std::size_t>(1, line.size()));
        if (line.starts_with(::press)) result.lastPresses.push_back(rest);
        // The line "+3 levels" adds 3 to the number "levels", so several lines with the same words
        // are summed.
        if (const std::size_t space = rest.find(' '); line.starts_with(counted) && space != rest.npos)
            result.counts[rest.substr(space + 1)] += numberFrom<int>(rest.substr(0, space)).value_or(0);
        if (line.starts_with(found)) try {
                result.findings.push_back(readRecord<Finding>(rest, file.native()));
            } catch (const DataError&) {  // the robot ended while it wrote this line
            }
    }
    if (result.lastPresses.size() > remembered)
        result.lastPresses.erase(result.lastPresses.begin(), result.lastPresses.end() - remembered);
    return result;
}
