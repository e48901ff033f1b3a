#include "staging/OtherOrders.h"

#include "QuestTable.h"

#include <algorithm>
#include <cstdint>
#include <map>
#include <optional>
#include <set>

namespace {

using Stay = SceneWriter::Stay;

// A person on one island. On each island he counts as another person.
using Somebody = std::pair<const IslandPlan*, std::string>;
Somebody somebody(const Stay& stay) { return {stay.island, stay.character}; }

// The step whose scene has moved a person last. Empty if no scene has moved him yet.
using LeftBy = std::optional<std::size_t>;

// The place where the step's scene leaves a person. Null when the scene doesn't move him.
const Stay* lastStay(const PlayedStep& step, const Somebody& who) {
    const auto last = std::ranges::find(step.stays.rbegin(), step.stays.rend(), who, somebody);
    return last == step.stays.rend() ? nullptr : &*last;
}

// Whether the step's scene has moved the person in this line or before. From then on, his place doesn't
// depend on earlier steps.
bool movesBy(int line, const PlayedStep& step, const Somebody& who) {
    const auto first = std::ranges::find(step.stays, who, somebody);
    return first != step.stays.end() && first->line <= line;
}

// The steps of a chapter. A step can be played once all the steps that it waits for have been played.
class Chapter {
public:
    Chapter(std::span<const PlayedStep> story, std::size_t first) : m_first(first) {
        const auto isOver = [&](const PlayedStep& step) {
            return step.quest->chapter() != story[first].quest->chapter();
        };
        const auto all = story.subspan(first);
        m_steps = all.first(static_cast<std::size_t>(std::ranges::find_if(all, isOver) - all.begin()));
        for (const PlayedStep& step : m_steps) {
            Steps& needs = m_needs.emplace_back();
            for (std::size_t other = 0; other < m_steps.size(); ++other)
                if (waitsFor(step, m_steps[other])) needs |= only(other);
        }
    }
    [[nodiscard]] std::size_t end() const { return m_first + m_steps.size(); }

    // The steps of a chapter can be played in several orders. For each step, this returns all the steps that
    // may have been the last to move the person before it begins. `before` holds these steps for the
    // beginning of the chapter, and after the call for its end.
    std::vector<std::set<LeftBy>> follow(const Somebody& who, std::set<LeftBy>& before) const {
        std::vector<std::set<LeftBy>> found(m_steps.size());
        std::set<std::pair<Steps, LeftBy>> known;
        std::vector<std::pair<Steps, LeftBy>> open;
        for (const LeftBy& left : std::exchange(before, {})) open.emplace_back(0, left);
        while (!open.empty()) {
            const auto [done, left] = open.back();
            open.pop_back();
            if (!known.emplace(done, left).second) continue;
            if (done == only(m_steps.size()) - 1) before.insert(left);
            for (std::size_t step = 0; step < m_steps.size(); ++step) {
                if ((done & only(step)) != 0 || (m_needs[step] & ~done) != 0) continue;
                found[step].insert(left);
                const bool moves = lastStay(m_steps[step], who) != nullptr;
                open.emplace_back(done | only(step), moves ? m_first + step : left);
            }
        }
        return found;
    }

private:
    using Steps = std::uint64_t;  // a set of steps, with a bit for each
    static constexpr Steps only(std::size_t step) { return Steps{1} << step; }

    static bool waitsFor(const PlayedStep& step, const PlayedStep& other) {
        const std::vector<int>& after = step.quest->after;
        return step.quest == other.quest ? other.number < step.number
                                         : std::ranges::find(after, other.quest->id) != after.end();
    }

    std::size_t m_first;
    std::span<const PlayedStep> m_steps;
    std::vector<Steps> m_needs;  // for each step, the steps that it waits for
};

}  // namespace

std::vector<Collision> findCollisions(std::span<const PlayedStep> story) {
    std::map<Somebody, std::set<LeftBy>> people;
    for (const PlayedStep& step : story)
        for (const Stay& stay : step.stays) people[somebody(stay)] = {LeftBy()};
    std::vector<Collision> found;
    for (std::size_t first = 0; first < story.size();) {
        const Chapter chapter(story, first);
        for (auto& [who, before] : people) {
            const std::vector<std::set<LeftBy>> leftBy = chapter.follow(who, before);
            for (std::size_t step = first; step < chapter.end(); ++step)
                for (const Stay& comes : story[step].stays) {
                    if (movesBy(comes.line, story[step], who)) break;
                    if (!comes.place || comes.island != who.first) continue;
                    const auto standsThere = [&](const LeftBy& left) {
                        const Stay* his = left ? lastStay(story[*left], who) : nullptr;
                        return his && his->place &&
                               !IslandPlan::isFree(*comes.place, std::span(&*his->place, 1));
                    };
                    const std::set<LeftBy>& possible = leftBy[step - first];
                    const auto last = std::ranges::find_if(possible, standsThere);
                    if (last == possible.end()) continue;
                    found.push_back({step, comes.line, comes.character, who.second, **last});
                    break;
                }
        }
        first = chapter.end();
    }
    return found;
}
