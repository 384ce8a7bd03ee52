// 160 days with half an hour each evening, for a player who makes simple choices: on which day they reach
// what, and what they never find. As this takes long, each evening's saves are kept in build/months/, and the
// next run continues after the last one. To continue from another day, delete the later ones.
#include <map>
#include <set>

#include "bench/main/Player.h"
#include "commerce/IBundleService.h"
#include "core/services/ZoServices.h"
#include "creatures/VadivevoMonument.h"
#include "engine/core/MainThread.h"
#include "engine/drawing/Screen.h"
#include "engine/text/DateTime.h"
#include "features/steam/SteamGift.h"
#include "level/GameActionHandler.h"
#include "level/GoalManager.h"
#include "level/LevelDataManager.h"
#include "loot/DailyChests.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/MatchRecipe.h"
#include "services/AnalyticsTypes.h"
#include "shop/ShopMenu.h"
#include "shop/ShopSaveManager.h"
#include "ui/InLevel_UIEventHandler.h"

namespace fs = std::filesystem;

namespace {
constexpr int k_days = 160;
const fs::path k_folder = "build/months";

fs::path Kept(int day) {
    return k_folder / fmt::format("{:03}", day);
}

/// On which day the player first had something.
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
    bool Knows(const std::string& what) const { return m_days.contains(what); }
    int DaysSince(const std::string& what) const { return day - m_days.at(what); }
    std::string News() { return std::exchange(m_news, ""); }
    /// Things, breeds, lands and goods that the player had never seen before.
    void TellWeeksWithoutNews() const {
        std::set<int> weeks;
        for (const auto& [what, on] : m_days)
            if (std::ranges::none_of(k_noNews, [&](const char* start) { return what.starts_with(start); }))
                weeks.insert((on - 1) / 7);
        std::string empty;
        for (int week = 0; week < day / 7; ++week)
            if (!weeks.contains(week)) empty += fmt::format(" {}", week + 1);
        std::puts(("weeks without anything new:" + (empty.empty() ? " none" : empty)).c_str());
    }
    /// Compares them with the plan, allowing a quarter more or less.
    void Compare() const {
        for (const auto& [what, planned] : k_planned) {
            auto found = m_days.find(what);
            int on = found == m_days.end() ? 0 : found->second;
            int mayDiffer = std::max(planned / 4, 1);
            bool isAsPlanned = on ? std::abs(on - planned) <= mayDiffer : day < planned + mayDiffer;
            std::puts(fmt::format("{:22} planned {:3}, found {:>3}{}", what, planned,
                                  on ? std::to_string(on) : "-", isAsPlanned ? "" : "  NOT AS PLANNED")
                          .c_str());
        }
    }

