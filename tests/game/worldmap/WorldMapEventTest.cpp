#include "core/services/ServiceLocator.h"
#include "foundation/TimerService.h"
#include "tests/base/server/client/SignedIn.h"
#include "worldmap/EventWorldMapMgr.h"

TEST_F(SignedIn, AnEventsWorldMapIsEnabledOnlyForItsTime) {
    auto clock = Make<TimerService>();
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(clock));
    int64_t now = clock->UtcNowStamp();
    auto at = [=](int from, int to) {
        return ":" + std::to_string(now + from) + ":" + std::to_string(now + to) + "|";
    };
    Answer("/mvc/version/CheckWorldMapEvent", 200,
           "XMas" + at(-10, 50) + "XMas" + at(-10, 900) + "Moon" + at(30, 90) + "Past" + at(-9, -1));
    Wait(EventWorldMapMgr::RequestEventInfo());
    EXPECT_NEAR(EventWorldMapMgr::MapCountdownSpin("XMas"), 50, 3);
    for (const char* map : {"Moon", "Past", "Other"}) EXPECT_FALSE(EventWorldMapMgr::MapEnabled(map)) << map;

    for (auto [status, answer] :
         {std::pair(500, std::string()), {200, "XMas" + at(-10, 50) + "Moon:1:soon|"}}) {
        Answer("/mvc/version/CheckWorldMapEvent", status, answer);
        Wait(EventWorldMapMgr::RequestEventInfo());
        EXPECT_FALSE(EventWorldMapMgr::MapEnabled(EventWorldMapMgr::EVENT_XMAS)) << answer;
    }
}
