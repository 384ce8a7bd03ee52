#include "tests/game/pairs/SmallBoard.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/grid/MapFile.h"
#include "core/app/DEBUG.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/Enum.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/input/Input.h"
#include "engine/platform/App.h"
#include "engine/platform/NativeSdk.h"
#include "engine/script/Console.h"
#include "engine/script/ScriptLine.h"
#include "engine/text/DateTime.h"
#include "engine/text/Numbers.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "fx/Flasher.h"
#include "level/AlarmClocks.h"
#include "level/ConfigMgr.h"
#include "level/GameActionHandler.h"
#include "level/GoalManager.h"
#include "loot/Currencies.h"
#include "loot/LootTable.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/infobar/InfoBarTool.h"
#include "objects/merge/BoardCheck.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/LockCheck.h"
#include "objects/merge/LookCheck.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/MatchRecipe.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "save/records/ObjectRecords.h"
#include "tests/PressPlay.h"

namespace {
constexpr const char* k_firstDragon = "Dragon_Rock_3_Root";
constexpr int k_restful = 10;  // frames per second while nothing happens

struct Watched {
    std::string kind;
    uint64_t lastBefore = 0;
    Vector2 place;  // in the last frame
};

/// A corner of the camp, with nothing on it. The level has the same land.
void MakeSmallLand(const std::string& levelId) {
    namespace fs = std::filesystem;
    std::string folder = Files::Join(Places::Data(), "small");
    Files::MakeFolder(folder + "/Levels");
    for (const auto& file : fs::directory_iterator("build/package/Levels")) {
        std::string name = file.path().filename();
        if (!name.starts_with("Level_Home.") && !name.starts_with("Level_Home -")) continue;
        MapFile map = MapFile::Read(*Files::TryRead(file.path()));
        for (MapFile::Layer& layer : map.layers)
            for (int i = 0; i < int(layer.gids.size()); ++i) {
                int x = i % layer.width, y = i / layer.width;
                bool isLand = name == "Level_Home.bytes" && layer.name == "Ground" && x >= 3 && x < 11 &&
                              y >= 21 && y < 28;
                if (!isLand) layer.gids[size_t(i)] = 0;
            }
        Files::Write(folder + "/Levels/" + name, map.ToBytes());
        if (name == "Level_Home.bytes") Files::Write(folder + "/Levels/" + levelId + ".bytes", map.ToBytes());
    }
    Places::AddOverlay(folder);
}

Vector2 PlaceOfIt(const std::vector<std::string>&) {
    Ref<DrawnObject> it = SmallBoard::It(), met;
    if (!it) throw InvalidOperation("it is gone");
    if (it->AsBeing() && (it->Position2D() - Static<Watched>().place).Length() > 0.02f)
        throw InvalidOperation("it moves too fast");
    // Things that fly past cover only a part of it.
    for (Vector2 aside : {Vector2(0, 0), {0, -0.2f}, {0.2f, 0}, {-0.2f, 0}, {0, 0.2f}}) {
        Vector2 pixels = Camera::Main()->WorldToScreen(it->DrawnCenter() + Vector3(aside));
        met = Globals::GetObjectUnderScreenPoint(int(pixels.x), int(pixels.y));
        if (met == it) return pixels;
    }
    throw InvalidOperation(met ? "covered by " + met->ToString() : "it can't be touched");
}

/// How many of its chain's first thing it is made from.
int Worth(const MatchObjectDefinition& kind) {
    return int(std::pow(3, kind.ChainPosition - 1));
}
/// The extras from merges of five.
struct Bonus {
    std::map<std::string, int> byChain;
};
void CountBonus(GameActionTypeID action, Ref<DrawnObject> thing, int count) {
    if (action == GameActionTypeID::Match5Plus)
        Static<Bonus>().byChain[thing->Definition->m_locKey_Chain] += count * Worth(*thing->Definition);
}

bool IsPlayers(const DrawnObject& thing) {
    return thing.Definition && thing.ShouldSave() && thing.PrefabName != "DailyChest_Plinth" &&
           !thing.PrefabName.ends_with("_Ship");
}

/// Faults that the game itself reports.
void NoteError(void* context, LogLevel level, std::string_view text) {
    if (level != LogLevel::Error) return;
    // These are normal here, without sound and without an earlier sign-in.
    for (const char* usual : {"audio clip", "Token is null"})
        if (text.find(usual) != text.npos) return;
    static_cast<std::string*>(context)->append(text) += '\n';
}

void AddWords() {
    ScriptLine::AddPlace("it", 0, PlaceOfIt);
    // The player is away for some days, or the computer was asleep.
    Console::AddCommand("daysaway", [](const std::vector<std::string>&) {
        frameclock::SetUtcStart(DateTime::UtcNow().AddDays(4).Ticks() - int64_t(Time::FrameClock() * 1e7));
    });
    // Puts it on display.
    Console::AddCommand("display",
                        [](const std::vector<std::string>&) { SmallBoard::It()->SetInactivation(); });
    // Puts it into the egg storage.
    Console::AddCommand("store", [](const std::vector<std::string>&) {
        EggStorageMgr& storage = EggStorageMgr::GetInstance();
        storage.StorageData.HasShown = true;
        storage.StorageData.IsUnlocked = true;
        storage.QuickEnterDrawnObject(SmallBoard::It());
    });
    // finger X Y PHASE: a second finger, besides the script's own.
    Console::AddCommand("finger", [](const std::vector<std::string>& words) {
        constexpr int k_other = 2000;
        inject::Touch(k_other, {Parse<float>(words.at(0)), Parse<float>(words.at(1))},
                      *ParseEnum<TouchPhase>(words.at(2)));
    });
    // tool NAME: makes the strip offer this tool for the selected thing.
    Console::AddCommand("tool", [](const std::vector<std::string>& words) {
        const InfoBarTool* tool = InfoBarTool::Find(words.at(0));
        Ref<DrawnObject> it = SmallBoard::It();
        if (!it || !it->Selected() || !tool->isOffered(*it)) throw InvalidOperation("it isn't offered");
        tool->use(it);
    });
    // without TEMPLATE: removes all of its objects.
    Console::AddCommand("without", [](const std::vector<std::string>& words) {
        for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
            if (thing && thing->PrefabName == words.at(0))
                thing->DestroyDrawnObject(DeathReasonID::CheatUsed);
    });
}

/// Gifts, new things and merges are the same each time.
void DecideChance() {
    const_cast<LevelData*>(ConfigMgr::Instance()->GetLevels().Get("Level_Home"))->WindLoot = {};
    for (const char* table :
         {"Loot_Bush_2", "Loot_Bush_3", "Loot_Chest_2", "Loot_Firsts", "Loot_Life_Flower_4"})
        LootTable::GetLoot_CreateIfNecessary(table)->m_lootTable.Clear();
    MatchObjectDefinition::Find("Chest_Victory_T1")->TapBehavior->CreationCount_Range = {3, 3};
    for (auto& [name, kind] : MatchObjectDefinition::S().Definitions) kind->m_dupeChance = 0;
    for (auto& recipe : MatchRecipe::S().MatchRecipes) recipe.value->m_chanceOfAChanceDrop = 0;
}
}  // namespace

