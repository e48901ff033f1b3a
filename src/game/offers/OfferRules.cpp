/*
 * Decides which special offers the player sees. look() takes the facts of the moment, clears the
 * last result and fills two lists: offers that stand alone, tied to an event or a quest, and shop
 * offers for players who haven't paid. Starts, purchases and finished quests are noted on the
 * whiteboard, and later calls judge by them whether an offer runs, rests or is over. Meanwhile
 * m_nextChange collects the earliest moment at which a timed run or rest ends. The lists hold
 * pointers into m_offers, so they're good only as long as that stays unchanged.
 */
#include "offers/OfferRules.h"

#include "player/BackOffice.h"
#include "player/ids/ShopIds.h"

using enum WhiteboardPredefinedId;
using enum SpecialOffer::OfferType;

namespace {

// Compared with texts in the offer data, so they have to match exactly: the first with name, the
// second with type_extra, the third with segmentDesc.
constexpr std::string_view starterPack = "Starter pack", extraValue = "Extra value",
                           outOfCoins = "Out of coins";
constexpr int day = 86400;

// Both bounds belong to the range. Equal bounds admit one value, and a least above most admits
// none.
template <class T>
bool isValueInRange(T value, T least, T most) {
    return least <= value && value <= most;
}
bool fitsPlatform(const SpecialOffer& offer) { return offer.platform != SpecialOffer::OfferPlatform::IOS; }
bool isStarterPack(const SpecialOffer& offer) {
    return offer.Offertype == PERSONAL && offer.name == starterPack;
}
// Cuts off the last five digits: quest 300012 belongs to area 3.
int areaOf(int quest) { return quest / 100000; }
// Holds the moment at which the quest's offer began to run.
std::string startedKey(int quest) { return fmt::format("P{}Started", quest); }
// Is 1 once the quest's offer is over, whether it was bought, ran out or was replaced by a later
// one.
std::string collectedKey(int quest) { return fmt::format("P{}Offer", quest); }
// Any type_extra but "Extra value" counts as the second half.
WhiteboardPredefinedId halfOf(const SpecialOffer& offer) {
    return offer.type_extra == extraValue ? SPECIAL_OFFER_DOUBLE_01 : SPECIAL_OFFER_DOUBLE_02;
}

}  // namespace

// ---- What the player has bought -----------------------------------------------------------------

// As long as only one half of a double offer is bought, that purchase doesn't count. So the other half stays
// on sale for the same player.
void OfferRules::SetDeposits(std::vector<Deposit> deposits) {
    const int first = m_player.valueOf(SPECIAL_OFFER_DOUBLE_01),
              second = m_player.valueOf(SPECIAL_OFFER_DOUBLE_02);
    // True if exactly one half is noted. The other one is 0, so the sum is the id of the half that
    // was bought: 0 + 4711 gives 4711.
    if ((first == 0) != (second == 0))
        std::erase_if(deposits, [half = first + second](const Deposit& each) {
            return !each.backOfficeID.empty() && Utils::GetBackOfficeIdAsInt(each.backOfficeID) == half;
        });
    // Newest first: spent() takes the last deposit from the front and the mean from the first
    // five.
    std::ranges::sort(deposits, std::greater(), &Deposit::time);
    m_deposits = std::move(deposits);
}

// Goes to the front, to keep the newest first. Before SetDeposits() there is no list, and the
// purchase isn't added.
void OfferRules::addDeposit(Deposit deposit) {
    if (m_deposits) m_deposits->insert(m_deposits->begin(), std::move(deposit));
}

OfferRules::Spent OfferRules::spent() const {
    Spent all;
    if (!paying()) return all;
    // The mean covers five deposits at most. With only two, of 2 and 4, newest is 2 and the mean
    // is 1 + 2 = 3.
    const std::size_t newest = std::min<std::size_t>(m_deposits->size(), 5);
    for (std::size_t i = 0; i < newest; ++i) all.mean += (*m_deposits)[i].amount / static_cast<float>(newest);
    all.last = m_deposits->front().amount;
    all.largest = GetMaxDepositAmount();
    // Whole days: 90000 seconds ago counts as 1.
    all.daysAgo = (m_today.now - m_deposits->front().time) / day;
    return all;
}

