#include <fmt/ranges.h>

#include <map>
#include <set>

#include "core/app/GlobalDefine.h"
#include "core/events/GameEvents.h"
#include "core/objects/Globals.h"
#include "engine/audio/SoundClip.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiTouchBox.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "features/harvest/SuperAction.h"
#include "loot/Currencies.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/behaviours/TrashCan.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/UIPanelManager.h"
#include "sound/AudioManager.h"
#include "tests/game/creatures/Creatures.h"

namespace {
using Thing = Ref<DrawnObject>;

template <class Test>
List<Thing> AllThings(Test test) {
    List<Thing> found = DrawnObject::GetAllDrawnObjects();
    found.RemoveAll([&](const Thing& thing) { return !test(*thing); });
    return found;
}
/// None if there is none.
template <class Test>
Thing AnyThing(Test test) {
    List<Thing> found = AllThings(test);
    return found.IsEmpty() ? nullptr : Globals::RandomElement(found);
}

/// A camp with everything that can meet there.
struct Camp : Creatures {
    void SetUp() override {
        Creatures::SetUp();
        for (const char* name : {"ModalDialogGeneric2Button", "ModalDialogConfirmPurchase", "ScreenBackdrop",
                                 "LoadingGIF", "Highlight Circle"})
            Put(std::string(name) + ".node", R"({"name": "View", "UiWidget": {}})");
        for (const char* look : {"SelectedObject", "CannotLock", "Yellow", "Purple", "Blue", "Red"})
            for (const char* size : {"1x1", "2x1", "2x2"})
                Put(fmt::format("Highlight_{}{}.node", look, size), R"({"name": "Highlight"})");
        Put("AudioPlayer3D.node", R"({"AudioSource": {}, "Component_PlayingAudio": {}})");
        Places::SetPackage("build/package");
        AudioLibrary::Load();
        GlobalDefine::Get();
        Places::SetPackage(Places::Data());
        SuperAction_Component::Register();
        EggStorageData::Names none;
        EggStorageMgr::GetInstance().StorageData.Init(none, 20, {20});
        Currencies::S().CurrencyCaps.Set(CurrencyID::Premium, 1'000'000);
        Currencies::SetCurrencyAmount(CurrencyID::Premium, 1'000'000);

        Kind("Seed").Categories = {CategoryID::Eggs, CategoryID::Storable};
        MatchObjectDefinition& sprout = Kind("Sprout");
        sprout.WidthInTiles = 2;
        sprout.DragonPower = 3;
        sprout.NumTaps = {1, 2};
        TapsOf("Sprout", "Seed").CreationCount_Range = {1, 4};
        sprout.HarvestLootName = "Spark";
        sprout.HarvestCharges = 3;
        MatchObjectDefinition& flower = Kind("Flower");
        flower.WidthInTiles = flower.HeightInTiles = 2;
        flower.DragonPower = 40;
        flower.DeathLootName = "Seed";
        flower.NumTaps = {2, 3};
        OnTapBehaviorDefinition& opens = TapsOf("Flower", "Spark");
        opens.DieOnTap = opens.ShrinkOnTap = true;
        opens.OnTapGemCost = 1;
        Kind("Spark").LifetimeRange = {5, 60};
        Kind("Spark").DeathLootName = "Spark";
        TapsOf("Loot_Orb_1_Root", "Seed").DieOnTap = true;
        Kind("Loot_Orb_1_Root").NumTaps = {1, 1};
        Add<MatchObjectDefinition>("Can", "DrawnObject");
        Kind("Can").Event_CreatedFunction = {"BecomeTrashcan"};
        Kind("Can").destructionTime = 1'000'000'000;
        Kind("Bush").HarvestSeconds = 4;
        Kind("Dragon").DragonPower = 5;
        Kind("Dragon").VisibleLevel = 1;
        Kind("House").FloatRegister2 = 0.1f;
        Kind("House").DisableInactivation = Kind("Can").DisableInactivation = true;
    }
    static OnTapBehaviorDefinition& TapsOf(const char* name, const char* loot) {
        auto& taps = Kind(name).TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
        taps->CreateOnTap = loot;
        return *taps;
    }