    int day = 0;

private:
    static constexpr const char* k_noNews[] = {"began ",  "skipped ", "camp star ",
                                               "bought ", "lost ",    "never "};
    static constexpr std::pair<const char*, int> k_planned[] = {
        {"camp star 10", 2},    {"camp star 25", 12},  {"camp star 40", 22},  {"camp star 62", 31},
        {"camp star 95", 52},   {"camp star 130", 78}, {"camp star 148", 92}, {"camp star 176", 113},
        {"camp star 201", 159}, {"land R", 22},        {"land Q", 36},        {"land S", 47},
        {"land T", 67},         {"land U", 100},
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
        s_isDayOver = false;
        frameclock::SetUtcStart(DateTime(2024, 1, 1, 18).AddDays(day - 1).Ticks());  // a Monday
        m_pace = 10;
        Screen::Close();  // drawing would take most of the time
        co_await DoLines("until scene Scene__Login 20\nwait 1\ntap Play");
        while (!Game::InLevelOrHome() && Game::S().GameState != GameStateID::WorldMap) co_await NextFrame();
        if (Game::InLevelOrHome()) Game::Request_LoadWorldMap();  // the player got stuck there
        co_await DoLines("until scene Scene_WorldMap 20\nwait 2");
        GameActionHandler::S().OnAction.Add({this, [](GameActionTypeID action, Ref<DrawnObject> thing, int) {
                                                 if (action == GameActionTypeID::Create)
                                                     TheDiary().Note(thing->Definition->PrefabName);
                                             }});
        if (day == 1)
            for (const char* level : {"Level_Start_1", "Level_Start_2", "Level_Start_3", "Level_Start_4"})
                co_await Win(level);
        co_await StayInCamp(8);
        if (day % 30 == 1) co_await TakeGifts();
        co_await DoLines("buy Gold_6_A\nwait 3");
        co_await ClearView();
        for (double end = Minute() + 4; Minute() < end && !LevelToPlay().empty();)
            co_await Win(LevelToPlay());
        if (day > 1 && co_await PlayEvent(8)) {
            EndPlay();
            Game::Request_LoadWorldMap();
            co_await DoLines("until scene Scene_WorldMap 20\nwait 2");
            co_await ClearView();
        }
        co_await StayInCamp(8);
        s_isDayOver = true;
    }

private:
    /// The next level, or the one on the main path with the most stars left.
    static std::string LevelToPlay() {
        std::string chosen = NextLevel();
        int most = 0;
        for (const char* region : {"Level_Start_", "Level_Grasslands_", "Level_Outskirts_"})
            for (int i = 1; i <= 4 && NextLevel().empty(); ++i) {
                const auto& level = NecessaryLevelData::Of(region + std::to_string(i));
                int left = level.MaxStars - level.Stats.m_maxStarsAchieved;
                if (left > most) chosen = level.LevelID;
                most = std::max(most, left);
            }
        return chosen;
    }

    Task<> StayInCamp(double minutes) {
        co_await Enter("Level_Home");
        co_await DoLines("wait 3");
        MakeRoom();
        for (double end = Minute() + minutes; Minute() < end;) {
            if (ZoDailyChestsManager::IsDailyChestUnlocked()) Tap("DailyChest_Plinth");
            co_await ClearView();
            co_await HelpZozi();
            co_await ClearView();
            co_await SeeToCamp();
            TakeNextGoals();
            co_await BuyTimedChests();
            co_await Shop();
            for (const char* kind : {"Tombola", "Chart_1", "Chart_2"})
                if (Count(kind) > 0) Tap(kind);
            co_await ClearView();
            if (Count("Steam_Gift") > 0) co_await OpenSteamGift();
            co_await OpenThings();
            co_await MergeThings();
            co_await ClearView();
            co_await DoLines("autoplay 60");
            background::SetInOrder(false);
            co_await PlayOn(60);
            background::SetInOrder(true);
            co_await DoLines("autoplay 0");  // popups may have interrupted it
        }
        co_await BuyTimedChests();
        co_await WorkOnMonument();
        EndPlay();
        co_await VisitIslet();
        Look();
        co_await ClearView();
        // If a popup closed by itself, the back key may have left the camp already.
        if (Game::InLevelOrHome()) co_await DoLines("tap ToWorldMap");
        co_await DoLines("until scene Scene_WorldMap 20\nwait 2");
    }
    /// It brings one boat, then the other, and then a chest.
    Task<> OpenSteamGift() {
        Tap("Steam_Gift");
        std::string choice = !SteamFeature::IsGiven(SteamFeature::EggStorage)   ? "Eggs"
                             : !SteamFeature::IsGiven(SteamFeature::OrbMachine) ? "Bubbles"
                                                                                : "Take";
        co_await DoLines("until popup ModalDialog_UnlockChoice 5\nwait 1\ntap " + choice +
                         "\nwait 1\ntap Yes\nwait 3");
        co_await ClearView();
    }
    static int Count(const char* kind) {
        return DrawnObject::GetObjectCountOfType(MatchObjectDefinition::Find(kind));
    }
    /// The player can spare gems for it. Each islet is won only once.
    Task<> VisitIslet() {
        int islet = 1;
        while (islet <= 3 && NecessaryLevelData::Of(fmt::format("Level_Islet_{}", islet)).EverCompleted())
            ++islet;
        if (islet > 3 || Count("Signpost") == 0 || Currencies::GetCurrencyAmount(CurrencyID::Energy) < 2)
            co_return;
        co_await ClearView();
        Tap("Signpost");
        const std::string choose =
            fmt::format("until popup EventLevelList 5\nwait 1\ntap Cells/EventLevelButton:{}", islet);
        co_await DoLines(choose + "\nwait 1");
        if (Console::Get("popup") == "IndexUnlock") co_await DoLines("tap Gems\nwait 1\ntap Yes\n" + choose);
        co_await DoLines(fmt::format(
            "until popup LevelInfoContainer 3\nwait 1\ntap Play\nuntil level Level_Islet_{} 20", islet));
        Play();
        co_await DoLines("autoplay 900");
        co_await PlayOn(1000);
        EndPlay();
        if (Console::Get("autoplay") != "won") TheDiary().Note(fmt::format("lost islet {}", islet));
        for (int i = 0; i < 60 && !Game::InAHomeArea(); ++i) co_await LookOn();
        co_await DoLines("until level Level_Home 20\nwait 3");
        co_await ClearView();
    }
    static LevelGoals& Goals() { return Game::S().CurrentLevel->Data.Goals(); }
    static void TakeNextGoals() {
        Diary& diary = TheDiary();
        for (const Shared<Goal>& goal : Goals().ActiveStarGoals) {
            diary.Note("began " + goal->Data.GoalID);
            // After some days, the player pays to skip it.
            if (goal->Complete() || !goal->CanPayToSkip() ||
                diary.DaysSince("began " + goal->Data.GoalID) < 5 ||
                !Currencies::CanAfford(CurrencyID::Premium, goal->Data.SkipCost))
                continue;
            Currencies::Charge(CurrencyID::Premium, goal->Data.SkipCost, EnumEconSpendType::SKIP_GOAL, {});
            goal->Skip();
            diary.Note("skipped " + goal->Data.GoalID);
        }
        Goals().TryUpdateActiveGoalSetIfChainsExist();
        GoalManager::RefreshActiveGoals();
        InLevel_UIEventHandler::ShowGoals();
    }

