#pragma once

#include "base/Event.h"
#include "popups/ButtonForwarder.h"
#include "scene/SceneObject.h"

class AssetManager;
class PopupsManager;

// Base of popups that code opens and hides: a template on the screen of the current mode. While a popup is
// shown, the player can't move the island's camera. The popup's owner may destroy it while it answers
// a button.
class IPopup : public Tracked {
public:
    explicit IPopup(AssetManager& assets) : m_assetManager(assets) {}
    ~IPopup() override { IPopup::Hide(); }
    virtual void Hide();
    [[nodiscard]] SceneObject* GetUI() const { return m_ui.get(); }

    void DisableMovingCamera() const;
    void EnableMovingCamera() const;

    using PopupButton = ButtonForwarder::Answer;

protected:
    // Opens the popup. Returns null, and logs it, when there is no such template.
    SceneObject* open(std::string_view key, std::vector<PopupButton> buttons);
    void setText(std::string_view part, std::string text) const;  // see writePart

    [[nodiscard]] PopupsManager& popups() const;

    AssetManager& m_assetManager;
    Ref<SceneObject> m_ui;

private:
    bool m_holdsCamera = false;
};
