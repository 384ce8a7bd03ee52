// 160 days with half an hour each evening, by a player who chooses simply: on which day he reaches what, and what
// he never finds. It takes long, so each evening's saves are kept in build/months/: the next run goes on after the
// last of them. Whoever wants to go on from another day deletes those behind it.
#include <map>
#include <set>

#include "bench/main/Player.h"
#include "commerce/IBundleService.h"
#include "commerce/ShopSaveManager.h"
#include "commerce/shop/ShopMenu.h"
#include "core/services/ZoServices.h"
#include "engine/core/MainThread.h"
#include "engine/drawing/Screen.h"
#include "engine/text/DateTime.h"
#include "level/GoalManager.h"
#include "level/LevelDataManager.h"
#include "loot/DailyChests.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/MatchRecipe.h"
#include "services/AnalyticsTypes.h"
#include "ui/InLevel_UIEventHandler.h"

namespace fs = std::filesystem;

namespace {
constexpr int k_days = 160;
const fs::path k_folder = "build/months";

fs::path Kept(int day) {
    return k_folder / fmt::format("{:03}", day);
}

/// On which day he first had what.
class Diary {
public:
    void Open(const fs::path& day) {
        m_days.clear();
        std::ifstream file(day / "diary");
        std::string what;
        for (int on = 0; file >> on && std::getline(file >> std::ws, what);) m_days[what] = on;
    }
    void Keep(const fs::path& day) const {
        std::ofstream file(day / "diary");
        for (const auto& [what, on] : m_days) file << on << " " << what << "\n";
    }
    void Note(const std::string& what) {
        if (m_days.emplace(what, day).second) m_news += "  " + what;
    }
    std::string News() { return std::exchange(m_news, ""); }
    /// Beside the plan; a quarter more or less is as planned.
    void Compare() const {
        for (const auto& [what, planned] : k_planned) {
            auto found = m_days.find(what);
            int on = found == m_days.end() ? 0 : found->second;
            bool isAsPlanned = std::abs(on - planned) <= std::max(planned / 4, 1);
            std::puts(fmt::format("{:22} planned {:3}, found {:>3}{}", what, planned,
                                  on ? std::to_string(on) : "-", isAsPlanned ? "" : "  NOT AS PLANNED")
                          .c_str());
        }
    }

    int day = 0;

private:
    static constexpr std::pair<const char*, int> k_planned[] = {
        {"camp star 10", 2},    {"camp star 25", 12},   {"camp star 40", 22},   {"camp star 62", 31},
        {"camp star 95", 52},   {"camp star 130", 78},  {"camp star 148", 92},  {"camp star 176", 113},
        {"camp star 201", 159}, {"power 100", 7},       {"power 350", 22},      {"power 600", 36},
        {"power 850", 47},      {"power 1300", 67},     {"power 2200", 100},
    };
    std::map<std::string, int> m_days;
    std::string m_news;
};

class Resident : public Player {
public:
    static Diary& TheDiary() {
        static Diary diary;
        return diary;
    }

    Task<> PlayADay() {
        int day = TheDiary().day;
        frameclock::SetUtcStart(DateTime(2024, 1, 1, 18).AddDays(day - 1).Ticks());  // a Monday
        m_pace = 10;
        Screen::Close();  // drawing takes longer than all else
        co_await DoLines("until scene Scene__Login 20\nwait 1\ntap Play");
        while (!Game::InLevelOrHome() && Game::S().GameState != GameStateID::WorldMap) co_await NextFrame();
        if (Game::InLevelOrHome()) Game::Request_LoadWorldMap();  // he got stuck there
        co_await DoLines("until scene Scene_WorldMap 20\nwait 2");
        if (day == 1)
            for (const char* level : {"Level_Start_1", "Level_Start_2", "Level_Start_3", "Level_Start_4"})
                co_await Win(level);
        co_await StayInCamp(8);
        if (day % 30 == 1) co_await TakeGifts();
        co_await DoLines("buy Gold_6_A\nwait 3");
        co_await ClearView();
        for (double end = Minute() + 4; Minute() < end && !NextLevel().empty();) co_await Win(NextLevel());
        if (day > 1 && co_await PlayEvent(8)) co_await LeaveEvent();
        co_await StayInCamp(8);
    }

private:
    Task<> StayInCamp(double minutes) {
        co_await Enter("Level_Home");
        co_await DoLines("wait 3");
        for (double end = Minute() + minutes; Minute() < end;) {
            if (ZoDailyChestsManager::IsDailyChestUnlocked()) Tap("DailyChest_Plinth");
            co_await ClearView();
            co_await HelpZozi();
            co_await ClearView();
            co_await SeeToCamp();
            TakeNextGoals();
            co_await BuyTimedChests();
            co_await Shop();
            co_await OpenThings();
            co_await MergeThings();
            co_await ClearView();
            co_await DoLines("autoplay 60");
            co_await PlayOn(60);
        }
        Look();
        co_await ClearView();
        co_await DoLines("tap ToWorldMap\nuntil scene Scene_WorldMap 20\nwait 2");
    }
    static LevelGoals& Goals() { return Game::S().CurrentLevel->Data.Goals(); }
    static void TakeNextGoals() {
        Goals().TryUpdateActiveGoalSetIfChainsExist();
        GoalManager::RefreshActiveGoals();
        InLevel_UIEventHandler::ShowGoals();
    }