float OfferRules::GetMaxDepositAmount() const {
    // The maximum of an empty list is undefined, so paying() is asked first.
    return paying() ? std::ranges::max(*m_deposits, {}, &Deposit::amount).amount : 0;
}

// ---- Whom an offer is for -----------------------------------------------------------------------

bool OfferRules::fitsRegistration(const SpecialOffer& offer) const {
    return isValueInRange(m_today.daysFromRegistration, offer.segment.daysFromRegistrationMin,
        offer.segment.daysFromRegistrationMax);
}

// Scheduled offers want both the last and the largest deposit in range, personal ones only one of
// them. With a last deposit of 5, a largest of 20 and a range of 10 to 30 for both, only a
// personal offer fits.
bool OfferRules::fitsSegment(const SpecialOffer& offer, bool lastOrLargest) const {
    const SpecialOffer::Segment& wanted = offer.segment;
    const Spent all = spent();
    const bool last = isValueInRange(all.last, wanted.lastDepositAmountMin, wanted.lastDepositAmountMax);
    const bool largest = isValueInRange(all.largest, wanted.maxDepositAmountMin, wanted.maxDepositAmountMax);
    // The bounds named Median are compared with the mean.
    return isValueInRange(all.mean, wanted.lastMedian5DepositsMin, wanted.lastMedian5DepositsMax) &&
           isValueInRange(all.daysAgo, wanted.lastDepositDaysAgoMin, wanted.lastDepositDaysAgoMax) &&
           (lastOrLargest ? last || largest : last && largest) && fitsRegistration(offer);
}

// Takes levelMax as it stands. The personal and the out-of-coins offers read 0 as no limit, so
// they compare levels themselves.
bool OfferRules::fitsLevel(const SpecialOffer& offer, int level) const {
    return isValueInRange(level, offer.conversion.levelMin, offer.conversion.levelMax);
}

// ---- All of them --------------------------------------------------------------------------------

void OfferRules::look(const Today& today) {
    // The helpers read m_today, so it's set first. The old lists and time are cleared before any
    // early return, so nothing from the last look is left over.
    m_today = today;
    m_standAlone.clear();
    m_shop.clear();
    m_nextChange.reset();
    if (!known()) return;
    // Before any offer is picked, since it notes the level that they are compared with and clears
    // purchases that would make them count as sold out.
    beginEvent();
    // Without this, a start noted as 5000 while it is now 2000 would lengthen the run by 3000
    // seconds.
    for (const WhiteboardPredefinedId start : {CONVERSION_OFFER_START, CONVERSION_ROTATION_OFFER_START,
             STARTER_PACK_OFFER_START, SPECIAL_OFFER_LOW_GOLD_LAST})
        if (m_player.valueOf(start) > today.now)  // the clock ran ahead when the start was noted
            m_player.GetData(start)->SetValue(today.now);
    const Spent all = spent();  // for the statistics
    m_player.GetData(DEPOSITS_AMOUNT)->SetValue(static_cast<int>(m_deposits->size()));
    // Stored as a whole number of thousandths: a mean of 2.5 becomes 2500.
    m_player.GetData(LAST_5_AVG_DEPOSIT)->SetValue(static_cast<int>(all.mean * 1000));
    m_player.GetData(LAST_DEPOSIT_DAYS_AGO)->SetValue(all.daysAgo);
    // The statistics above are written even if nothing is sold.
    if (!today.sells) return;
    m_standAlone = getScheduledSpecialOffer();
    // A personal offer lasts for one day, an event for chosen players for three, so the personal one comes
    // first. A great event comes before both.
    const bool waits = today.event && today.event->type == EventType::GLOBAL_SPECIAL_OFFER;
    if (const SpecialOffer* personal = getPersonalSpecialOffer())
        m_standAlone.insert(waits ? m_standAlone.end() : m_standAlone.begin(), personal);
    if (paying()) return;
    const SpecialOffer* conversion = getConversionSpecialOffer();
    // The rotation is asked only when no conversion offer is on, so until then it neither begins a
    // run nor moves on to its next offer.
    if (!conversion) conversion = getConversionRotationGroupSpecialOffer();
    if (conversion) m_shop.push_back(conversion);
    if (const SpecialOffer* starter = getStarterPackSpecialOffer()) m_shop.push_back(starter);
}