    /// Lets workers run in the meantime, without waiting for them.
    static Task<> PassTime(double seconds) {
        background::SetInOrder(false);
        for (double end = Time::FrameClock() + seconds; Time::FrameClock() < end;) co_await NextFrame();
        background::SetInOrder(true);
    }
    /// When all land is alive, things that heal it only take up room.
    static bool IsUselessLife(const Ref<DrawnObject>& thing) {
        return Board::Instance()->DeadCells.IsEmpty() && thing->Definition->PrefabName.starts_with("Life_");
    }
    /// How many lie about of each kind, most first.
    static std::vector<std::pair<int, Ptr<MatchObjectDefinition>>> MostKinds() {
        Map<Ptr<MatchObjectDefinition>, int> counts;
        for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects().Items())
            if (IsThere(thing) && !thing->AsMonster() && thing->RequiresCellPlacement())
                ++counts.GetOrAdd(thing->Definition);
        std::vector<std::pair<int, Ptr<MatchObjectDefinition>>> kinds;
        for (auto& [kind, count] : counts) kinds.emplace_back(count, kind);
        std::ranges::stable_sort(kinds, std::greater(), [](const auto& each) { return each.first; });
        return kinds;
    }
    /// If there are too many of a kind at the start of a visit, sells a few.
    static void MakeRoom() {
        constexpr int k_tooMany = 20, k_few = 5;
        for (const auto& [count, kind] : MostKinds()) {
            if (count <= k_tooMany || kind->GetSellValue(false) <= 0) continue;
            int left = k_few;
            for (const Ref<DrawnObject>& thing : List(DrawnObject::Here().DrawnObjectLists[kind]).Items())
                if (IsThere(thing) && left-- > 0) thing->TrySell(true);
        }
    }
    /// Chests, nests, ripe wonders: everything that gives something when tapped.
    Task<> OpenThings() {
        for (const Ref<DrawnObject>& thing : List(DrawnObject::GetAllDrawnObjects()).Items()) {
            if (!IsThere(thing) || !thing->Definition->TapBehavior || thing->Dead() || IsUselessLife(thing))
                continue;
            if (thing->Definition->TapBehavior->CreateOnTap.empty() || thing->OnTapRequiresPayment())
                continue;
            if (Board::Instance()->EmptyLivingCells.Count() < 8) break;
            if (thing->HasTapsAvailable()) thing->ConfirmedTap();
        }
        co_await DoLines("wait 2");
    }
    /// Five at a time, or three if a goal asks for them or dragons hatch from them. Each merge takes
    /// a player some seconds.
    Task<> MergeThings() {
        constexpr int k_most = 20;
        for (int merges = 0; merges < k_most; ++merges) {
            List<Ref<DrawnObject>> chosen;
            int best = 0;
            for (auto& [kind, all] : Alike()) {
                bool isDragon = kind->IsAMonsterDef() || kind->HasCategory(CategoryID::Eggs);
                bool isWanted = IsWanted(*kind);
                if (kind->HasCategory(CategoryID::TreasureChests) ||
                    (kind->HasCategory(CategoryID::MonsterHouse) && !isWanted && !HasManyHomes()) ||
                    all.Count() < (isDragon || isWanted ? 3 : 5))
                    continue;
                int worth = isWanted ? 2000 : isDragon ? 1000 : all.Count();
                if (worth > best) chosen = all;
                best = std::max(best, worth);
            }
            if (List<Ref<DrawnObject>> onDeadLand = FindMergeOnDeadLand(); !onDeadLand.IsEmpty())
                chosen = onDeadLand;
            if (chosen.IsEmpty()) break;
            Merge(chosen);
            co_await PassTime(4);
        }
    }
    /// Whether there are more than any goal asks for.
    static bool HasManyHomes() {
        const auto* homes = DrawnObject::Here().CategoryObjects.TryGetValue(CategoryID::MonsterHouse);
        return homes && homes->Count() > 10;
    }
    /// Returns one on dead land and two from elsewhere, if a goal asks for that.
    static List<Ref<DrawnObject>> FindMergeOnDeadLand() {
        if (std::ranges::none_of(Goals().ActiveStarGoals.Items(), [](const Shared<Goal>& goal) {
                return !goal->Complete() && goal->GoalType() == GameActionTypeID::HealDeadLandWithMatch;
            }))
            return {};
        auto alike = Alike();
        for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects().Items())
            if (IsThere(thing) && thing->Dead() && thing->Definition->MatchRecipe)
                if (const auto* others = alike.Find(thing->Definition); others && others->Count() >= 2)
                    return {thing, (*others)[0], (*others)[1]};
        return {};
    }
    /// Whether merging it leads to something that a goal asks for.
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

    /// Buys land and, when bricks or coins are full, storages; then homes, and monuments once another
    /// home is too expensive.
    Task<> Build() {
        using C = Currencies;
        co_await BuyLand();
        for (bool isBuilt = true; isBuilt && C::GetCurrencyAmount(CurrencyID::Stone) >= 100 &&
                                  Board::Instance()->EmptyLivingCells.Count() > 80;) {
            bool isFull = C::IsFull(CurrencyID::Stone);
            if (isFull && Count("Stone_Storage_1") < 3)
                isBuilt = co_await BuildOne("Stone_Storage_1");
            else if (C::IsFull(CurrencyID::Emblems) && Count("Coin_Storage_1") < 3)
                isBuilt = co_await BuildOne("Coin_Storage_1");
            else
                isBuilt = co_await BuildOne("MonsterHouse_1") || co_await BuildOne("Dragon_Monument_1");
        }
    }
    Task<> BuyLand() {
        for (const auto& [group, area] : Board::Instance()->m_fogMap.FogAreas) {
            Shared<Goal> goal = area ? area->FogGoal() : nullptr;
            if (!goal || goal->GoalType() != GameActionTypeID::DragonPowerPlus || !goal->Complete() ||
                goal->PlusCompleted || area->IsClearing() ||
                !Currencies::CanAfford(CurrencyID::Stone, goal->Data.ResourceCost))
                continue;
            co_await ClearView();
            area->Tapped();
            co_return co_await DoLines(
                "until popup ModalDialogHomeMap 3\nwait 0.5\ntap Resource\nwait 0.8\ntap Yes\nwait 12");
        }
    }
    /// False if it is too expensive.
    Task<bool> BuildOne(std::string kind) {
        int stone = Currencies::GetCurrencyAmount(CurrencyID::Stone);
        for (const std::string& button :
             {std::string("Ways/Shop"), std::string("Frame/Homes"), "Obj/Name/" + kind})
            co_await Press(button);
        co_await ReadTips();
        co_await DoLines("key escape");
        co_return Currencies::GetCurrencyAmount(CurrencyID::Stone) < stone;
    }
    /// All dragons work on it before the player leaves, and sleep until the next visit.
    Task<> WorkOnMonument() {
        for (const Ref<DrawnObject>& thing : List(DrawnObject::GetAllDrawnObjects()).Items())
            if (auto monument = IsThere(thing) ? thing->GetComponent<VadivevoMonument>() : nullptr;
                monument && thing->Definition->PrefabName != "Dragon_Monument_5") {
                monument->Event_SendConfirmed();
                co_return co_await DoLines("wait 60");
            }
    }
    /// Buys homes and eggs, and nests as long as enough gems are left for the next chest from the sky.
    Task<> Shop() {
        co_await Build();
        while (BuyOneOf(ShopButtonID::EggShop)) co_await DoLines("wait 1");
        while (Currencies::GetCurrencyAmount(CurrencyID::Premium) > 450 && BuyOneOf(ShopButtonID::NestShop))
            co_await DoLines("wait 1");
    }
    /// Buys the breed that a goal asks for, or otherwise the one that the player has least of.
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
    /// Chests that fall from the sky contain more than gems can buy elsewhere.
    Task<> BuyTimedChests() {
        for (const Ref<DrawnObject>& chest : List(DrawnObject::GetAllDrawnObjects()).Items()) {
            if (!IsThere(chest) || !chest->Definition->PrefabName.starts_with("TimedBundleChest_")) continue;
            const std::string name = chest->Definition->PrefabName;
            auto bundle = ZoServices::GetBundleService().GetBundle(name);
            if (!bundle || !Currencies::CanAfford(CurrencyID::Premium, bundle->GemCost)) continue;
            chest->ConfirmedTap();
            co_await DoLines("wait 1");
            if (Console::Get("popup") != "ModalTimedBundle") continue;
            co_await DoLines("tap Buy\nwait 2");
            TheDiary().Note("bought " + name);
            if (chest) chest->ConfirmedTap();
            co_await DoLines("wait 3");
        }
    }

    /// Notes what is new since the last evening, and the camp's current state.
    static void Look() {
        Diary& diary = TheDiary();
        int stars = Goals().GoalsCompleteInAllChains(), power = DrawnObject::Here().TotalDragonPower;
        for (int each : {10, 15, 25, 40, 62, 95, 130, 148, 176, 201})
            if (stars >= each) diary.Note(fmt::format("camp star {}", each));
        NoteLand();
        for (const auto& [count, kind] : MostKinds()) diary.Note(kind->PrefabName);  // new land brings things
        for (const auto& [name, kind] : MatchObjectDefinition::S().Definitions)
            if (diary.day == k_days && kind->Saves && kind->Rarity && !diary.Knows(name))
                diary.Note("never had: " + std::string(name));
        for (const auto& [tag, rows] : Component_NGUI_ShopMenu::MenuItemDefinitionsPerTag())
            for (const auto& row : rows)
                if (row->StarsToUnlock > 0 && !row->Locked()) diary.Note("shop " + row->SaveID);
        for (const auto& [level, known] : NecessaryLevelData::S().NecessaryLevelDataDictionary)
            if (known.EverCompleted()) diary.Note("won " + level);

        s_state = fmt::format(
            "power {:4}, stars {:2} + {:3}, coins {:4}, stone {:4}, gems {:4}, cells free "
            "{:3}, dead {}, things {:3}, dragons {:3}, next",
            power, LevelDataManager::S().TotalLevelStarsEarned, stars,
            Currencies::GetCurrencyAmount(CurrencyID::Emblems),
            Currencies::GetCurrencyAmount(CurrencyID::Stone),
            Currencies::GetCurrencyAmount(CurrencyID::Premium), Board::Instance()->EmptyLivingCells.Count(),
            *Console::Get("dead cells"), DrawnObject::GetAllDrawnObjects().Count(), Monster::NumMonsters());
        for (const Shared<Goal>& goal : Goals().ActiveStarGoals)
            if (!goal->Complete())
                s_state += fmt::format("  {} {}", goal->Data.GoalID, goal->CountLabelText());
        LookAtLand();
    }
    /// Counts what nobody has picked up, and the room that is left.
    static void LookAtLand() {
        auto lying = [](const char* call) {
            return std::ranges::count_if(
                DrawnObject::GetAllDrawnObjects().Items(), [=](const Ref<DrawnObject>& thing) {
                    return IsThere(thing) && thing->Definition->TapBehavior &&
                           thing->Definition->TapBehavior->Event_CustomTapFunction == call;
                });
        };
        int land = Board::Instance()->LivingCells.Count(),
            free = Board::Instance()->EmptyLivingCells.Count() * 100 / std::max(land, 1);
        s_state += fmt::format(
            "\n   lying about: {} coins, {} gems, {} chalices, {} bricks; {} % of the land "
            "free{}\n   most of:",
            lying("CustomCall_EmblemTapped"), lying("CustomCall_PremiumTapped"),
            lying("CustomCall_EnergyTapped"), lying("CustomCall_StoneTapped"), free,
            free < 33 ? "  TOO LITTLE" : "");
        auto kinds = MostKinds();
        for (size_t i = 0; i < std::min<size_t>(kinds.size(), 5); ++i)
            s_state += fmt::format(" {} {}{}", kinds[i].first, kinds[i].second->PrefabName,
                                   kinds[i].first > 40 ? "  TOO MANY" : "");
    }
    /// Some fog only appears when its time has come.
    static void NoteLand() {
        Diary& diary = TheDiary();
        for (const auto& [group, goal] : Goals().FogGoals) {
            const auto* area = Board::Instance()->m_fogMap.FogAreas.TryGetValue(group);
            const std::string name = EnumText(group);
            if (area && *area && !(*area)->IsClearing())
                diary.Note("fog " + name);
            else if (diary.Knows("fog " + name))
                diary.Note("land " + name);
        }
    }

public:
    static inline std::string s_state;  // the camp when the player left it
    static inline bool s_isDayOver = false;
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
            if (isWell && !Resident::s_isDayOver) return;  // somebody asked the program to end
            std::puts(fmt::format("day {:3}, {:4.1f} s{}: {}\n   {}", diary.day,
                                  (ProcessorMilliseconds() - began) / 1000, isWell ? "" : ", STUCK",
                                  Resident::s_state, diary.News())
                          .c_str());
            std::fflush(stdout);
            stuck = isWell ? 0 : stuck + 1;
            fs::remove_all(Kept(diary.day));
            fs::copy(data.path, Kept(diary.day), fs::copy_options::recursive);
            diary.Keep(Kept(diary.day));
        }
        diary.Compare();
        diary.TellWeeksWithoutNews();
    }
}
BENCHMARK(PlayMonths)->Iterations(1)->Unit(benchmark::kSecond);
}  // namespace
