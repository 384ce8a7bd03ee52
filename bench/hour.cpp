// The first hour and the first week of a new player: what they have after each stage, and
// which frames took longest.
#include <set>

#include "bench/main/Player.h"
#include "board/fog/Component_FogArea.h"
#include "board/grid/Board.h"
#include "core/events/GameEvents.h"
#include "creatures/Monster.h"
#include "engine/core/Waits.h"
#include "engine/script/Console.h"
#include "engine/text/DateTime.h"
#include "events/errands/DailyQuestManager.h"
#include "events/live/ZoEventManager.h"
#include "level/BringHomeMenu.h"
#include "level/GameActionHandler.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/LevelGoals.h"
#include "level/NecessaryLevelData.h"
#include "loot/Currencies.h"
#include "loot/DailyChests.h"
#include "loot/VictoryChestManager.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/farm/VezWorkManager.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

namespace {
/// When the camp first had something, and whether that was in time.
class CampNews {
public:
    void Look(double minute) {
        if (minute < m_next) return;
        m_next = minute + 1 / 60.0;
        Add("the camp", minute);
        std::set<std::string> fog;
        for (const auto& [group, area] : Board::Instance()->m_fogMap.FogAreas)
            if (area && !area->IsClearing()) fog.insert("land " + EnumText(group));
        for (const std::string& land : m_fog)
            if (!fog.contains(land)) Add(land, minute);
        m_fog = std::move(fog);
        for (const Ref<Monster>& dragon : Monster::S().Monsters)
            if (dragon) Add(dragon->Definition->Name(), minute);
        for (const Shared<Goal>& goal : Game::S().CurrentLevel->Data.Goals().AllStarGoals())
            if (goal->Complete()) Add("goal " + goal->Data.GoalID, minute);
        if (DailyQuestManager::HasQuest()) Add("an errand", minute);
        auto event = ZoEventManager::GetEventByEventOffer();
        if (event && ZoEventManager::AreEventsUnlockedForPlayer(*event)) Add("an event", minute);
    }
    void Tell() const {
        for (int begin = 10; begin < 60; begin += 10) {
            std::string news;
            for (const auto& [what, minute] : m_news)
                if (minute >= begin && minute < begin + 10) news += fmt::format("  {} {:.0f}", what, minute);
            std::puts(fmt::format("new in the camp, {:2} to {}: {}", begin, begin + 10,
                                  news.empty() ? "  NOTHING" : news)
                          .c_str());
        }
        for (const auto& [what, planned] : k_planned)
            if (auto came = std::ranges::find(m_news, what, &Event::first);
                came == m_news.end() || came->second > planned + 3)
                std::puts(fmt::format("TOO LATE: {}, planned for minute {}", what, planned).c_str());
    }

    void Add(const std::string& what, double minute) {
        if (std::ranges::find(m_news, what, &Event::first) == m_news.end()) m_news.emplace_back(what, minute);
    }

private:
    using Event = std::pair<std::string, double>;
    static constexpr std::pair<const char*, int> k_planned[] = {
        {"the camp", 10},  {"land Key_A", 10}, {"land A", 13},   {"Ember Hatchling", 13},
        {"an errand", 25}, {"land B", 36},     {"an event", 36},
    };