// Keeps the earliest time: after 500 and 300 it is 300, and 700 changes nothing.
void OfferRules::changesAt(int time) { m_nextChange = std::min(m_nextChange.value_or(time), time); }

// ---- While an event runs ------------------------------------------------------------------------

// A new event sells all of its offers again, even those that the player bought in an earlier event.
void OfferRules::beginEvent() {
    const std::optional<SellingEvent>& event = m_today.event;
    const std::string latest = event ? std::string(enumName(event->type)) + "_ENDS" : "";
    // An event is known by its type and its end. The same type with another end counts as a new
    // event.
    const bool goesOn = event && m_player.valueOf(latest) == event->ends;
    // What bought() noted about a half holds only while one global event goes on. Once it's
    // removed, the next SetDeposits() counts that purchase like any other.
    if (!goesOn || event->type != EventType::GLOBAL_SPECIAL_OFFER)
        for (const WhiteboardPredefinedId half : {SPECIAL_OFFER_DOUBLE_01, SPECIAL_OFFER_DOUBLE_02})
            m_player.RemoveData(keyOf(half));
    if (!event || goesOn) return;
    // From now on goesOn is true for this event, so the purchases made during it aren't cleared by
    // the next look.
    m_player.SetKeyValue(latest, event->ends);
    // The level is held fixed for the event. Scheduled, conversion and rotation offers are
    // compared with it, so the choice doesn't shift as the player advances.
    m_player.GetData(SPECIAL_OFFER_LEVEL_NUM)->SetValue(m_player.valueOf(CURRENT_LEVEL));
    for (const SpecialOffer& offer : m_offers)
        if (offer.eventType == static_cast<int>(event->type) && offer.name == event->name)
            m_player.RemoveData(Utils::WBBackOfficeIdPurchased(offer.backOfficeID));
}

OfferRules::List OfferRules::getScheduledSpecialOffer() const {
    const std::optional<SellingEvent>& event = m_today.event;
    if (!event) return {};
    List fitting;
    // Collects sold-out offers too, since whether one half stays depends on the other. Players who
    // have paid are matched by their deposits, the others by the level noted at the start of the
    // event.
    for (const SpecialOffer& offer : m_offers)
        if (fitsPlatform(offer) && offer.eventType == static_cast<int>(event->type) &&
            offer.name == event->name &&
            (paying() ? fitsSegment(offer, false)
                      : fitsLevel(offer, m_player.valueOf(SPECIAL_OFFER_LEVEL_NUM))))
            fitting.push_back(&offer);
    const auto soldOut = [this](
                             const SpecialOffer* offer) { return timesBought(*offer) >= offer->buy_times; };
    const auto half = [](const SpecialOffer* offer) { return offer->Offertype == DOUBLE_OFFER; };
    // The halves of a double offer stay until both are sold out.
    const bool halves = std::ranges::all_of(
        fitting, [&](const SpecialOffer* offer) { return !half(offer) || soldOut(offer); });
    // If one half is sold out and the other isn't, halves is false and both stay; when the second
    // is sold out too, both go. Other offers go one by one.
    std::erase_if(fitting, [&](const SpecialOffer* offer) { return half(offer) ? halves : soldOut(offer); });
    return fitting;
}

// ---- For quests ---------------------------------------------------------------------------------

