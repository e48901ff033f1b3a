#pragma once

#include "programs/ScenePlayer.h"

#include <map>

class Camera;
class MetaCharacterController;

// What nobody should see while a scene plays: somebody who is elsewhere from one frame to the next, stands where there is no ground
// or in somebody else, speaks or works outside the picture.
struct SceneFault {
    Seconds at = 0;   // since the scene began
    std::string who;  // as the game calls him
    std::string what, where;
};

// Looks at the island after each frame of a scene. Only what is in the picture counts, and nothing behind a dark screen.
class SceneWatch {
public:
    SceneWatch(GameStage& stage, const StoryScene& scene);
    std::vector<SceneFault> look();  // what has come to light since the last frame
    [[nodiscard]] const std::string& said() const {
        return m_said;
    }  // the last line of a dialog; empty before the first

private:
    struct Person {
        glm::vec3 place{0}, seen{0};  // the second one differs while something carries him
        bool inPicture = false;
        Seconds standing = 0, hidden = 0;
        bool told = false;  // since he stands there
    };
    struct Speaker {
        std::string character, text;
    };
    [[nodiscard]] Person personNow(const MetaCharacterController& character) const;
    [[nodiscard]] float partInPicture(const glm::vec3& feet) const;
    [[nodiscard]] bool isDark() const;
    [[nodiscard]] std::string shownText() const;
    void find(const std::string& who, std::string what, std::string where);
    void compare(const std::string& who, const MetaCharacterController& character, const Person& before,
        Person& now, Seconds frame);
    void lookAtFeet(const std::string& who, Person& person);
    void lookAtWork(
        const std::string& who, const MetaCharacterController& character, Person& person, Seconds frame);
    void listen(Seconds frame);

    GameStage& m_stage;
    const Seconds m_begun;
    Seconds m_last;
    int m_island = 0;
    bool m_wasDark = true;  // nobody is compared with what was before the scene
    std::map<std::string, Person> m_people;
    std::map<std::string, Speaker> m_speakers;  // by their lines as they are shown
    std::string m_said, m_shown;
    Seconds m_unseenSpeaker = 0;
    std::vector<SceneFault> m_found;
};