    void Open() {
        Node::Create("Game")->AddComponent<Game>();
        Ref<Node> node = Node::CreateInactive("Camera");
        camera = node->AddComponent<Camera>();
        camera->SetMain(true);
        node->AddComponent<CameraManager>()->isLocked = true;
        node->SetActive(true);
        Ref<Node> screen = Node::Create("Screen");
        screen->AddComponent<UIPanelManager>()->ModalPanel = screen;
        screen->AddComponent<PopupManager>();
        screen->AddComponent<AudioManager>();
        Play(rows, true);
        camera->SetSize(6);
        node->SetPosition({board->CenterX(), board->CenterY(), -10});
        Ref<Node> button = Node::Create("Button");
        button->SetPosition(ButtonPlace());
        button->AddComponent<UiTouchBox>()->SetRect({-1, -1, 2, 2});
        button->AddComponent<UiButton>();
    }
    /// For a button over the board.
    Vector2 ButtonPlace() const { return board->GetCell(8, 1)->Center(); }

    const std::vector<std::string> rows{"##########", "###1######", "##########", "## ##2####",
                                        "##########", "##########", "#1########"};
    Ref<Camera> camera;
};

/// The conditions that must hold once the board has come to rest. It follows the play to know them.
struct Rest {
    explicit Rest(Ref<Object> life) {
        GameActionHandler::S().OnAction.Add({life, [this](GameActionTypeID id, Thing thing, int) {
                                                 if (id == GameActionTypeID::Create)
                                                     ++owned[thing->PrefabName];
                                             }});
        DrawnObject::S().OnObjectDestroy.Add({life, [this](Thing thing) { Dies(*thing); }});
        GameEvent_EnterEggStorage::Listen(
            {life, [this](int, Ptr<MatchObjectDefinition> egg) { --owned[egg->PrefabName]; }});
    }

    void Dies(const DrawnObject& thing) {
        using enum DeathReasonID;
        DeathReasonID why = thing.m_deathReason;
        if (why == None || why == ToBubble || why == ToHouse || why == ToStorage) return;  // it is kept
        if (why == Tapped)
            --owned[thing.PrefabName];  // its contents are out
        else
            ForAllIn(thing, [this](const std::string& name) { --owned[name]; });
    }
    /// The player let go of it.
    void Dropped(const Thing& thing) {
        if (thing && thing->RequiresCellPlacement() && thing->Matchable()) landing.push_back(thing);
    }
    /// After each frame.
    void Follow() {
        std::erase_if(landing, [this](const Thing& thing) {
            if (!thing || thing->Selected()) return true;
            if (thing->Idle()) LookAround(thing);
            return thing->State() != MatchStateID::SwoopingToCell;
        });
    }

    /// Things that aren't at rest yet follow the new options.
    void OptionsChange() {
        std::erase_if(alike, [](const Group& group) {
            return !StillLies(group) ||
                   std::ranges::any_of(group, [](const auto& each) { return each.first->m_looksAgain; });
        });
    }

    /// Returns what isn't at rest, or wrong; empty if everything is fine.
    std::string Unrest() const {
        std::string text;
        for (const Thing& thing : DrawnObject::GetAllDrawnObjects()) {
            bool isInHand = thing->Selected() || (thing->m_matchTarget && thing->m_matchTarget->Selected());
            if (!thing->Idle() && thing->State() != MatchStateID::BeingCarried && !isInHand)
                text += thing->ToString() + " is " + EnumText(thing->State()) + "\n";
        }
        for (const Group& group : alike)
            if (StillLies(group)) text += group.front().first->ToString() + " lies beside its like\n";
        const AudioManager::Statics& sounds = AudioManager::S();
        if (sounds.Frame == Time::FrameNumber())
            for (Ptr<SoundClip> clip : sounds.InFrame) text += clip->Name() + " sounds\n";
        if (MagicWaits()) text += "the harvest magic stands still\n";
        return text + Losses();
    }

private:
    using Group = std::vector<std::pair<Thing, MetaCell>>;

    template <class Visit>
    static void ForAllIn(const SaveData_DrawnObject& record, Visit visit) {
        visit(record.m_prefabName);
        for (const SaveData_DrawnObject& each : record.m_customLootData.m_instanceLoot) ForAllIn(each, visit);
        if (record.m_TrashcanInfo && record.m_TrashcanInfo->rubbish)
            ForAllIn(*record.m_TrashcanInfo->rubbish, visit);
        if (record.m_monsterData && record.m_monsterData->m_carryObject)
            ForAllIn(*record.m_monsterData->m_carryObject, visit);
    }
    template <class Visit>
    static void ForAllIn(const DrawnObject& thing, Visit visit) {
        visit(thing.PrefabName);
        if (thing.HasCustomLoot())
            for (const SaveData_DrawnObject& each : thing.m_customLootBundle->InstanceLoot)
                ForAllIn(each, visit);
        if (auto can = thing.GetComponent<Component_TrashCan>(); can && !can->CanTrash())
            visit(can->GetRubbishPrefabName());
    }