    /// Chests, nests, ripe wonders: all that a tap makes give something.
    Task<> OpenThings() {
        for (const Ref<DrawnObject>& thing : List(DrawnObject::GetAllDrawnObjects()).Items()) {
            if (!IsThere(thing) || !thing->Definition->TapBehavior || thing->Dead()) continue;
            if (thing->Definition->TapBehavior->CreateOnTap.empty() || thing->OnTapRequiresPayment()) continue;
            if (Board::Instance()->EmptyLivingCells.Count() < 8) break;
            if (thing->HasTapsAvailable()) thing->ConfirmedTap();
        }
        co_await DoLines("wait 2");
    }
    /// Five at a time, or three of what a goal asks for and of what dragons hatch from. A merge takes a player some
    /// seconds.
    Task<> MergeThings() {
        constexpr int k_most = 20;
        for (int merges = 0; merges < k_most; ++merges) {
            List<Ref<DrawnObject>> chosen;
            int best = 0;
            for (auto& [kind, all] : Alike()) {
                bool isDragon = kind->IsAMonsterDef() || kind->HasCategory(CategoryID::Eggs);
                bool isWanted = IsWanted(*kind);
                if (kind->HasCategory(CategoryID::TreasureChests) ||
                    (kind->HasCategory(CategoryID::MonsterHouse) && !isWanted) ||
                    all.Count() < (isDragon || isWanted ? 3 : 5))
                    continue;
                int worth = isWanted ? 2000 : isDragon ? 1000 : all.Count();
                if (worth > best) chosen = all;
                best = std::max(best, worth);
            }
            if (chosen.IsEmpty()) break;
            Merge(chosen);
            double end = Time::FrameClock() + 4;
            frameclock::SetFixedStep(1.0 / m_pace);
            while (Time::FrameClock() < end) co_await NextFrame();
            frameclock::SetFixedStep(1 / 60.0);
        }
    }
    /// Merges of it lead to what a goal asks for.
    static bool IsWanted(const MatchObjectDefinition& kind) {
        const MatchObjectDefinition* each = &kind;
        for (int tier = 0; tier < 7 && each && each->MatchRecipe; ++tier) {
            const std::string& next = each->MatchRecipe->m_defaultOutput.m_outputPrefabName;
            for (const Shared<Goal>& goal : Goals().ActiveStarGoals)
                if (!goal->Complete() && goal->Data.ObjectTargetPrefabName == next) return true;
            each = MatchObjectDefinition::Find(next).Get();
        }
        return false;
    }

    /// Homes and eggs, and nests while enough gems are left for the next chest that falls.
    Task<> Shop() {
        if (Currencies::GetCurrencyAmount(CurrencyID::Stone) >= 100) {
            for (const char* button : {"Ways/Shop", "Frame/Homes", "\"Acorn Nook\""}) co_await Press(button);
            co_await ReadTips();
            co_await DoLines("key escape");
        }
        while (BuyOneOf(ShopButtonID::EggShop)) co_await DoLines("wait 1");
        while (Currencies::GetCurrencyAmount(CurrencyID::Premium) > 450 && BuyOneOf(ShopButtonID::NestShop))
            co_await DoLines("wait 1");
    }
    /// Of the breed that a goal asks for, or else of the one that he has least of.
    static bool BuyOneOf(ShopButtonID tab) {
        auto need = [](const ShopRow& row) {
            std::string breed = row.PrefabName.substr(0, row.PrefabName.rfind('_') + 1);
            for (const Shared<Goal>& goal : Goals().ActiveStarGoals)
                if (!goal->Complete() && goal->Data.ObjectTargetPrefabName.starts_with(breed)) return -1;
            int power = 0;
            for (const Ref<Monster>& dragon : Monster::S().Monsters)
                if (dragon && dragon->Definition->PrefabName.starts_with(breed))
                    power += dragon->Definition->DragonPower;
            return power;
        };
        Ptr<const ShopMenu_ItemDefinition> chosen;
        for (const auto& row : Component_NGUI_ShopMenu::GetCandidateShopItemDefinitions(tab)) {
            if (row->ReadyToUnlock()) ShopSaveManager::NewUnlockActivated(row->SaveID);
            if (row->CanShowInShop() && row->Unlocked() && (!chosen || need(*row) < need(*chosen)))
                chosen = row;
        }
        if (!chosen) return false;
        int cost = chosen->GetCurrentCost();
        if (!Currencies::CanAfford(chosen->CurrencyType, cost) ||
            !DrawnObject::CreateInFreeCell(chosen->PrefabName, {.reason = CreateReason::BuyFromShop}))
            return false;
        chosen->Purchased();
        Currencies::Charge(chosen->CurrencyType, cost, EnumEconSpendType::BUY_ITEM,
                           {.definition = chosen->ObjectDef});
        return true;
    }
    /// Those that fall from the sky hold more than gems can buy elsewhere.
    Task<> BuyTimedChests() {
        for (const Ref<DrawnObject>& chest : List(DrawnObject::GetAllDrawnObjects()).Items()) {
            if (!IsThere(chest) || !chest->Definition->PrefabName.starts_with("TimedBundleChest_")) continue;
            const std::string name = chest->Definition->PrefabName;
            auto bundle = ZoServices::GetBundleService().GetBundle(name);
            if (!bundle || !Currencies::CanAfford(CurrencyID::Premium, bundle->GemCost)) continue;
            chest->ConfirmedTap();
            co_await DoLines("wait 1");
            if (Console::Get("popup") == "none") continue;
            co_await DoLines("tap Buy\nwait 2");
            TheDiary().Note("bought " + name);
            if (chest) chest->ConfirmedTap();
            co_await DoLines("wait 3");
        }
    }

