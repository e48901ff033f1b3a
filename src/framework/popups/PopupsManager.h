#pragma once

#include "base/Event.h"
#include "popups/Applicant.h"
#include "popups/ShopOpening.h"
#include "scene/ComponentType.h"

#include <vector>

class AssetManager;

// Knows on the island whether a popup is open, and lets popups open by themselves, one after the other, when
// nothing else is going on. An Applicant asks for one. Popups of the kind `news` wait until the player comes
// to the island again, once a popup of another kind than `points` has opened by itself.
// `scene.shared<PopupsManager>()`
class PopupsManager : public Tracked {
public:
    // Begins a new game, for which nobody has asked for a popup yet. `idle` says whether a popup may open
    // by itself.
    void Init(AssetManager& assets, std::function<bool()> idle);
    void frame();  // once in each frame of the island
    void playerComes() { m_newsMayOpen = true; }

    // `func` opens the popup `id` when the applicant asks for it. Lower ids are served first.
    void AddApplicant(Applicant& applicant, PopupID id, std::function<void()> func);
    void AutoOpen();  // opens the first popup that is asked for
    Event<PopupID> OnAutoOpen;

    [[nodiscard]] bool IsEmpty() const { return m_open.empty(); }
    void OnCreationPopup(Component& popup) { m_open.emplace_back(popup); }
    void OnDestroyPopup(const Component& popup) {
        std::erase_if(m_open, [&](const Ref<Component>& each) { return !each || each == &popup; });
    }
    void SetDarkPanelActive(bool val) { m_darkpanelActive = val; }

    // Opens the shop, where players get gold.
    void OpenBankPopup(const ShopOpening& from = {}) { OnBank(from); }
    Event<const ShopOpening&> OnBank;
    Event<> OnShopHide;
    void HideFlyingMessage();
    void ShowFlyingMessage(std::string_view text);  // `text` is English; the message replaces an earlier one

private:
    struct ApplicantID {
        Ref<Applicant> applicant;
        PopupID id;
        std::function<void()> func;
    };
    AssetManager* m_assets = nullptr;
    std::function<bool()> m_idle;
    std::vector<ApplicantID> m_applicants;  // by id
    std::vector<Ref<Component>> m_open;
    bool m_darkpanelActive = false;
    bool m_newsMayOpen = true;
};

// On the island's root: popups open by themselves while it is there.
class AutoOpening : public Component {
protected:
    void frame() override;
};

// On popups of which only one may be open at a time. With PopupsManagerComponent a popup counts as open until
// it is destroyed, with PopupsManagerComponentOnEnable only while it is shown.
class PopupsManagerComponent : public Component {
protected:
    void wake() override;
    void destroy() override;
};
class PopupsManagerComponentOnEnable : public Component {
public:
    Event<bool> OnObjectEnable;

protected:
    void enable() override;
    void disable() override;
};

// On a panel that darkens the island: no popup opens by itself meanwhile.
class DarkPanelManagerComponent : public Component {
protected:
    void wake() override;
    void destroy() override;
};
