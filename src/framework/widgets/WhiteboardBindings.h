#pragma once

#include "player/Whiteboard.h"
#include "player/ids/ChallengeIds.h"
#include "ui/Text.h"
#include "widgets/Countdown.h"

// Components by which a template shows the player's state without code of its own.

// Base of components that follow one value.
class WhiteboardBinding : public Component {
public:
    std::string WhiteboardId;  // the key
    RECORD(WhiteboardBinding, WhiteboardId)

protected:
    void follow();  // shows the value, now and after each change
    virtual void show(int value) = 0;

private:
    void changed(WhiteboardData&, const WhiteBoardEventArgs& change) { show(change.newValue); }
    WhiteboardEntry m_entry;
};

// Shows its object while the value is not 0; with `Inverse`, while it is 0.
class WhiteboardObjectActivator : public WhiteboardBinding {
public:
    bool Inverse = false;
    static constexpr auto record() {
        return fields(fieldsOf<WhiteboardBinding>(), field(&WhiteboardObjectActivator::Inverse, "Inverse"));
    }

protected:
    void wake() override { follow(); }
    void show(int value) override;
};

// Writes the value into the text beside it.
class WhiteboardTextValue : public WhiteboardBinding {
protected:
    void start() override { follow(); }
    void show(int value) override { write(value, WhiteboardId == "COINS"); }
    void write(int value, bool groupDigits) const;
};

// Counts up to a greater value. If other texts have shown the same value meanwhile, it goes on where they
// have left off.
class WhiteboardTimedTextValue : public WhiteboardTextValue {
public:
    float timeChange = 2;  // how long counting takes
    // Set to COINS where `WhiteboardId` names the coins that the player has seen so far. The text then goes
    // on where other texts of his coins have stopped.
    std::string StandsFor;
    static constexpr auto record() {
        using Counter = WhiteboardTimedTextValue;
        return fields(fieldsOf<WhiteboardBinding>(), field(&Counter::timeChange, "timeChange"),
            field(&Counter::StandsFor, "StandsFor"));
    }

protected:
    void start() override;
    void enable() override;
    void frame() override;
    void show(int value) override;

private:
    [[nodiscard]] int& lastSeen() const;
    void writeNow(int value) const;
    int m_startValue = 0, m_endValue = 0;
    bool m_update = false;
    float m_currentTime = 0;
};

// Shows how long it is until a time that the whiteboard holds.
class WhiteboardStandardTimer : public Countdown {
public:
    WhiteboardPredefinedId whiteboardID = CHALLENGE_TIMEOUT;
    RECORD(WhiteboardStandardTimer, whiteboardID)

protected:
    void wake() override;
};