    /// Compares with what the player had, got and gave away.
    std::string Losses() const {
        std::string text;
        int power = 0;
        std::map<std::string, int> missing = owned;
        for (const Thing& thing : DrawnObject::GetAllDrawnObjects()) {
            power += thing->Definition->DragonPower;
            ForAllIn(*thing, [&](const std::string& name) { --missing[name]; });
        }
        for (const auto& [guid, dragon] : Monster::S().InActiveMonsters) {
            power += dragon.Definition->DragonPower;
            ForAllIn(*dragon.Record, [&](const std::string& name) { --missing[name]; });
        }
        for (const auto& [name, count] : missing)
            if (count != 0)
                text += fmt::format("{} {} {}\n", std::abs(count), name, count < 0 ? "too many" : "lost");
        if (int counted = DrawnObject::Here().TotalDragonPower; counted != power)
            text += fmt::format("dragon power is {}, not {}\n", counted, power);
        return text;
    }

    /// Where it lands, enough of its kind may already be next to each other.
    void LookAround(const Thing& thing) {
        const GameSettings& settings = GameSettings::S();
        if (settings.CampMergeRequiresOverlapToInitiate) return;
        List<Thing> found;  // wide ones appear twice
        thing->CheckForMatchPartnersInCell(thing->Footprint(), found);
        Group group{{thing, thing->Footprint()}};
        for (const Thing& each : found) {
            if (each->IsOrnament() || each->Selected()) return;  // others may only touch through it
            std::pair member(each, each->Footprint());
            if (!std::ranges::count(group, member)) group.push_back(member);
        }
        bool isEgg = settings.PreferDragonMerge5 && thing->HasCategory(CategoryID::Eggs);
        if (group.size() >= (isEgg ? 5 : 3)) alike.push_back(group);
    }
    static bool StillLies(const Group& group) {
        return std::ranges::all_of(group, [](const auto& each) {
            const Thing& thing = each.first;
            return thing && thing->Idle() && thing->Matchable() && !thing->Selected() &&
                   thing->Footprint() == each.second;
        });
    }

    /// Whether it waits although there is work, and somebody who could do that.
    static bool MagicWaits() {
        Ptr<MatchObjectDefinition> kind = SuperAction_Component::Definition();
        if (!kind || Board::Instance()->BoardTooFullForBeingToHarvest()) return false;
        auto isWork = [&](const DrawnObject& thing) {
            return thing.Definition == kind && thing.Harvest_IsAvailable(AutonomyLevelID::Super);
        };
        auto isFree = [](const DrawnObject& thing) {
            Ref<Monster> dragon = thing.AsMonster();
            return dragon && dragon->Idle() && !dragon->Selected() && dragon->HasWorkCapacityAvailable() &&
                   dragon->MonsterState == MonsterStateID::Idle;
        };
        return !AllThings(isWork).IsEmpty() && !AllThings(isFree).IsEmpty();
    }

