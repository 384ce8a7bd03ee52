#pragma once
#include "ads/VideoHelper.h"
#include "bench/main/PlayedGame.h"
#include "board/fog/Component_FogArea.h"
#include "board/grid/Board.h"
#include "creatures/Monster.h"
#include "engine/core/Waits.h"
#include "engine/script/Console.h"
#include "events/errands/DailyQuestManager.h"
#include "events/live/ZoEventManager.h"
#include "level/BringHomeMenu.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "level/NecessaryLevelData.h"
#include "loot/Currencies.h"
#include "loot/VictoryChestManager.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/farm/VezWorkManager.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"

/// What every player does: signs in, plays levels, reads tips and messages, and looks after the camp.
class Player : public Object {
protected:
    /// Called in each frame of play.
    virtual void Count() {}
    int m_pace = 60;  // frames per second of play; screens that come and go need all 60
    void Play() { frameclock::SetFixedStep(1.0 / m_pace); }
    static void EndPlay() { frameclock::SetFixedStep(1 / 60.0); }

    Task<> SignIn() {
        co_await DoLines("until scene Scene__Login 20");
        FrameTimes::Get().login = ProcessorMilliseconds();
        co_await DoLines("wait 1\ntap Play\nuntil scene Scene_WorldMap 20\nwait 2");
    }
    double Minute() const { return Time::FrameClock() / 60; }
    /// Counts new rewards, closes popups that open by themselves, and waits.
    Task<> PlayOn(double seconds) {
        double end = Time::FrameClock() + seconds, popupSince = end;
        while (Time::FrameClock() < end && Console::Get("autoplay") == "playing") {
            co_await NextFrame();
            Count();
            if (Console::Get("popup") == "none") popupSince = Time::FrameClock();
            if (Time::FrameClock() - popupSince > 3) {
                co_await ClosePopup();
                popupSince = Time::FrameClock();
            }
        }
    }
    Task<> Enter(std::string level) {
        co_await DoLines("place " + level + "\nwait 1");
        co_await ClearView();
        co_await DoLines("tap Play\nuntil level " + level + " 20");
        Play();
    }
    Task<> Win(std::string level) {
        co_await Enter(level);
        // If five minutes aren't enough for all stars, just winning will do.
        co_await DoLines("autoplay 300 stars");
        co_await PlayOn(400);
        if (Console::Get("autoplay") == "late") {
            co_await DoLines("autoplay 900");
            co_await PlayOn(1000);
        }
        EndPlay();
        co_await DoLines("expect autoplay won");
        co_await LeaveWonLevel();
        Count();
    }
    Task<> LeaveWonLevel() {
        for (int i = 0; i < 60 && Game::S().GameState != GameStateID::WorldMap; ++i) co_await LookOn();
        co_await DoLines("until scene Scene_WorldMap 20\nwait 4");
    }

    /// Each tap continues the victory screen; then the player takes home the ticked rewards.
    Task<> LookOn() {
        co_await DoLines("wait 1");
        bool isChoosing = Component_NGUI_BringHomeMenu::Exists() &&
                          Component_NGUI_BringHomeMenu::Instance()->GetNode()->IsActiveInTree();
        co_await DoLines(isChoosing ? "wait 1\ntap 640 660" : "tap 640 400");
    }

