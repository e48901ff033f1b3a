#include "screen/DeskScreen.h"

#include "Engine.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "render/SpriteRenderer.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/DropDown.h"
#include "ui/Layout.h"
#include "ui/NumberField.h"
#include "ui/PointerName.h"
#include "ui/ScrollView.h"

using enum EPieceType;

namespace {

constexpr std::string_view folder = "Assets/Bundles/desk/";
constexpr std::size_t kindsOnTheDesk = 9;  // of chances; a press shows the others

std::vector<PowerUp> defaultPowerUps(AssetManager& assets) {
    const auto data =
        balanceFrom<DefaultPowerUpData>(assets.GetDynamicTextAsset("Assets/Bundles/defaultPowerUpData.json"));
    return data ? data->DefaultPowerUps : std::vector<PowerUp>();
}

// The piece that comes with this chance, in the order of EChanceType.
constexpr EPieceType chancePictures[] = {BALL_RED, BALL_BLUE, BALL_GREEN, BALL_YELLOW, BALL_PURPLE,
    BALL_ORANGE, ACORN_1, ACORN_2, DROPPER, PINAPPLE, BALL_CHANGEABLE, POWERUP_BLOCKER,
    DOUBLE_HIT_POWERUP_BLOCKER_2, FALLING_COLOR_BLOCK_RED, FALLING_COLOR_BLOCK_BLUE,
    FALLING_COLOR_BLOCK_GREEN, FALLING_COLOR_BLOCK_YELLOW, FALLING_COLOR_BLOCK_PURPLE,
    FALLING_COLOR_BLOCK_ORANGE, COLOR_RECIEVING_NEUTRAL, TURNS_GIVING_BLOCK_1, TURNS_GIVING_BLOCK_3,
    TURNS_GIVING_BLOCK_5, CONSECUTIVE_BLOCKER_1, CHANGING_SIDE_HIT_BLOCKER, CLIMBING_BLOCKER,
    SWIPING_POWERUP_BLOCKER, TOTEM_LOCK_BLOCKER_LOCKED, TOTEM_LOCK_BLOCKER_UNLOCKED,
    COLOR_CHANGING_BLOCKER_RED, COLOR_CHANGING_BLOCKER_BLUE, COLOR_CHANGING_BLOCKER_GREEN,
    COLOR_CHANGING_BLOCKER_YELLOW, COLOR_CHANGING_BLOCKER_PURPLE, COLOR_CHANGING_BLOCKER_ORANGE,
    DOUBLE_HIT_POWERUP_ONLY_BLOCKER_2, WATERMELON, WATERMELON_HALF, SAND, CHARGED_TILE_RED, CHARGED_TILE_BLUE,
    CHARGED_TILE_GREEN, CHARGED_TILE_YELLOW, CHARGED_TILE_PURPLE, CHARGED_TILE_ORANGE};
static_assert(std::size(chancePictures) == ChanceCollection::kinds);

std::string nameOf(EPieceType type) {
    for (const tools::Family& family : tools::families())
        for (const std::string& kind : tools::kindsOf(family))
            if (enumName(type) == kind) return std::string(family.name);
    return std::string(enumName(type));
}

}  // namespace

// ---- What is there -----------------------------------------------------------------------------------------------

