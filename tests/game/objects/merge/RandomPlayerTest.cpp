#include <fmt/format.h>

#include <random>

#include "Merging.h"
#include "core/game/GameSettings.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "loot/Currencies.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"

namespace {
struct RandomPlayer : Merging {
    void Play() {
        Node::Create("Game")->AddComponent<Game>();
        Ref<Node> node = Node::CreateInactive("Camera");
        node->AddComponent<Camera>()->SetMain(true);
        camera = node->GetComponent<Camera>();
        node->AddComponent<CameraManager>()->isLocked = true;
        node->SetActive(true);
        Merging::Play(rows);
        camera->SetSize(6);
        node->SetPosition({board->CenterX(), board->CenterY(), -10});
    }
    Vector2 PixelsOf(Vector2 world) const { return camera->WorldToScreen({world, 0}); }
    Vector2 AnyPlace() {
        return {board->CenterX() + Globals::Random(-7, 7), board->CenterY() + Globals::Random(-5, 5)};
    }
    Vector2 AnyObject() {
        auto objects = DrawnObject::GetAllDrawnObjects();
        return objects.IsEmpty() ? AnyPlace() : Globals::RandomElement(objects)->Position2D();
    }
    void Hold(Vector2 world, bool isDown, int frames) {
        inject::Mouse(PixelsOf(world), isDown);
        while (frames-- > 0) RunFrame();
    }

    /// Moves the finger there, while anything may happen to the objects.
    void Drag(Vector2 from, Vector2 to) {
        for (int step = 1; step <= 3; ++step) {
            if (Globals::Chance(0.05f)) Mishap();
            Hold(from + (to - from) * (float(step) / 3), true, Globals::RandomInt(1, 12));
        }
    }

    /// With all that is left of it.
    static std::string Described(const SaveData_DrawnObject& object) {
        return fmt::format("{}: {} taps{}, {} owed, {} harvests, {} HP{}", object.m_prefabName,
                           object.m_tapsLeft, object.m_onTapCostPaid ? " (paid)" : "",
                           object.TapLootLeftToDrop, object.m_harvestChargesLeft, object.m_hp,
                           object.m_lockMode ? ", fixed" : "");
    }
    /// What stands on the board and lies in its loot orbs.
    static std::string Belongings() {
        std::multiset<std::string> all;
        for (const Ref<DrawnObject>& object : DrawnObject::GetSaveList()) {
            if (!object->HasCustomLoot()) {
                all.insert(Described(object->GetSaveDataObject()));
                continue;
            }
            for (const std::string& name : object->m_customLootBundle->PrefabLoot) all.insert(name);
            for (const SaveData_DrawnObject& each : object->m_customLootBundle->InstanceLoot)
                all.insert(Described(each));
        }
        std::string text;
        for (const std::string& each : all) text += each + "\n";
        return text;
    }
    void LeaveAndComeBack() {
        RunFrame();  // what was just made joins the others
        std::string before = Belongings();
        Reopen(rows, Save());
        level->Data.IsAHomeArea = true;
        EXPECT_EQ(Belongings(), before);
    }

    /// He agrees to the price of one thing.
    void Buy() {
        for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
            if (object->OnTapRequiresPayment()) return object->TapPaymentConfirmed();
    }
    void Heal() {
        const CellList& dead = board->DeadCells;
        if (!dead.IsEmpty()) dead[Globals::RandomInt(0, dead.Count() - 1)]->TryInstantHeal();
    }

    MetaCell FreePlaceFor(const Ref<DrawnObject>& object) const {
        const MatchObjectDefinition& kind = *object->Definition;
        return kind.RequiresCellPlacement && object->State() == MatchStateID::Idle
                   ? board->GetMetaCellNear({.width = kind.WidthInTiles, .height = kind.HeightInTiles})
                   : MetaCell();
    }

    /// What happens to objects without the player's doing, and options that he changes.
    void Mishap() {
        auto objects = DrawnObject::GetAllDrawnObjects();
        if (objects.IsEmpty()) return;
        Ref<DrawnObject> object = Globals::RandomElement(objects);
        GameSettings& settings = GameSettings::S();
        switch (Globals::RandomInt(0, 12)) {
            case 0: return object->DieFromNoHP();
            case 1: return void(object->TrySetToSetToDying(DeathReasonID::LifeTimedOut));
            case 2: return object->SetLockMode(!object->IsLockMode, false);
            case 3: settings.LevelMergeRequiresOverlapToInitiate = Globals::CoinFlip(); break;
            case 4: settings.LevelForbiddenChainReactions = Globals::CoinFlip(); break;
            case 5: object->DestroyDrawnObject(DeathReasonID::Replaced); break;
            case 6: object->DestroyAndReplaceWith(&Kind("Seed"), false); break;
            case 7: object->SetInactivation(); break;
            case 8: object->TrySell(true, true); break;
            case 9:  // a magnet
                if (MetaCell place = FreePlaceFor(object)) object->BeAttractedBy(place);
                break;
            case 10: level->ActivePausers.Add(camera); break;  // a popup
            case 11:
                camera->GetNode()->SetPosition(
                    {board->CenterX() + Globals::Random(2), board->CenterY() + Globals::Random(2), -10});
                break;
            case 12:  // land lives again, or dies
                Ref<Cell> cell = board->AllCells[Globals::RandomInt(0, board->AllCells.Count() - 1)];
                if (!cell->TryInfiniteHeal()) cell->MakeDead(1);
        }
    }

