#include "levels/OptionsTool.h"

#include "base/Log.h"
#include "player/VantrelPrefs.h"
#include "text/Letters.h"
#include "ui/Button.h"
#include "ui/DropDown.h"
#include "ui/Image.h"
#include "ui/InputField.h"
#include "ui/Toggle.h"

#include <algorithm>

namespace {

constexpr const char *currentDb = "CurrentDb", *currentPath = "CurrentPath", *published = "QuorbPublished";
constexpr Colour good{0.16f, 0.55f, 0.1f}, bad{0.83f, 0.2f, 0.25f};

bool isFolder(const std::string& path) {
    std::error_code none;
    return std::filesystem::is_directory(path, none);
}

bool isOneOf(const std::vector<std::string>& names, const std::string& name) {
    return std::ranges::find(names, name) != names.end();
}

}  // namespace

OptionsTool::OptionsTool(const Desk& desk, EditorUtils& utils, Program program)
    : m_desk(desk), m_utils(utils), m_program(std::move(program)) {
    if (!m_program.prefs.HasKey(currentPath)) m_program.prefs.Set(currentPath, m_program.writable.string());
    wire();
    m_program.levels.OnDataReloaded.connect(*this, [this] { OnDataReloaded(); });
    // Somebody may have deleted the database that was open last.
    const std::vector<std::string> there = m_program.levels.GetDatabases();
    if (!there.empty() && !isOneOf(there, CurrentDb()))
        m_program.prefs.Set(currentDb, std::string(LevelsDb::ProductionDb));
    m_program.levels.SetDbName(CurrentDb());
    UpdateProductionVisuals();
}

void OptionsTool::wire() {
    for (const char* opens : {"Bar/Store", "Bar/OptionsButton"})
        m_desk.press(opens, *this, [this] { open(); });
    if (m_program.settings.database.isOverheard())
        m_desk.write("Options/DatabasesText", "Levels of (the way there isn't encrypted)");
    m_desk.press("Options/Close", *this, [this] { m_desk.part("Options").setActive(false); });

    const std::pair<const char*, bool (*)(OptionsTool&, const std::string&)> databaseButtons[] = {
        {"CreateEmpty", [](auto& it, auto& name) { return it.m_program.levels.CreateEmptyDb(name); }},
        {"CloneCurrent",
            [](auto& it, auto& name) { return it.m_program.levels.CloneDb(it.CurrentDb(), name); }},
        {"CreateFromFiles", [](auto& it, auto& name) {
             return it.m_program.levels.CreateDbFromFiles(it.CurrentPath(), name);
         }}};
    for (const auto& [button, work] : databaseButtons)
        m_desk.press(std::string("Options/") + button, *this,
            [this, button, work] { endWork(button, work(*this, typedName())); });
    m_desk.press("Options/Delete", *this, [this] {
        m_utils.Ask(fmt::format("Delete {}?", typedName()), "Nobody will have its levels any more.", "Delete",
            [this, name = typedName()] { endWork("Delete", m_program.levels.DeleteDb(name)); });
    });
    m_desk.part<DropDown>("Options/Databases").OnChange.connect(*this, [this](int place) {
        OnDatabaseSelectionChanged(place);
    });
    const auto typed = [this](const char* field, void (OptionsTool::*hears)(const std::string&)) {
        m_desk.part<InputField>(field).OnChange.connect(
            *this, [this, hears](const std::string& text) { (this->*hears)(text); });
    };
    typed("Options/DbName", &OptionsTool::OnDbNameInputChanged);
    typed("Options/Path", &OptionsTool::changeDevPathInput);
    typed("Options/Code", &OptionsTool::changePasswordInput);
    auto& code = m_desk.part<InputField>("Options/Code");
    code.OnDone.connect(*this, [this, &code] {
        if (!code.text().empty()) m_utils.ShowMessagePopup("Unknown code", "Capitals count. Type it again.");
    });
    // Clears the field. Its text can't be read, so the next code would be typed behind the old one.
    code.OnEnd.connect(*this, [this, &code](const std::string&) {
        code.setTextQuietly("");
        showCode("");
    });
    m_desk.press("Options/ApplyPath", *this, [this] { ApplyPathChange(); });
    m_desk.press("Options/Upload", *this, [this] { onUploadPublishedLevels(); });
    m_utils.OnMayReplace.connect(*this, [this](std::uint32_t pack) { publish(pack); });
    auto& publishes = m_desk.part<Toggle>("Options/Published");
    publishes.setOnQuietly(PublishEnabled());
    publishes.OnChange.connect(*this, [this](bool on) { onPublishedChanged(on); });
    m_desk.enable("Options/Upload", PublishEnabled());
}

