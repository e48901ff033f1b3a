#include "settings/SettingsMenu.h"

#include "Engine.h"
#include "settings/SupportPopupController.h"
#include "widgets/LocalizationManager.h"
#include "widgets/LocalizationTextComponent.h"

SettingsMenu::SettingsMenu(Heart& game) : m_game(game) {
    game.hud.button("ButtonSettings", this, &SettingsMenu::open);
    LocalizationManager::instance->OnLanguageChanged.connect(*this, [&scene = game.engine.scene] {
        for (auto* text : scene.getAll<LocalizationTextComponent>(SceneObject::Which::all))
            text->followLanguage();
    });
}

void SettingsMenu::open() {
    const auto write = [this] {
        const SceneObject* form =
            m_support.ask(m_game.assetManager, "Assets/Bundles/popup/Support", {{"ButtonClose"}});
        if (auto* letter = form ? form->get<SupportPopupController>() : nullptr)
            letter->OnBegun.connect(*this, [this] {
                m_support.close();
                m_game.settingsUsed("Help and Support");
            });
    };
    m_settings.ask(
        m_game.assetManager, "Assets/Bundles/popup/Settings", {{"CloseButton"}, {"ButtonHelp", write}});
}
