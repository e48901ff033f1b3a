#pragma once

#include "names/ChangeNamePopup.h"
#include "popups/SaveProgressPopup.h"
#include "scene/ComponentType.h"
#include "settings/LanguagesPopUp.h"
#include "settings/WebPage.h"

class Heart;

// Makes the buttons of the settings work, and shows what the player has chosen already.
class SettingsController : public Component {
public:
    RECORD(SettingsController, LevelBundleVersion)

protected:
    void start() override;
    void destroy() override { showAppleButton(false); }

private:
    void serveButtons();
    void tell(std::string_view what) const;  // for the statistics
    void showAppleButton(bool shown) const;  // hidden while another popup lies over the settings
    void showNotifications() const;
    void showName() const;
    void changeName();
    [[nodiscard]] SceneObject* element(std::uint32_t id) const;
    [[nodiscard]] std::string versionLine() const;
    [[nodiscard]] Heart& game() const;
    void saveProgress();
    void chooseLanguage();

    Ref<SceneObject> LevelBundleVersion;  // a small line with versions, for the support
    std::unique_ptr<SaveProgressPopup> m_saveProgressPopup;
    std::unique_ptr<LanguagesPopUp> m_languages;
    std::unique_ptr<ChangeNamePopup> m_names;
    WebPage m_page;
};

// Shows the player's short id, by which support and other players know him, once the server has given it.
class ShortUserIDController : public Component {
public:
    RECORD(ShortUserIDController, ID)

protected:
    void start() override;
    void frame() override;

private:
    Ref<SceneObject> ID;
    std::int64_t m_id = -1;
};
