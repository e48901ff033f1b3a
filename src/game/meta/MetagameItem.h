#pragma once

#include "player/Whiteboard.h"
#include "render/Mesh.h"
#include "render/fwd.h"
#include "scene/ComponentType.h"

#include <fmt/format.h>

// Something on the island that changes as the story goes on: a ruin, later a house in one of three styles.
//
// It holds no state. What it looks like follows from two values of the whiteboard, and it changes
// inside the call that writes one of them.
class MetagameItem : public Component {
public:
    std::string MetagameItemID;
    std::vector<int> AssetKeys;           // of looks: state | skin << 16
    std::vector<std::string> AssetNames;  // templates of those looks
    bool Passing = false;                 // the thing is there only while a scene plays, like a night or fog
    float Differs = 1;                    // the upper part of it in which the looks to choose from differ

    // Keys of the whiteboard for how far a thing is mended, which of its looks is chosen, and which are
    // paid for.
    [[nodiscard]] static std::string stateKey(const std::string& id) { return id + "_State"; }
    [[nodiscard]] static std::string skinKey(const std::string& id) { return id + "_Skin"; }
    [[nodiscard]] static std::string purchaseKey(const std::string& id, int skin) {
        return fmt::format("{}_Purchase_{}", id, skin);
    }

    [[nodiscard]] static int MakeAssetKey(int state, int skin) { return state | skin << 16; }
    [[nodiscard]] std::string GetAssetName(int state, int skin) const;  // empty when there is no such look
    [[nodiscard]] const std::string& CurrentAssetName() const { return m_currentAssetName; }
    [[nodiscard]] bool hasLook() const;  // false: there is nothing of it yet
    [[nodiscard]] int GetState() const { return m_state ? m_state->Value() : 0; }

    // Shows another skin without saving it, since the player may not have it yet; none: shows its own again.
    void tryOn(std::optional<int> skin);

    void prepare();  // makes its look, while its region still sleeps
    void updateVisuals();
    void Unload();  // shows nothing until the next change
    [[nodiscard]] SceneObject* FindChildTransformByName(std::string_view name) const;  // below the look
    // What can be seen of this thing: its look, which may still be moving to its place. Without a look, this
    // is the thing's own object.
    [[nodiscard]] const SceneObject& seen() const { return m_asset ? *m_asset : object(); }

    // The rectangle that the thing fills before this camera, in the camera's own coordinates.
    [[nodiscard]] Bounds areaBefore(const Camera& eye) const;

    void ShowGlow();
    void HideGlow();
    float PlayEntranceAnimation();  // gives its length, 0 when there is none

    static constexpr auto record() {
        return fields(field(&MetagameItem::MetagameItemID, "MetagameItemID"),
            field(&MetagameItem::AssetKeys, "AssetKeys"), field(&MetagameItem::AssetNames, "AssetNames"),
            field(&MetagameItem::Passing, "Passing", false), field(&MetagameItem::Differs, "Differs", 1.f));
    }

protected:
    void start() override { prepare(); }

private:
    void changed(WhiteboardData&) { updateVisuals(); }
    void fadeAway();

    WhiteboardEntry m_state, m_skin;
    std::optional<int> m_triedOn;
    std::string m_currentAssetName;
    Ref<SceneObject> m_asset;  // the look
    std::vector<Ref<SceneObject>> m_glowAnim;
};

// The bounds of all that can be seen at an object and below it.
Bounds CalculateBBox(const SceneObject& object);

// A plant or a stone of the island's own pack, in its own tint.
class MetagameDecoration : public Component {
public:
    std::string AssetName;
    Colour Color;
    bool Flip = false;
    bool Shadow = true;  // whether the look's child of that name is shown
    RECORD(MetagameDecoration, AssetName, Color, Flip, Shadow)

    void prepare();  // makes its object, while its region still sleeps

protected:
    void start() override { prepare(); }
    void frame() override;

private:
    Ref<SceneObject> m_asset;
    Colour m_oldColor;
};

// Shows one of several templates, by a value of the whiteboard.
class MetaGameObjectPlaceHolder : public Component {
public:
    std::string WhiteBoardId;
    std::vector<Asset<Template>> states;
    void SetNewState(int state);
    void prepare();  // makes its object, while its region still sleeps
    RECORD(MetaGameObjectPlaceHolder, WhiteBoardId, states)

protected:
    void start() override { prepare(); }

private:
    void onWhiteBoardChanged(WhiteboardData&, const WhiteBoardEventArgs& change) {
        SetNewState(change.newValue);
    }
    WhiteboardEntry m_value;
    Asset<Template> m_shown;
    Ref<SceneObject> m_objInPlaceHolder;
};