std::string SmallBoard::Play::Failure() const {
    try {
        if (task.IsDone()) task.Result();
        return "";
    } catch (const std::exception& error) {
        return error.what();
    }
}

SmallBoard::Play SmallBoard::Start(std::string lines) {
    std::ranges::replace(lines, ';', '\n');
    Play play{.script = Make<PlayScript>(lines, "out"), .task = {}};
    play.task = play.script->Play();
    return play;
}

std::string SmallBoard::PlayToEnd(const std::string& lines) {
    Play play = Start(lines);
    while (!play.IsDone()) Frame();
    return play.Failure();
}

SmallBoard::SmallBoard(std::string levelId)
    : m_levelId(std::move(levelId)), m_sink(AddLogSink(&NoteError, &m_errors)) {}
SmallBoard::~SmallBoard() {
    RemoveLogSink(m_sink);
}

void SmallBoard::Begin() {
    static bool isFirst = true;
    if (std::exchange(isFirst, false)) AddWords();
    Places::SetPackage("build/package");
    MakeSmallLand(m_levelId);
    Screen::Resize(1280, 720);
    m_loop = Make<MainLoop>(false);
    NativeSdk::Switch("ads", "ask");
    PressPlay();
    ConsoleCommands::UnlockUntil(3, 3);      // otherwise the strip's tools are still hidden
    DEBUG::S().Cheat_AllAutonomyOn = false;  // dragons only do what they are told
    DecideChance();
    GameActionHandler::S().OnAction.Add(&CountBonus);
    ComeAgain();
}

