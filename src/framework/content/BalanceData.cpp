#include "content/BalanceData.h"

#include "data/RecordNumber.h"
#include "player/Good.h"

FileMap<WhiteboardPredefinedId, int> DayRewardData::DayReward::goods() const {
    FileMap<WhiteboardPredefinedId, int> all = {{WhiteboardPredefinedId::COINS, gold}};
    for (const Good& good : allGoods())
        if (const int* amount = numberNamed(*this, good.chapter)) all[good.id] = *amount;
    return all;
}
