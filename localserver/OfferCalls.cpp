#include <ctime>

#include "localserver/Call.h"

namespace localserver {

/// One for each weekend. It opens by itself in the game, so there is never a second one at the same time.
std::string TimedBundles(int64_t now) {
    constexpr int64_t k_friday = 4 * k_day;
    int64_t monday = MondayBefore(now), start = monday + k_friday;
    char date[16];
    time_t seconds = start;
    tm parts;
    strftime(date, sizeof date, "%Y-%m-%d", gmtime_r(&seconds, &parts));
    return std::string(R"([{"Id":"Weekend_)") + date +
           R"(","DiscountOff":"100%","IapId":"timelimit_offer_1","PngUrl":"/events/offer_weekend.png","SpriteName":"icons/icon_gift",)" +
           R"("PrefabName":"Chest_3","RewardItems":[{"PrefabName":"Chest_3","Amount":1,"isInCamp":true},)" +
           R"({"PrefabName":"Life_Orb_3","Amount":3,"isInCamp":true}],"StartTime":)" + std::to_string(start) +
           R"(,"EndTime":)" + std::to_string(monday + k_week) + "}]";
}

}  // namespace localserver
