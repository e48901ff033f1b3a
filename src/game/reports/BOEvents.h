/*
 * Describes a record for the back office as a kind and one JSON value for each field that this
 * kind has. Two macro lists hold the names of the fields and kinds, and the enums are generated
 * from them, so each name is written once in this header. A record is made for a kind, filled
 * through set, read through operator[] or number, and turned into text by ToJson; FromJson goes
 * the opposite way. Which fields may be set depends on the kind, so the kind has to be chosen
 * first.
 */
#pragma once

#include "data/Json.h"
#include "data/NamedEnum.h"

#include <vector>

// The records of the back office: flat, named as its tables are, and always with every field of their kind.
// To add a field, write its name into the list of its type here, and into the row of each kind that has it
// in BOEvents.cpp.

// clang-format off
#define BO_FIELDS(text, whole, flag, decimal, list, map) \
    text(cluster_id) text(event_name) text(player_id) text(session_id) text(game_version) \
    text(ab_test_group_id) text(resource1_id) text(resource2_id) text(resource3_id) text(clan_id) \
    text(resource8_id) text(attribute_name1) text(attribute_name10) text(attribute_name2) \
    text(attribute_name3) text(attribute_name4) text(attribute_name5) text(attribute_name6) \
    text(attribute_name7) text(attribute_name8) text(attribute_name9) text(attribute_value6) \
    text(category_id) text(category_type) text(clan_leader_id) text(clan_name) text(clan_role_id) \
    text(country) text(deposit_currency) text(device_advertising_id) text(device_description) text(device_id) \
    text(email) text(event_attribute11_name) text(event_attribute12_name) text(event_attribute13_name) \
    text(event_attribute14_name) text(event_attribute16_name) text(event_attribute17_name) \
    text(event_attribute18_name) text(event_attribute19_name) text(event_attribute20_name) \
    text(external_transaction_id) text(first_name) text(gender) text(internal_transaction_id) text(keyid) \
    text(keyname) text(language) text(last_name) text(league) text(level_version) text(linked_player_id) \
    text(log_source_id) text(movement_source_id) text(movement_source_type_name) text(offer_id) \
    text(os_version) text(package_id) text(payment_product_id_1) text(payment_product_id_13) \
    text(player_location) text(player_target_id) text(product_id) text(progress_type) text(resolution) \
    text(resource13_id) text(resource4_id) text(resource5_id) text(resource6_id) text(resource7_id) \
    text(social_id) text(sub_category_id) text(timezone) text(town) text(trigger_type) text(url_picture) \
    whole(event_ts) whole(event_order) whole(network_id) whole(client_ts) whole(main_level) \
    whole(resource_amount_1) whole(resource_amount_2) whole(resource_amount_3) whole(event_attribute15_value) \
    whole(resource_amount_11) whole(resource_amount_13) whole(action_id) whole(attempt_id) \
    whole(attribute_value1) whole(attribute_value10) whole(attribute_value12) whole(attribute_value13) \
    whole(attribute_value14) whole(attribute_value2) whole(attribute_value3) whole(attribute_value4) \
    whole(attribute_value5) whole(attribute_value7) whole(attribute_value8) whole(attribute_value9) \
    whole(base_level) whole(bonus_amount_1) whole(bonus_amount_2) whole(deposit_index) \
    whole(difficulty_level) whole(division) whole(event_attribute11_value) whole(event_attribute12_value) \
    whole(event_attribute13_value) whole(event_attribute14_value) whole(event_attribute16_value) \
    whole(event_attribute17_value) whole(event_attribute18_value) whole(event_attribute19_value) \
    whole(event_attribute20_value) whole(is_time_depended) whole(last_check_point) whole(league_group) \
    whole(movement_source_type_id) whole(order_id) whole(payment_amount_1) whole(payment_amount_13) \
    whole(payment_provider_id) whole(player_action_id) whole(player_competition_rank) whole(player_score) \
    whole(product_action_id) whole(product_count) whole(promotion_id) whole(rank_among_clan) \
    whole(ranking_points) whole(receive_amount_1) whole(registration_date) whole(resource_amount_17) \
    whole(resource_amount_4) whole(resource_amount_5) whole(resource_amount_6) whole(resource_amount_7) \
    whole(secondary_level) whole(segment_group_id) whole(social_type_id) whole(state) \
    whole(tournament_event_id) whole(tournament_round_id) whole(transaction_source_id) \
    whole(transaction_status_id) flag(is_offline_action) decimal(deposit_amount) decimal(multiplier_value) \
    list(complex_attribute_02) list(complex_attribute_05) list(complex_product_01) map(event_complex_map1) \
    map(event_complex_map3)
