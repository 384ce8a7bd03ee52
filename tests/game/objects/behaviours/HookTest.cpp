#include <cmath>

#include "core/events/GameEvents.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/audio/SoundClip.h"
#include "engine/core/Log.h"
#include "engine/ui/UiProgressBar.h"
#include "foundation/TimerService.h"
#include "fx/RoomOverBoard.h"
#include "loot/Currencies.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/LifeTimer.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/behaviours/ProgressMeterParts.h"
#include "shop/ShopSaveManager.h"
#include "sound/AudioManager.h"
#include "tests/game/objects/merge/Merging.h"

struct Hooks : Merging {
    void Play(const std::vector<std::string>& rows) {
        Merging::Play(rows);
        AddSigns(board);
    }
    Ref<DrawnObject> found;
};

TEST_F(Hooks, AThingFiresTheEventThatItsTableNames) {
    Kind("Flower").Event_CreatedFunction = {"Nobody_Knows", "Created_FireEvent", "Created_MakeTapZero"};
    Kind("Flower").NumTaps = {3, 3};
    Play({"####"});
    GameEvent_ChineseLongSeedFind::Listen(
        {listener.Get(), [this](Ref<DrawnObject> object) { found = object; }});
    for (const char* event : {"GameEvent_Nothing", "GameEvent_ChineseLongSeedFind"}) {
        Kind("Flower").Event_CreatedParams = event;
        EXPECT_FALSE(found);
        Ref<DrawnObject> flower = Put("Flower", board->EmptyLivingCells.First()->m_xIndex, 0);
        RunFrame();
        EXPECT_EQ(flower->m_tapsLeft, 0) << "the other hooks are still called";
    }
    EXPECT_TRUE(found);
}

TEST_F(Hooks, RemovingAStorageLowersTheCapButNotAlwaysTheAmount) {
    Kind("Flower").Event_CreatedFunction = {"Created_CurrencyStorage"};
    Kind("Flower").Event_DestroyedFunction = "Destroyed_CurrencyStorage";
    Kind("Flower").Strength = 500;
    Kind("Flower").CurrencyTypeStored = CurrencyID::Stone;
    const std::vector<std::string> rows{"####"};
    for (auto [reason, left] : {std::pair(DeathReasonID::SlaveMatched, 550),
                                {DeathReasonID::Sold, 550},
                                {DeathReasonID::ToBubble, 550},
                                {DeathReasonID::SoldOrTrashed, 100},
                                {DeathReasonID::NoHPLeft, 100}}) {
        SaveData_Level::S().CurrentLoadedData.reset();
        Currencies::S().CurrencyCaps.Set(CurrencyID::Stone, 100);
        Play(rows);
        Put("Flower", 0, 0);
        RunFrame();
        EXPECT_EQ(Currencies::S().CurrencyCaps.Get(CurrencyID::Stone), 600);
        Currencies::SetCurrencyAmount(CurrencyID::Stone, 550);
        Reopen(rows, Save());
        EXPECT_EQ(Currencies::S().CurrencyCaps.Get(CurrencyID::Stone), 600) << "it was already counted";
        board->GetCell(0, 0)->m_occupant->DestroyDrawnObject(reason);
        EXPECT_EQ(Currencies::S().CurrencyCaps.Get(CurrencyID::Stone), 100);
        DrawnObject::Create_SaveData(&Kind("Flower"), CreateReason::Default);  // for a gift
        EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Stone), left) << EnumText(reason);
        Leave();
    }
}

