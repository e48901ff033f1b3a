#pragma once

#include "data/Record.h"
#include "player/WhiteboardPredefinedId.h"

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

    // The players who get the offer. A value that equals one of these limits still fits.
    struct Segment {
        int lastDepositDaysAgoMin = 0, lastDepositDaysAgoMax = 0;
        float lastDepositAmountMin = 0, lastDepositAmountMax = 0, maxDepositAmountMin = 0,
              maxDepositAmountMax = 0;
        int daysFromRegistrationMin = 0, daysFromRegistrationMax = 0;
        float lastMedian30DayDepositMin = 0, lastMedian30DayDepositMax = 0;
        float lastMedian5DepositsMin = 0, lastMedian5DepositsMax = 0;
        int blockedByQuestId = 0;  // 0: none
        std::string title;
        RECORD(Segment, lastDepositDaysAgoMin, lastDepositDaysAgoMax, lastDepositAmountMin,
            lastDepositAmountMax, maxDepositAmountMin, maxDepositAmountMax, daysFromRegistrationMin,
            daysFromRegistrationMax, lastMedian30DayDepositMin, lastMedian30DayDepositMax,
            lastMedian5DepositsMin, lastMedian5DepositsMax, blockedByQuestId, title)
    };
    struct Conversion {
        int levelMax = 0, levelMin = 0, durationSec = 0, coolDownSec = 0, rotationGroup = 0,
            orderInRotationGroup = 0;
        RECORD(Conversion, levelMax, levelMin, durationSec, coolDownSec, rotationGroup, orderInRotationGroup)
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

    RECORD(SpecialOffer, offerUI, buttonUI, purchaseServiceID, name, Offertype, eventType, backOfficeID,
        segmentDesc, finalPrice, discount, coins, multiplier, percentage, platform, bonusItems, segment,
        conversion, type_extra, buy_times)
};

struct SpecialOffersBallanceData {
    std::vector<SpecialOffer> SpecialOffers;
    RECORD(SpecialOffersBallanceData, SpecialOffers)
};