    std::vector<Event> m_news;
    std::set<std::string> m_fog;
    double m_next = 0;
};

/// Wants all stars, takes everything that is free, and stays in the camp as long as the plan says: playing
/// half of the time, watching for the other half. In levels this player is faster than most.
class NewPlayer : public Player {
public:
    Task<> PlayTheHour() {
        co_await SignIn();
        Count();
        m_earned.Clear();
        Tell("the map");
        GameEventItemDiscovered::Listen({this, [this](std::string thing) {
                                             if (Game::InAHomeArea())
                                                 m_news.Add(MatchObjectDefinition::Find(thing)->Name(),
                                                            Minute());
                                         }});
        for (const char* level : {"Level_Start_1", "Level_Start_2", "Level_Start_3", "Level_Start_4"})
            co_await Beat(level);
        co_await LookAtMapUntil(10);
        co_await StayInCamp(7);
        co_await TakeGifts();
        co_await Beat("Level_Grasslands_1");
        co_await Beat("Level_Grasslands_2");
        co_await LookAtMapUntil(25);
        co_await StayInCamp(4);
        co_await Beat("Level_Grasslands_3");
        co_await LookAtMapUntil(36);
        co_await StayInCamp(7);
        co_await Beat("Level_Grasslands_4");
        co_await Beat("Level_Outskirts_1");
        co_await LookAtMapUntil(55);
        co_await StayInCamp(5);
        m_news.Tell();
    }
    /// Checks whether memory grows over time.
    Task<> StayForHours() {
        co_await SignIn();
        co_await DoLines("level Level_Home\nuntil level Level_Home 20");
        for (int i = 0; i < 9; ++i) co_await LookAfterCamp(20);
    }
    /// The levels with little room, played by somebody who plans ahead, by somebody who doesn't, and by
    /// somebody who notices less. Nobody should be without a move for long.
    Task<> PlayTheLevels() {
        co_await DoLines("switch skipInitialEvent on");
        co_await SignIn();
        co_await DoLines("choose Tutorial off");
        for (const char* manner : {"stars", "careless", "plain"})
            for (const char* level : {"Level_Grasslands_4", "Level_Outskirts_1", "Level_Outskirts_2",
                                      "Level_Outskirts_3", "Level_Outskirts_4"}) {
                co_await DoLines(
                    fmt::format("level {0}\nuntil level {0} 20\nautoplay 1200 {1}", level, manner));
                co_await PlayOn(1500);
                const Shared<Level>& played = Game::S().CurrentLevel;
                std::puts(fmt::format("{:9} {:19} {:5} {:4.1f} min  {:5} points  no move for {:2.0f} %, "
                                      "{:2.0f} s at most{}  "
                                      "stars {}",
                                      manner, level, *Console::Get("autoplay"), played->PlayerTime / 60,
                                      played->Points, Autoplayer::ShareLookingOn() * 100,
                                      Autoplayer::LongestLookingOn(),
                                      Autoplayer::LongestLookingOn() > 20 ? "  TOO LONG" : "",
                                      *Console::Get("goals"))
                              .c_str());
                std::fflush(stdout);
                co_await DoLines("expect autoplay won");
                co_await LeaveWonLevel();
            }
    }
    /// A week with half an hour per day in the current event's level: does the player get all its rewards?
    Task<> PlayTheEvents() {
        co_await DoLines("switch skipInitialEvent on\ntoday 2024 1 1");  // a Monday
        co_await SignIn();
        co_await DoLines(
            "choose Tutorial off\nlevel Level_Home\nuntil level Level_Home 20\nSetDragonPower 20");
        co_await ClearView();
        co_await DoLines("tap ToWorldMap\nuntil scene Scene_WorldMap 20");
        for (int day = 1; day <= 7; ++day) {
            co_await DoLines(fmt::format("today 2024 1 {}\nwait 5", day));
            ZoEventManager::LoadEvent();  // as if the player had been away
            co_await DoLines("wait 3");
            co_await ClearView();
            const std::string level = ZoEventManager::GetEventByEventOffer()->GetLevelId();
            co_await DoLines("level " + level + "\nuntil level " + level + " 20\nwait 2\nautoplay 1800");
            co_await PlayOn(3000);
            std::puts(fmt::format("day {}  {:20} {:4} of {:4} points", day, level,
                                  ZoEventManager::GetCurrentEventCurrency(),
                                  ZoEventManager::S().eventDefinition->RewardTiers().back().scoreThreshold)
                          .c_str());
            std::fflush(stdout);
            co_await ClearView();
            co_await DoLines("tap Exit\nwait 1\ntap Map\nuntil scene Scene_WorldMap 20");
        }
    }

    /// Half an hour each evening; in between, the game is closed. The gems aren't spent.
    Task<> PlayADay() {
        ++Day();
        frameclock::SetUtcStart(DateTime(2024, 1, Day(), 18).Ticks());  // the first is a Monday
        co_await SignIn();
        Count();
        m_earned.Clear();
        std::puts(fmt::format("day {}", Day()).c_str());
        if (Day() == 1) {
            for (const char* level : {"Level_Start_1", "Level_Start_2", "Level_Start_3", "Level_Start_4"})
                co_await Beat(level);
            co_await StayInCamp(7);
            co_await TakeGifts();
        } else {
            co_await StayInCamp(8);
            co_await DoLines("buy Gold_6_A\nwait 3");
            co_await ClearView();
        }
        for (double end = Minute() + 6; Minute() < end && !NextLevel().empty();) co_await Beat(NextLevel());
        if (Day() > 1 && co_await PlayEvent(8)) {
            Tell(fmt::format("the event {}", ZoEventManager::GetCurrentEventCurrency()));
            co_await LeaveEvent();
        }
        co_await StayInCamp(4);
    }
    /// 0 if the week isn't played.
    static int& Day() {
        static int day = 0;
        return day;
    }

private:
    static constexpr std::array k_currencies{CurrencyID::Emblems, CurrencyID::Stone, CurrencyID::Premium,
                                             CurrencyID::Energy};

