#include "Crew.h"

#include "base/Log.h"

#include <fcntl.h>
#include <sched.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <time.h>
#include <unistd.h>

#include <chrono>
#include <thread>

namespace {

using Time = std::chrono::steady_clock;

Path saidBy(const Path& folder, const std::string& name) { return folder / (name + ".txt"); }

// The robot's temporary files. They are removed when it ends, even after a crash.
Path filesOf(const Path& folder, const std::string& name) { return folder / (name + ".files"); }

std::string timeSince(Time::time_point begin) {
    const auto seconds = std::chrono::duration_cast<std::chrono::seconds>(Time::now() - begin).count();
    return fmt::format("{}:{:02}", seconds / 60, seconds % 60);
}

// Shows the progress. In a terminal, one line is updated. In a file, a new line is added now and then.
class Progress {
public:
    void show(const std::string& line) {
        const bool terminal = ::isatty(STDERR_FILENO);
        const auto pause = std::chrono::seconds(terminal ? 1 : 20);
        if (m_shown != Time::time_point() && Time::now() < m_shown + pause) return;
        m_shown = Time::now();
        fmt::print(stderr, "{}{}", terminal ? "\r\033[K" : "", line + (terminal ? "" : "\n"));
    }
    ~Progress() {
        if (::isatty(STDERR_FILENO)) fmt::print(stderr, "\r\033[K");
    }

private:
    Time::time_point m_shown;
};

// The output that explains why a robot has ended: a sanitizer's report, or the last lines.
std::string lastWords(const Path& file) {
    constexpr std::size_t most = 1500;
    const std::string said = readTextFile(file).value_or("");
    const std::size_t report = said.find("==ERROR");
    return report != said.npos ? said.substr(report, most)
                               : said.substr(said.size() - std::min(said.size(), most));
}

}  // namespace

int Crew::cores() {
    cpu_set_t allowed;
    CPU_ZERO(&allowed);
    return ::sched_getaffinity(0, sizeof allowed, &allowed) == 0 ? std::max(1, CPU_COUNT(&allowed)) : 1;
}

void Crew::start(Robot& robot) const {
    std::fflush(nullptr);
    replaceFile(Diary::fileOf(m_folder, robot.name), "");  // removes the diary of an earlier run
    const pid_t parent = ::getpid();
    robot.process = ::fork();
    if (robot.process < 0) throw std::runtime_error("no more processes can be started");
    if (robot.process > 0) return;
    ::prctl(PR_SET_PDEATHSIG, SIGKILL);
    if (::getppid() != parent) ::_exit(1);
    const int said = ::open(saidBy(m_folder, robot.name).c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0644);
    ::dup2(said, STDOUT_FILENO);
    ::dup2(said, STDERR_FILENO);
    ::setenv("LP_NUM_THREADS", "1", 1);  // otherwise each robot would draw on all cores
    const Path files = filesOf(m_folder, robot.name);
    std::filesystem::create_directories(files);
    ::setenv("TMPDIR", std::filesystem::absolute(files).c_str(), 1);
    {
        Diary diary(m_folder, robot.name, robot.again);
        try {
            robot.play(diary);
            diary.look();
        } catch (const std::exception& error) {
            diary.takePicture = {};  // the robot's screen doesn't exist any more
            diary.find(80, error.what());
        }
    }
    std::fflush(nullptr);
    ::_exit(0);
}

// Ends a robot that works for a long time without noting anything, because it repeats itself. Only its own
// processor time counts, since on a busy machine it may be waiting for its turn. But after a much longer time
// it is ended in any case.
void Crew::watch(Robot& robot) const {
    constexpr int whenIdle = 10;
    std::error_code missing;
    const auto noted = std::filesystem::last_write_time(Diary::fileOf(m_folder, robot.name), missing);
    clockid_t clock{};
    timespec used{};
    if (missing || ::clock_getcpuclockid(robot.process, &clock) != 0 || ::clock_gettime(clock, &used) != 0)
        return;
    const Seconds worked = static_cast<Seconds>(used.tv_sec);
    if (noted != robot.noted) {
        robot.noted = noted;
        robot.workedThen = worked;
    }
    const std::chrono::duration<Seconds> quiet = decltype(noted)::clock::now() - noted;
    if (worked - robot.workedThen < patience && quiet.count() < patience * whenIdle) return;
    robot.hangs = true;
    ::kill(robot.process, SIGKILL);
}

void Crew::readDiary(
    const Robot& robot, int status, Report& report, std::map<std::string, int>& counts) const {
    constexpr int crash = 100, hangs = 90;
    Diary::Read read = Diary::read(Diary::fileOf(m_folder, robot.name));
    for (const auto& [what, amount] : read.counts) counts[what] += amount;
    for (Finding& finding : read.findings) report.add(std::move(finding));
    if (status == 0) return;
    report.add({.weight = robot.hangs ? hangs : crash,
        .title = robot.hangs           ? fmt::format("{} hangs", robot.name)
                 : WIFSIGNALED(status) ? fmt::format("{}: {}", robot.name, ::strsignal(WTERMSIG(status)))
                                       : fmt::format("{} ended by itself", robot.name),
        .what = lastWords(saidBy(m_folder, robot.name)),
        .presses = read.lastPresses,
        .again = robot.again});
}

int Crew::play(Report report) {
    const auto begin = Time::now();
    std::filesystem::create_directories(m_folder);
    std::map<std::string, int> counts;
    const auto atOnce = static_cast<std::size_t>(cores());
    std::size_t next = 0, playing = 0;
    {
        Progress progress;
        while (next < m_robots.size() || playing > 0) {
            for (; next < m_robots.size() && playing < atOnce; ++playing) start(m_robots[next++]);
            for (Robot& robot : m_robots) {
                int status = 0;
                if (robot.process == 0) continue;
                if (::waitpid(robot.process, &status, WNOHANG) == 0) {
                    watch(robot);
                    continue;
                }
                robot.process = 0;
                --playing;
                removeAll(filesOf(m_folder, robot.name));
                readDiary(robot, status, report, counts);
            }
            progress.show(fmt::format("{} of {} played, {} playing, {} to look at, {}", next - playing,
                m_robots.size(), playing, report.findings.size(), timeSince(begin)));
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
        }
    }
    report.numbers.emplace_back(timeSince(begin), "minutes");
    for (const auto& [what, amount] : counts) report.numbers.emplace_back(std::to_string(amount), what);
    return report.deliver(m_folder);
}
