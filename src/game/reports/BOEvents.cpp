/*
 * Builds the back office's records from tables. The row of a kind names its fields and perhaps a
 * base kind, and layoutOf joins them with the common fields into a Layout, which gives each field
 * a fixed place and a first value. A record holds its kind and the values at these places, so
 * setting, reading, writing and parsing all go through the same Layout. The layouts are made
 * together at first use and don't change afterwards. A wrong field or value throws when it is set,
 * but is passed over when a record is read from text.
 */
#include "reports/BOEvents.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <span>

namespace {

// What a field may hold. It decides the first value in unset() and the accepted values in fits(),
// so a new type has to be handled in both.
enum class Type { text, whole, flag, decimal, list, map };
struct FieldRow {
    std::string_view name;
    Type type;
};

// Each of these macros turns one entry of BO_FIELDS into a row: BO_TEXT(email) becomes
// FieldRow{"email", Type::text} with a comma behind it. The comma belongs to the macro because the
// rows follow each other in an array.
#define BO_TEXT(name) FieldRow{#name, Type::text},
#define BO_WHOLE(name) FieldRow{#name, Type::whole},
#define BO_FLAG(name) FieldRow{#name, Type::flag},
#define BO_DECIMAL(name) FieldRow{#name, Type::decimal},
#define BO_LIST(name) FieldRow{#name, Type::list},
#define BO_MAP(name) FieldRow{#name, Type::map},
// rowOf() takes the number of a BOField as the index, so the rows must stand in the order of that
// enum. The names are also the keys in the JSON text: renaming a field changes what is sent and
// what FromJson finds.
constexpr FieldRow fieldRows[] = {BO_FIELDS(BO_TEXT, BO_WHOLE, BO_FLAG, BO_DECIMAL, BO_LIST, BO_MAP)};

constexpr const FieldRow& rowOf(BOField field) { return fieldRows[static_cast<std::size_t>(field)]; }

#define BO_KIND_NAME(name) #name,
// In the order of BOKind, and needed only for the message of placeOf().
constexpr std::string_view kindNames[] = {BO_KINDS(BO_KIND_NAME)};
// noKind has to stay behind the last real kind, because its number serves as the count of kinds.
constexpr auto kindCount = static_cast<std::size_t>(BOKind::noKind);

struct KindRow {
    // The fields of `base` come before the kind's own. A base may have a base itself, and the walk
    // in layoutOf ends only at `common`, so bases must not form a circle.
    BOKind kind, base;
    // If it is empty, event_name stays as the base or the common fields have left it.
    // BOProductMovementRoulette does this and starts with null, while BOProductMovementLoyalty,
    // which is built on it, sets "PRODUCT_MOVEMENTS".
    std::string_view event;  // the back office's table
    std::initializer_list<BOField> fields;
    std::initializer_list<BOField> empty = {};  // texts that are "" until they are set, not null
};
constexpr BOKind common = BOKind::noKind;  // as `base`: the kind has only its own fields and the common ones

// The fields with which every record begins, and their first values.
const std::vector<BOBaseEvent::Value>& commonFields() {
    using enum BOField;
    // The order here is the order in the text: these 23 fields take the places 0 to 22 in each
    // kind. A value of {} is null. fits() isn't asked about these values, so a new entry must
    // match the type of its field. event_name gets its text later, from the row of the kind.
    static const std::vector<BOBaseEvent::Value> all = {{cluster_id, "0111_02_10_0_0"}, {event_name, {}},
        {player_id, ""}, {event_ts, 0}, {event_order, 0}, {session_id, {}}, {network_id, 0},
        {is_offline_action, false}, {client_ts, 0}, {game_version, {}}, {ab_test_group_id, ""},
        {main_level, 0}, {resource1_id, "1"}, {resource_amount_1, 0}, {resource2_id, "2"},
        {resource_amount_2, 0}, {resource3_id, "3"}, {resource_amount_3, 0}, {clan_id, {}},
        {resource8_id, ""}, {event_attribute15_value, 0}, {resource_amount_11, 0}, {resource_amount_13, 0}};
    return all;
}

// Can run while compiling, which the static_asserts behind the table need.
constexpr bool isThere(BOKind kind, std::span<const KindRow> rows) {
    return std::ranges::find(rows, kind, &KindRow::kind) != rows.end();
}

// Rows are looked up by their kind, so their order is free. The order of fields within a row
// isn't: the text is written in it. A field that is missing from a kind's row, its bases and the
// common fields can't be set, as placeOf() throws for it.
std::span<const KindRow> kindRows() {
    using enum BOField;
    // `static` keeps the table and the arrays behind its initializer lists until the program ends.
    // The returned span and the pointers in layoutOf rely on that. A row with a base lists only
    // what it adds: BOProductMovementVesperSea names one field and takes eight from
    // BOProductMovement.
    static constexpr KindRow all[] = {
        {BOKind::BOLogin, common, "LOGIN",
            {timezone, device_id, device_description, os_version, resolution, device_advertising_id,
                registration_date, level_version, event_complex_map1, attribute_value1, segment_group_id,
                event_attribute19_name}},
        {BOKind::BORegistration, common, "REGISTRATION", {registration_date}},
        {BOKind::BOUserProfile, common, "USER_PROFILE",
            {country, email, first_name, last_name, gender, language, town, url_picture, social_id,
                social_type_id, linked_player_id}},
        {BOKind::BOProgressStartLevel, common, "PROGRESS_START",
            {category_id, category_type, sub_category_id, is_time_depended, keyid, keyname, attempt_id,
                order_id, difficulty_level, division, progress_type, attribute_name1, attribute_value1,
                attribute_name2, attribute_value2, attribute_name3, attribute_value3, attribute_name4,
                attribute_value4, attribute_name5, attribute_value5, attribute_name6, attribute_name7,
                attribute_value7, resource_amount_4, resource4_id, resource_amount_5, resource5_id,
                resource_amount_6, resource6_id, resource_amount_7, resource7_id, level_version,
                complex_attribute_02, event_attribute11_value, secondary_level, attribute_value8,
                tournament_round_id, event_attribute14_value, event_attribute16_name, event_attribute16_value,
                event_attribute13_name, resource_amount_17, event_attribute13_value, base_level,
                event_attribute12_value, rank_among_clan},
            {event_attribute16_name, event_attribute13_name}},
        {BOKind::BOProgressStartQuest, common, "PROGRESS_START",
            {category_id, category_type, is_time_depended, keyid, keyname, progress_type, attribute_name1,
                attribute_value1}},
        {BOKind::BOProgressStartAdWatch, common, "PROGRESS_START",
            {category_id, category_type, keyid, progress_type, attribute_name1, attribute_value1}},
        {BOKind::BOProgressStartEvent, common, "PROGRESS_START",
            {category_id, category_type, is_time_depended, keyid, keyname, progress_type}},
        {BOKind::BOProgressStartLBEvent, BOKind::BOProgressStartEvent, "PROGRESS_START",
            {tournament_event_id, attribute_value5, league, league_group, attribute_value1,
                event_attribute12_value, secondary_level, event_attribute11_name, event_attribute12_name,
                event_attribute14_name},
            {league, event_attribute11_name, event_attribute12_name, event_attribute14_name}},
        {BOKind::BOProgressStartVCEvent, common, "PROGRESS_START",
            {category_id, category_type, keyid, keyname, progress_type}},
        {BOKind::BOProgressChallenge, common, "PROGRESS_START",
            {category_id, category_type, keyid, event_attribute20_name, event_attribute20_value,
                progress_type, keyname, payment_product_id_13, state}},
        {BOKind::BOProgressFinishLevel, common, "PROGRESS_FINISH",
            {category_id, category_type, sub_category_id, is_time_depended, keyid, keyname, attempt_id,
                order_id, difficulty_level, division, state, progress_type, attribute_name1, attribute_value1,
                attribute_name2, attribute_value2, attribute_name3, attribute_value3, attribute_name4,
                attribute_value4, attribute_value5, attribute_name6, attribute_name7, attribute_value7,
                attribute_name8, attribute_value8, attribute_name9, attribute_value9, attribute_name10,
                attribute_value10, resource_amount_4, resource4_id, resource_amount_5, resource5_id,
                resource_amount_6, resource6_id, resource_amount_7, resource7_id, multiplier_value,
                level_version, complex_attribute_02, complex_attribute_05, event_attribute11_value,
                secondary_level, event_complex_map3, player_competition_rank, rank_among_clan,
                tournament_round_id, event_attribute14_value, ranking_points, event_attribute16_name,
                event_attribute16_value, event_attribute13_name, event_complex_map1, event_attribute12_value,
                resource_amount_17, event_attribute13_value, base_level},
            {event_attribute16_name, event_attribute13_name}},
        {BOKind::BOProgressFinishQuest, common, "PROGRESS_FINISH",
            {category_id, category_type, is_time_depended, keyid, keyname, state, progress_type,
                attribute_name1, attribute_value1, attribute_value2, attribute_value3, attribute_value5,
                attribute_value4, attribute_name4}},
        {BOKind::BOProgressFinishAdWatch, common, "PROGRESS_FINISH",
            {category_id, category_type, keyid, progress_type, attribute_name1, attribute_value1}},
        {BOKind::BOProgressFinishEvent, common, "PROGRESS_FINISH",
            {category_id, category_type, is_time_depended, keyid, keyname, state, progress_type,
                last_check_point, attribute_name1, attribute_name2, complex_attribute_05}},
        {BOKind::BOProgressFinishLBEvent, BOKind::BOProgressFinishEvent, "PROGRESS_FINISH",
            {tournament_event_id, league, league_group, attribute_value1, player_score,
                player_competition_rank, secondary_level, event_attribute11_name, event_attribute12_name,
                event_attribute11_value, event_attribute13_value, event_attribute16_name,
                event_attribute16_value, event_attribute17_name, event_attribute17_value,
                event_attribute18_name, event_attribute18_value, event_attribute19_name,
                event_attribute19_value, event_complex_map1, rank_among_clan},
            {event_attribute11_name, event_attribute12_name, event_attribute16_name, event_attribute17_name,
                event_attribute18_name, event_attribute19_name}},
        {BOKind::BOProgressFinishVCEvent, common, "PROGRESS_FINISH",
            {category_id, category_type, keyid, keyname, progress_type, secondary_level, resource_amount_17}},
        {BOKind::BOProgressFinishVesperSeaEvent, common, "PROGRESS_FINISH",
            {category_id, category_type, keyid, keyname, state}},
        {BOKind::BOPlayerActionLevel, common, "PLAYER_ACTION",
            {player_action_id, attribute_name1, attribute_value1, attribute_name2, attribute_value3,
                attribute_value4, attribute_value5, attribute_value7, attribute_value8,
                event_attribute11_value, attribute_name6}},
        {BOKind::BOPlayerActionLevelBoosters, common, "PLAYER_ACTION",
            {player_action_id, attribute_name1, attribute_value1, attribute_name2, attribute_value3,
                attribute_value4, attribute_value7, attribute_value8, event_attribute11_value,
                event_attribute12_value, event_attribute13_value, event_attribute14_value, attribute_name6}},
        {BOKind::BOLaunchFromLocalNotification, common, "PLAYER_ACTION",
            {player_action_id, log_source_id, attribute_name1}},
        {BOKind::BOPlayerActionSettings, common, "PLAYER_ACTION",
            {player_action_id, attribute_name1, attribute_value1, attribute_value2, attribute_value3,
                attribute_name2, attribute_name3}},
        {BOKind::BOPlayerLoginSettings, common, "PLAYER_ACTION",
            {player_action_id, attribute_name1, attribute_value1}},
        {BOKind::InviteAFriendClick, common, "PLAYER_ACTION", {player_action_id}},
        {BOKind::ImportPGSFriendsClick, common, "PLAYER_ACTION", {player_action_id}},
        {BOKind::DownloadedAppFromDeepLink, common, "PLAYER_ACTION", {attribute_name1, attribute_name2}},
        {BOKind::ReportSpecialOfferBundleDownloadStart, common, "PLAYER_ACTION",
            {player_action_id, attribute_name2}},
        {BOKind::ReportSpecialOfferBundleDownloadFinish, common, "PLAYER_ACTION",
            {player_action_id, attribute_name2}},
        {BOKind::BOProgressFirstEnterSceneEvent, common, "PLAYER_ACTION",
            {player_action_id, attribute_name1, attribute_name2}},
        {BOKind::BOPlayerActionClub, common, "PLAYER_ACTION",
            {player_action_id, log_source_id, clan_leader_id, clan_role_id, attribute_name1, attribute_name2,
                attribute_name3, attribute_name4, player_target_id, clan_name, complex_attribute_02}},
        {BOKind::BOQuestWindow, common, "PLAYER_ACTION",
            {player_action_id, log_source_id, attribute_value12, attribute_value13, attribute_value14}},
        {BOKind::BOProductMovement, common, "PRODUCT_MOVEMENTS",
            {movement_source_id, movement_source_type_id, movement_source_type_name, product_action_id,
                product_count, product_id, package_id, level_version}},
        {BOKind::BOProductMovementVesperCavern, BOKind::BOProductMovement, "PRODUCT_MOVEMENTS",
            {attribute_value5, attribute_value6, resource_amount_17, keyid}},
        {BOKind::BOProductMovementVesperSea, BOKind::BOProductMovement, "PRODUCT_MOVEMENTS",
            {attribute_value6}},
        {BOKind::BOProductMovementLevel, common, "PRODUCT_MOVEMENTS",
            {movement_source_id, movement_source_type_id, movement_source_type_name, product_action_id,
                product_count, product_id, keyid, package_id, resource_amount_4, resource4_id,
                resource_amount_5, resource5_id, resource_amount_6, resource6_id, resource_amount_7,
                resource7_id, payment_amount_1, payment_product_id_1, attribute_name6, complex_attribute_02,
                attempt_id, event_attribute11_value, level_version, division}},
        {BOKind::BOProductMovementLevelVesperCavern, BOKind::BOProductMovementLevel, "PRODUCT_MOVEMENTS",
            {attribute_value5}},
        {BOKind::BOProductMovementQuest, common, "PRODUCT_MOVEMENTS",
            {movement_source_id, movement_source_type_id, movement_source_type_name, product_action_id,
                product_count, product_id, keyid, resource_amount_4, resource4_id, resource_amount_5,
                resource5_id, resource_amount_6, resource6_id, resource_amount_7, resource7_id,
                payment_amount_1, payment_product_id_1, level_version}},
        {BOKind::BOProductMovementArtChange, common, "PRODUCT_MOVEMENTS",
            {movement_source_type_id, movement_source_type_name, product_action_id, product_count, product_id,
                payment_amount_1, payment_product_id_1, attribute_value3, level_version}},
        {BOKind::BOProductMovementMetagame, common, "PRODUCT_MOVEMENTS",
            {movement_source_type_id, movement_source_type_name, product_action_id, product_count, product_id,
                package_id, payment_amount_1, payment_product_id_1, level_version}},
        {BOKind::BOProductMovementMetagameVesperCavern, BOKind::BOProductMovementMetagame,
            "PRODUCT_MOVEMENTS", {movement_source_id, resource_amount_17}},
        {BOKind::BOProductMovementLivesGift, common, "PRODUCT_MOVEMENTS",
            {movement_source_id, movement_source_type_id, movement_source_type_name, product_action_id,
                product_id, product_count, level_version}},
        {BOKind::BOProductMovementAdWatch, common, "PRODUCT_MOVEMENTS",
            {movement_source_id, movement_source_type_id, movement_source_type_name, product_action_id,
                product_id, product_count, keyid, attribute_value1, attribute_name1, level_version}},
        {BOKind::BOProductMovementDeposit, common, "PRODUCT_MOVEMENTS",
            {movement_source_type_id, movement_source_type_name, product_action_id, product_count, product_id,
                package_id, level_version, attribute_name4, offer_id, payment_amount_1, payment_product_id_1,
                payment_amount_13, payment_product_id_13, resource_amount_13, resource13_id}},
        {BOKind::BOProductMovementEvent, common, "PRODUCT_MOVEMENTS",
            {movement_source_id, movement_source_type_id, movement_source_type_name, product_action_id,
                product_count, product_id, keyid, resource_amount_4, resource4_id, resource_amount_5,
                resource5_id, resource_amount_6, resource6_id, resource_amount_7, resource7_id,
                attribute_name1, attribute_name2, level_version}},
        {BOKind::BOProductMovementChallengeRewardEvent, BOKind::BOProductMovementEvent, "PRODUCT_MOVEMENTS",
            {event_attribute20_name, event_attribute20_value}, {event_attribute20_name}},
        {BOKind::BOProductMovementRoulette, common, "",
            {movement_source_type_id, movement_source_type_name, product_action_id, product_id, product_count,
                level_version}},
        {BOKind::BOProductMovementLoyalty, BOKind::BOProductMovementRoulette, "PRODUCT_MOVEMENTS",
            {attribute_value2}},
        {BOKind::BOTransactionResult, common, "TRANSACTION_RESULT",
            {external_transaction_id, internal_transaction_id, transaction_status_id, transaction_source_id,
                deposit_amount, deposit_currency, offer_id, receive_amount_1, deposit_index, attribute_name1,
                complex_attribute_02, attribute_name2, attribute_name4, attribute_value6, payment_provider_id,
                bonus_amount_1, bonus_amount_2, attribute_value1}},
        {BOKind::BOSendTransaction, common, "SEND_TRANSACTION",
            {offer_id, complex_attribute_02, attribute_name4}},
        {BOKind::BOBankWindowPromotionEvent, common, "BANK_WINDOW",
            {action_id, player_location, trigger_type, promotion_id, complex_product_01, segment_group_id,
                attribute_value3, attribute_name2, attribute_name4}},
        {BOKind::BOBankWindowPromotionEventPopup, BOKind::BOBankWindowPromotionEvent, "BANK_WINDOW",
            {attribute_value2}},
        {BOKind::BONewShop, common, "BANK_WINDOW",
            {action_id, player_location, trigger_type, promotion_id, complex_product_01, attribute_name4,
                attribute_value3, segment_group_id, complex_attribute_05, attribute_value1}},
    };
// BO_KINDS repeats this check for each kind. layoutOf uses the row it has looked up without asking
// whether there is one, so a missing row has to stop the build.
#define BO_KIND_IS_THERE(name)                                                                               \
    static_assert(isThere(BOKind::name, all), #name " needs a row here, with the fields of its records");
    BO_KINDS(BO_KIND_IS_THERE)
    return all;
}

// The first value where the tables give no other: false for a flag, 0 for both sorts of numbers,
// null for the rest. fits() refuses null for flags and numbers, so these need a real value from
// the start.
Json unset(BOField field) {
    const Type type = rowOf(field).type;
    return type == Type::flag ? Json(false) : type == Type::whole || type == Type::decimal ? Json(0) : Json();
}

// Looks at the JSON type alone and converts nothing. The text "5" fits no number, and 2.0 doesn't
// fit a whole one, while 5 fits a decimal. Texts, lists and maps may be set back to null.
bool fits(BOField field, const Json& value) {
    switch (rowOf(field).type) {
    case Type::text: return value.is_string() || value.is_null();
    case Type::whole: return value.is_number_integer();
    case Type::flag: return value.is_boolean();
    case Type::decimal: return value.is_number();
    case Type::list: return value.is_array() || value.is_null();
    case Type::map: return value.is_object() || value.is_null();
    }
    return false;
}

// All fields of a kind, with those of its base, each at its place.
struct Layout {
    // Runs in parallel with `values` and with the values of each record of this kind: the same
    // index means the same field.
    std::vector<BOField> fields;
    std::vector<Json> values;  // the first values of a new record
    // The index of each field in `fields`, or -1 if the kind doesn't have it. With one entry for
    // each BOField, finding a place takes no search.
    std::array<short, static_cast<std::size_t>(BOField::noField)> places{};
};

Layout layoutOf(BOKind kind) {
    Layout made;
    // 0 is a real place, that of cluster_id. If the array kept its zeros, a field that the kind
    // lacks would be taken for cluster_id.
    made.places.fill(-1);
    // Appends a field or, if it is there already, changes only its first value.
    // BOProductMovementDeposit names the common field resource_amount_13 again, so the field stays
    // at place 22 and isn't written twice.
    const auto put = [&made](BOField field, Json value) {
        short& place = made.places[static_cast<std::size_t>(field)];
        if (place < 0) {
            place = static_cast<short>(made.fields.size());
            made.fields.push_back(field);
            // Keeps `values` as long as `fields`. The assignment below fills the new entry.
            made.values.emplace_back();
        }
        made.values[static_cast<std::size_t>(place)] = std::move(value);
    };
    for (const BOBaseEvent::Value& each : commonFields()) put(each.field, each.value);
    std::vector<const KindRow*> chain;
    // Climbs from the kind to its outermost base. For BOProductMovementVesperCavern the chain is
    // that kind, then BOProductMovement.
    for (BOKind next = kind; next != common; next = chain.back()->base)
        chain.push_back(&*std::ranges::find(kindRows(), next, &KindRow::kind));
    // Bases go first, so that the kind's own row has the last word on first values and on the
    // event. In the example the common fields take the places 0 to 22, the eight of
    // BOProductMovement 23 to 30, and the four of the kind itself 31 to 34.
    std::ranges::reverse(chain);
    for (const KindRow* row : chain) {
        // Naming a field again also resets its value. A row that repeated resource1_id would lose
        // the "1" from the common fields.
        for (const BOField field : row->fields) put(field, unset(field));
        // Has to follow the loop above, which would turn these texts back into null.
        for (const BOField field : row->empty) put(field, "");
        if (!row->event.empty()) put(BOField::event_name, row->event);
    }
    return made;
}

// The first call makes the layouts of all kinds; later calls only pick one by its number. The
// reference stays valid until the program ends. noKind has no layout and must not be passed.
const Layout& layout(BOKind kind) {
    // C++ runs the initializer of a local static once, even if several threads arrive here
    // together.
    static const std::vector<Layout> all = [] {
        std::vector<Layout> made;
        for (std::size_t i = 0; i < kindCount; ++i) made.push_back(layoutOf(static_cast<BOKind>(i)));
        return made;
    }();
    return all[static_cast<std::size_t>(kind)];
}

}  // namespace

// Copies the first values, so a record is complete from the start. A field that nobody sets is
// still written, with its first value.
BOBaseEvent::BOBaseEvent(BOKind kind) : m_kind(kind), m_values(layout(kind).values) {}

// Turns a field into its index in m_values. Asking for a field that the kind lacks is a mistake in
// the calling code, not in the data, hence a logic_error that names both. Reading through
// operator[] throws in the same way as set().
std::size_t BOBaseEvent::placeOf(BOField field) const {
    const short place = layout(m_kind).places[static_cast<std::size_t>(field)];
    if (place < 0)
        throw std::logic_error(fmt::format(
            "{} has no field '{}'", kindNames[static_cast<std::size_t>(m_kind)], rowOf(field).name));
    return static_cast<std::size_t>(place);
}

const Json& BOBaseEvent::operator[](BOField field) const { return m_values[placeOf(field)]; }

// Both checks come before the change, so the record stays as it was if one of them throws. The
// caller has to pass the right JSON type, for instance an integer for a whole number.
void BOBaseEvent::set(BOField field, Json value) {
    const std::size_t place = placeOf(field);
    if (!fits(field, value))
        throw std::logic_error(fmt::format("'{}' can't be {}", rowOf(field).name, value.type_name()));
    m_values[place] = std::move(value);
}

// Writes the fields in the order of the layout, including those that are null. A new BOLogin
// record begins with {"cluster_id":"0111_02_10_0_0","event_name":"LOGIN". The names need no
// escaping, as they are C++ identifiers.
std::string BOBaseEvent::ToJson() const {
    const std::vector<BOField>& fields = layout(m_kind).fields;
    std::string text;
    // About 40 characters for each field, so that the text rarely has to grow. Longer values still
    // fit, since the string grows if it must.
    text.reserve(fields.size() * 40);
    for (std::size_t i = 0; i < fields.size(); ++i) {
        text += i == 0 ? "{\"" : ",\"";
        text += rowOf(fields[i]).name;
        text += "\":";
        // -1 keeps the value on one line, and `false` leaves letters beyond ASCII as they are.
        // Broken UTF-8, perhaps in a name, is written as the replacement character; the library's
        // default would throw, and there would be no text at all.
        text += m_values[i].dump(-1, ' ', false, Json::error_handler_t::replace);
    }
    return text + "}";
}

// Makes a record of the kind that the caller names; event_name in the text isn't compared with it.
// Text that is no JSON object ends in a DataError. Apart from that, reading is lenient: names that
// the kind doesn't know are dropped.
BOBaseEvent BOBaseEvent::FromJson(BOKind kind, std::string_view text) {
    const Json read = parseJson(text, "record");
    if (!read.is_object()) throw DataError("a record is an object");
    BOBaseEvent made(kind);
    const std::vector<BOField>& fields = layout(kind).fields;
    // A field that is missing in the text, or whose value has the wrong type, keeps its first
    // value. A text where a whole number belongs therefore leaves the number as the layout has it
    // and doesn't spoil the rest of the record.
    for (std::size_t i = 0; i < fields.size(); ++i)
        if (const auto found = read.find(std::string(rowOf(fields[i]).name));
            found != read.end() && fits(fields[i], *found))
            made.m_values[i] = *found;
    return made;
}