    /// The first level of the main path that isn't won yet.
    static std::string NextLevel() {
        for (const char* region : {"Level_Grasslands_", "Level_Outskirts_"})
            for (int i = 1; i <= 4; ++i)
                if (std::string level = region + std::to_string(i);
                    !NecessaryLevelData::Of(level).EverCompleted())
                    return level;
        return "";
    }
    /// False if there is none for the player.
    Task<bool> PlayEvent(double minutes) {
        Ref<ZoEventDefinition> event = ZoEventManager::GetEventByEventOffer();
        if (!event || !ZoEventManager::AreEventsUnlockedForPlayer(*event)) co_return false;
        const std::string level = event->GetLevelId();
        co_await DoLines("level " + level + "\nuntil level " + level + " 20\nwait 2");
        co_await ClearView();
        Play();
        co_await DoLines(fmt::format("autoplay {}", minutes * 60));
        co_await PlayOn(minutes * 60);
        co_return true;
    }
    Task<> LeaveEvent() {
        EndPlay();
        co_await ClearView();
        co_await DoLines("tap Exit\nwait 1\ntap Map\nuntil scene Scene_WorldMap 20\nwait 2");
        co_await ClearView();
    }
    /// Reads tips, and closes everything that covers the board.
    Task<> ClearView() {
        // A film can be closed once it has been watched.
        while (VideoHelper::Ins() && VideoHelper::Ins()->IsPlaying())
            co_await DoLines("wait 17\ntap HouseVideo/Close\nwait 1");
        co_await ReadTips();
        while (Console::Get("popup") != "none") co_await ClosePopup();
    }
    /// Announcements stay until they are answered.
    Task<> ClosePopup() {
        auto shown = Console::Get("popup");
        co_await DoLines("key escape\nwait 1");
        if (Console::Get("popup") == shown) co_await DoLines("tap Close\nwait 1");
        // The gift of a past event asks for another confirmation.
        auto question = PopupManager::GetCurrentDefinition().As<ModalGeneric2ButtonDefinition>();
        if (Console::Get("popup") == "ModalDialogGeneric2Button" && question->ConfirmButtonLabel == "Okay")
            co_await DoLines("tap Okay\nwait 1");
    }
    Task<> ReadTips() {
        co_await DoLines("wait 0.5");
        while (Console::Get("tip") != "none") co_await DoLines("tap Speech\nwait 1");
    }
    /// Tries again if a window opens by itself just before the tap.
    Task<> Press(std::string button) {
        while (true) {
            co_await ClearView();
            try {
                co_return co_await DoLines("tap " + button);
            } catch (const std::exception&) {
                if (Console::Get("popup") == "none") throw;
            }
        }
    }
    static void Tap(const char* kind) {
        for (const Ref<DrawnObject>& each :
             DrawnObject::Here().DrawnObjectLists[MatchObjectDefinition::Find(kind)].Items())
            return each->Tapped();
    }
    /// The daily purse and two month cards.
    Task<> TakeGifts() {
        for (const char* gift : {"Gold_6_A", "MoonCard_A", "MoonCard_B"}) {
            co_await DoLines("buy " + std::string(gift) + "\nwait 3");
            Count();
            co_await ClearView();
        }
    }
    /// Picks up things, opens chests, works on the farm, merges eggs and dragons, and buys new land.
    Task<> SeeToCamp() {
        for (const char* kind :
             {"Magic_Coin_", "Stone_", "Premium_", "Energy_", "Fallen_Star_", "JeweledEggNormal"})
            for (const Ref<DrawnObject>& each : List(DrawnObject::GetAllDrawnObjects()).Items())
                if (IsThere(each) && each->Definition->TapBehavior &&
                    std::string_view(each->Definition->PrefabName).starts_with(kind))
                    each->ConfirmedTap();
        co_await DoLines("wait 2");
        Count();

        using Chests = VictoryChestManager;
        for (int i = 0; i < Chests::chestCount; ++i) {
            VictoryChestState state = Chests::S().chestsInventory[size_t(i)].GetState();
            if (state == VictoryChestState::Ready) Chests::CollectChest(i, false);
            if (state == VictoryChestState::Locked && !Chests::IsUnlockingInProgress())
                Chests::StartUnlocking(i);
        }
        for (const Ref<DrawnObject>& land : List(DrawnObject::GetAllDrawnObjects()).Items()) {
            if (!IsThere(land) || !land->CanFarming() || land->WorkBar->Status != WorkStatus::None) continue;
            if (auto dragon = Monster::GetWorkMonsterByVezName(land->WorkBar->Work().VezId))
                VezWorkManager::StartWork(land, *dragon).Forget();
            co_await DoLines("wait 3");
        }
        MergeDragons();
        co_await DoLines("wait 5");
        co_await ClearView();
        for (const auto& [group, area] : Board::Instance()->m_fogMap.FogAreas)
            if (area && area->PremiumID() > 0 && area->FogGoal()->Complete() && !area->IsClearing()) {
                area->Tapped();
                co_await DoLines("wait 1");
                if (Console::Get("popup") == "PremiumLandPanel")
                    co_await DoLines("tap Buy\nwait 1\ntap Okay");
                co_await DoLines("wait 12");
                break;
            }
    }
    static bool IsThere(const Ref<DrawnObject>& thing) {
        return thing && !thing->IsIcon && thing->IsInASelectableState();
    }
    /// Merges dragons of the same kind, as the dragon book does.
    static void MergeDragons() {
        for (auto& [kind, all] : Alike())
            if (all.Count() >= 3 && (kind->IsAMonsterDef() || kind->HasCategory(CategoryID::Eggs)))
                return Merge(all);
    }
    /// The things that can merge, by kind.
    static Map<Ptr<MatchObjectDefinition>, List<Ref<DrawnObject>>> Alike() {
        Map<Ptr<MatchObjectDefinition>, List<Ref<DrawnObject>>> kinds;
        for (const Ref<DrawnObject>& each : DrawnObject::GetAllDrawnObjects().Items())
            if (IsThere(each) && !each->Dead() && each->IsMergeableFromDragonBookUI() &&
                each->Definition->MatchRecipe)
                kinds.GetOrAdd(each->Definition).Add(each);
        return kinds;
    }
    /// Merges three or five of them.
    static void Merge(List<Ref<DrawnObject>> all) {
        while (all.Count() > 5 || all.Count() == 4) all.RemoveAt(all.Count() - 1);
        Ref<DrawnObject> leader = all[0];
        all.RemoveAt(0);
        leader->MergeWith(all);
    }
    Task<> HelpZozi() {
        if (!DailyQuestManager::HasQuest()) co_return;
        if (DailyQuestManager::ShouldShowCollectItemsButton()) {
            Tap(DailyQuestManager::k_ship);
            co_await DoLines(
                "until popup ModalDailyQuest 5\nwait 1\ntap Give/Button\nuntil popup none 5\nwait 3");
        }
        if (DailyQuestManager::IsCompleted()) {
            Tap(DailyQuestManager::k_ship);
            co_await DoLines(
                "until popup ModalDailyQuest 5\nwait 1\ntap Collect\nuntil popup none 5\nwait 3");
        }
    }
};