    std::map<std::string, int> owned;  // by kind
    std::vector<Thing> landing;
    std::vector<Group> alike;  // were next to each other when one of them landed
};

/// The player's actions, and the events that interrupt them.
struct RandomPlayer : Camp {
    // ---- With the finger ----
    Vector2 AnyPlace() {
        return {board->CenterX() + Globals::Random(-8, 8), board->CenterY() + Globals::Random(-5, 5)};
    }
    Vector2 BesideAlike(const Thing& thing) {
        Thing like = AnyThing([&](const DrawnObject& other) {
            return thing != &other && thing->Definition == other.Definition && other.Footprint();
        });
        if (!like) return AnyPlace();
        const MetaCell& at = like->Footprint();
        float x = float(at.m_xCellIndexLowerLeft) + 0.5f, y = float(at.m_yCellIndexLowerLeft) + 0.5f;
        float width = float(at.m_widthInCells), height = float(at.m_heightInCells);
        return Globals::RandomElement(
            List<Vector2>{Board::MapGridToWorld(x - 1, y), Board::MapGridToWorld(x, y - 1),
                          Board::MapGridToWorld(x + width, y), Board::MapGridToWorld(x, y + height)});
    }
    Vector2 AnyTarget(const Thing& thing) {
        switch (Globals::RandomInt(0, 7)) {
            case 0: return AnyPlace();
            case 1: return ButtonPlace();
            case 2:
            case 3: return AnyThing([](const DrawnObject&) { return true; })->Position2D();
            default: return BesideAlike(thing);
        }
    }
    void Hold(Vector2 world, bool isDown, int frames) {
        inject::Mouse(camera->WorldToScreen({world, 0}), isDown);
        while (frames-- > 0) {
            RunFrame();
            rest.Follow();
        }
    }
    void Drag(const Thing& thing) {
        Vector2 from = thing->Position2D(), to = AnyTarget(thing);
        Ref<Cell> cell = board->GetCell(to);
        Tell("drags", thing, cell ? "to " + cell->UniqueCellID() : "out");
        for (int step = 1; step <= 3; ++step) {
            if (Globals::Chance(0.05f)) Do(deeds);
            if (Globals::Chance(0.05f)) Do(mishaps);
            Hold(from + (to - from) * (float(step) / 3), true, Globals::RandomInt(1, 8));
        }
        Thing held = Mover().IsDraggingObject() ? Mover().ActiveObject() : nullptr;
        Hold(to, false, 1);
        rest.Dropped(held);
        // Under a window or button, the drop may have to wait.
        if (Mover().IsDraggingObject() && held->TargetFootprint()) ExpectToStay(held);
    }
    /// Wherever the finger goes now.
    void ExpectToStay(const Thing& dropped) {
        MetaCell target = dropped->TargetFootprint();
        bool isFree = target.CanBeOccupiedBy(dropped);
        Hold(AnyPlace(), false, 1);
        Answer();
        if (isFree && dropped)
            EXPECT_EQ(dropped->TargetFootprint().ToString(), target.ToString())
                << dropped->ToString() << " follows the finger";
    }
    /// Answers questions with yes or no at random.
    void Answer() {
        for (auto view = PopupManager::GetCurrentTransition(); view;
             view = PopupManager::GetCurrentTransition()) {
            if (view->IsShowing()) {
                auto question = PopupManager::GetCurrentDefinition();
                Globals::CoinFlip() ? question->Confirm() : question->Cancel();
                question->CloseCallback();
                question->TryClosePanel();
            }
            RunFrame();
        }
    }
    static MasterObjectMover& Mover() { return MasterObjectMover::Instance(); }