// Each name becomes a value of BOKind, in this order and counted from 0: BOLogin is 0,
// BORegistration is 1. A name put in the middle shifts the numbers of those after it, so whatever
// relies on the numbers depends on this order.
#define BO_KINDS(value) \
    value(BOLogin) value(BORegistration) value(BOUserProfile) value(BOProgressStartLevel) \
    value(BOProgressStartQuest) value(BOProgressStartAdWatch) value(BOProgressStartEvent) \
    value(BOProgressStartLBEvent) value(BOProgressStartVCEvent) value(BOProgressChallenge) \
    value(BOProgressFinishLevel) value(BOProgressFinishQuest) value(BOProgressFinishAdWatch) \
    value(BOProgressFinishEvent) value(BOProgressFinishLBEvent) value(BOProgressFinishVCEvent) \
    value(BOProgressFinishVesperSeaEvent) value(BOPlayerActionLevel) value(BOPlayerActionLevelBoosters) \
    value(BOLaunchFromLocalNotification) value(BOPlayerActionSettings) value(BOPlayerLoginSettings) \
    value(InviteAFriendClick) value(ImportPGSFriendsClick) value(DownloadedAppFromDeepLink) \
    value(ReportSpecialOfferBundleDownloadStart) value(ReportSpecialOfferBundleDownloadFinish) \
    value(BOProgressFirstEnterSceneEvent) value(BOPlayerActionClub) value(BOQuestWindow) \
    value(BOProductMovement) value(BOProductMovementVesperCavern) value(BOProductMovementVesperSea) \
    value(BOProductMovementLevel) value(BOProductMovementLevelVesperCavern) value(BOProductMovementQuest) \
    value(BOProductMovementArtChange) value(BOProductMovementMetagame) \
    value(BOProductMovementMetagameVesperCavern) value(BOProductMovementLivesGift) \
    value(BOProductMovementAdWatch) value(BOProductMovementDeposit) value(BOProductMovementEvent) \
    value(BOProductMovementChallengeRewardEvent) value(BOProductMovementRoulette) \
    value(BOProductMovementLoyalty) value(BOTransactionResult) value(BOSendTransaction) \
    value(BOBankWindowPromotionEvent) value(BOBankWindowPromotionEventPopup) value(BONewShop)
// clang-format on
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wshadow"  // the system has a 'timezone', too
#define BO_FIELD(name) name,
// The list calls a different macro for each type of value, but an enum needs just the names, so
// the same macro is passed six times. The numbers follow the list, from cluster_id as 0. noField
// comes last, so its number equals the count of the real fields.
enum class BOField : short { BO_FIELDS(BO_FIELD, BO_FIELD, BO_FIELD, BO_FIELD, BO_FIELD, BO_FIELD) noField };
#pragma GCC diagnostic pop
#define BO_KIND(name) name,
// As with noField, the closing noKind has the count of the real kinds as its number and has to
// stay last.
enum class BOKind : short { BO_KINDS(BO_KIND) noKind };

// A plain value: a copy has its own kind and values, so filling the copy leaves the first record
// as it was.
class BOBaseEvent {
public:
    // A field with its content. Braces such as {event_order, 3} make one, and a list of them can
    // be passed to set in one call. The JSON type has to suit the field: a number meant for a text
    // field must be turned into a string first.
    struct Value {
        BOField field;
        Json value;
    };
    // Explicit, so that a bare kind isn't silently converted into an empty record.
    explicit BOBaseEvent(BOKind kind);  // nothing is set: 0, false, null

    // Throws std::logic_error for a field that its kind doesn't have, and for a value of another type.
    void set(BOField field, Json value);
    // Sets the pairs one at a time in the given order. If one of them is refused, the exception
    // leaves the loop: the pairs before it are already set, and those after it are not.
    void set(const std::vector<Value>& values) {
        for (const Value& each : values) set(each.field, each.value);
    }
    // Gives a reference, not a copy, so don't keep it longer than the record itself.
    [[nodiscard]] const Json& operator[](BOField field) const;
    // Meant for whole fields with small values. Times in milliseconds are too large for an int
    // (1700000000000 against a limit of 2147483647), so read event_ts and client_ts through
    // operator[] with a 64-bit type.
    [[nodiscard]] int number(BOField field) const { return (*this)[field].get<int>(); }

    [[nodiscard]] std::string ToJson() const;  // never fails: broken letters are replaced
    // Ignores fields that the kind doesn't have. Throws DataError for a text that is no record at all.
    static BOBaseEvent FromJson(BOKind kind, std::string_view text);

private:
    // Translates a field into its index in m_values. The number of a BOField can't serve as that
    // index, since it counts the fields of all kinds, while a record has room for those of its own
    // kind.
    [[nodiscard]] std::size_t placeOf(BOField field) const;
    // Decides which field each place of m_values belongs to, so the two have to change together.
    BOKind m_kind;
    std::vector<Json> m_values;  // in the order of the kind's fields
};