void DeskScreen::begin(Engine& engine, LevelStore& store) {
    m_engine = &engine;
    m_store = &store;
    engine.scene.shared<Visuals>().layers = {"Default", "UIPopups"};
    m_play = std::make_unique<TestPlay>(engine, object());
    AssetStore& assets = m_play->assets().store();
    assets.open(engine.shipped / "editor.uab");
    m_templates = std::make_unique<ObjectsProvider>(assets);
    m_main = std::make_unique<LEMain>(store, defaultPowerUps(m_play->assets()));
    m_tools = std::make_unique<PointerTools>(*m_main);

    const auto instantiate = [&](std::string_view key) -> SceneObject& {
        const Asset<Template> original = assets.load<Template>(std::string(folder) + std::string(key));
        if (!original) throw std::runtime_error(fmt::format("the editor's pack has no '{}'", key));
        return scene().instantiate(*original);
    };
    m_boardCamera = instantiate("Cameras").find<Camera>("LECamera");
    m_boardCamera->object().setName("BoardCamera");
    m_desk = instantiate("Desk");
    SceneObject& board = scene().create("DeskBoard");
    board.add<PointerName>();
    m_board = board.add<DeskBoard>();
    m_board->Init(*m_main, *m_tools, *m_templates, assets, *m_boardCamera);

    makeBar();
    makeBoosters();
    makeThings();
    makeNumbers();
    makeSettings();
    listLevels();
    m_main->OnChange.connect(*this, [this] { show(); });
    m_main->OnTogglePlayMode.connect(*this, [this](bool editing) { togglePlay(editing); });
    m_play->OnLeft.connect(*this, [this] {
        if (m_main->playMode()) m_main->playQuorb();
    });
    engine.mayClose = [this] {
        if (m_main->unsavedSteps() == 0) return true;
        m_main->leave("The editor closes", [this] { m_engine->close(); });
        return false;
    };
    takeUp(10, 0);
    if (!m_levels.empty()) m_main->LoadLevelFromFile(m_levels.front().chosen);
    show();
}

void DeskScreen::destroy() { m_engine->mayClose = {}; }

SceneObject& DeskScreen::part(std::string_view path) const {
    if (SceneObject* found = m_desk ? m_desk->find(path) : nullptr) return *found;
    throw std::runtime_error(fmt::format("the desk has no '{}'", path));
}

SceneObject& DeskScreen::make(std::string_view key, SceneObject& parent, const glm::vec2& at) {
    SceneObject& made = scene().instantiate(
        *m_play->assets().store().load<Template>(std::string(folder) + std::string(key)), &parent);
    made.setAnchoredPosition({at.x, -at.y});
    return made;
}

void DeskScreen::press(std::string_view path, std::function<void()> then) {
    part(path).get<Button>()->OnClick.connect(*this, std::move(then));
}
void DeskScreen::write(std::string_view path, const std::string& text) const {
    part(path).getBelow<Text>()->setText(text);
}
void DeskScreen::enable(std::string_view path, bool on) const {
    part(path).get<Button>()->setInteractable(on);
}

// All pictures of the piece as it lies on the board, in a box of the desk.
void DeskScreen::showPiece(SceneObject& box, EPieceType type) {
    // As goals they look like others of their family.
    const bool itself = type == ACORN_1 || isWithin(type, CHARGED_TILE_RED, CHARGED_TILE_ORANGE);
    const SceneObject& piece =
        (itself ? m_templates->getObjectByPieceType(type) : m_templates->getGoalObjectByPieceType(type))
            .root();
    std::vector<SpriteRenderer*> pictures = piece.getAllBelow<SpriteRenderer>(SceneObject::Which::activeOnly);
    std::erase_if(pictures, [](const SpriteRenderer* each) { return !each->visible() || !each->sprite(); });
    if (pictures.empty()) pictures = piece.getAllBelow<SpriteRenderer>();  // a surface shows them in a level
    std::erase_if(pictures, [](const SpriteRenderer* each) { return !each->sprite(); });
    std::ranges::stable_sort(
        pictures, std::greater<>(), [](const SpriteRenderer* each) { return each->object().position().z; });
    Bounds all;
    for (const SpriteRenderer* each : pictures) all.include(each->bounds());
    const glm::vec2 low = all.min, high = all.max, room = box.size();
    const float scale = std::min(room.x / (high.x - low.x), room.y / (high.y - low.y));
    while (!box.children().empty()) box.children().back()->destroy();
    for (const SpriteRenderer* each : pictures) {
        const Sprite& sprite = *each->sprite();
        const SceneObject& from = each->object();
        SceneObject& part = box.addChild("Picture");
        part.makeRectangle();
        part.setPivot(sprite.pivot());
        part.setSize(sprite.size() * glm::abs(glm::vec2(from.worldScale())) * scale);
        part.setAnchoredPosition((glm::vec2(from.position()) - (low + high) / 2.f) * scale);
        part.setLocalRotation(from.rotation());
        auto& image = part.add<Image>();
        image.setSprite(each->sprite());
        image.setColour(each->colour());
        image.setTakesPresses(false);
    }
}

