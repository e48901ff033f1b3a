#pragma once

#include "render/Mesh.h"
#include "scene/ComponentType.h"

#include <string>
#include <vector>

class AssetManager;

// Points the hand at a control of the island's display or of a popup. A moment later, when all has come to
// rest, Pip says what it is for. If a `screen` is given, everything else on it is dark meanwhile, and can't
// be pressed.
class PointedOut : public Tracked {
public:
    PointedOut(AssetManager& assets, SceneObject* screen, SceneObject& control);
    ~PointedOut() override;
    void say(std::string text, SceneObject& beside, std::vector<Bounds> keepsClearOf = {});
    // The place of a control, for a bubble that is to keep clear of it.
    [[nodiscard]] static Bounds placeOf(const SceneObject& shown);

private:
    static void keepOnScreen(SceneObject& hand);
    [[nodiscard]] std::vector<Ref<SceneObject>> whatIsRead() const;
    AssetManager& m_assets;
    Ref<SceneObject> m_screen, m_control, m_dark, m_hand, m_bubble;
};
