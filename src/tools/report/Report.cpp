/*
 * Turns a report into a web page and a short text in the terminal. `add` merges findings with the
 * same title while they are collected. `deliver` then sorts them, prints the heaviest ones and
 * writes the page, which consists of the numbers, the chart and one card for each finding. The
 * page shows the findings in the order of the list, so the sorting has to come first.
 */
#include "Report.h"

#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

// The braces of these rules need no doubling, because `page` passes the text as an argument and
// not as part of a format string.
constexpr const char* style = R"(
body{margin:0;padding:24px;background:#8fbcc6;color:#5a3320;font:18px/1.45 Comfortaa,sans-serif}
section{background:#fdf1dc;border-bottom:3px solid #d9b98a;border-radius:16px;padding:18px 22px;margin:0 auto 18px;max-width:1500px}
h1,h2{margin:0 0 6px;font-weight:600}h1{font-size:34px}h2{font-size:24px;color:#d2453f}
.numbers{display:flex;flex-wrap:wrap;gap:14px}.numbers div{background:#fffaf0;border-radius:10px;padding:8px 20px;color:#8a6a50}
.numbers b{display:block;font-size:28px;color:#5a3320;font-weight:600}
.found{display:grid;grid-template-columns:minmax(0,620px) 1fr;gap:22px}.found img{width:100%;border-radius:12px}
.found.plain{display:block}p{margin:0 0 10px;white-space:pre-wrap;overflow-wrap:anywhere}
ol{background:#f3dfb9;border-radius:10px;margin:0 0 10px;padding:10px 10px 10px 44px;max-height:260px;overflow:auto}
code{background:#fffaf0;border-left:6px solid #f0736a;display:block;padding:8px 12px;overflow-wrap:anywhere}
.good{border-left:10px solid #6fcf3c}
svg{display:block;width:100%;margin:14px 0 0}.place{fill:#f3dfb9}.in{fill:#1e93a6}.out{fill:#d2453f}svg text{font-size:17px;fill:#8a6a50}
)";

// The ampersand has to be replaced first. Otherwise the one in a new "&lt;" would be replaced
// again, and the page would show "&lt;" instead of "<". Quotes are replaced because some texts
// stand inside attributes.
std::string safe(std::string_view text) {
    return replaceEach(replaceEach(replaceEach(text, "&", "&amp;"), "<", "&lt;"), "\"", "&quot;");
}

std::string cardOf(const Finding& finding) {
    const bool pictured = !finding.picture.empty();
    std::string card = fmt::format(R"(<section class="found{}">)", pictured ? "" : " plain");
    if (pictured) card += fmt::format(R"(<a href="{0}"><img src="{0}" alt=""></a>)", safe(finding.picture));
    card += fmt::format("<div><h2>{}</h2>", safe(finding.title));
    if (!finding.what.empty()) card += "<p>" + safe(finding.what) + "</p>";
    if (finding.times > 1) card += fmt::format("<p>{} times</p>", finding.times);
    if (!finding.presses.empty()) card += "<ol>";
    for (const std::string& press : finding.presses) card += fmt::format("<li>{}</li>", safe(press));
    if (!finding.presses.empty()) card += "</ol>";
    if (!finding.again.empty()) card += fmt::format("<code>{}</code>", safe(finding.again));
    return card + "</div></section>\n";
}

}  // namespace

// Draws all bars side by side. Behind each bar is the range in which it should end.
std::string Report::chart() const {
    // The bars share 1456 - 44 - 12 = 1400 units, so 70 bars get a step of 20 each.
    constexpr int width = 1456, left = 44, right = 12, high = 220, every = 10;
    if (bars.empty()) return "";
    const double step = double(width - left - right) / double(bars.size());
    // In SVG, y grows downwards, so 100 lies at 0, 50 at 110 and 0 at 220.
    const auto y = [](int value) { return (100 - value) * high / 100; };
    std::string drawn = fmt::format(R"(<svg viewBox="0 -16 {} {}">)", width, high + 44);
    for (const int line : {0, 50, 100})
        drawn += fmt::format(R"(<text x="0" y="{}">{}</text>)", y(line) + 6, line);
    for (std::size_t i = 0; i < bars.size(); ++i) {
        const Bar& bar = bars[i];
        const double x = left + step * double(i);
        // Draws the part between two values. For 40 to 60 the box starts at y 88 and is 132 - 88 =
        // 44 high.
        const auto box = [&](std::string_view look, double from, double wide, int low, int top) {
            return fmt::format(R"(<rect class="{}" x="{:.1f}" y="{}" width="{:.1f}" height="{}"/>)", look,
                from, y(top), wide, y(low) - y(top));
        };
        // The range fills the whole step, and the bar the middle 60 percent of it. A value of 0 is
        // drawn as 1, which leaves a strip 3 units high instead of nothing.
        drawn += "<g><title>" +
                 safe(fmt::format("{}: {}, wanted {} to {}", bar.name, bar.value, bar.least, bar.most)) +
                 "</title>" + box("place", x, step, bar.least, bar.most) +
                 box(bar.isInPlace() ? "in" : "out", x + step * 0.2, step * 0.6, 0, std::max(bar.value, 1)) +
                 "</g>";
        // Only bars 10, 20, 30 and so on get a number below them, counted from one.
        if ((i + 1) % every == 0)
            drawn += fmt::format(
                R"(<text x="{:.1f}" y="{}" text-anchor="middle">{}</text>)", x + step / 2, high + 22, i + 1);
    }
    return drawn + "</svg>";
}

// A finding with a known title raises the count and may raise the weight. Its text, picture,
// presses and command are dropped, so those of the first one stay.
void Report::add(Finding finding) {
    const auto same = std::ranges::find(findings, finding.title, &Finding::title);
    if (same == findings.end()) return findings.push_back(std::move(finding));
    same->times += finding.times;
    same->weight = std::max(same->weight, finding.weight);
}

std::string Report::page() const {
    std::string text = fmt::format(
        R"(<!DOCTYPE html><html lang="en"><meta charset="utf-8"><title>{0}</title><style>{1}</style>
<section{2}><h1>{0}</h1><p>{3}</p><div class="numbers">)",
        safe(question), style, findings.empty() ? R"( class="good")" : "",
        findings.empty() ? safe(answerWhenGood)
                         : fmt::format("{} to look at, the worst first.", findings.size()));
    for (const auto& [number, of] : numbers)
        text += fmt::format("<div><b>{}</b>{}</div>", safe(number), safe(of));
    text += "</div>" + chart() + (note.empty() ? "" : "<p>" + safe(note) + "</p>") + "</section>\n";
    for (const Finding& finding : findings) text += cardOf(finding);
    return text + "</html>\n";
}

// Returns 0 without findings, 1 with findings, and 2 if the page can't be written, whether or not
// there are findings.
int Report::deliver(const Path& folder) {
    // Findings of equal weight keep the order in which they were added.
    std::ranges::stable_sort(findings, std::ranges::greater(), &Finding::weight);
    fmt::print("{} ", question);
    for (const auto& [number, of] : numbers) fmt::print("{} {}. ", number, of);
    fmt::print("\n{}\n", findings.empty() ? answerWhenGood : fmt::format("{} to look at:", findings.size()));
    for (std::size_t i = 0; i < std::min(said, findings.size()); ++i) {
        const std::string& what = findings[i].what;
        // The terminal shows only the first line of the description. Without a line break, `find`
        // returns npos and the whole text is printed.
        fmt::print("  {}: {}\n", findings[i].title, what.substr(0, what.find('\n')));
        if (!findings[i].again.empty()) fmt::print("      {}\n", findings[i].again);
    }
    if (!note.empty()) fmt::print("{}\n", note);
    if (!folder.empty()) {
        std::filesystem::create_directories(folder);
        if (!replaceFile(folder / "report.html", page())) return 2;
        fmt::print("{}\n", (folder / "report.html").string());
    }
    return findings.empty() ? 0 : 1;
}