// The offers of the quest that was done last. They put an end to the offers of earlier quests.
OfferRules::List OfferRules::unlockedByQuests() {
    const int last = m_player.valueOf(LAST_COMPLETED_QUEST_ID);
    int newest = 0;
    List candidates;
    const auto questOf = [](const SpecialOffer* offer) { return offer->segment.blockedByQuestId; };
    for (const SpecialOffer& offer : m_offers) {
        const int quest = questOf(&offer);
        // An offer needs a quest that is done and lies in the same area as the last one. With
        // 300020 done last, 300010 passes, 300021 isn't reached yet and 200099 belongs to another
        // area.
        if (quest < 1 || quest > last || areaOf(quest) != areaOf(last)) continue;
        if (m_player.valueOf(collectedKey(quest)) != 0) continue;
        newest = std::max(newest, quest);
        candidates.push_back(&offer);
    }
    // The newest quest is known only after the loop. With candidates for 300010 and 300020, only
    // the latter stay, and the former quest is marked as over.
    std::erase_if(candidates, [&](const SpecialOffer* offer) {
        const bool earlier = questOf(offer) != newest;
        if (earlier) endPersonal(questOf(offer));
        return earlier;
    });
    return candidates;
}

void OfferRules::endPersonal(int quest) {
    // This mark keeps unlockedByQuests() from offering anything for the quest again; the start is
    // then no longer needed.
    m_player.SetKeyValue(collectedKey(quest), 1);
    m_player.RemoveData(startedKey(quest));
}

const SpecialOffer* OfferRules::getPersonalSpecialOffer() {
    // Set by bought() for a GLOBAL offer. It returns before unlockedByQuests(), so no quest is
    // marked as over either.
    if (m_personalOffersEnded) return nullptr;
    const auto fits = [this](const SpecialOffer* offer) {
        if (!fitsPlatform(*offer) || timesBought(*offer) >= offer->buy_times) return false;
        if (paying()) return fitsSegment(*offer, true);
        const SpecialOffer::Conversion& levels = offer->conversion;
        // A levelMax below 1 sets no limit of its own, so the highest level takes its place.
        const int most = levels.levelMax < 1 ? m_today.maxLevel : levels.levelMax;
        return offer->segment.lastDepositDaysAgoMax == 0 && fitsRegistration(*offer) &&
               isValueInRange(m_player.valueOf(CURRENT_LEVEL), levels.levelMin, most);
    };
    const List candidates = unlockedByQuests();
    const auto found = std::ranges::find_if(candidates, fits);
    if (found == candidates.end()) return nullptr;
    const SpecialOffer& offer = **found;
    const int quest = offer.segment.blockedByQuestId;
    const WhiteboardEntry started = m_player.GetData(startedKey(quest));
    // Time runs from the first look at which the offer fits, not from the end of the quest. A
    // start that lies in the future is set back to now.
    if (started->Value() == 0 || started->Value() > m_today.now) started->SetValue(m_today.now);
    if (offer.conversion.durationSec == 0) return &offer;
    const int ends = started->Value() + offer.conversion.durationSec;
    // Started at 1000 with a duration of 600, the offer is over at 1600 exactly. Its quest is
    // marked, so that the next look doesn't start it anew.
    if (m_today.now >= ends) {
        endPersonal(quest);
        return nullptr;
    }
    changesAt(ends);
    return &offer;
}

// ---- For those who haven't bought anything ------------------------------------------------------

OfferRules::Run OfferRules::runOf(const SpecialOffer& offer, WhiteboardPredefinedId start) {
    // A run is followed by a rest. With a start of 1000, a duration of 600 and a cool-down of 300,
    // the offer is on until 1600, rests until 1900 and is over from then on.
    const int ends = m_player.valueOf(start) + offer.conversion.durationSec;
    const int rested = ends + offer.conversion.coolDownSec;
    if (m_today.now >= rested) return Run::over;
    const bool on = m_today.now < ends;
    // While the offer is on the next change is its end, while it rests the end of the rest. For a
    // run that is over, begin() sets the time.
    changesAt(on ? ends : rested);
    return on ? Run::on : Run::rests;
}