    // ---- With what the game offers ----
    struct Deed {
        const char* name;
        std::function<void(const Thing&)> run;
        std::function<bool(const DrawnObject&)> suits = [](const DrawnObject&) { return true; };
    };
    const std::vector<Deed> deeds{
        {"locks or frees", [](const Thing& thing) { thing->SetLockMode(!thing->InLockMode(), false); }},
        {"displays", [](const Thing& thing) { thing->SetInactivation(); },
         [](const DrawnObject& thing) { return thing.Definition->CanDisplayInactivation(); }},
        {"sells", [](const Thing& thing) { thing->TrySell(true, true); }},
        {"stores", [](const Thing& thing) { EggStorageMgr::GetInstance().QuickEnterDrawnObject(thing); },
         [](const DrawnObject& thing) { return thing.HasCategory(CategoryID::Storable); }},
        {"empties the storage, not for", [](const Thing&) { EggStorageMgr::GetInstance().QuickExitEgg(); }},
        {"harvests by magic",
         [](const Thing& thing) {
             bool takesAll = thing->Definition->CanDisplayBatchHarvest() && Globals::CoinFlip();
             SuperAction_Component::StartSuperAction(thing, takesAll);
         },
         [](const DrawnObject& thing) { return thing.Harvest_IsAvailable(AutonomyLevelID::Super); }},
        {"takes out of the can",
         [](const Thing& thing) { thing->GetComponent<Component_TrashCan>()->ReleaseRubbish(); },
         [](const DrawnObject& thing) {
             auto can = thing.GetComponent<Component_TrashCan>();
             return can && can->IsDigesting();
         }}};
    void Do(const std::vector<Deed>& all) {
        const Deed& deed = all[size_t(Globals::RandomInt(0, int(all.size()) - 1))];
        Thing thing = AnyThing(
            [&](const DrawnObject& each) { return !each.AsBeing() && !each.IsDying() && deed.suits(each); });
        if (!thing) return;
        Tell(deed.name, thing);
        deed.run(thing);
    }
    /// Sends a dragon to some work. The others continue with theirs.
    void Order() {
        Thing work = AnyThing([](const DrawnObject& thing) {
            return !thing.AsBeing() && thing.Harvest_IsAvailable(AutonomyLevelID::UserDirected);
        });
        if (!work) return;
        Tell("sends a dragon to", work);
        std::vector<std::pair<Ref<Monster>, Thing>> sent;
        for (const Ref<Monster>& dragon : Monster::S().Monsters)
            if (dragon->AutonomyLevel == AutonomyLevelID::UserDirected && dragon->ActionTarget())
                sent.push_back({dragon, dragon->ActionTarget()});
        work->DoubleTapped();
        for (const auto& [dragon, target] : sent)
            EXPECT_EQ(dragon->ActionTarget(), target) << dragon->ToString() << " leaves its target";
    }
    void ChangeAnOption() {
        GameSettings& settings = GameSettings::S();
        bool* options[] = {&settings.CampMergeRequiresOverlapToInitiate, &settings.CampAllowChainReactions,
                           &settings.PreferDragonMerge5, &settings.CampAutonomyOn,
                           &settings.MatchCountDisplay};
        rest.OptionsChange();
        int option = Globals::RandomInt(0, int(std::size(options)) - 1);
        *options[option] = Globals::CoinFlip();
        Tell(fmt::format("switches option {} {}", option, *options[option] ? "on" : "off"));
    }
    void LeaveAndComeBack() {
        Tell("leaves and comes back");
        Answer();
        RunFrame();  // new things join the others
        SuperAction_Component::StopAction();
        for (const Thing& thing :
             AllThings([](const DrawnObject& each) { return !each.ShouldSave() && each.IsDying(); }))
            rest.Dies(*thing);
        std::multiset<std::string> before = Belongings(), after;
        LeaveToComeBack();
        loading = Make<Level>();
        loading->ID = level->ID;
        Game::S().CurrentLevel = loading;
        Play(rows, true);
        RunFrame();
        after = Belongings();
        std::vector<std::string> lost, found;
        std::ranges::set_difference(before, after, std::back_inserter(lost));
        std::ranges::set_difference(after, before, std::back_inserter(found));
        EXPECT_EQ(lost, found);
    }
    /// Everything on the board and in its bubbles, with its remaining uses.
    static std::multiset<std::string> Belongings() {
        std::multiset<std::string> all;
        auto add = [&](const SaveData_DrawnObject& thing) {
            all.insert(fmt::format(
                "{}: {} taps{}, {} owed, {} harvests, {} HP{}{}", thing.m_prefabName, thing.m_tapsLeft,
                thing.m_onTapCostPaid ? " (paid)" : "", thing.TapLootLeftToDrop, thing.m_harvestChargesLeft,
                thing.m_hp, thing.m_lockMode ? ", fixed" : "", thing.Inactivation ? ", on display" : ""));
        };
        for (const Thing& thing : DrawnObject::GetSaveList()) {
            if (!thing->HasCustomLoot()) {
                add(thing->GetSaveDataObject());
                continue;
            }
            for (const std::string& name : thing->m_customLootBundle->PrefabLoot) all.insert(name);
            for (const SaveData_DrawnObject& each : thing->m_customLootBundle->InstanceLoot) add(each);
        }
        return all;
    }

