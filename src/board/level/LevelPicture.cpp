#include "level/LevelPicture.h"

#include "catalogue/ElementRule.h"
#include "text/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

using enum EPieceType;

namespace {

constexpr std::string_view colors = "RBGYPO";

// The groups that make power-ups. Later levels reward their explosions with chibis.
constexpr PowerUp powerUpRules[] = {
    {LINE_1_ROCKET_EITHER, 5, 15}, {DIAMOND_5, 8, 20}, {LINE_3_ROCKET_EITHER, 11, 30}, {DIAMOND_9, 14, 40}};

// A cell is drawn as a blank and two signs: what fills it, and what lies over it.
constexpr std::size_t signsPerCell = 3;
constexpr int countAll = -1;

class PictureReader {
public:
    PictureReader(std::string_view text, std::string_view source)
        : lines_(splitLines(text)), source_(source) {}

    Level read() {
        while (next())
            if (const std::string_view line = trim(lines_[line_]); !line.empty() && !line.starts_with("//"))
                readWords(line);
        if (!level_.slots) fail("there is no board");
        for (Goal& goal : *level_.goals)
            if (goal.count == countAll) goal.count = drawn(goal.type);
        level_.powerUps.emplace(std::begin(powerUpRules), std::end(powerUpRules));
        if (!withPearls_)
            for (PowerUp& rule : *level_.powerUps) rule.fill = 0;
        return std::move(level_);
    }

private:
    [[noreturn]] void fail(const std::string& problem) const {
        throw DataError(fmt::format("{}, line {}: {}", source_, line_ + 1, problem));
    }
    bool next() { return ++line_ < lines_.size(); }

    void readWords(std::string_view line) {
        words_ = split(line, ' ');
        std::erase(words_, "");
        const std::string& what = words_[0];
        if (what == "moves")
            level_.turnsMax = number(1);
        else if (what == "seed")
            level_.seed = number(1);
        else if (what == "tiles")
            level_.initChance = level_.emitChance = weights(word(1));
        else if (what == "easier")
            level_.init2Chance = level_.emit2Chance = weights(word(1));
        else if (what == "drops")
            drop();
        else if (what == "collect")
            level_.goals->push_back({type(2), word(1) == "all" ? countAll : number(1)});
        else if (what == "mark")
            addMark();
        else if (what == "pearls")
            withPearls_ = true;
        else if (what == "board")
            readBoard();
        else if (what == "portal")
            cell(3).portal = index(1);
        else if (what == "belt")
            addBelt();
        else if (what == "rocket")
            cell(1).tail = {{static_cast<float>(number(3)), static_cast<float>(number(4))}};
        else if (what == "blanket")
            level_.blankets->push_back(
                Level::PackBlanketToInt({number(1), number(2), number(3), number(4), type(6), number(5)}));
        else
            fail(fmt::format("'{}' is no word of a level", what));
    }

    // How many of a goal's kind the board holds, whatever stage they are in.
    [[nodiscard]] int drawn(EPieceType goal) const {
        const auto worth = [goal](EPieceType piece) {
            const ElementRule& rule = elementRule(piece);
            if (rule.leafGoal == goal) return rule.leaves;
            return piece == goal || rule.goal == goal ? 1 : 0;
        };
        int sum = 0;
        for (const auto& column : *level_.slots)
            for (const auto& cell : column) {
                if (!cell) continue;
                std::vector<EPieceType> pieces = cell->layers.value_or(std::vector<EPieceType>());
                pieces.push_back(cell->type);
                for (EPieceType piece : pieces)
                    for (; piece != UNKNOWN; piece = elementRule(piece).next) sum += worth(piece);
            }
        return sum;
    }

