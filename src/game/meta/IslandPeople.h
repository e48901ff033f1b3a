#pragma once

#include "scene/SceneObject.h"

#include <map>
#include <optional>

class Heart;
class MetaCharacterController;
class MetaGame;
struct PressEvent;

// The people on the island, by name. Where they stand is part of the player's state.
class IslandPeople {
public:
    IslandPeople(Heart& game, const MetaGame& island) : m_game(game), m_island(island) {}

    MetaCharacterController* GetOrCreateCharacter(const std::string& name);  // null when he has no template
    [[nodiscard]] MetaCharacterController* GetCharacter(const std::string& name) const;
    // Whoever is seen where the finger is, also when the press met a thing. Null when nobody is.
    [[nodiscard]] MetaCharacterController* meantBy(const PressEvent& press) const;
    // Where somebody stands; none when he is on another island, or nowhere.
    [[nodiscard]] std::optional<glm::vec3> getCharacterPositionFromWhiteboard(const std::string& name) const;
    [[nodiscard]] std::vector<glm::vec3> places() const;  // where the story has left those who are here
    void SaveCharacterToWhiteboard(const std::string& name);
    void RestoreCharacters();
    void DestroyCharacter(const std::string& name);

    void setActive(bool active);  // their clips come from a pack that is closed while a level is played
    void unload();                // removes them with the island; their places stay in the player's state

private:
    [[nodiscard]] bool isValidName(const std::string& name) const;

    Heart& m_game;
    const MetaGame& m_island;
    std::vector<std::string> m_characterNames;  // all names that characters may have
    std::map<std::string, Ref<MetaCharacterController>> m_characters;
};