/// Panels over the board: one shared by all owners, and one for each.
TEST_F(Hooks, OwnersShareAPanelOrEachHasItsOwn) {
    Merging::Put("Panel.node", R"({"name": "Panel", "UiWidget": {}, "UiProgressBar": {}})");
    using Panels = Component_NGUI_InWorld_Adapter;
    for (bool single : {true, false}) {
        Play({"####"});
        Ref<DrawnObject> a = Put("Flower", 0, 0), b = Put("Flower", 3, 0);
        RunFrame();
        int firstCalls = 0;
        auto toggle = [&](const Ref<DrawnObject>& owner) {
            return Panels::Toggle("Panel", owner->GetNode(),
                                  {.callback = {owner, [&](Ref<UiProgressBar>, Ref<Node>,
                                                           bool isFirst) { firstCalls += isFirst; }},
                                   .single = single});
        };
        Ref<Node> ofA = toggle(a), ofB = toggle(b);
        EXPECT_EQ(ofA == ofB, single);
        EXPECT_EQ(firstCalls, 2);
        EXPECT_NEAR(ofB->Position().x, b->X(), 0.01f);
        EXPECT_TRUE(ofB->IsActiveSelf());
        toggle(b);
        EXPECT_FALSE(ofB->IsActiveSelf());
        for (bool isBusy : {true, false}) {
            b->busyMode = isBusy;
            EXPECT_EQ(ofB->IsActiveSelf(), !isBusy) << "although it was closed";
        }
        toggle(b);
        EXPECT_TRUE(ofB->IsActiveSelf());
        EXPECT_EQ(firstCalls, 3);
        for (bool isBusy : {true, false}) {
            a->busyMode = isBusy;
            EXPECT_TRUE(ofB->IsActiveSelf()) << "it no longer belongs to the first one";
        }
        b->DestroyDrawnObject();
        EXPECT_FALSE(ofB->IsActiveSelf());
        EXPECT_EQ(ofA->IsActiveSelf(), !single);
        Leave();
    }
}

TEST_F(Hooks, ADoubleTapShowsOrHidesPanels) {
    Kind("Flower").TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
    OnTapBehaviorDefinition& taps = *Kind("Flower").TapBehavior;
    taps.Event_CustomTapFunctionAlways = {"CustomCall_HarvestTime"};
    taps.RechargesTaps = 1;
    taps.RechargeTapEveryNSeconds = 100;
    Kind("Flower").NumTaps = {1, 1};
    Kind("Flower").TapRechargeMax = 1;
    Merging::Put("NGUI_InWorld_ProgressMeter_TapGetitems.node",
                 R"({"name": "TimeLeft", "UiWidget": {}, "UiProgressBar": {}})");
    Play({"####"});
    Ref<DrawnObject> flower = Put("Flower", 0, 0);
    RunFrame();
    flower->Tapped();  // from now on it recharges
    for (bool isShown : {true, false}) {
        Wait(0.7f);
        flower->Tapped();
        Wait(0.5f);
        flower->DoubleTapped();
        EXPECT_EQ(bool(FindComponent<Component_NGUI_InWorld_Adapter>()), isShown);
    }
}

TEST_F(Hooks, PanelsWithTextKeepClearOfEachOther) {
    Merging::Put("Time.node", R"({"name": "Time", "UiWidget": {}, "UiProgressBar": {},
        "children": [{"name": "Words", "UiLabel": {"text": "", "size": [480, 96]}}]})");
    Play({"####"});
    std::vector<Ref<Node>> panels;
    for (int column : {1, 0, 2}) {
        Ref<DrawnObject> flower = Put("Flower", column, 0);
        RunFrame();
        panels.push_back(flower->AttachProgressBar("Time")->ProgressBar);
        for (int frame = 0; frame < 3; ++frame) RunFrame();
        for (size_t i = 0; i + 1 < panels.size(); ++i) {
            Vector3 way = panels.back()->Position() - panels[i]->Position();
            EXPECT_TRUE(std::abs(way.x) >= 1.99f || std::abs(way.y) >= 0.39f) << column;
        }
    }
}

