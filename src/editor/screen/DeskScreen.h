#pragma once

#include "model/LEMain.h"
#include "model/PointerTools.h"
#include "screen/DeskBoard.h"
#include "screen/TestPlay.h"

class Button;
class DropDown;
class NumberField;
class Text;

// The whole screen: levels at the left, what one draws with, the board with its chances below, and the numbers at the right.
// Everything that comes more than once is made from a table.
class DeskScreen : public Component {
public:
    void begin(Engine& engine, LevelStore& store);

    [[nodiscard]] LEMain& main() { return *m_main; }
    [[nodiscard]] PointerTools& tools() { return *m_tools; }
    [[nodiscard]] DeskBoard& board() { return *m_board; }
    [[nodiscard]] TestPlay& play() { return *m_play; }

protected:
    void frame() override;
    void destroy() override;

private:
    struct Field {
        Ref<NumberField> field;
        int* number;
    };
    struct BoosterRow {
        WhiteboardPredefinedId id;
        std::vector<EPieceType> pieces;
        std::string name;
    };
    struct Level {
        LEMain::Chosen chosen;
        int number = 0;
        Ref<SceneObject> row;
    };
    // ---- What is there
    [[nodiscard]] SceneObject& part(std::string_view path) const;
    SceneObject& make(std::string_view key, SceneObject& parent, const glm::vec2& at);
    void press(std::string_view path, std::function<void()> then);
    void write(std::string_view path, const std::string& text) const;
    void enable(std::string_view path, bool on) const;
    void field(SceneObject& object, int& number);
    void showPiece(SceneObject& box, EPieceType type);
    void showTool(SceneObject& box, const tools::Family& family);
    void makeBar();
    void makeBoosters();
    void makeThings();
    void makeNumbers();
    void makeSettings();
    void makeChances(
        SceneObject& holder, std::size_t kinds, float left, float column, float row, std::size_t lists);
    void listLevels();

    // ---- What happens
    void show();
    void showHand();
    void takeUp(std::size_t family, std::size_t kind);
    void chooseLevel(int step);
    void togglePlay(bool editing);
    void shortcuts();
    void showAllChances();
    void openSettings(const DeskBoard::Number& number);
    void applySettings();
    [[nodiscard]] Camera::Part partOf(std::string_view path) const;

    Engine* m_engine = nullptr;
    LevelStore* m_store = nullptr;
    std::unique_ptr<TestPlay> m_play;
    std::unique_ptr<ObjectsProvider> m_templates;
    std::unique_ptr<LEMain> m_main;
    std::unique_ptr<PointerTools> m_tools;
    Ref<SceneObject> m_desk, m_allChances;
    Ref<DeskBoard> m_board;
    Ref<Camera> m_boardCamera;
    std::vector<Field> m_fields;
    std::vector<Level> m_levels;
    Ref<SceneObject> m_comesIntoSight;
    std::vector<std::pair<const BoosterRow*, bool>> m_boosters;  // whether one plays with it
    std::vector<Ref<SceneObject>> m_toolButtons, m_kindButtons;  // by family, and of the one in the hand
    std::vector<std::size_t> m_lastKinds;                        // by family
    std::size_t m_family = 0, m_familyBefore = 0;
    int m_pins = 0;
    DeskBoard::Number m_set;  // whose settings are open
    EPieceType m_setColour = EPieceType::UNKNOWN;
    glm::ivec2 m_screen{0, 0};
};