void SmallBoard::MeetFirstDragon() {
    Console::Run({"create", k_firstDragon});
    RunUntil([] { return *Console::Get("popup") == "ModalSetDragonName"; });
    Wait(1);
    PopupManager::HideCurrent();
    Wait(1);
}

void SmallBoard::ComeAgain() {
    RunUntil([] { return !Game::S().IsChangingScenes; });
    Ref<CameraManager> before = CameraManager::Instance();
    Game::LoadLevel(m_levelId);
    if (!RunUntil([&] { return !before && Game::InLevelOrHome() && !Game::S().IsChangingScenes; }))
        throw InvalidOperation("the level doesn't open any more:\n" + m_errors);
    if (m_levelId != "Level_Home") Console::Run({"DisableGoalProgress"});  // otherwise it is won
    Wait(1);
}

void SmallBoard::GoBack() {
    PlayToEnd("key escape");
    ComeAgain();
}
void SmallBoard::Win() {
    PlayToEnd("Win;wait 16;tap 640 400");
    RunUntil([] { return Game::S().GameState == GameStateID::WorldMap; });
    GoalManager::ResetProgressAllowedLock();
    ComeAgain();
}

/// With other data, or with the current data.
void SmallBoard::BeginAnew(const std::string& otherData) {
    std::string data = Places::Data();
    Watched watched = Static<Watched>();
    Bonus bonus = Static<Bonus>();
    ResetEngine();
    m_errors.clear();  // errors of things that were interrupted
    if (!otherData.empty()) {
        Files::Delete(data);
        std::filesystem::rename(otherData, data);
    }
    Static<Watched>() = watched;
    Static<Bonus>() = bonus;
    Places::SetData(data);
    background::SetInOrder(true);
    frameclock::SetFixedStep(1 / 60.0);
    Begin();
}
void SmallBoard::Reopen() {
    App::Quit();
    m_loop->Run();
    BeginAnew({});
}
void SmallBoard::ReopenAfterPowerCut() {
    Game::SaveCurrentSceneAndPlayerData(false).Forget();
    background::WaitForResults();
    std::string copy = Places::Data() + "-copy";
    std::filesystem::copy(Places::Data(), copy, std::filesystem::copy_options::recursive);
    BeginAnew(copy);
}

