#include "FeatureBalance.h"

#include "events/EventTexts.h"

std::vector<std::string> featureBalanceFaults(std::string_view key, std::string_view text) {
    return EventTexts::faultsOfDownloaded(key, text);
}