    // ---- Mishaps ----
    const std::vector<Deed> mishaps{
        {"loses all hit points of", [](const Thing& thing) { thing->DieFromNoHP(); }},
        {"is too late for",
         [](const Thing& thing) { thing->TrySetToSetToDying(DeathReasonID::LifeTimedOut); }},
        {"loses", [](const Thing& thing) { thing->DestroyDrawnObject(DeathReasonID::Replaced); }},
        {"finds a seed in place of",
         [](const Thing& thing) { thing->DestroyAndReplaceWith(&Kind("Seed"), false); },
         [](const DrawnObject& thing) { return thing.RequiresCellPlacement(); }},
        {"pulls with a magnet at",
         [this](const Thing& thing) {
             const MatchObjectDefinition& kind = *thing->Definition;
             if (MetaCell place =
                     board->GetMetaCellNear({.width = kind.WidthInTiles, .height = kind.HeightInTiles}))
                 thing->BeAttractedBy(place);
         },
         [](const DrawnObject& thing) { return thing.RequiresCellPlacement() && thing.Idle(); }},
        {"is asked something beside",
         [](const Thing&) { PopupManager::Show(ModalGeneric2ButtonDefinition::Create("", "")); }},
        {"is shown elsewhere than",
         [this](const Thing&) {
             camera->GetNode()->SetPosition(
                 {board->CenterX() + Globals::Random(2), board->CenterY() + Globals::Random(2), -10});
         }},
        {"sees land die or live, perhaps below", [this](const Thing& thing) {
             Thing held = Mover().ActiveObject();
             const MetaCell& place = (held ? held : thing)->Footprint();
             Ref<Cell> cell =
                 place ? place.Anchor() : board->AllCells[Globals::RandomInt(0, board->AllCells.Count() - 1)];
             if (!cell->TryInfiniteHeal()) cell->MakeDead(1);
         }}};
    /// There is always something to do.
    void Supply(bool isCrowded) {
        auto create = [this](const char* name) {
            DrawnObject::CreateAtPointAndSwoopToFreeCell(name, AnyPlace(), CreateReason::Harvest);
        };
        if (DrawnObject::GetAllDrawnObjects().Count() < (isCrowded ? 90 : 36))
            create(
                Globals::RandomElement(List<const char*>{"Seed", "Seed", "Seed", "Seed", "Sprout", "Spark"}));
        for (auto [name, least] : {std::pair("Bush", 3), {"House", 1}, {"Can", 1}})
            if (Count(name) < least) create(name);
        if (Monster::NumMonsters() < 3) create("Dragon");
        for (const char* done : {"Flower", "Loot_Orb_1_Root"})
            if (Count(done) > 3)
                DrawnObject::Here().DrawnObjectLists[&Kind(done)].First()->TrySetToSetToDying(
                    DeathReasonID::Sold);
    }

    // ---- The last actions ----
    void Tell(std::string_view what, const Thing& thing = {}, std::string_view more = "") {
        told.push_back(fmt::format("{} {} {}", what, thing ? thing->ToString() : "", more));
        if (told.size() > 12) told.erase(told.begin());
    }
    std::vector<std::string> told;
    Rest rest{listener.Get()};
};
}  // namespace

/// MOVES=100000 plays longer, SEED=2 plays another game.
TEST_F(RandomPlayer, NeverBreaksTheBoard) {
    int seed = getenv("SEED") ? atoi(getenv("SEED")) : 11;
    int count = getenv("MOVES") ? atoi(getenv("MOVES")) : 2000, merges = 0, taps = 0;
    Globals::SeedRandom(seed);
    Open();
    GameActionHandler::S().OnAction.Add({listener.Get(), [&](GameActionTypeID id, Thing, int) {
                                             merges += id == GameActionTypeID::Match;
                                             taps += id == GameActionTypeID::Activate;
                                         }});
    LogCapture log;
    for (int move = 1; move <= count && !HasFailure(); ++move) {
        Supply(move % 200 > 150);  // at times there is no room for the things from a tap
        if (Globals::Chance(0.05f)) Do(deeds);
        if (Globals::Chance(0.05f)) Do(mishaps);
        if (Globals::Chance(0.05f)) Order();
        if (Globals::Chance(0.02f)) ChangeAnOption();
        if (Globals::Chance(0.01f)) LeaveAndComeBack();
        if (Globals::Chance(0.05f) && !board->DeadCells.IsEmpty()) board->DeadCells[0]->TryInstantHeal();
        Thing thing = AnyThing([](const DrawnObject& each) { return !each.IsDying(); });
        Vector2 from = thing ? thing->Position2D() : AnyPlace();
        Hold(from, true, Globals::RandomInt(1, 3));
        if (thing && Globals::Chance(0.8f))
            Drag(thing);
        else
            Hold(from, false, 1);
        Hold(from, false, Globals::RandomInt(1, 20));
        Answer();
        std::string faults = BoardFaults();
        if (move % 40 == 0)
            for (int frame = 0; frame < 600 && (frame < 60 || !(faults = rest.Unrest()).empty()); ++frame)
                Hold(ButtonPlace(), false, 1);
        EXPECT_EQ(faults, "");
        if (HasFailure())
            ADD_FAILURE() << fmt::format("SEED={} MOVES={} repeats this. The last actions:\n{}", seed, move,
                                         fmt::join(told, "\n"));
    }
    EXPECT_FALSE(log.Has("NoneError"));
    EXPECT_GT(merges, count / 50);
    EXPECT_GT(taps, count / 50);
}
