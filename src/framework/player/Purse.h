#pragma once

#include "data/FileMap.h"
#include "player/Reasons.h"
#include "player/Whiteboard.h"

// Why something moves, for reports. It changes nothing of the move itself.
struct MoveReason {
    const Reason& why;
    std::string product = {};  // as the back office numbers products: "1" is gold
    std::string package = {};  // the same for goods that came together
    int price = 0;             // in gold
    int amount = 0;            // of the product
    std::string of = {};       // fills in the "{}" of `why`
};

// The one way in which coins, stars, lives, boosters and whatever else the player owns change hands.
class Purse : public Tracked {
public:
    using Amounts = FileMap<WhiteboardPredefinedId, int>;  // negative: the player gives them

    Purse(Whiteboard& whiteboard, std::function<void()> save)
        : m_whiteboard(whiteboard), m_save(std::move(save)) {}

    // Changes all amounts, raises OnMove, and saves once. If the player has less than he should
    // give, returns false and changes nothing.
    bool move(const Amounts& amounts, const MoveReason& reason);
    Event<const Amounts&, const MoveReason&> OnMove;

    // To be asked before the file is written: true while more belongs into the same save, which
    // then follows by itself.
    [[nodiscard]] bool postponeSave() {
        m_saveWanted |= m_open > 0;
        return m_open > 0;
    }

private:
    friend class OneSave;
    void close();

    Whiteboard& m_whiteboard;
    std::function<void()> m_save;
    int m_open = 0;  // OneSave objects that live now
    bool m_saveWanted = false;
};

// While an object of this class lives, every save waits, whoever asks for it; the outermost one saves at its
// end. So when the program is cut off, the state is that before or after everything that happened meanwhile.
class [[nodiscard]] OneSave {
public:
    explicit OneSave(Purse& purse) : m_purse(purse) { ++purse.m_open; }
    ~OneSave() {
        if (m_purse) m_purse->close();
    }
    OneSave(const OneSave&) = delete;
    OneSave& operator=(const OneSave&) = delete;

private:
    Ref<Purse> m_purse;
};
