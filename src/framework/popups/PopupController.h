#pragma once

#include "scene/ComponentType.h"

// Is told when popups open and close, by the names of their objects.
class PopUpListener {
public:
    virtual void handleOpenPopup(const std::string& name) = 0;
    virtual void handleClosePopup(const std::string& name) = 0;
    virtual void handleSendAnimationEvent(const std::string& sender, const std::string& aEvent) = 0;

protected:
    ~PopUpListener() = default;
};

// Closes its popup after some seconds, and tells listeners when it opens and closes.
class PopupController : public Component {
public:
    float PopupDestroySec = 3;
    bool AutoDestroy = true;
    bool UntilRead = false;  // stays, and fades, later if its texts take longer to read

    // A listener that no longer exists isn't called.
    template <class Listener>
    void AddListener(Listener& listener) {
        m_popupListeners.push_back({&listener, listener.lifeToken()});
    }
    void RemoveListener(const PopUpListener& listener);
    void SendCloseToAll();
    void sendAnimationEvent(std::string_view aEvent);  // called by the template's animations
    void OnClosePopup();

    RECORD(PopupController, PopupDestroySec, AutoDestroy, UntilRead)
    static constexpr auto methods() {
        return std::tuple{method("sendAnimationEvent", &PopupController::sendAnimationEvent),
            method("OnClosePopup", &PopupController::OnClosePopup)};
    }

protected:
    void start() override;
    void frame() override;
    void destroy() override { SendCloseToAll(); }

private:
    void stayForReading();
    struct Listening {
        PopUpListener* listener;
        LifeToken life;
    };
    template <class Call>
    void tellAll(Call call);

    std::vector<Listening> m_popupListeners;
    float m_timeStamp = 0;
};
