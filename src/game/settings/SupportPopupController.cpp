#include "settings/SupportPopupController.h"

#include "Feature.h"
#include "popups/ButtonForwarder.h"
#include "scene/Scene.h"
#include "widgets/KeyBoardPluginComponent.h"
#include "widgets/Parts.h"

namespace {

constexpr std::pair<std::string_view, std::string_view> categories[] = {
    {"Bug", "BUG/"}, {"loading", "LOADING/"}, {"Card", "PAYMENTS/"}, {"FeedBack", "FEEDBACK/"}};

}  // namespace

void SupportPopupController::start() {
    if (auto* forwarder = object().get<ButtonForwarder>())
        forwarder->OnButtonClicked.connect(this, &SupportPopupController::handleBtnClick);
    scene().shared<KeyBoardPluginComponentEvents>().keyBoardTextChanged.connect(
        *this, [this](const std::string& text) {
            m_subjectText = text;
            checkSelect();
        });
    checkSelect();
}

void SupportPopupController::checkSelect() const {
    const bool complete = !m_subjectText.empty() && !m_categoryText.empty();
    showPart(object(), "ButtonPlay", complete);
    showPart(object(), "ButtonDesiblePlay", !complete);
}

void SupportPopupController::handleBtnClick(const std::string& button) {
    if (button == "ButtonPlay")
        m_letter.write(*Heart::of(scene()), m_categoryText + m_subjectText, [this] { OnBegun(); });
    const auto* chosen = std::ranges::find(
        categories, std::string_view(button), &std::pair<std::string_view, std::string_view>::first);
    if (chosen == std::end(categories)) return;
    m_categoryText = chosen->second;
    for (const auto& [name, prefix] : categories) {
        const SceneObject* each = object().findBelow(name);
        if (!each) continue;
        showPart(*each, "ImageB", name == button);
        showPart(*each, "Choosen", name == button);
    }
    checkSelect();
}
