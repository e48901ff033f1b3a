#pragma once

#include "data/FileMap.h"
#include "player/Whiteboard.h"

struct Reason;

// Why goods change hands, for reports. It has no influence on the change itself.
struct MoveReason {
    const Reason& why;
    std::string product = {};  // as the back office numbers products: "1" is gold
    std::string package = {};  // the back office's number for goods that came together
    int price = 0;             // in gold
    int amount = 0;            // of the product
    std::string of = {};       // fills in the "{}" of `why`
};

// The one way in which coins, stars, lives, boosters and whatever else the player owns change hands:
// his wallet.
class Purse : public Tracked {
public:
    using Amounts = FileMap<WhiteboardPredefinedId, int>;  // negative: the player gives them

    Purse(Whiteboard& whiteboard, std::function<void()> save)
        : m_whiteboard(whiteboard), m_save(std::move(save)) {}

    // Changes all amounts, raises OnMove, and saves once. If the player has less than he should give, returns
    // false and changes nothing.
    bool move(const Amounts& amounts, const MoveReason& reason);
    Event<const Amounts&, const MoveReason&> OnMove;

    // To be called before the state is written. True when it must not be written yet, because more
    // belongs to the same save. That save then follows by itself.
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

// While an object of this class lives, every save waits, whoever asks for it. The outermost object
// saves at its end. So if the program is cut off, the file holds either none of the changes made
// meanwhile or all of them.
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