TEST_F(Hooks, AnOffersChestShowsHowLongItStays) {
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    Merging::Put("NGUI_InWorld_TimedownMeter.node", R"({"name": "Time", "UiWidget": {}, "UiProgressBar": {},
        "ProgressMeter_TimeDown": {"m_meter": "."}})");
    Kind("Flower").Event_CreatedFunction = {"Created_TimeBundleChest"};
    struct Case {
        bool hasTimer, isStarted, isBought, hasMeter;
        float share;
    };
    for (Case each : {Case{true, true, false, true, 0.9f},
                      {true, false, true, false, 0},
                      {false, false, true, false, 0},
                      {false, false, false, true, 0},
                      {true, false, false, true, 1}}) {
        ITimerService& timers = ZoServices::GetTimerService();
        if (each.hasTimer) timers.AddTimer(Make<TimerData>("flower", DateTime::UtcNow(), 20), each.isStarted);
        if (each.isBought) ShopSaveManager::S().PurchasedTimedBundleChests = {"flower"};
        Play({"####"});
        Ref<DrawnObject> chest = Put("Flower", 0, 0);
        Wait(2);
        Ref<Component_ProgressMeter> meter = chest->GetProgressBar();
        ASSERT_EQ(bool(meter), each.hasMeter);
        if (meter) {
            EXPECT_NEAR(meter->ProgressBarSlider->Value(), each.share, 0.06f);
            for (bool isShown : {false, true}) {
                EXPECT_EQ(meter->Toggle(), isShown);
                EXPECT_EQ(meter->ProgressBar->IsActiveInTree(), isShown);
            }
            Ref<Node> panel = meter->ProgressBar;
            meter->Detach();
            RunFrame();
            EXPECT_FALSE(chest->GetProgressBar());
            EXPECT_TRUE(panel);
        }
        Leave();
        timers.RemoveTimer("flower");
        ShopSaveManager::S().PurchasedTimedBundleChests.clear();
    }
}

TEST_F(Hooks, TextsOverNeighboursAreStacked) {
    Merging::Put("Time.node", R"({"name": "Time", "UiWidget": {}, "children": [
        {"name": "Label", "UiLabel": {"size": [480, 96]}}]})");
    Play({"########"});
    std::vector<Rect> times;
    std::vector<float> gaps;  // between things and their times
    for (int x : {0, 1, 7}) {
        Ref<DrawnObject> thing = Put("Flower", x, 0);
        Ref<Component_ProgressMeter> meter = thing->AttachProgressBar("Time");
        Wait(1);
        times.push_back(RoomOverBoard::PlaceOf(meter->ProgressBar));
        gaps.push_back(times.back().y - thing->Y());
    }
    EXPECT_NEAR(times[1].y, times[0].y + times[0].height, 0.01f);
    EXPECT_NEAR(gaps[2], gaps[0], 0.01f) << "nothing is attached there";
}

TEST_F(Hooks, AfterACountdownItsPanelDisappearsOrShowsThatItExpired) {
    for (const std::string end : {"KillMeter", "ShowExpired"}) {
        Merging::Put(end + ".node", R"({"name": "Panel", "UiWidget": {}, "UiProgressBar": {},
            "ProgressMeter_TimeDown": {"m_meter": ".", "m_sprite_clock": "Clock", "m_sprite_skull": "Skull",
                                       "m_endState": ")" +
                                        end + R"("},
            "Component_ProgressMeterState": {"ActiveMarker": "Mark"},
            "children": [{"name": "Clock"}, {"name": "Skull", "active": false}, {"name": "Mark"}]})");
        Ref<Node> panel = FindTemplate(end)->Create();
        auto countdown = panel->GetComponent<ProgressMeter_TimeDown>();
        countdown->m_duration = 20;
        for (float left : {5.f, 0.f}) {
            countdown->m_secondsLeft = left;
            RunFrame();
            EXPECT_EQ(panel->GetComponent<UiProgressBar>()->Value(), left / 20);
        }
        for (bool isOn : {false, true}) {
            panel->GetComponent<Component_ProgressMeterState>()->SetData(isOn);
            EXPECT_EQ(panel->Find("Mark")->IsActiveSelf(), isOn);
        }
        countdown->m_secondsLeft = -0.1f;
        RunFrame();
        EXPECT_EQ(bool(panel), end == "ShowExpired");
        if (!panel) continue;
        EXPECT_TRUE(panel->Find("Skull")->IsActiveSelf());
        EXPECT_FALSE(panel->Find("Clock")->IsActiveSelf());
        DestroyNow(panel);
    }
}