void OptionsTool::endWork(std::string_view button, bool worked) {
    if (!worked) m_utils.ShowMessagePopup("Error", whyNot(button));
    // Clears the field. Otherwise the next press on Delete would ask about the database that was just copied.
    m_desk.part<InputField>("Options/DbName").setTextQuietly("");
    OnDataReloaded();
}

std::string OptionsTool::whyNot(std::string_view button) const {
    if (button == "CreateFromFiles" && !isThere(Path(CurrentPath()) / LevelsDb::listOfFiles))
        return fmt::format(
            "The working folder lacks {}, and the levels' files that it lists.", LevelsDb::listOfFiles);
    if (m_program.levels.isFull()) return "That didn't work: the database's disk is full.";
    return fmt::format("That didn't work. Why stands in {}", (m_program.writable / "log.txt").string());
}

void OptionsTool::open() {
    SceneObject& panel = m_desk.part("Options");
    panel.setActive(!panel.activeSelf());
    if (!panel.activeSelf()) return;
    m_desk.part<InputField>("Options/Path").setTextQuietly(CurrentPath());
    m_program.levels.PrefetchDbNames();
    OnDataReloaded();
    showLastSent();
}

// ---- Databases ----------------------------------------------------------------------------------

std::string OptionsTool::CurrentDb() const {
    return m_program.prefs.Get(currentDb, std::string(LevelsDb::ProductionDb));
}

void OptionsTool::OnDataReloaded() {
    m_dbs = m_listed = m_program.levels.GetDatabases();
    if (!ProductionPermission) std::erase(m_listed, LevelsDb::ProductionDb);
    auto& list = m_desk.part<DropDown>("Options/Databases");
    list.setNames(m_listed);
    // The open database may be missing in the list. Then nothing in the list is chosen.
    const auto now = std::ranges::find(m_listed, CurrentDb());
    list.chooseQuietly(now == m_listed.end() ? -1 : static_cast<int>(now - m_listed.begin()));
    m_desk.write("Options/Databases", CurrentDb());
    OnDbNameInputChanged(m_desk.part<InputField>("Options/DbName").text());
}

void OptionsTool::OnDatabaseSelectionChanged(int place) {
    m_program.main.leave("Other levels", [this, name = m_listed.at(static_cast<std::size_t>(place))] {
        m_program.main.UnselectCurrentLevel();
        m_program.prefs.Set(currentDb, name);
        m_program.levels.SetDbName(name);
        UpdateProductionVisuals();
        showLastSent();
    });
    OnDataReloaded();
}

// Colours the list of levels when these are the levels that players get, so that nobody changes them
// by accident.
void OptionsTool::UpdateProductionVisuals() {
    const bool production = CurrentDb() == LevelsDb::ProductionDb;
    m_desk.write("Bar/Store", CurrentDb());
    m_desk.part("Levels").get<Image>()->setColour(production ? Colour(1, 0.88f, 0.85f) : Colour());
}

std::string OptionsTool::typedName() const {
    return lowerCase(m_desk.part<InputField>("Options/DbName").text());
}

