#include "QATestRunner.h"

#include "Feature.h"
#include "base/Log.h"
#include "render/Png.h"
#include "ui/Text.h"

void QATestRunner::start() { m_finger.emplace(Heart::of(scene())->engine, RobotFinger::Habits{}); }

bool QATestRunner::holds(const QAStep& step) const {
    const SceneObject* const object = step.there.empty() ? nullptr : scene().find(step.there);
    if (step.text.empty()) return object || step.there.empty();
    const Text* const text = object ? object->getBelow<Text>() : nullptr;
    return text && text->text() == step.text;
}

void QATestRunner::frame() {
    if (m_scripts.empty()) return;
    const QAStep step = m_scripts.front()[m_step];
    m_time += scene().clock().frame();
    constexpr Seconds sees = 0.8;  // time to see a new screen before the next press
    if (m_time < sees) return;
    if (!m_pressed) m_pressed = step.press.empty() || m_finger->clickButton(step.press);
    if (m_pressed && holds(step))
        finish(step, true);
    else if (m_time > step.wait)
        finish(step, false);
}

void QATestRunner::finish(const QAStep& step, bool held) {
    if (!m_pressed) logWarning("Check Button Name! {}", step.press);
    const std::string result =
        fmt::format("{} {} {} Result: {}", step.press, step.there, step.text, held ? "True" : "False");
    if (held)
        logInfo("{}", result);
    else
        logWarning("{}", result);
    m_time = 0;
    m_pressed = false;
    if (++m_step == m_scripts.front().size()) {
        m_scripts.erase(m_scripts.begin());
        m_step = 0;
    }
    if (Engine& engine = Heart::of(scene())->engine; !step.picture.empty())
        scene().routines().start([](Engine* seen, Path file) -> Routine {
            co_await endOfFrame();  // a picture can't be drawn in the middle of another frame
            replaceFile(file, writePng(seen->picture()));
        }(&engine, engine.writable / step.picture));
    OnResult(step, held);
}

// ---- Scripts ------------------------------------------------------------------------------------

std::span<const QAStep> scriptOfOpening() {
    static constexpr QAStep steps[] = {
        {.there = "GDPR(Clone)"},
        {.press = "UpdateButton", .there = "CanvasSplashScreen(Clone)"},
        {.press = "ButtonPlay", .there = "Otto"},
        {.wait = 30, .there = "bgName", .text = "Otto"},
        {.there = "bg_text", .text = "The nine o'clock thunder. On time."},
        {.press = "TransparentButton", .wait = 30, .there = "levelUICurrent"},
        {.wait = 90, .there = "WinPopupNew3(Clone)"},
    };
    return steps;
}

std::span<const QAStep> scriptOfFirstQuest() {
    static constexpr QAStep steps[] = {
        {.wait = 60, .there = "CanvasArrowTutorial(Clone)"},
        {.there = "ButtonStars", .text = "1"},
        {.press = "ButtonQuest", .there = "TextMission", .text = "Mend the jetty"},
        {.press = "ButtonDoIt", .there = "bgName", .text = "Derov"},
        {.there = "bg_text", .text = "This is Grandma's island?", .picture = "the first quest.png"},
        {.press = "TransparentButton", .there = "bgName", .text = "Otto"},
        {.there = "bg_text", .text = "It was. Then the light went out."},
    };
    return steps;
}
