#pragma once

#include "scene/Template.h"

// The pins of one cell of a map.
class PinmapController : public Component {
public:
    void createPin(std::string_view what);  // "2 0 3": on side 2 (an EDirection), the first of three pins
    void RemovePin(int number);             // by the order in which they were made, from 0

    RECORD(PinmapController, pin)
    static constexpr auto methods() {
        return std::tuple{method("createPin", &PinmapController::createPin),
            method("RemovePin", &PinmapController::RemovePin)};
    }

private:
    Asset<Template> pin;
    std::vector<Ref<SceneObject>> m_pins;
};

// The paper over a whole map. Its object stands in the map's upper left cell.
class PinmapMesh : public Component {
public:
    void createMap(std::string_view size);  // "4 3" cells
    void RemoveMap(float over);             // drops off the board and dissolves

    RECORD(PinmapMesh, paper, picture)
    static constexpr auto methods() {
        return std::tuple{
            method("createMap", &PinmapMesh::createMap), method("RemoveMap", &PinmapMesh::RemoveMap)};
    }

private:
    Ref<SceneObject> paper, picture;
};