// A field writes its number at once; the step follows where that has changed the level.
void DeskScreen::field(SceneObject& object, int& number) {
    auto& field = *object.get<NumberField>();
    m_fields.push_back({field, &number});
    field.OnNumber.connect(*this, [this, &number](int typed) {
        number = typed;
        m_main->saveNeeded();
    });
}

void DeskScreen::makeBar() {
    write("Bar/Store", m_store->name());
    press("Bar/ButtonUndoQuorb", [this] { m_main->TryUndo(); });
    press("Bar/ButtonRedoQuorb", [this] { m_main->TryRedo(); });
    press("Bar/ButtonSaveQuorb", [this] { m_main->saveLevel(); });
    press("Bar/ButtonPlayQuorb", [this] { m_main->playQuorb(); });
    press("Board/Copy", [this] { m_main->TryCopy(); });
    press("Board/Paste", [this] { m_main->TryPaste(); });
    press("Board/Reset", [this] { m_main->TryReset(); });
    press("Board/Clean", [this] { m_main->TryClean(); });
    press("SaveDialog/Panel/Yes", [this] { m_main->saveDialogYes(); });
    press("SaveDialog/Panel/No", [this] { m_main->saveDialogNo(); });
    press("SaveDialog/Panel/Cancel", [this] { m_main->saveDialogCancel(); });
    auto& kind = *part("Levels/Kind").get<DropDown>();
    kind.setNames(m_store->kinds());
    kind.OnChange.connect(*this, [this](int) { listLevels(); });
    press("Levels/New", [this] {
        m_main->leave("A new level", [this] {
            if (!m_store->add(part("Levels/Kind").get<DropDown>()->chosen())) return;
            listLevels();
            m_main->LoadLevelFromFile(m_levels.back().chosen);
        });
    });
    m_store->OnDataReloaded.connect(*this, [this] { listLevels(); });
}

// What players may take into a level.
void DeskScreen::makeBoosters() {
    using enum WhiteboardPredefinedId;
    static const BoosterRow rows[] = {
        {PREGAME_BOOSTER_TWO_SMALL_BOMBS_COUNT, {DIAMOND_5, DIAMOND_5}, "Played with two bombs"},
        {PREGAME_BOOSTER_CHARGED_CHIBI_COUNT, {RECHARGEABLE}, "Played with a pearl"},
        {PREGAME_BOOSTER_CHIBI_WITH_ROCKET_COUNT, {LINE_3_ROCKET_EITHER, RECHARGEABLE},
            "Played with a pearl and a rocket"}};
    for (const BoosterRow& row : rows) {
        const std::size_t place = m_boosters.size();
        SceneObject& button = make("Tool", part("Boosters"), {static_cast<float>(place) * 48, 1});
        button.get<PointerName>()->text = row.name;
        showPiece(*button.find("Picture"), row.pieces.front());
        m_boosters.emplace_back(&row, false);
        button.get<Button>()->OnClick.connect(*this, [this, place, &button] {
            m_boosters[place].second = !m_boosters[place].second;
            button.find("Chosen")->setActive(m_boosters[place].second);
        });
    }
}

void DeskScreen::listLevels() {
    SceneObject& list = part("Levels/List/Content");
    while (!list.children().empty()) list.children().back()->destroy();
    m_levels.clear();
    for (const LevelStore::GroupInfo& group : m_store->groups(part("Levels/Kind").get<DropDown>()->chosen()))
        for (const LevelStore::LevelInfo& level : group.levels) {
            const std::string title = fmt::format("{} ({})", level.number, level.name);
            SceneObject& row = make("Row", list, {0, 0});
            row.setName(title);
            row.find<Text>("Text")->setText(title);
            m_levels.push_back({{level.versions.front(), 0, title}, level.number, row});
            const std::size_t place = m_levels.size() - 1;
            row.get<Button>()->OnClick.connect(
                *this, [this, place] { m_main->LoadLevelFromFile(m_levels[place].chosen); });
        }
    show();
}

// ---- What one draws with -----------------------------------------------------------------------------------------