void OptionsTool::OnDbNameInputChanged(const std::string& /*typed*/) {
    const std::string name = typedName();
    const bool proper = LevelsDb::IsProperDbName(name), there = isOneOf(m_dbs, name),
               production = name == LevelsDb::ProductionDb;
    for (const char* button : {"Options/CreateEmpty", "Options/CloneCurrent", "Options/CreateFromFiles"})
        m_desk.enable(button, proper && !there);
    m_desk.enable("Options/Delete", there && !production && name != CurrentDb());
    m_desk.part<Text>("Options/DbName/Text").setColour(proper && !production ? good : bad);
}

// ---- The folder ---------------------------------------------------------------------------------

std::string OptionsTool::CurrentPath() const { return m_program.prefs.Get(currentPath, std::string()); }

void OptionsTool::changeDevPathInput(const std::string& typed) {
    const bool whole = typed.ends_with('/') || typed.ends_with('\\');
    m_desk.part<Text>("Options/PathText").setColour(whole && isFolder(typed) ? good : bad);
}

void OptionsTool::ApplyPathChange() {
    const std::string path = m_desk.part<InputField>("Options/Path").text();
    if (isFolder(path)) {
        m_program.prefs.Set(currentPath, path);
        m_desk.part<Text>("Options/PathText").setColour(good);
    } else {
        logInfo("Non Exiting Path for Levels: {}", path);
        m_utils.ShowMessagePopup("Error", "There is no such folder.");
    }
}

// ---- What a code allows, and publishing ---------------------------------------------------------

// Shows stars in place of the field's own text, so that nobody reads a code over a shoulder.
void OptionsTool::showCode(std::string_view typed) {
    m_desk.write("Options/Code/Dots", std::string(typed.size(), '*'));
}

void OptionsTool::changePasswordInput(const std::string& typed) {
    showCode(typed);
    const AccessCodes& codes = m_program.settings.codes;
    const std::pair<const std::string&, std::function<void()>> grants[] = {
        {codes.levels,
            [this] {
                m_desk.part("Options/Published").setActive(true);
                m_desk.part("Options/AddGroupButton").setActive(true);
            }},
        {codes.qa, [this] { QAPermission = true; }}, {codes.designer, [this] { DesPermission = true; }},
        {codes.upload, [this] { m_desk.part("Options/Upload").setActive(true); }},
        {codes.production, [this] { ProductionPermission = true; }}};
    for (const auto& [code, grant] : grants) {
        if (code.empty() || typed != code) continue;
        m_desk.part<InputField>("Options/Code").setTextQuietly("");
        showCode("");
        grant();
        OnDataReloaded();
        return OnPermission();
    }
}

bool OptionsTool::PublishEnabled() const { return m_program.prefs.Get(published, std::int64_t{0}) == 1; }

void OptionsTool::onPublishedChanged(bool on) {
    m_program.prefs.Set(published, std::int64_t{on});
    m_desk.enable("Options/Upload", on);
}

void OptionsTool::onUploadPublishedLevels() {
    m_desk.part("Options/Upload").setActive(false);
    publish(0);
}

void OptionsTool::publish(std::uint32_t mayReplace) {
    const RoutineId upload = m_program.routines.start(
        UploadLatestLevelsIntoServer(m_program.levels, m_program.settings.upload, m_utils,
            m_program.emitOrder, m_program.shippedLevels, CurrentPath(), mayReplace),
        this);
    const auto thenShow = [](OptionsTool* options, RoutineId running) -> Routine {
        co_await until([=] { return !options->m_program.routines.running(running); });
        options->showLastSent();
    };
    m_program.routines.start(thenShow(this, upload), this);
}

void OptionsTool::showLastSent() {
    const std::optional<LevelsDb::SentPack> last = m_program.levels.GetLastSent();
    m_desk.write("Options/LastSent",
        last ? fmt::format("Last: number {}, {}, to {}", last->id, localDate(last->date), last->address)
             : "");
}