    static void Look() {
        Diary& diary = TheDiary();
        int stars = Goals().GoalsCompleteInAllChains(), power = DrawnObject::Here().TotalDragonPower;
        for (int each : {10, 15, 25, 40, 62, 95, 130, 148, 176, 201})
            if (stars >= each) diary.Note(fmt::format("camp star {}", each));
        for (int each : {25, 45, 60, 100, 160, 230, 350, 600, 850, 1300, 2200})
            if (power >= each) diary.Note(fmt::format("power {}", each));
        std::set<FogGroupID> fog;
        for (const auto& [group, area] : Board::Instance()->m_fogMap.FogAreas)
            if (area && !area->IsClearing()) fog.insert(group);
        for (const auto& [group, goal] : Goals().FogGoals)
            if (!fog.contains(group)) diary.Note("land " + EnumText(group));
        for (const auto& [name, kind] : MatchObjectDefinition::S().Definitions)
            if (kind->m_discoveryState != DiscoveryItemStateID::Undiscovered) diary.Note(name);
        for (const auto& [tag, rows] : Component_NGUI_ShopMenu::MenuItemDefinitionsPerTag())
            for (const auto& row : rows)
                if (row->StarsToUnlock > 0 && !row->Locked()) diary.Note("shop " + row->SaveID);
        for (const auto& [level, known] : NecessaryLevelData::S().NecessaryLevelDataDictionary)
            if (known.EverCompleted()) diary.Note("won " + level);
        std::string goals;
        for (GoalChainID chain : {GoalChainID::A, GoalChainID::B, GoalChainID::C})
            for (const Shared<Goal>& goal : Goals().GetGoalChain(chain))
                if (!goal->Complete()) {
                    goals += fmt::format("{} {}  ", goal->Data.GoalID, goal->CountLabelText());
                    break;
                }
        s_state = fmt::format("power {:4}, stars {:3} + {:3}, coins {:4}, stone {:4}, gems {:4}, cells free {:3}, "
                              "dead {}, things {:3}, dragons {:3}, next {}",
                              power, LevelDataManager::S().TotalLevelStarsEarned, stars,
                              Currencies::GetCurrencyAmount(CurrencyID::Emblems),
                              Currencies::GetCurrencyAmount(CurrencyID::Stone),
                              Currencies::GetCurrencyAmount(CurrencyID::Premium),
                              Board::Instance()->EmptyLivingCells.Count(), *Console::Get("dead cells"),
                              DrawnObject::GetAllDrawnObjects().Count(), Monster::NumMonsters(), goals);
    }

public:
    static inline std::string s_state;  // of his camp, when he left it
};

void PlayMonths(benchmark::State& state) {
    const PlayersFolder data;
    fs::create_directories(k_folder);
    Diary& diary = Resident::TheDiary();
    for (auto _ : state) {
        for (diary.day = 1; fs::exists(Kept(diary.day) / "diary"); ++diary.day) {
        }
        if (diary.day > 1) {
            diary.Open(Kept(diary.day - 1));
            fs::copy(Kept(diary.day - 1), data.path, fs::copy_options::recursive);
        }
        for (int stuck = 0; diary.day <= k_days && stuck < 3; ++diary.day) {
            double began = ProcessorMilliseconds();
            bool isWell = Visit(&Resident::PlayADay, data.path, diary.day);
            std::puts(fmt::format("day {:3}, {:4.1f} s{}: {}\n   {}", diary.day,
                                  (ProcessorMilliseconds() - began) / 1000, isWell ? "" : ", STUCK",
                                  Resident::s_state, diary.News())
                          .c_str());
            std::fflush(stdout);
            stuck = isWell ? 0 : stuck + 1;
            fs::copy(data.path, Kept(diary.day), fs::copy_options::recursive);
            diary.Keep(Kept(diary.day));
        }
        diary.Compare();
    }
}
BENCHMARK(PlayMonths)->Iterations(1)->Unit(benchmark::kSecond);
}  // namespace