void DeskScreen::makeThings() {
    constexpr int columns = 7;
    constexpr float step = 47, title = 26;
    SceneObject& holder = part("Things/Groups");
    std::string_view group;
    glm::vec2 at{0, 0};
    int column = columns;
    const std::span<const tools::Family> families = tools::families();
    for (std::size_t i = 0; i < families.size(); ++i) {
        const tools::Family& family = families[i];
        if (std::exchange(group, family.group) != family.group) {
            if (i > 0) at.y += step;
            SceneObject& name = make("Text", holder, {4, at.y});
            name.setSize({300, title});
            name.get<Text>()->setText(std::string(group));
            at.y += title;
            column = 0;
        } else if (column == columns) {
            at.y += step;
            column = 0;
        }
        SceneObject& button = make("Tool", holder, {static_cast<float>(column++) * step, at.y});
        button.setName(std::string(family.name));
        const std::string key = family.key ? fmt::format(" ({})", static_cast<char>(family.key - 32)) : "";
        button.get<PointerName>()->text = std::string(family.name) + key;
        showTool(*button.find("Picture"), family);
        button.get<Button>()->OnClick.connect(*this, [this, i] { takeUp(i, m_lastKinds[i]); });
        m_toolButtons.emplace_back(button);
    }
    m_lastKinds.resize(families.size());
}

void DeskScreen::showTool(SceneObject& box, const tools::Family& family) {
    if (family.first == CHARGED_TILE_RED) return showPiece(box, CHARGED_TILE_GOAL);
    if (family.picture.empty())
        return showPiece(box, tools::stringToEPieceType(tools::kindsOf(family).front()).type);
    if (family.tool == tools::hive) return showPiece(box, HIVE);
    if (family.tool == tools::banana) return showPiece(box, BANANA_CREATOR);
    while (!box.children().empty()) box.children().back()->destroy();
    SceneObject& whole = make("Picture", box, {0, 0});
    whole.setSize(box.size());
    whole.get<Image>()->setSprite(m_play->assets().store().load<Sprite>(family.picture));
}

void DeskScreen::takeUp(std::size_t family, std::size_t kind) {
    if (m_tools->isPressed()) return;
    const std::vector<std::string> kinds = tools::kindsOf(tools::families()[family]);
    kind = std::min(kind, kinds.size() - 1);
    constexpr std::size_t colours = 6;
    if (kinds.size() == colours)  // the colour stays in the hand
        for (std::size_t other = 0; other < m_lastKinds.size(); ++other)
            if (tools::kindsOf(tools::families()[other]).size() == colours) m_lastKinds[other] = kind;
    m_lastKinds[family] = kind;
    if (family != m_family) m_familyBefore = std::exchange(m_family, family);
    std::string tool = kinds[kind];
    if (isPinmap(tools::stringToEPieceType(tool).type)) tool = fmt::format("PINMAP{}_{}", kind, m_pins);
    m_tools->setSelectedTool(std::move(tool));
    showHand();
    m_board->show();
}

void DeskScreen::showHand() {
    const tools::Family& family = tools::families()[m_family];
    const std::vector<std::string> kinds = tools::kindsOf(family);
    const bool empty = m_tools->GetSelectedTool().empty();
    for (std::size_t i = 0; i < m_toolButtons.size(); ++i)
        m_toolButtons[i]->find("Chosen")->setActive(!empty && i == m_family);
    const EPieceType held = tools::stringToEPieceType(kinds[m_lastKinds[m_family]]).type;
    if (held != UNKNOWN)
        showPiece(part("Things/Hand/Picture"), held);
    else
        showTool(part("Things/Hand/Picture"), family);
    write("Things/Hand/Name", empty ? "An empty hand" : std::string(family.name));
    write("Things/Hand/Use", "left lays, right takes");
    SceneObject& holder = part("Things/Hand/Kinds");
    while (!holder.children().empty()) holder.children().back()->destroy();
    const bool map = isPinmap(tools::stringToEPieceType(kinds.front()).type);
    const std::size_t count = kinds.size() > 1 ? kinds.size() : 0;
    for (std::size_t i = 0; i < count; ++i) {
        SceneObject& button = make("Tool", holder, {static_cast<float>(i) * 45, 0});
        const EPieceType type = tools::stringToEPieceType(kinds[i]).type;
        button.setName(kinds[i]);
        showPiece(*button.find("Picture"), type);
        button.get<PointerName>()->text = fmt::format("{}", i + 1);
        button.find("Chosen")->setActive(i == m_lastKinds[m_family]);
        button.get<Button>()->OnClick.connect(*this, [this, i] { takeUp(m_family, i); });
    }
    if (map) {
        part("Things/Hand/Use").get<Text>()->setText(fmt::format("{} pins: keys 1 to 7", m_pins));
    }
}

