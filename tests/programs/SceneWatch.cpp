/*
 * Watches a running scene for what a viewer would find odd: people who jump, appear, vanish, stand
 * on nothing or in each other, or who work or speak out of sight. Each look() records everybody,
 * compares the record with the one before and hands over the faults it found. How long somebody
 * has stood, and whether that was reported, passes from record to record through compare() and
 * begins anew when he moves. Dark frames, and the first one after them, are recorded but not
 * judged.
 */
#include "programs/SceneWatch.h"

#include "clips/Animation.h"
#include "content/CanvasSetup.h"
#include "meta/IslandNavigation.h"
#include "meta/MetaCharacterController.h"
#include "meta/MetaGame.h"
#include "meta/PaperPuppet.h"
#include "names/ActionsUtils.h"
#include "render/Camera.h"
#include "render/Visuals.h"
#include "ui/Image.h"
#include "ui/LocalizationManager.h"
#include "ui/Text.h"

#include <fmt/format.h>

namespace {

constexpr float halfWidth = 0.4f, height = 1.7f;  // of somebody, in the world
constexpr float enough = 0.5f;                    // of him, to be seen

std::string placeName(const glm::vec3& place) {
    return fmt::format("({:.1f}, {:.1f}, {:.1f})", place.x, place.y, place.z);
}

bool works(const Animation& clips) {
    for (std::size_t place = 0; place < clips.count(); ++place)
        if (const std::string_view clip = clips.nameAt(place);
            clip.ends_with("_Build") || clip.ends_with("_Dig"))
            if (clips.playing(clip)) return true;
    return false;
}

}  // namespace

// Prepares the way back from a text on the screen to its speaker. The key is the translated text
// with the real names filled in, because that is what shownText() finds; the value keeps the text
// as the scene has it. If two lines read the same, the later one's speaker stays.
SceneWatch::SceneWatch(GameStage& stage, const StoryScene& scene)
    : m_stage(stage), m_begun(stage.engine.clock.game()), m_last(m_begun) {
    const auto add = [&](const std::string& speaker, const std::string& text) {
        m_speakers[ActionsUtils::SetRealNames(stage.game().whiteboard, L::t(text))] = {
            ActionsUtils::GetAnimationFromDialogName(speaker), text};
    };
    for (const DialogPopupConfig& dialog : scene.document.DialogPopupConfigs)
        for (const std::string& text : dialog.Texts) add(dialog.Character, text);
    for (const DialogSplitScreenConfig& dialog : scene.document.DialogSplitScreenConfigs)
        for (std::size_t i = 0; i < dialog.Text.size(); ++i)
            add(dialog.FirstCharTalking[i] ? dialog.Character1 : dialog.Character2, dialog.Text[i]);
}

void SceneWatch::find(const std::string& who, std::string what, std::string where) {
    // The time counts from the start of the watch to m_last, so look() sets m_last before anything
    // is searched.
    m_found.push_back({m_last - m_begun, who, std::move(what), std::move(where)});
}

std::vector<SceneFault> SceneWatch::look() {
    const Seconds now = m_stage.engine.clock.game(), frame = now - m_last;
    m_last = now;
    const int island = m_stage.island().ActiveIsland();
    // While it is dark the exchange isn't reached and m_island keeps the old island. If the island
    // changes from 1 to 2 in the dark, the first light frame still finds 1, counts as dark too,
    // and only then stores 2.
    const bool dark = isDark() || std::exchange(m_island, island) != island;  // on the way to another one
    std::map<std::string, Person> people;
    for (const MetaCharacterController* character : m_stage.engine.scene.getAll<MetaCharacterController>()) {
        const std::string& who = character->object().name();
        Person& person = people[who] = personNow(*character);
        // The person is already recorded here, so the next light frame has something to compare
        // with.
        if (dark || m_wasDark) continue;
        const auto before = m_people.find(who);
        if (before == m_people.end()) {
            if (person.inPicture) find(who, "appears", placeName(person.seen));
            continue;
        }
        // Must come before lookAtWork(), which adds to the hidden time that compare() carries
        // over.
        compare(who, *character, before->second, person, frame);
        lookAtWork(who, *character, person, frame);
    }
    // Needs the old record, so it stands before the new one replaces it.
    if (!dark && !m_wasDark)
        for (const auto& [who, person] : m_people)
            if (person.inPicture && !people.contains(who)) find(who, "vanishes", placeName(person.seen));
    m_people = std::move(people);
    m_wasDark = dark;
    // Looks for the speaker in the new record, so it comes after the exchange.
    if (!dark) listen(frame);
    return std::exchange(m_found, {});
}

// ---- The picture -----------------------------------------------------------------------------------------------------

float SceneWatch::partInPicture(const glm::vec3& feet) const {
    const SceneObject* viewer = m_stage.engine.scene.find(MAIN_CAMERA_NAME);
    const auto* camera = viewer ? viewer->get<Camera>() : nullptr;
    // Without a camera nobody is in the picture.
    if (!camera) return 0;
    const glm::vec2 screen(m_stage.engine.scene.shared<Visuals>().screen);
    // Pixels for one unit of the world, as the orthographic size is half the visible height: a
    // screen 1000 high at size 5 gives 100, and a person is 80 pixels wide.
    const float unit = screen.y / (2 * camera->orthographicSize());
    const glm::vec2 foot(camera->worldToScreen(feet)),
        head(camera->worldToScreen(feet + glm::vec3(0, height, 0)));
    const glm::vec2 low = foot - glm::vec2(halfWidth * unit, 0), high = head + glm::vec2(halfWidth * unit, 0);
    // The part of the person's box that lies on the screen. The outer max keeps each side from
    // going below zero; otherwise somebody who is off both sideways and upwards would get two
    // negative sides, whose product is positive.
    const glm::vec2 seen = glm::max(glm::min(high, screen) - glm::max(low, glm::vec2(0)), glm::vec2(0));
    const glm::vec2 whole = high - low;
    return seen.x * seen.y / (whole.x * whole.y);
}

