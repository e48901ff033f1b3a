#pragma once

#include "meta/MetaCharacterController.h"
#include "meta/RopeRaft.h"
#include "scenes/SceneDocument.h"

class CinemaPlayer;
class Stairs;

// How somebody gets to his place in a scene, as the player sees it: nobody vanishes or appears in
// the picture.
//
// Somebody who is in the picture sets out from where he is: on foot, and in a hop where the ground ends, onto
// a deck or down from a cliff. Those who fly go straight through the air. What nobody sees takes no time:
// somebody who is elsewhere comes in at the picture's edge, or is there before the camera is. But after he
// has been seen to go out at one side, he needs a moment to get round to another.
class SeenWalk {
public:
    SeenWalk(CinemaPlayer& player, MetaCharacterController& who, const CharacterAnimationConfig& way,
        bool isNew, float pace);
    ~SeenWalk();
    SeenWalk(const SeenWalk&) = delete;
    SeenWalk& operator=(const SeenWalk&) = delete;

    [[nodiscard]] bool arrives(Seconds time);  // to be called each frame until it is true

private:
    struct Leg {
        glm::vec3 from, to;
        enum class Kind { walks, rides, hops, flies, unseen } kind = Kind::walks;
        float leap = 0;  // length of a hop or flight that can be seen
        [[nodiscard]] float length() const { return leap > 0 ? leap : glm::distance(from, to); }
    };
    using Way = std::vector<Leg>;

    [[nodiscard]] SceneObject& body() const { return m_who->object(); }
    [[nodiscard]] bool leaves() const { return Cfg.leaves(); }
    [[nodiscard]] bool sees(const glm::vec3& place) const;  // whether it is in the picture now
    [[nodiscard]] bool willSee(const glm::vec3& place) const;
    [[nodiscard]] bool nobodyWillLook() const;
    [[nodiscard]] bool swims() const;
    [[nodiscard]] glm::vec3 sameAtHeight(const glm::vec3& place, float height) const;
    [[nodiscard]] Leg hop(const glm::vec3& from, const glm::vec3& to, Leg::Kind kind = Leg::Kind::hops) const;
    [[nodiscard]] static Way back(Way way);
    [[nodiscard]] const Stairs* stairsTo(const glm::vec3& high) const;
    [[nodiscard]] Way wayUp(const glm::vec3& high, const glm::vec3& from) const;
    [[nodiscard]] Way wayBetween(const glm::vec3& from, const glm::vec3& to) const;
    [[nodiscard]] Way wayFromOutside(const glm::vec3& to) const;
    [[nodiscard]] Way wayOut(const glm::vec3& from) const;
    [[nodiscard]] Way wayRound(const glm::vec3& from, const glm::vec3& to) const;
    [[nodiscard]] Way wayThroughTheAir() const;
    [[nodiscard]] Way wayThere() const;
    [[nodiscard]] static bool leapsFar(const Way& way);
    [[nodiscard]] Seconds timeOf(const Leg& leg) const;
    [[nodiscard]] static glm::vec3 placeOn(const Leg& leg, float part);
    void takeRafts();
    void setOut();
    void passUnseen();
    void go(Seconds time);
    void playAlong(Leg::Kind kind);
    void face(const glm::vec3& way, Seconds time);
    void turn(float to, Seconds time);
    void land(Seconds time);
    void showSize();

    CinemaPlayer& m_player;
    const Ref<MetaCharacterController> m_who;
    const CharacterAnimationConfig& Cfg;
    const NavMesh* m_ground = nullptr;
    std::vector<Ref<const Stairs>> m_stairs;
    glm::vec3 m_goal{0};
    bool m_isNew;          // he wasn't on the island before
    float m_pace;          // units a second
    Way m_way;             // what is left of his way
    std::string m_clip;    // what he plays on it
    Ref<RopeRaft> m_raft;  // the raft that he takes
    Seconds m_onLeg = 0, m_waited = 0, m_looksAgain = 0;
    bool m_going = false, m_lands = false;
    const glm::vec3 m_size;
    // He grows while he comes out of something smaller than himself, and shrinks while he goes into it.
    bool m_grows = false, m_shrinks = false;
};