void SmallBoard::Clear() {
    for (; PopupManager::GetCurrentTransition(); Wait(1, k_restful)) PopupManager::HideCurrent();
    while (Board::Instance()->GetCell(6, 4)->TryInfiniteHeal()) Wait(1, k_restful);
    Console::Run({"WakeAll"});
    // A dragon and a toy, out of the way: the game mistakes a save without any for a damaged one.
    bool hasDragon, hasToy;
    for (bool isFirst : {true, false}) {  // anyone who was working in a field comes out of it
        hasDragon = hasToy = false;
        for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects()) {
            if (!thing || !(IsPlayers(*thing) || thing->AsEnemy() || thing->IsDying())) continue;
            if (thing->PrefabName == k_firstDragon && !std::exchange(hasDragon, true)) {
                thing->AsMonster()->m_workCapacityLeft = 0;
                thing->SetRootPosition(Board::MapGridToWorld(2, 12));
            } else if (thing->PrefabName != "Toy_1" || std::exchange(hasToy, true)) {
                thing->DestroyDrawnObject(DeathReasonID::CheatUsed);
            }
        }
        if (isFirst) Frame();
    }
    EggStorageMgr::GetInstance().StorageData.Reset();
    LogCapture();  // repeated messages are logged again
    ZoAlarmClockManager::S().purchasedAlarmIds.clear();
    if (!hasToy) Console::Run({"create", "Toy_1", "10", "2"});
    for (auto [currency, amount] :
         {std::pair(CurrencyID::Premium, 200), {CurrencyID::Emblems, 300}, {CurrencyID::Stone, 100}})
        Currencies::SetCurrencyAmount(currency, amount);
    Static<Bonus>() = {};
    Console::Run({"look", "7", "5", "5"});
    Frame();
    Frame();
    TakeFaults();
}

void SmallBoard::Watch(const std::string& kind) {
    Static<Watched>() = {kind, DrawnObject::S().s_guidCounter};
}
Ref<DrawnObject> SmallBoard::It() {
    Ref<DrawnObject> last;
    if (Static<Watched>().kind.empty()) return last;
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(Static<Watched>().kind);
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects()) {
        Ptr<MatchObjectDefinition> its = thing ? thing->Definition : nullptr;
        bool isKind = its == kind || (its && kind->HasChain && its->m_locKey_Chain == kind->m_locKey_Chain &&
                                      its->ChainPosition == kind->ChainPosition + 1);
        if (isKind && thing->Guid() >= std::max(Static<Watched>().lastBefore, last ? last->Guid() : 0))
            last = thing;
    }
    return last;
}

/// Everything by which a player could recognise it, except its place.
static std::string LookOfIt() {
    Ref<DrawnObject> it = SmallBoard::It();
    if (!it) return "gone";
    return fmt::format("{} {} {} {} {} {} {} {} {}", it->ToString(), EnumText(it->State()), it->Selected(),
                       it->InLockMode(), it->IsOrnament(), it->OnAnyDeadCell(), it->Users().Count(),
                       Flasher::IsFlashing(it->m_root), *Console::Get("popup"));
}

void SmallBoard::Frame() {
    if (Ref<DrawnObject> it = It()) Static<Watched>().place = it->Position2D();
    RunFrame();
    ++frame;
    if (std::string look = LookOfIt(); std::exchange(m_look, look) != look) turns.push_back(frame);
    if (Game::S().GameState == GameStateID::InLevel) Note(BoardFaults());
    Note(LocksLeftOn());
}
void SmallBoard::Wait(float seconds, int framesASecond) {
    frameclock::SetFixedStep(1.0 / framesASecond);
    for (double end = Time::FrameClock() + seconds; Time::FrameClock() < end;) Frame();
    frameclock::SetFixedStep(1 / 60.0);
}
void SmallBoard::Note(const std::string& fault) {
    if (!fault.empty() && m_faults.find(fault) == m_faults.npos) m_faults += fault;
}
std::string SmallBoard::TakeFaults() {
    Note(std::exchange(m_errors, ""));
    return std::exchange(m_faults, "");
}

static bool IsAnythingCarried() {
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
        if (thing && thing->State() == MatchStateID::BeingCarried) return true;
    return false;
}
void SmallBoard::Rest() {
    constexpr int k_seconds = 7, k_most = 14;  // for whatever takes longest; a dragon may have far to carry
    for (int i = 0; i < k_seconds || (i < k_most && IsAnythingCarried()); ++i) {
        Wait(1, k_restful);
        if (PopupManager::GetCurrentTransition()) PopupManager::HideCurrent();
    }
}

