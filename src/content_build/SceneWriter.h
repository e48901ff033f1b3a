#pragma once

#include "IslandPlan.h"
#include "scenes/SceneDocument.h"

#include <map>
#include <optional>
#include <set>

// Writes the document of one scene. Each call is a line of its script: it begins when what the line before it does is over,
// or, after `together`, at the same time as that one.
//
// The rules of the documents are kept here, so that nobody has to know them: what changes the island waits for whole
// dialogs, never for a line that the player may skip; the camera is there before something happens; nobody stands in
// anybody's way.
class SceneWriter {
public:
    struct Place {
        Point at;
        const IslandPlan::Item* beside = nullptr;
        bool inside = false;  // it
    };
    using Places = std::map<std::string, Place>;  // of people on an island
    // Where the scene begins when it doesn't say, and where the scenes before it have left everybody.
    SceneWriter(const IslandPlan& island, const IslandPlan::Item* place, const Places& people);
    void together() { m_together = true; }
    void readsLine(int number) { m_line = number; }  // of the script, for those who mend it

    // People go by their names in the game.
    struct Speaker {
        std::string character;  // who it is on the island
        std::string shown;      // how the dialog knows him
    };
    void say(const Speaker& speaker, const std::string& mood, const std::string& text);
    void announce(int quest);  // with the line that was said last
    // Somebody, or a thing with somebody in it.
    void call(const std::string& caller, const std::string& text);

    // Who waits somewhere isn't shown yet, and nobody follows who goes off.
    enum class Way {
        stands,
        isInside,
        waitsInside,
        enters,
        walks,
        runs,
        goesOff,
        flies,
        dives,  // into the water beside what he is on
        comes,
        crosses,
        runsAcross,
        climbsOut
    };
    void goTo(const std::vector<std::string>& people, const IslandPlan::Item& item, Way way);
    struct Clip {
        std::string_view name;
        int times;
        std::string_view sound = {};
        std::string_view onSeat = {};  // what he does instead where there is one: he goes there first
        bool swims = false;            // in the water, where there is any
    };
    void act(const std::vector<std::string>& people, const Clip& clip);
    void climbOutOf(const std::string& character, const std::string& person);       // of his pockets
    void turn(const std::vector<std::string>& people, const std::string& towards);  // somebody, or a thing
    void hug(const std::vector<std::string>& two);
    // Into a thing that goes round with him, and stays there.
    void ride(const std::vector<std::string>& people, const IslandPlan::Item& item);
    // In a vehicle that comes down something long, and the camera with it. Who has no name here is in it already.
    // What it leaves at its place looks as `left` says.
    void slideDown(const std::vector<std::string>& people, const IslandPlan::Item& vehicle,
        const IslandPlan::Item& slide, const AnimationActionConfig& left = {});
    void leave(const std::vector<std::string>& people);  // the island
    void travel(const IslandPlan& island) {
        m_island = &island;
        m_shown = nullptr;
        m_sawNothing = true;
        m_people.clear();
    }
    void arrive(const IslandPlan::Item& item, int state);  // from elsewhere, with whoever is in it
    void vanish(const IslandPlan::Item& item);             // again
    void appear(const IslandPlan::Item& item);             // far away, while the camera stays
    void putToSea(const IslandPlan::Item& item);           // with whoever is in it: they are gone
    // The people may be none: then it happens by itself.
    void build(
        const std::vector<std::string>& people, const Clip& clip, const IslandPlan::Item& item, int state);
    void choose(const IslandPlan::Item& item, int state);

    void show(const std::string& step);               // a named one: a picture, a name to enter, a sound
    void darken(const std::string& text);             // the whole screen, with this on it
    void hand(const std::string& thing, bool added);  // to the player, from where the scene plays; or back
    void pop(const std::string& text);                // over the whole screen
    // "Night" or "Fog" comes over the area where the scene plays, with its lamps or its tower's light in it; when the scene ends,
    // it goes again. The small cloud comes to the thing that is shown.
    static constexpr std::string_view smallCloud = "SmallCloud";
    enum class Sky { clear, comes, withLamp, withLight, goes, lampOut };
    void sky(std::string_view what, Sky how);
    void breakDay();  // before the scene is over
    void wait(float seconds);
    void playLevel(int level);  // until it is won
    void lookAt(const IslandPlan::Item& item);
    void lookCloselyAt(const IslandPlan::Item& item);  // until the scene is over, or something is built