void OfferRules::begin(const SpecialOffer& offer, WhiteboardPredefinedId start) {
    // Callers come here only after runOf() has said that the last run is over; otherwise an offer
    // still on would start afresh.
    m_player.GetData(start)->SetValue(m_today.now);
    changesAt(m_today.now + offer.conversion.durationSec);
}

const SpecialOffer* OfferRules::getConversionSpecialOffer() {
    const auto offer = std::ranges::find_if(m_offers, [this](const SpecialOffer& each) {
        return fitsPlatform(each) && each.Offertype == CONVERSION &&
               fitsLevel(each, m_player.valueOf(SPECIAL_OFFER_LEVEL_NUM));
    });
    if (offer == m_offers.end()) return nullptr;
    const Run run = runOf(*offer, CONVERSION_OFFER_START);
    if (run == Run::over) begin(*offer, CONVERSION_OFFER_START);
    // When the rest is over, a new run has just begun, so the offer is shown at once. Only a rest
    // gives nothing.
    return run == Run::rests ? nullptr : &*offer;
}

// The offers of a group take turns: each run shows the next one.
const SpecialOffer* OfferRules::getConversionRotationGroupSpecialOffer() {
    List group;
    // The first offer that fits decides on the group, and offers of other groups are passed over.
    for (const SpecialOffer& each : m_offers)
        if (fitsPlatform(each) && each.Offertype == CONVERSION_ROTATION && fitsRegistration(each) &&
            fitsLevel(each, m_player.valueOf(SPECIAL_OFFER_LEVEL_NUM)) &&
            (group.empty() || group[0]->conversion.rotationGroup == each.conversion.rotationGroup))
            group.push_back(&each);
    if (group.empty()) return nullptr;
    const auto inPlace = [&](int order) {
        const auto found = std::ranges::find(
            group, order, [](const SpecialOffer* each) { return each->conversion.orderInRotationGroup; });
        return found == group.end() ? nullptr : *found;
    };
    const std::string key = fmt::format("CONVERSION_ROTATION_GROUP_{}", group[0]->conversion.rotationGroup);
    const int order = m_player.valueOf(key);
    // If no offer has the noted place, the first of the group lends its duration and cool-down, so
    // that the run can still be judged.
    const SpecialOffer* const current = inPlace(order) ? inPlace(order) : group[0];
    const Run run = runOf(*current, CONVERSION_ROTATION_OFFER_START);
    // The place moves on only when the rest is over too, so one run stays with one offer.
    if (run != Run::over) return run == Run::on ? current : nullptr;
    // Places count from 1 and begin again after the last. In a group of three, 0 leads to 1, 2 to
    // 3 and 3 back to 1.
    const int next = order % static_cast<int>(group.size()) + 1;
    const SpecialOffer* const offer = inPlace(next);
    if (!offer) return nullptr;
    m_player.SetKeyValue(key, next);
    begin(*offer, CONVERSION_ROTATION_OFFER_START);
    return offer;
}

const SpecialOffer* OfferRules::getStarterPackSpecialOffer() {
    const auto offer = std::ranges::find_if(m_offers, [this](const SpecialOffer& each) {
        return fitsPlatform(each) && isStarterPack(each) && fitsRegistration(each);
    });
    if (offer == m_offers.end()) return nullptr;
    const WhiteboardEntry start = m_player.GetData(STARTER_PACK_OFFER_START);
    // The start is set only while none is noted. So the pack has a single run here and, unlike the
    // conversion offers, doesn't come back after a rest.
    if (start->Value() < 1) start->SetValue(m_today.now);
    const int ends = start->Value() + offer->conversion.durationSec;
    if (m_today.now >= ends) return nullptr;
    changesAt(ends);
    return &*offer;
}

