#pragma once

#include "data/Record.h"
#include "player/WhiteboardIds.h"

// A product that is sold under terms of its own: for whom, when, how often, and with a look of its own.
struct SpecialOffer {
    enum class OfferType {
        UNDEFINED,
        CONVERSION,
        CONVERSION_ROTATION,
        SEGMENTED,
        GLOBAL,
        PERSONAL,
        DOUBLE_OFFER
    };
    enum class OfferPlatform { All, ANDROID, IOS };

    // Each range holds both its ends.
    struct Segment {
        int lastDepositDaysAgoMin = 0, lastDepositDaysAgoMax = 0;
        float lastDepositAmountMin = 0, lastDepositAmountMax = 0, maxDepositAmountMin = 0,
              maxDepositAmountMax = 0;
        int daysFromRegistrationMin = 0, daysFromRegistrationMax = 0;
        float lastMedian30DayDepositMin = 0, lastMedian30DayDepositMax = 0;
        float lastMedian5DepositsMin = 0, lastMedian5DepositsMax = 0;
        int blockedByQuestId = 0;  // 0: none
        std::string title;
        static constexpr auto record() {
            using S = Segment;
            return fields(field(&S::lastDepositDaysAgoMin, "lastDepositDaysAgoMin"),
                field(&S::lastDepositDaysAgoMax, "lastDepositDaysAgoMax"),
                field(&S::lastDepositAmountMin, "lastDepositAmountMin"),
                field(&S::lastDepositAmountMax, "lastDepositAmountMax"),
                field(&S::maxDepositAmountMin, "maxDepositAmountMin"),
                field(&S::maxDepositAmountMax, "maxDepositAmountMax"),
                field(&S::daysFromRegistrationMin, "daysFromRegistrationMin"),
                field(&S::daysFromRegistrationMax, "daysFromRegistrationMax"),
                field(&S::lastMedian30DayDepositMin, "lastMedian30DayDepositMin"),
                field(&S::lastMedian30DayDepositMax, "lastMedian30DayDepositMax"),
                field(&S::lastMedian5DepositsMin, "lastMedian5DepositsMin"),
                field(&S::lastMedian5DepositsMax, "lastMedian5DepositsMax"),
                field(&S::blockedByQuestId, "blockedByQuestId"), field(&S::title, "title"));
        }
    };
    struct Conversion {
        int levelMax = 0, levelMin = 0, durationSec = 0, coolDownSec = 0, rotationGroup = 0,
            orderInRotationGroup = 0;
        static constexpr auto record() {
            using C = Conversion;
            return fields(field(&C::levelMax, "levelMax"), field(&C::levelMin, "levelMin"),
                field(&C::durationSec, "durationSec"), field(&C::coolDownSec, "coolDownSec"),
                field(&C::rotationGroup, "rotationGroup"),
                field(&C::orderInRotationGroup, "orderInRotationGroup"));
        }
    };

    std::string offerUI, buttonUI, purchaseServiceID, name;
    OfferType Offertype = OfferType::UNDEFINED;
    int eventType = 0;  // the live event during which it is sold
    std::string backOfficeID, segmentDesc;
    float finalPrice = 0;
    int discount = 0, coins = 0, multiplier = 0, percentage = 0;
    OfferPlatform platform = OfferPlatform::All;
    FileMap<WhiteboardPredefinedId, int> bonusItems;
    Segment segment;
    Conversion conversion;
    std::string type_extra;
    int buy_times = 0;

    static constexpr auto record() {
        using O = SpecialOffer;
        return fields(field(&O::offerUI, "offerUI"), field(&O::buttonUI, "buttonUI"),
            field(&O::purchaseServiceID, "purchaseServiceID"), field(&O::name, "name"),
            field(&O::Offertype, "Offertype"), field(&O::eventType, "eventType"),
            field(&O::backOfficeID, "backOfficeID"), field(&O::segmentDesc, "segmentDesc"),
            field(&O::finalPrice, "finalPrice"), field(&O::discount, "discount"), field(&O::coins, "coins"),
            field(&O::multiplier, "multiplier"), field(&O::percentage, "percentage"),
            field(&O::platform, "platform"), field(&O::bonusItems, "bonusItems"),
            field(&O::segment, "segment"), field(&O::conversion, "conversion"),
            field(&O::type_extra, "type_extra"), field(&O::buy_times, "buy_times"));
    }
};

struct SpecialOffersBallanceData {
    std::vector<SpecialOffer> SpecialOffers;
    static constexpr auto record() {
        return fields(field(&SpecialOffersBallanceData::SpecialOffers, "SpecialOffers"));
    }
};