// ---- Numbers -----------------------------------------------------------------------------------------------------

void DeskScreen::makeNumbers() {
    field(part("Numbers/Moves"), m_main->goals.moves);
    field(part("Numbers/Seed"), m_main->GetEditor().Level.seed);
    constexpr std::size_t columns = 5;
    SceneObject& goals = part("Numbers/Goals");
    for (std::size_t i = 0; i < GoalsProperty::rows().size(); ++i) {
        const GoalsProperty::Row& row = GoalsProperty::rows()[i];
        SceneObject& goal = make("Goal", goals, {float(i % columns) * 75, float(i / columns) * 48});
        goal.setName(std::string(enumName(row.goal)));
        goal.get<PointerName>()->text = std::string(row.name);
        showPiece(*goal.find("Picture"), row.goal);
        SceneObject& number = *goal.find("Number");
        number.setName("Goal " + goal.name());
        field(number, m_main->goals.counts[i]);
        number.get<NumberField>()->OnRightClick.connect(*this, [this, i, &row] {
            if (!m_main->editable()) return;
            m_main->goals.counts[i] = GoalsProperty::CalculateBlockerGoalCount(m_main->GetEditor(), row);
            m_main->saveNeeded();
        });
    }
    SceneObject& powerUps = part("Numbers/PowerUps");
    const auto label = [&](std::string_view text, float y) {
        SceneObject& name = make("Text", powerUps, {0, y});
        name.setSize({100, 30});
        name.get<Text>()->setText(std::string(text));
    };
    label("from tiles", 50), label("charge", 92);
    for (std::size_t i = 0; i < PowerUpsProp::kinds.size(); ++i) {
        const float x = 112 + static_cast<float>(i) * 64;
        SceneObject& picture = make("At", powerUps, {x + 8, 0});
        picture.setSize({44, 44});
        showPiece(picture, PowerUpsProp::kinds[i]);
        field(make("Number", powerUps, {x, 50}), m_main->powerUps.pieces[i]);
        field(make("Number", powerUps, {x, 92}), m_main->powerUps.fill[i]);
    }
    makeChances(part("Chances/Fields"), kindsOnTheDesk, 132, 61, 36, 6);
    press("Chances/More", [this] { showAllChances(); });
}

// Three lists for each of the sets, with the kinds beside each other.
void DeskScreen::makeChances(
    SceneObject& holder, std::size_t kinds, float left, float column, float row, std::size_t lists) {
    const auto text = [&](std::string_view what, float y, const Colour& colour) {
        SceneObject& name = make("Text", holder, {0, y});
        name.setSize({left, row - 4});
        name.get<Text>()->setText(std::string(what));
        name.get<Text>()->setColour(colour);
    };
    constexpr std::string_view sets[] = {"", "Second set", "Hard set"};
    const Colour dark = part("Chances/Title").get<Text>()->colour();
    const float picture = std::min(row, column) - 4;
    for (std::size_t kind = 0; kind < kinds; ++kind) {
        SceneObject& icon =
            make("At", holder, {left + float(kind) * column + (column - picture) / 2 - 1, -row});
        icon.setSize({picture, picture});
        icon.add<Image>().setColour(Colour().withAlpha(0));  // for the pointer
        icon.add<PointerName>().text = nameOf(chancePictures[kind]);
        showPiece(icon, chancePictures[kind]);
    }
    float y = 0;
    for (std::size_t list = 0; list < lists; ++list) {
        if (list % 3 == 0 && list > 0) {
            text(sets[list / 3], y, dark);
            if (list == 3) {
                text("", y, dark);
                SceneObject& replays = make("Number", holder, {left, y});
                field(replays, m_main->chances.replaysForChance2);
                SceneObject& what = make("Text", holder, {left + 70, y});
                what.setSize({320, row - 4});
                what.get<Text>()->setText("tries before it comes");
            }
            y += row;
        }
        text(ChanceCollection::columns()[list].name, y, dark);
        for (std::size_t kind = 0; kind < kinds; ++kind) {
            SceneObject& number = make("Number", holder, {left + float(kind) * column, y});
            number.setSize({column - 4, row - 5});
            field(number, m_main->chances.numbers[list][kind]);
        }
        y += row;
    }
}