    [[nodiscard]] SingleStepContentData finish();
    [[nodiscard]] Places whereabouts() const;  // of everybody now
    // What lines want and the island doesn't give: a good place to stand, a picture that holds all who speak.
    using Doubts = std::set<std::pair<int, std::string>>;
    [[nodiscard]] const Doubts& doubts() const { return m_doubts; }

private:
    struct Node {
        NodeType type;
        int index;
    };
    using Nodes = std::vector<Node>;
    struct Line {
        Speaker speaker;
        std::string mood, text;
        std::vector<int> quests;
        int number;  // in the script
    };
    struct Person {
        Point place;
        const IslandPlan::Item* at = nullptr;
        bool acts = false, inside = false;
        bool here = false;       // since this scene has put him there
        bool somewhere = false;  // his place is known
        int came = -1;           // the node that brought him there
    };

    template <class Config>
    Node add(std::vector<Config>& list, NodeType type, Config config, const Nodes& after) {
        const Node node{type, static_cast<int>(list.size())};
        list.push_back(std::move(config));
        for (const Node& before : after) connect(before, node);
        return node;
    }
    void connect(Node before, Node after) {
        m_scene.Connections.push_back(
            {static_cast<int>(after.type), after.index, static_cast<int>(before.type), before.index});
    }
    void begin();
    void endTalk();
    // Whom a dialog shows on the left and on the right; nobody on one side when somebody speaks alone.
    using Faces = std::array<Speaker, 2>;
    void talk(std::size_t from, std::size_t to, const Faces& faces, Nodes& after);
    std::size_t sideOf(std::size_t line);
    [[nodiscard]] int bubbleSide(const std::string& caller) const;
    void hold(Node node) { m_holding.push_back(node); }
    [[nodiscard]] bool isInPicture(const IslandPlan::Item& item) const;
    [[nodiscard]] bool isSeen(Point place) const;
    [[nodiscard]] bool isOutside(Point place) const;
    Nodes withCameraAt(const IslandPlan::Item& item);
    Node lookAtMiddle(const IslandPlan::Item& item, Point middle, float part, const Nodes& after);
    Nodes inPicture();
    Nodes withSpeakers(const Nodes& before);
    Node become(const std::string& sky, Sky how, const Nodes& after);
    void passOver(const std::string& cloud);
    void lift(const std::string& sky);
    void changed(const IslandPlan::Item& item, int state);
    [[nodiscard]] Point placeOf(const std::string& character) const;
    Point placeFor(const std::string& character, const IslandPlan::Item& item, Way way);
    [[nodiscard]] static float yawAt(Point place, const IslandPlan::Item& item);
    Node move(const std::string& character, const IslandPlan::Item& item, Way way, const Nodes& after);
    void put(const std::string& character);
    void comesOverTheSea(const IslandPlan::Item& item);
    Node turn(const std::string& character, Point place, float yaw, const Nodes& after);

    static constexpr float glow = 1.8f;  // so long one looks at a light that has gone on

    const IslandPlan* m_island;
    const IslandPlan::Item* m_home;
    const IslandPlan::Item* m_shown = nullptr;
    const IslandPlan::Item* m_looksAt = nullptr;  // by a line of its own
    Point m_middle;                               // of the picture
    int m_line = 0;
    Doubts m_doubts;
    bool m_sawNothing;  // yet of this island: the camera has no way to fly
    SingleStepContentData m_scene;
    Nodes m_before, m_holding;  // what this line waits for, and what the next one will
    struct CloseLook {
        Node grown, seen;  // it stands; and one has looked at it
    };
    std::optional<CloseLook> m_built;  // by the line above, and the camera is still near
    bool m_turns = false;              // since the line above, a light that nobody has seen yet
    bool m_together = false;
    // Since the line above: what comes over the sea, with whoever is in it.
    const IslandPlan::Item* m_coming = nullptr;
    // With the line above: one still sees and hears them from their boat.
    std::vector<std::string> m_puttingOut;
    // The screen has got dark: who is somewhere else now is so before one sees the island again.
    bool m_isDark = false;
    bool m_endsWithDeed = false;       // so far
    std::vector<std::string> m_skies;  // what has come, and where
    std::set<std::string> m_passing;   // things that are here for this scene alone
    std::vector<Line> m_lines;         // of the dialog that isn't over yet
    Nodes m_beforeTalk;
    std::map<std::string, Person> m_people;
    std::map<std::string, std::string> m_moods;
    std::map<std::string, std::size_t> m_sides;
};