TEST_F(Hooks, AChestGivesAllItsContents) {
    Kind("Flower").TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
    Kind("Flower").TapBehavior->Event_CustomTapFunction = "Drop_Loot_CustomLootOnly";
    Kind("Flower").NumTaps = {1, 1};
    Kind("Seed").MatchRecipe = nullptr;
    for (int room : {7, 2}) {
        Play({std::string(size_t(room) + 1, '#')});
        Ref<DrawnObject> chest = Put("Flower", 0, 0);
        chest->CustomLootBundle()->AddLoot("Seed", 5);
        RunFrame();
        chest->Tapped();
        Wait(2);
        EXPECT_FALSE(chest);
        int seeds = Count("Seed");
        for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
            if (object->m_customLootBundle) seeds += object->m_customLootBundle->Count();
        EXPECT_EQ(seeds, 5);
        EXPECT_EQ(Count("Loot_Orb_1_Root") > 0, room < 5);
        EXPECT_EQ(BoardFaults(), "");
        Leave();
    }
}

TEST_F(Hooks, AnObjectHealedByWorkRevivesItsLand) {
    Merging::Put("Flower.node", R"({"name": "Flower", "DrawnObject": {}, "Component_Constructible": {}})");
    Play({"3###"});
    Ref<DrawnObject> site = Put("Flower", 0, 0);
    RunFrame();
    ASSERT_TRUE(site->Dead());
    ASSERT_TRUE(site->Constructible);
    EXPECT_TRUE(CustomCalls::Run("CustomCall_ReLifeCell", site));
    Wait(3);
    EXPECT_FALSE(site->Dead());
    EXPECT_FALSE(board->GetCell(0, 0)->Dead());
    EXPECT_FALSE(site->Constructible);
    EXPECT_FALSE(CustomCalls::Run("CustomCall_ReLifeCell", site));
}

TEST_F(Hooks, ATimerEndsItsObjectOrOnlyRuns) {
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    Kind("Flower").ExtraTime = RangeF{1, 1};
    for (auto [call, lives] : {std::pair("AddTimerService", true), {"Created_AddTimerService", false}}) {
        Kind("Flower").Event_CreatedFunction = {CallName(call)};
        Play({"####"});
        Ref<DrawnObject> flower = Put("Flower", 0, 0);
        RunFrame();
        EXPECT_TRUE(flower->GetComponent<LifeTimer>());
        Wait(4);
        EXPECT_EQ(bool(flower), lives) << call;
        Leave();
    }
}

TEST_F(Hooks, AMergeMayBeCelebratedWithFireworks) {
    Merging::Put("AudioPlayer3D.node", R"({"AudioSource": {}, "Component_PlayingAudio": {}})");
    Merging::Put("FireworksFX.node", R"({"name": "Fireworks"})");
    AudioLibrary::AddBundle("SFX_Bundle_RaziAppear_Fireworks", {"bang"});
    Kind("Sprout").Event_CreatedFunction = {"Created_PlayFireworks_1"};
    Play({"######"});
    Node::Create("sounds")->AddComponent<AudioManager>();
    int bangs = 0;
    auto listen = [&] {
        for (int i = 0; i < 180; ++i) {
            AudioManager::S().InFrame.Clear();
            RunFrame();
            bangs += AudioManager::S().InFrame.Count();
        }
    };
    Put("Sprout", 5, 0);
    listen();
    EXPECT_EQ(bangs, 0);
    for (int x : {0, 1}) Put("Seed", x, 0);
    Drop(Put("Seed", 3, 0), 2, 0);
    listen();
    EXPECT_EQ(bangs, 1);
}

TEST_F(Hooks, AnObjectOfAnOldContestOnlyLogsThatItIsOver) {
    LogCapture log;
    Play({"##"});
    CustomCalls::Run("CustomCall_ScorePuzzle_Generator", Put("Flower", 0, 0));
    EXPECT_TRUE(log.Has("Competition events are deprecated!"));
}