// All kinds and lists lie on one sheet over the lower half, made when it is first asked for.
void DeskScreen::showAllChances() {
    if (m_allChances) {
        m_allChances->setActive(!m_allChances->activeSelf());
        return show();
    }
    SceneObject& sheet = make("Sheet", *m_desk, {10, 538});
    sheet.setName("AllChances");
    sheet.setSize({1900, 532});
    sheet.setSiblingIndex(part("SaveDialog").siblingIndex());
    SceneObject& holder = make("At", sheet, {14, 50});
    holder.setSize({1872, 470});
    makeChances(holder, ChanceCollection::kinds, 150, 38, 38, ChanceCollection::columns().size());
    SceneObject& fold = make("Button", sheet, {1790, 486});
    fold.setName("Fold");
    fold.setSize({96, 36});
    fold.getBelow<Text>()->setText("Fold");
    fold.get<Button>()->OnClick.connect(*this, [this] { showAllChances(); });
    m_allChances = sheet;
    show();
}

// ---- What a number on the board tells ----------------------------------------------------------------------------

void DeskScreen::makeSettings() {
    press("Settings", [this] { part("Settings").setActive(false); });
    for (const char* field : {"Settings/Panel/Count/Number", "Settings/Panel/Order/Number"})
        part(field).get<NumberField>()->OnNumber.connect(*this, [this](int) { applySettings(); });
    for (std::size_t i = 0; i < Quorb::Editor::TYPES_OF_BLANKET_GOAL.size(); ++i) {
        SceneObject& colour = make("Tool", part("Settings/Panel/Colours"), {static_cast<float>(i) * 52, 0});
        showPiece(*colour.find("Picture"), Quorb::Editor::TYPES_OF_BLANKET_GOAL[i]);
        colour.get<Button>()->OnClick.connect(*this, [this, i] {
            m_setColour = Quorb::Editor::TYPES_OF_BLANKET_GOAL[i];
            applySettings();
            part("Settings").setActive(false);
        });
    }
    m_board->OnNumber.connect(*this, [this](const DeskBoard::Number& number) { openSettings(number); });
}

void DeskScreen::openSettings(const DeskBoard::Number& number) {
    const Quorb::Editor& editor = m_main->GetEditor();
    m_set = number;
    int count = 0, order = 0;
    if (number.anchor == Point::None) {
        const Quorb::Editor::Blanket& blanket = editor.blankets()[number.blanket];
        count = blanket.m_goalCount, order = blanket.m_order, m_setColour = blanket.m_pieceGoalType;
    } else {
        for (const Quorb::Editor::Piece& piece : editor.slot(number.anchor)->pieces) {
            if (isSuperColorRocket(piece.type)) count = piece.GoalCount, order = piece.Order;
            if (piece.index > 0) order = piece.index;
        }
    }
    part("Settings").setActive(true);
    part("Settings/Panel/Count").setActive(count > 0);
    part("Settings/Panel/Colours").setActive(number.anchor == Point::None);
    part("Settings/Panel/Count/Number").get<NumberField>()->setNumber(count);
    part("Settings/Panel/Order/Number").get<NumberField>()->setNumber(order);
    auto& first =
        *part(count > 0 ? "Settings/Panel/Count/Number" : "Settings/Panel/Order/Number").get<NumberField>();
    first.beginWriting();
    first.chooseAll();
}