    const std::vector<std::string> rows{"########", "###1####", "########", "## ##2##",
                                        "########", "########", "#1######", "########"};
    Ref<Camera> camera;
};
}  // namespace

/// MOVES=100000 plays longer, SEED=2 another game.
TEST_F(RandomPlayer, NeverBreaksTheBoard) {
    Play();
    Kind("Sprout").WidthInTiles = 2;
    MatchObjectDefinition& flower = Kind("Flower");
    flower.WidthInTiles = flower.HeightInTiles = 2;
    flower.TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
    flower.TapBehavior->CreateOnTap = "Spark";
    flower.TapBehavior->DieOnTap = flower.TapBehavior->ShrinkOnTap = true;
    flower.NumTaps = {2, 3};
    flower.DeathLootName = "Seed";
    flower.TapBehavior->OnTapGemCost = 1;
    MatchObjectDefinition& sprout = Kind("Sprout");
    sprout.TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
    sprout.TapBehavior->CreateOnTap = "Seed";
    sprout.TapBehavior->CreationCount_Range = {1, 4};
    sprout.NumTaps = {1, 2};
    sprout.HarvestLootName = "Spark";
    sprout.HarvestCharges = 3;
    MatchObjectDefinition& bubble = Kind("Loot_Orb_1_Root");
    bubble.TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
    bubble.TapBehavior->CreateOnTap = "Seed";
    bubble.TapBehavior->DieOnTap = true;
    bubble.NumTaps = {1, 1};
    level->Data.IsAHomeArea = true;
    Currencies::S().CurrencyCaps.Set(CurrencyID::Premium, 1'000'000);
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 1'000'000);
    Kind("Spark").LifetimeRange = {5, 60};
    Kind("Spark").DeathLootName = "Spark";
    Globals::SeedRandom(getenv("SEED") ? atoi(getenv("SEED")) : 11);
    int moves = getenv("MOVES") ? atoi(getenv("MOVES")) : 2000, merges = 0, taps = 0;
    GameActionHandler::S().OnAction.Add({listener.Get(), [&](GameActionTypeID id, Ref<DrawnObject>, int) {
                                             merges += id == GameActionTypeID::Match;
                                             taps += id == GameActionTypeID::Activate;
                                         }});
    LogCapture log;
    for (int move = 0; move < moves; ++move) {
        bool isCrowded = move % 200 > 150;  // now and then there is no room for what a tap gives
        if (DrawnObject::GetAllDrawnObjects().Count() < (isCrowded ? 80 : 28))
            DrawnObject::CreateAtPointAndSwoopToFreeCell(
                Globals::RandomElement(List<std::string>{"Seed", "Seed", "Seed", "Seed", "Sprout", "Spark"}),
                AnyPlace(), CreateReason::Harvest);
        for (const char* done : {"Flower", "Loot_Orb_1_Root"})
            if (Count(done) > 3)
                DrawnObject::Here().DrawnObjectLists[&Kind(done)].First()->TrySetToSetToDying(
                    DeathReasonID::Sold);
        if (Globals::Chance(0.05f)) Mishap();
        if (Globals::Chance(0.05f)) Buy();
        if (Globals::Chance(0.05f)) Heal();
        if (Globals::Chance(0.01f)) LeaveAndComeBack();
        Vector2 from = AnyObject();
        Hold(from, true, Globals::RandomInt(1, 3));
        if (Globals::Chance(0.8f)) {
            Vector2 to = Globals::CoinFlip() ? AnyObject() : AnyPlace();
            Drag(from, to);
            from = to;
        }
        Hold(from, false, Globals::RandomInt(1, 20));
        level->ActivePausers.Clear();
        ASSERT_EQ(BoardFaults(), "") << "after move " << move;
    }
    EXPECT_FALSE(log.Has("NoneError"));
    EXPECT_GT(merges, moves / 50);
    EXPECT_GT(taps, moves / 50);
    MasterObjectMover::Instance().DeselectActiveObject(false);
    Kind("Spark").LifetimeRange.reset();
    Wait(5);
    ExpectConsistent();
}