const SpecialOffer* OfferRules::getOutOfMoveSpecialOffer(int now) const {
    // Asked apart from look(), with the caller's own time, and notes nothing itself. The rest is
    // counted from SPECIAL_OFFER_LOW_GOLD_LAST, which bought() writes.
    const int level = m_player.valueOf(CURRENT_LEVEL);
    const auto offer = std::ranges::find_if(m_offers, [&](const SpecialOffer& each) {
        const int most = each.conversion.levelMax;
        return fitsPlatform(each) && each.segmentDesc == outOfCoins && level >= each.conversion.levelMin &&
               (most == 0 || level <= most) &&
               m_today.daysFromRegistration >= each.segment.daysFromRegistrationMin;
    });
    if (offer == m_offers.end()) return nullptr;
    // The last second still belongs to the rest: after 1000 with a cool-down of 300, the offer is
    // held back at 1300 and given at 1301.
    const bool rests = now - m_player.valueOf(SPECIAL_OFFER_LOW_GOLD_LAST) <= offer->conversion.coolDownSec;
    return rests ? nullptr : &*offer;
}

// ---- One of them --------------------------------------------------------------------------------

int OfferRules::endOf(const SpecialOffer& offer) const {
    // Works from the starts that look() has noted, so it gives the real end only for an offer that
    // has begun.
    const int lasts = offer.conversion.durationSec;
    switch (offer.Offertype) {
    case CONVERSION: return m_player.valueOf(CONVERSION_OFFER_START) + lasts;
    case CONVERSION_ROTATION: return m_player.valueOf(CONVERSION_ROTATION_OFFER_START) + lasts;
    case PERSONAL:
        // Starter packs are PERSONAL too, but run from their own start instead of a quest's.
        return lasts + (isStarterPack(offer) ? m_player.valueOf(STARTER_PACK_OFFER_START)
                                             : m_player.valueOf(startedKey(offer.segment.blockedByQuestId)));
    case SEGMENTED:
    case GLOBAL:
    // These last as long as the event. Without one they end now.
    case DOUBLE_OFFER: return m_today.event ? m_today.event->ends : m_today.now;
    case UNDEFINED: break;
    }
    return m_today.now;
}

const SpecialOffer* OfferRules::find(std::string_view backOfficeID) const {
    const auto found = std::ranges::find(m_offers, backOfficeID, &SpecialOffer::backOfficeID);
    // An empty id finds nothing, even if an offer in the list has an empty one.
    return found == m_offers.end() || backOfficeID.empty() ? nullptr : &*found;
}

OfferRules::Shown OfferRules::shown(const SpecialOffer& offer, int now) const {
    // 0 stands for never, and 1 stays "once" whatever the time. A greater value is a time after
    // which the offer is due again: 5000 gives once at 5000 and dueAgain at 5001.
    const int since = m_player.valueOf(WBOfferShown(offer.backOfficeID));
    if (since == 0) return Shown::never;
    return since > 1 && since < now ? Shown::dueAgain : Shown::once;
}

int OfferRules::timesBought(const SpecialOffer& offer) const {
    return m_player.valueOf(Utils::WBBackOfficeIdPurchased(offer.backOfficeID));
}

void OfferRules::bought(const SpecialOffer& offer) {
    // Only the notes change here; the two lists stay as they are until the next look().
    m_player.GetData(Utils::WBBackOfficeIdPurchased(offer.backOfficeID))->add(1);
    const int id = Utils::GetBackOfficeIdAsInt(offer.backOfficeID);
    // Lets SetDeposits() leave this purchase out until the other half is bought too.
    if (offer.Offertype == DOUBLE_OFFER) m_player.GetData(halfOf(offer))->SetValue(id);
    if (offer.Offertype == GLOBAL) m_personalOffersEnded = true;
    if (offer.segmentDesc == outOfCoins) m_player.GetData(SPECIAL_OFFER_LOW_GOLD_LAST)->SetValue(m_today.now);
    // One purchase ends the quest's offer, even if buy_times allows more.
    if (const int quest = offer.segment.blockedByQuestId; quest > 0) endPersonal(quest);
    // These kinds are entered as deposits at once, at the front of the list. For others the
    // deposits stay as SetDeposits() left them.
    if (isStarterPack(offer) || offer.Offertype == CONVERSION || offer.Offertype == CONVERSION_ROTATION)
        addDeposit({m_today.now, offer.finalPrice, offer.backOfficeID});
}