void DeskScreen::applySettings() {
    Quorb::Editor& editor = m_main->GetEditor();
    const int count = part("Settings/Panel/Count/Number").get<NumberField>()->number();
    const int order = part("Settings/Panel/Order/Number").get<NumberField>()->number();
    if (m_set.anchor == Point::None) {
        editor.change(m_set.blanket, m_setColour, count, order);
    } else if (const Quorb::Editor::Slot* slot = editor.slot(m_set.anchor)) {
        for (Quorb::Editor::Piece piece : std::vector(slot->pieces)) {
            if (isSuperColorRocket(piece.type)) piece.GoalCount = count, piece.Order = order;
            if (piece.index > 0) piece.index = order;
            editor.change(m_set.anchor, piece);
        }
    }
    m_main->saveNeeded();
}

// ---- How things stand --------------------------------------------------------------------------------------------

void DeskScreen::show() {
    if (!m_desk || !m_board) return;
    const bool editable = m_main->editable(), playing = m_main->playMode();
    for (const Field& each : m_fields) {
        if (!each.field) continue;
        if (!each.field->isWriting() && each.field->number() != *each.number)
            each.field->setNumber(*each.number);
        each.field->setInteractable(editable);
    }
    for (const Level& level : m_levels)
        if (level.row) {
            const bool open = level.chosen.version.file == m_main->GetCurrentLevelString();
            if (open && !level.row->find("Chosen")->activeSelf()) m_comesIntoSight = level.row;
            level.row->find("Chosen")->setActive(open);
            level.row->find<Text>("Text")->setShownFlat(open ? std::optional(Colour()) : std::nullopt);
        }
    write("Bar/ButtonUndoQuorb", fmt::format("Undo ({})", m_main->undoSteps()));
    write("Bar/ButtonRedoQuorb", fmt::format("Redo ({})", m_main->redoSteps()));
    write("Bar/ButtonPlayQuorb", playing ? "Edit" : "Play");
    write("Bar/Title", m_main->isOpen() ? m_main->title() : "No level is open");
    const int unsaved = m_main->unsavedSteps();
    enable("Bar/ButtonUndoQuorb", editable && m_main->undoSteps() > 0);
    enable("Bar/ButtonRedoQuorb", editable && m_main->redoSteps() > 0);
    enable("Bar/ButtonSaveQuorb", editable && unsaved > 0);
    enable("Bar/ButtonPlayQuorb", m_main->isOpen());
    enable("Board/Paste", editable && m_main->canPaste());
    enable("Board/Reset", editable);
    enable("Board/Clean", editable);

    const auto state = [&](std::string_view look, const std::string& text) {
        part("Board/State")
            .get<Image>()
            ->setSprite(m_play->assets().store().load<Sprite>("desk/state-" + std::string(look)));
        write("Board/State", text);
    };
    if (!m_main->trouble().empty())
        state("bad", m_main->trouble());
    else if (m_main->lookOnly())
        state("kept", "Published: look only");
    else if (unsaved > 0)
        state("work", fmt::format("{} step{} not saved", unsaved, unsaved > 1 ? "s" : ""));
    else
        state("good", "Saved");

    part("SaveDialog").setActive(m_main->asks());
    if (m_main->asks()) {
        write("SaveDialog/Panel/Title", fmt::format("Save {}?", m_main->title()));
        write("SaveDialog/Panel/Text",
            m_main->trouble().empty()
                ? fmt::format("{} not saved. Next: {}",
                      unsaved > 1 ? fmt::format("{} steps are", unsaved) : "One step is",
                      m_main->asksBefore())
                : "Not saved: " + m_main->trouble());
    }
    m_board->show();
}

// The part of the screen that a place on the desk takes.
Camera::Part DeskScreen::partOf(std::string_view path) const {
    const std::array<glm::vec3, 4> corners = part(path).worldCorners();
    const glm::vec2 screen = scene().shared<Visuals>().screen;
    return {glm::vec2(corners[0]) / screen, glm::vec2(corners[2]) / screen};
}