std::string SmallBoard::Belongings() {
    std::map<std::string, int> has;
    auto add = [&](auto add, const SaveData_DrawnObject& record) -> void {
        Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(record.m_prefabName);
        static const std::map<std::string, const char*> k_money = {
            {"Obj/Chain/Coins", "Emblems"}, {"Obj/Chain/Bricks", "Stone"}, {"Obj/Chain/Gems", "Premium"}};
        if (kind && kind->m_locKey_Chain == "Obj/Chain/LifeOrbs") return;  // life heals the land
        if (kind && kind->m_locKey_Chain == "Obj/Chain/Stars") return;     // given for a reached goal
        if (record.m_prefabName == "Purple_Star_1") return;                // the same, by chance
        if (kind && k_money.contains(kind->m_locKey_Chain))
            has[k_money.at(kind->m_locKey_Chain)] += int(kind->Strength);
        else if (kind && kind->IsEgg)
            ++has["eggs"];
        else if (kind && kind->HasChain)
            has[kind->m_locKey_Chain] += Worth(*kind);
        else
            ++has[record.m_prefabName];
        for (const auto& each : record.m_customLootData.m_instanceLoot) add(add, each);
        for (const auto& each : record.m_customLootData.m_lootPrefabNames) ++has[each];
    };
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
        if (IsPlayers(*thing) && !thing->AsMonster()) add(add, thing->GetSaveDataObject());
    for (const auto& [chain, amount] : Static<Bonus>().byChain) has[chain] -= amount;
    for (const char* name : {"Premium", "Emblems", "Stone", "dragons"})
        has[name] += Parse<int>(*Console::Get(name));
    has["eggs"] += Parse<int>(*Console::Get("stored"));
    std::string text;
    for (const auto& [name, count] : has)
        if (count) text += fmt::format("{} {}, ", name, count);
    return text;
}

void SmallBoard::CheckLooks() {
    if (Ref<DrawnObject> it = It(); it && it->Selected()) it->Deselect();
    Wait(1, k_restful);
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects()) {
        if (!IsPlayers(*thing) || OddLook(*thing).empty()) continue;
        Wait(1, k_restful);  // a dragon may only just have brought it
        if (thing) Note(OddLook(*thing));
    }
    if (Ref<DrawnObject> it = It()) {
        CameraManager::Instance()->CenterAt(it->X(), it->Y());  // it may have been dragged to the edge
        Frame();
        std::string failure = PlayToEnd("tap it");
        bool isMet = failure.empty();
        if (!isMet && failure.find("covered by ") == failure.npos && failure.find("moves") == failure.npos)
            Note("it can't be tapped any more: " + failure + "\n");
        else if (isMet && it && it->Idle() && !it->Selected() && !it->Dead() &&
                 !PopupManager::GetCurrentTransition() && !Board::Instance()->BoardTooFullForCount(1))
            Note("a tap does nothing any more\n");
    }
}
void SmallBoard::CheckNextVisit() {
    Rest();
    std::string before = Describe();
    ComeAgain();
    if (std::string after = Describe(); after != before)
        Note("after another visit the board has\n" + after + "instead of\n" + before);
}

std::string SmallBoard::Describe() {
    std::set<std::string> lines;
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
        if (IsPlayers(*thing)) {
            SaveData_DrawnObject record = thing->GetSaveDataObject();
            std::string place = thing->AsBeing() ? "somewhere" : thing->Footprint().ToString();
            lines.insert(fmt::format("{} at {} taps {} harvests {} hp {} lock {} ornament {}\n",
                                     thing->ToString(), place, record.m_tapsLeft, record.m_harvestChargesLeft,
                                     int(record.m_hp), record.m_lockMode, record.Inactivation));
        }
    std::string text;
    for (const std::string& line : lines) text += line;
    return text;
}