    void Tell(const std::string& stage) {
        std::string has = fmt::format("{:5.1f} min  {:20}", Minute(), stage);
        for (CurrencyID each : k_currencies)
            has += fmt::format("{} {:4} (+{:<4}) ", EnumText(each), Currencies::GetCurrencyAmount(each),
                               m_earned.GetOrAdd(each));
        has += fmt::format("stars {:2}  dragon power {:3}  objects {:3}  memory {:.1f} MB",
                           LevelDataManager::S().TotalLevelStarsEarned, m_power,
                           DrawnObject::GetAllDrawnObjects().Count(), Megabytes());
        std::puts(has.c_str());
        std::fflush(stdout);
    }

    void Count() override {
        for (CurrencyID each : k_currencies) {
            int now = Currencies::GetCurrencyAmount(each);
            int& had = m_had.GetOrAdd(each);
            m_earned.GetOrAdd(each) += std::max(now - had, 0);
            had = now;
        }
        if (Game::InAHomeArea()) {
            m_power = DrawnObject::Here().TotalDragonPower;
            m_news.Look(Minute());
        }
    }

    Task<> Beat(std::string level) {
        co_await Win(level);
        Tell(level);
    }

    /// Others need more time in levels. The camp's news must be ready in time even so.
    Task<> LookAtMapUntil(double minute) {
        if (double rest = minute - Minute(); rest > 0) co_await DoLines(fmt::format("wait {}", rest * 60));
    }
    Task<> StayInCamp(double minutes) {
        co_await Enter("Level_Home");
        co_await LookAfterCamp(minutes);
        co_await DoLines("tap ToWorldMap\nuntil scene Scene_WorldMap 20\nwait 2");
    }
    Task<> LookAfterCamp(double minutes) {
        co_await DoLines("wait 3");
        double end = Minute() + minutes;
        while (Minute() < end) {
            Count();
            if (ZoDailyChestsManager::IsDailyChestUnlocked()) Tap("DailyChest_Plinth");
            co_await ClearView();
            co_await Shop();
            co_await ClearView();
            co_await HelpZozi();
            co_await ClearView();
            Day() > 1 ? co_await SeeToCamp() : MergeDragons();
            co_await DoLines("autoplay 30");
            co_await PlayOn(30);
            co_await DoLines("wait 30");
        }
        Tell("camp");
        if (Day() > 0) TellWhatWaits();
        co_await ClearView();
    }
    /// Buys four eggs first, then chests and eggs in turn. A button that is too expensive just shakes.
    Task<> Shop() {
        co_await Press("Ways/Shop");
        // A popup that opens by itself may come first.
        if (Console::Get("popup") != "none") co_await Press("Ways/Shop");
        for (const char* button : {"Frame/Homes", "Obj/Name/MonsterHouse_1"}) co_await Press(button);
        for (bool isBought = true; isBought;) {
            bool isEgg = m_bought < 4 || m_bought % 2 == 1;
            int coins = Currencies::GetCurrencyAmount(CurrencyID::Emblems);
            co_await Press(isEgg ? "Frame/Eggs" : "Frame/Chests");
            const char* egg =
                Day() > 1 && m_bought % 4 == 3 ? "Obj/Name/Dragon_Rock_0" : "Obj/Name/Dragon_Crimson_0";
            co_await Press(isEgg ? egg : "Obj/Name/Chest_1");
            isBought = Currencies::GetCurrencyAmount(CurrencyID::Emblems) < coins;
            m_bought += isBought;
        }
        co_await ReadTips();
        co_await DoLines("key escape");
    }
    static void TellWhatWaits() {
        std::puts(
            fmt::format("{:11}levels won {}, cells free {}, dead {}, dragons {}, chests won {}, silver {}, "
                        "copper {}, errand {}, goals {}",
                        "", LevelDataManager::GetNumLevelsWon(), Board::Instance()->EmptyLivingCells.Count(),
                        *Console::Get("dead cells"), *Console::Get("dragons"),
                        VictoryChestManager::NumberOfOccupiedSlots(),
                        Currencies::GetCurrencyAmount(CurrencyID::Sliver),
                        Currencies::GetCurrencyAmount(CurrencyID::Copper), *Console::Get("errand"),
                        *Console::Get("goals"))
                .c_str());
        std::fflush(stdout);
    }

    Map<CurrencyID, int> m_had, m_earned;
    CampNews m_news;
    int m_power = 0, m_bought = 0;
};

BENCHMARK_CAPTURE(PlayGame, TheHour, &NewPlayer::PlayTheHour)->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(PlayGame, HoursInTheCamp, &NewPlayer::StayForHours)
    ->Iterations(1)
    ->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(PlayGame, TheLevels, &NewPlayer::PlayTheLevels)->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(PlayGame, TheEvents, &NewPlayer::PlayTheEvents)->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(PlayGame, TheWeek, &NewPlayer::PlayADay, 7)->Iterations(1)->Unit(benchmark::kSecond);
}  // namespace