void DeskScreen::togglePlay(bool editing) {
    m_board->object().setActive(editing);
    m_boardCamera->object().setActive(editing);
    part("Things").setActive(editing);
    part("Board").setActive(editing);
    part("Played").setActive(!editing);
    if (editing) return m_play->stop();
    int number = 1;
    for (const Level& level : m_levels)
        if (level.chosen.version.file == m_main->GetCurrentLevelString()) number = level.number;
    BoosterMap boosters;
    for (const auto& [row, on] : m_boosters)
        if (on) boosters[row->id] = row->pieces;
    m_play->start(m_main->levelToPlay(), number, partOf("PlayPlace"), boosters);
    write("Played/Tiles", fmt::format("Tiles come: {}", m_play->difficulty()));
}

void DeskScreen::chooseLevel(int step) {
    for (std::size_t i = 0; i < m_levels.size(); ++i) {
        if (m_levels[i].chosen.version.file != m_main->GetCurrentLevelString()) continue;
        const std::size_t next = i + static_cast<std::size_t>(step);
        if (next < m_levels.size()) m_main->LoadLevelFromFile(m_levels[next].chosen);
        return;
    }
}

// ---- Keys --------------------------------------------------------------------------------------------------------

void DeskScreen::shortcuts() {
    const Input& input = scene().shared<Input>();
    if (input.typing() || m_main->asks()) return;
    constexpr Modifiers control{.control = true}, controlShift{.control = true, .shift = true},
        alt{.alt = true}, altShift{.shift = true, .alt = true};
    struct Command {
        char key;
        Modifiers modifiers;
        void (LEMain::*run)();
    };
    constexpr Command commands[] = {{'c', control, &LEMain::TryCopy}, {'z', control, &LEMain::TryUndo},
        {'z', alt, &LEMain::TryUndo}, {'z', controlShift, &LEMain::TryRedo},
        {'z', altShift, &LEMain::TryRedo}, {'v', control, &LEMain::TryPaste},
        {'r', control, &LEMain::TryReset}, {'r', alt, &LEMain::TryReset}, {'e', control, &LEMain::TryClean},
        {'e', alt, &LEMain::TryClean}, {' ', {}, &LEMain::playQuorb}};
    for (const Command& command : commands) {
        const bool goesOn = command.key == 'z';
        if (goesOn ? input.strikes(Key(command.key), command.modifiers)
                   : input.wentDown(Key(command.key), command.modifiers))
            return (*m_main.*command.run)();
    }
    if (input.wentDown(Key('s'), control) || input.wentDown(Key('s'), alt)) m_main->saveLevel();
    if (input.strikes(Key::up)) chooseLevel(-1);
    if (input.strikes(Key::down)) chooseLevel(1);
    if (m_main->playMode()) return;
    if (input.wentDown(Key::tab)) takeUp(m_familyBefore, m_lastKinds[m_familyBefore]);
    if (input.wentDown(Key::escape)) {
        if (m_allChances && m_allChances->activeSelf()) return showAllChances();
        m_tools->setSelectedTool("");
        showHand();
        m_board->show();
    }
    for (std::size_t family = 0; family < tools::families().size(); ++family)
        if (const char key = tools::families()[family].key; key && input.wentDown(Key(key)))
            takeUp(family, m_lastKinds[family]);
    const bool map = isPinmap(tools::stringToEPieceType(m_tools->GetSelectedTool()).type);
    for (int digit = 0; digit < 7; ++digit) {
        if (!input.wentDown(Key('1' + digit))) continue;
        if (map) m_pins = digit;
        takeUp(m_family, map ? m_lastKinds[m_family] : static_cast<std::size_t>(digit));
    }
}

void DeskScreen::frame() {
    if (!m_desk) return;
    if (const glm::ivec2 screen = scene().shared<Visuals>().screen;
        std::exchange(m_screen, screen) != screen) {
        m_boardCamera->setPart(partOf("Board/Place"));
        m_board->show();
    }
    if (const Ref<SceneObject> row = std::exchange(m_comesIntoSight, nullptr)) {
        constexpr std::size_t before = 6;
        row->parent()->get<LayoutGroup>()->layOutNow();
        const std::size_t place = row->siblingIndex();
        part("Levels/List")
            .get<ScrollView>()
            ->scrollTo(*row->parent()->child(place - std::min(place, before)), 0.2);
    }
    m_board->object().get<PointerName>()->text = m_board->hint();
    shortcuts();
}
