/*
 * Keeps count of open popups and, in a frame when none is open, serves the first applicant that
 * asks for one. Components on the popups and dark panels report to the current manager as they
 * come and go. The count and the dark panel only hold back what opens by itself; AutoOpen called
 * directly doesn't look at them.
 */
#include "ui/PopupsManager.h"

#include "Engine.h"
#include "app/Game.h"
#include "content/AssetManager.h"
#include "meta/CanvasSetup.h"
#include "meta/MetaGame.h"
#include "ui/LocalizationManager.h"
#include "ui/Text.h"

void PopupsManager::Init() { m_instance = this; }

void PopupsManager::destroy() {
    // Another manager may have called Init since, and its place must not be cleared.
    if (m_instance == this) m_instance = nullptr;
}

// ---- What opens by itself ----------------------------------------------------------------------------------------

void PopupsManager::AddApplicant(Applicant& applicant, PopupID id, std::function<void()> func) {
    // Keeps the list sorted by id, with equal ids in the order in which they were added, so that
    // AutoOpen can take the first match.
    const auto place = std::ranges::upper_bound(m_applicants, id, {}, &ApplicantID::id);
    m_applicants.insert(place, {applicant, id, std::move(func)});
}

void PopupsManager::frame() {
    const MetaGame* island = Game::instance ? Game::instance->metaGameManager.get() : nullptr;
    if (m_counter < 1 && !m_darkpanelActive && island && island->isMetaGameActive() &&
        !island->IsPlayingQuest())
        AutoOpen();
}

void PopupsManager::AutoOpen() {
    const auto due = std::ranges::find_if(m_applicants, [](const ApplicantID& each) {
        // The same applicant may stand in the list under several ids, and only the entry with the
        // id it asks for now is due.
        return each.applicant && each.applicant->AutoOpenPopupID() == each.id;
    });
    if (due == m_applicants.end()) return;
    const ApplicantID served = *due;  // the opener may change the list, or ask for the next popup
    OnAutoOpen(served.id);
    // OnAutoOpen has run by now and may have ended the applicant, hence the second check.
    if (served.applicant) served.applicant->SetAutoOpenPopupID(PopupID::None);
    served.func();
}

// ---- What is open ------------------------------------------------------------------------------------------------

static void countIn(Ref<PopupsManager>& counted) {
    // The manager is remembered, so that the popup is counted out where it was counted in, even if
    // another manager has taken over meanwhile.
    counted = PopupsManager::GetInstance();
    if (counted) counted->OnCreationPopup();
}
static void countOut(Ref<PopupsManager>& counted) {
    if (counted) counted->OnDestroyPopup();
    // Emptied so that a second call counts nothing down.
    counted = nullptr;
}

void PopupsManagerComponent::wake() { countIn(m_counted); }
void PopupsManagerComponent::destroy() { countOut(m_counted); }
void PopupsManagerComponentOnEnable::enable() {
    countIn(m_counted);
    OnObjectEnable(true);
}
void PopupsManagerComponentOnEnable::disable() {
    // The count changes before the event here and in `enable`, so listeners find IsEmpty up to
    // date.
    countOut(m_counted);
    OnObjectEnable(false);
}

void DarkPanelManagerComponent::wake() {
    if (PopupsManager* manager = PopupsManager::GetInstance()) manager->SetDarkPanelActive(true);
}
void DarkPanelManagerComponent::destroy() {
    if (PopupsManager* manager = PopupsManager::GetInstance()) manager->SetDarkPanelActive(false);
}

// ---- Popups that many places open --------------------------------------------------------------------------------

// There is no shop yet, so this says where else gold comes from.
void PopupsManager::OpenBankPopup() { ShowFlyingMessage("Not enough coins yet. Win levels to earn more!"); }

void PopupsManager::ShowFlyingMessage(std::string_view text) {
    constexpr std::string_view name = "GenericMessage";
    Game* const game = Game::instance;
    if (!game) return;
    // The earlier message is found by the name given to it below, and goes before the new one is
    // made.
    game->assetManager.DestroyAsset(game->engine.scene.find(name));
    SceneObject* message = game->assetManager.instantiate(CLUB_FLYING_MESSAGE);
    if (!message) return;
    message->setName(std::string(name));
    SetCanvasProperties(*message);
    if (Text* shown = message->getBelow<Text>()) shown->setText(L::t(text));
}