    // ---- Words -----------------------------------------------------------------------------------------------
    const std::string& word(std::size_t place) const {
        if (place >= words_.size()) fail(fmt::format("'{}' needs more words", words_[0]));
        return words_[place];
    }
    int number(std::size_t place) const {
        const std::string& text = word(place);
        if (text.empty() || text.size() > 6 ||
            !std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; }))
            fail(fmt::format("'{}' is no number", text));
        return std::stoi(text);
    }
    EPieceType type(std::size_t place) const {
        const std::optional<EPieceType> named = enumFromName<EPieceType>(word(place));
        if (!named) fail(fmt::format("'{}' is no piece", words_[place]));
        return *named;
    }
    Cell& cell(std::size_t place) { return cellAt(number(place), number(place + 1)); }
    Cell& cellAt(int x, int y) {
        if (!level_.slots || x >= width() || y >= height() ||
            !(*level_.slots)[std::size_t(x)][std::size_t(y)])
            fail(fmt::format("the board has no cell {},{}", x, y));
        return *(*level_.slots)[std::size_t(x)][std::size_t(y)];
    }
    int index(std::size_t place) {
        cell(place);
        return number(place) + number(place + 1) * width();
    }
    [[nodiscard]] int width() const { return static_cast<int>(level_.slots->size()); }
    [[nodiscard]] int height() const { return static_cast<int>(level_.slots->front().size()); }

    // Each letter adds one to the weight of its colour.
    std::vector<int> weights(const std::string& letters) const {
        std::vector<int> chances(static_cast<std::size_t>(EChanceType::CHANCE_MAX));
        for (char letter : letters) {
            const std::size_t color = colors.find(letter);
            if (color == std::string_view::npos) fail(fmt::format("'{}' is no colour", letter));
            ++chances[color + 1];
        }
        return chances;
    }
    void drop() {
        const auto place = static_cast<std::size_t>(PieceTypeToChanceType(type(1)));
        if (place == 0) fail(fmt::format("{} can't come with the new tiles", words_[1]));
        if (!level_.emitChance) fail("'tiles' goes before 'drops'");
        if (!level_.maxChance) level_.maxChance.emplace(static_cast<std::size_t>(EChanceType::CHANCE_MAX));
        (*level_.emitChance)[place] = number(2);
        if (level_.emit2Chance) (*level_.emit2Chance)[place] = number(2);
        (*level_.maxChance)[place] = number(3);
    }
    // From corner to corner, and from the last back to the first.
    void addBelt() {
        const std::size_t corners = (words_.size() - 1) / 2;
        if (corners < 2) fail("a belt needs two corners");
        for (std::size_t corner = 0; corner < corners; ++corner) {
            const std::size_t from = 1 + 2 * corner, to = 1 + 2 * ((corner + 1) % corners);
            int x = number(from), y = number(from + 1);
            const int endX = number(to), endY = number(to + 1);
            if ((x == endX) == (y == endY)) fail("a belt runs straight from corner to corner");
            while (x != endX || y != endY) {
                Cell& here = cellAt(x, y);
                x += (endX > x) - (endX < x);
                y += (endY > y) - (endY < y);
                cellAt(x, y);
                here.conveyorBelt = x + y * width();
            }
        }
    }
    void addMark() {
        if (word(1).size() != 1) fail("a mark is one sign");
        marks_[words_[1][0]] = type(2);
    }

    // ---- The picture -----------------------------------------------------------------------------------------
    void readBoard() {
        std::vector<std::string_view> rows;
        std::size_t longest = 0;
        while (next() && !trim(lines_[line_]).empty()) {
            rows.push_back(lines_[line_]);
            longest = std::max(longest, rows.back().size());
        }
        if (rows.empty()) fail("the board has no rows");
        const std::size_t columns = (longest + signsPerCell - 1) / signsPerCell;
        level_.slots = CellGrid(columns, std::vector<std::optional<Cell>>(rows.size()));
        line_ -= rows.size();
        for (std::size_t y = 0; y < rows.size(); ++y, ++line_)
            for (std::size_t at = 0; at < rows[y].size(); ++at)
                if (const char sign = rows[y][at]; sign != ' ') {
                    if (at % signsPerCell == 0) fail(fmt::format("'{}' stands between two cells", sign));
                    std::optional<Cell>& drawn = (*level_.slots)[at / signsPerCell][y];
                    if (!drawn) drawn.emplace();
                    put(*drawn, sign);
                }
    }
    void put(Cell& drawn, char sign) {
        if (sign == '.') return;  // a random tile
        EPieceType piece = UNKNOWN;
        if (const std::size_t color = colors.find(sign); color != std::string_view::npos)
            piece = BALL_RED + int(color);
        if (const auto mark = marks_.find(sign); mark != marks_.end()) piece = mark->second;
        if (piece == UNKNOWN) fail(fmt::format("no 'mark' says what '{}' is", sign));
        if (!elementRule(piece).layer) {
            drawn.type = piece;
            return;
        }
        if (!drawn.layers) drawn.layers.emplace();
        drawn.layers->push_back(piece);
    }

    std::vector<std::string> lines_;
    std::string_view source_;
    std::size_t line_ = static_cast<std::size_t>(-1);
    std::vector<std::string> words_;
    std::map<char, EPieceType> marks_;
    bool withPearls_ = false;
    Level level_;
};

}  // namespace

Level readLevelPicture(std::string_view text, std::string_view source) {
    return PictureReader(text, source).read();
}
