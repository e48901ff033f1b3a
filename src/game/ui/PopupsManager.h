#pragma once

#include "app/Applicant.h"
#include "base/Event.h"
#include "scene/ComponentType.h"

#include <vector>

// Knows on the island whether a popup is open, and lets those that want to open by themselves do so one after the other,
// when nothing else is going on. Who wants one says so as an Applicant. It lives on the island's root.
class PopupsManager : public Component {
public:
    static PopupsManager* GetInstance() { return m_instance; }
    void Init();  // from now on it is the one that counts

    // `func` opens the popup that the applicant asks for by this id. Lower ids are served first.
    void AddApplicant(Applicant& applicant, PopupID id, std::function<void()> func);
    void AutoOpen();  // the first that is asked for
    void Clear() { m_applicants.clear(); }
    Event<PopupID> OnAutoOpen;

    [[nodiscard]] bool IsEmpty() const { return m_counter == 0; }
    void OnCreationPopup() { ++m_counter; }
    void OnDestroyPopup() { --m_counter; }
    void SetDarkPanelActive(bool val) { m_darkpanelActive = val; }

    // Popups that many places open.
    static void OpenBankPopup();                           // where gold is to be had
    static void ShowFlyingMessage(std::string_view text);  // in English; takes the place of an earlier one

protected:
    void frame() override;
    void destroy() override;

private:
    struct ApplicantID {
        Ref<Applicant> applicant;
        PopupID id;
        std::function<void()> func;
    };
    static inline PopupsManager* m_instance = nullptr;
    std::vector<ApplicantID> m_applicants;  // by id
    int m_counter = 0;
    bool m_darkpanelActive = false;
};

// On popups that shall open one at a time: counts them from their making to their end, or while they are shown. One that
// was there before the manager is never counted.
class PopupsManagerComponent : public Component {
protected:
    void wake() override;
    void destroy() override;

private:
    Ref<PopupsManager> m_counted;
};
class PopupsManagerComponentOnEnable : public Component {
public:
    Event<bool> OnObjectEnable;

protected:
    void enable() override;
    void disable() override;

private:
    Ref<PopupsManager> m_counted;
};

// On a panel that darkens the island: no popup opens by itself meanwhile.
class DarkPanelManagerComponent : public Component {
protected:
    void wake() override;
    void destroy() override;
};