bool SceneWatch::isDark() const {
    constexpr float nearly = 0.95f;
    const SceneObject* screen = m_stage.engine.scene.find("BlackScreenText(Clone)");
    const SceneObject* night = screen ? screen->find("Night") : nullptr;
    const Image* colour = night ? night->get<Image>() : nullptr;
    return colour && colour->colour().a > nearly;
}

// ---- People ----------------------------------------------------------------------------------------------------------

SceneWatch::Person SceneWatch::personNow(const MetaCharacterController& character) const {
    const auto* look = character.object().get<PaperPuppet>();
    Person person{.place = character.object().position()};
    // The puppet is what a viewer sees, and it can be away from the object's own place.
    person.seen = look && look->puppet ? look->puppet->position() : person.place;
    person.inPicture = partInPicture(person.seen) > enough;
    return person;
}

void SceneWatch::compare(const std::string& who, const MetaCharacterController& character,
    const Person& before, Person& now, Seconds frame) {
    constexpr float carriedAt = 20, always = 0.25f, aboard = 0.05f, still = 0.02f;
    // Somebody whose puppet is off his own place is being carried. The frame before counts as
    // well, so that getting off isn't taken for a jump.
    const bool carried =
        glm::distance(now.seen, now.place) > aboard || glm::distance(before.seen, before.place) > aboard;
    const float speed = carried ? carriedAt : character.object().get<NavigationAgent>()->agent().speed;
    const float way = glm::distance(before.seen, now.seen);
    // At speed 3 and a frame of 0.1 seconds he may go 0.3 + 0.25 = 0.55; while carried, 2 + 0.25 =
    // 2.25.
    if (way > speed * static_cast<float>(frame) + always) {
        if (before.inPicture || now.inPicture)
            find(who, "jumps", fmt::format("from {} to {}", placeName(before.seen), placeName(now.seen)));
        // Leaves the counters of `now` at their start, just as a step of more than 0.02 does
        // below.
        return;
    }
    if (way > still) return;
    now.standing = before.standing + frame;
    now.told = before.told;
    now.hidden = before.hidden;
    // Waits until he has stood for a moment, and stops once a fault of this stand has been told.
    if (now.inPicture && !now.told && now.standing > 0.3) lookAtFeet(who, now);
}

void SceneWatch::lookAtFeet(const std::string& who, Person& person) {
    constexpr float reach = 0.3f, inEachOther = 0.35f;
    const auto* island = m_stage.island().Root()->get<IslandNavigation>();
    const auto ground = island->mesh.nearest(person.place, reach);
    if (!ground || glm::distance(*ground, person.place) > reach) {
        find(who, "stands on nothing", placeName(person.place));
        person.told = true;
        return;
    }
    for (const auto& [other, there] : m_people)
        if (other < who && there.inPicture && there.standing > 0.3 &&
            glm::distance(there.seen, person.seen) < inEachOther) {
            find(who, "stands in " + other, placeName(person.place));
            person.told = true;
        }
}

void SceneWatch::lookAtWork(
    const std::string& who, const MetaCharacterController& character, Person& person, Seconds frame) {
    constexpr Seconds aMoment = 0.8;
    if (!works(*character.object().get<Animation>()) || person.inPicture) return;
    const Seconds before = person.hidden;
    person.hidden += frame;
    // True only in the frame that crosses the limit, as from 0.75 to 0.85, so one stand gives one
    // report. Time in the picture neither adds to the hidden time nor clears it.
    if (before <= aMoment && person.hidden > aMoment)
        find(who, "builds outside the picture", placeName(person.seen));
}

// ---- Dialogs ---------------------------------------------------------------------------------------------------------

std::string SceneWatch::shownText() const {
    // The first of these canvases that has a text decides; with none, the text is empty.
    for (const char* name : {"CanvasDialog01(Clone)", "CanvasSplit01(Clone)", "CanvasSplit02(Clone)"})
        if (const SceneObject* canvas = m_stage.engine.scene.find(name))
            if (const SceneObject* words = canvas->findBelow("bg_text"))
                if (const Text* text = words->getBelow<Text>()) return text->text();
    return "";
}

void SceneWatch::listen(Seconds frame) {
    constexpr Seconds aMoment = 0.5;
    const std::string shown = shownText();
    // Each new text gives its speaker a fresh moment to come into the picture.
    if (std::exchange(m_shown, shown) != shown) m_unseenSpeaker = 0;
    const auto speaker = m_speakers.find(shown);
    // What isn't a line of this scene has no speaker to look for.
    if (speaker == m_speakers.end()) return;
    const auto& [who, text] = speaker->second;
    m_said = text;
    const auto there = m_people.find(who);
    if (there != m_people.end() && there->second.inPicture) return;
    const Seconds before = m_unseenSpeaker;
    m_unseenSpeaker += frame;
    // Reports once for each text, when the unseen time passes half a second.
    if (before > aMoment || m_unseenSpeaker <= aMoment) return;
    if (there == m_people.end())
        find(who, "speaks and isn't there", text);
    else
        find(who, "speaks outside the picture", placeName(there->second.seen));
}
