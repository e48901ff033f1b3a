#pragma once

#include "ScenePlayer.h"

#include <map>
#include <set>

class MetaCharacterController;
class MetagameItem;

// A fault that can be seen while a scene plays. Somebody jumps from one place to another, or leaves the
// picture and is back at another side at once; he stands where there is no ground, on something that is only
// just being built, or inside somebody else; he walks on water; his hammer or shovel strikes somebody; he
// speaks or works outside the picture; something is built there, or partly there.
struct SceneFault {
    enum class What {
        jumps,
        isInTwoPlaces,
        isBackTooSoon,
        fliesRound,
        appears,
        vanishes,
        growsOutOfNothing,
        standsOnNothing,
        standsOnWater,
        walksOnWater,
        standsOnWhatIsBuilt,
        standsInSomebody,
        strikesSomebody,
        strikesAtRest,
        worksUnseen,
        speaksUnseen,
        changesUnseen,
        isCutOff,
        isLeftUnseen
    };
    What what;
    std::string who;                         // the person's or thing's name in the game
    std::string where;                       // its place in the world
    Seconds at = 0;                          // since the scene began
    [[nodiscard]] std::string text() const;  // for example: 3.2 s: Otto jumps
};

// Looks at the island after each frame of a scene. Only what is in the picture counts, and nothing
// behind a dark screen.
class SceneWatch {
public:
    SceneWatch(GameStage& stage, const StoryScene& scene);
    // Checks that the camera shows the right thing or person after a scene. To be called once the
    // camera rests.
    std::vector<SceneFault> lookAfterwards(const std::string& mended);
    std::vector<SceneFault> look();  // returns the faults found since the last frame
    // Looks at people who amuse themselves while the island rests. To be called after each frame.
    std::vector<SceneFault> lookAtRest();
    // The last line of a dialog; empty before the first.
    [[nodiscard]] const std::string& said() const { return m_said; }

private:
    struct Person {
        glm::vec3 place{0}, seen{0};  // `seen` is where he is drawn; it differs while he is carried
        float size = 1;
        bool inPicture = false;
        Seconds standing = 0, hidden = 0;
        bool told = false;  // this place was already reported as a fault
        float waded = 0;    // how far he has walked on water
        float flown = 0;    // how far he has flown over the ground while in the picture
        glm::vec3 flewFrom{0};
    };
    struct Sight {
        glm::vec3 place;
        Seconds at;
    };
    struct Speaker {
        std::string character, text;
    };
    struct Thing {
        std::string look;
        Seconds since = 0;    // time since its look changed last
        bool isSeen = false;  // whether the thing was seen coming in
        float shown = 0;      // the largest part of it that was seen since then
        bool told = false;    // somebody on it was already reported
    };
    void lookAtPeople(bool unseen, Seconds frame);
    [[nodiscard]] Person personNow(const MetaCharacterController& character) const;
    void compare(const std::string& who, const MetaCharacterController& character, const Person& before,
        Person& now, Seconds frame);
    void lookAtReturn(const std::string& who, const Person& person);
    void lookAtFlight(const std::string& who, const Person& before, Person& now);
    void lookAtSteps(
        const std::string& who, const MetaCharacterController& character, const Person& before, Person& now);
    void lookAtFeet(const std::string& who, Person& person);
    void lookAtWork(
        const std::string& who, const MetaCharacterController& character, Person& person, Seconds frame);
    void lookAtTools(SceneFault::What blow, const MetaCharacterController& character);
    enum class Deck { none, unseen, shown, passing };
    [[nodiscard]] Deck deckAt(const glm::vec3& place) const;
    [[nodiscard]] bool isGround(const glm::vec3& place) const;
    [[nodiscard]] bool isWater(const glm::vec3& place) const;

    void lookAtThings(Seconds frame);
    void lookAtDecks(const MetagameItem& thing);
    void listen(Seconds frame);
    [[nodiscard]] std::string shownText() const;

    // Which part of a person at `feet` is in the picture, measured from the height `from` up to his head.
    [[nodiscard]] float partInPicture(const glm::vec3& feet, float from) const;
    [[nodiscard]] bool isInPicture(const MetagameItem& thing) const;
    [[nodiscard]] float partSeen(const MetagameItem& thing) const;
    [[nodiscard]] bool isDark() const;
    [[nodiscard]] bool noticeCut();
    void find(SceneFault::What what, const std::string& who, std::string where);

    GameStage& m_stage;
    const Seconds m_begun;
    Seconds m_last;
    int m_island = 0;
    Seconds m_blindUntil = 0;
    glm::vec3 m_eye{0};
    bool m_wasDark = true;  // whether the last frame was dark; people aren't compared with it
    std::map<std::string, Person> m_people;
    std::map<std::string, Sight> m_lastSeen;                                   // by person
    std::set<std::tuple<SceneFault::What, std::string, std::string>> m_blows;  // who has struck whom
    // People who climb out of something in this scene; they may be small at first.
    std::set<std::string> m_outOfSomething;
    std::map<std::string, Thing> m_things;
    std::vector<std::string> m_offered;         // things whose looks the player chooses in this scene
    bool m_offers = false;                      // whether he is choosing one now
    std::map<std::string, Speaker> m_speakers;  // by their lines, as shown
    std::string m_said, m_shown;
    Seconds m_unseenSpeaker = 0;
    std::vector<SceneFault> m_found;
};
