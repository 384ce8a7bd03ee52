// Random boards, played by the game and by the rules. Both must end in the same way.
#include <fmt/ranges.h>

#include "RandomBoards.h"
#include "core/game/GameSettings.h"
#include "core/objects/Globals.h"
#include "foundation/GlobalHelpers.h"
#include "level/LevelGoals.h"
#include "tests/game/objects/merge/Merging.h"

namespace {
using reckoning::Place;
using reckoning::Rules;
using reckoning::Scene;
using reckoning::Thing;

/// What a player sees at the end, and what goals have counted.
struct Ending {
    std::vector<std::string> rows;
    std::string more;

    bool operator==(const Ending&) const = default;
};

// ---- The player, who can play either of them ----

/// For a minute at most.
template <class Side>
void WaitForRest(Side& side) {
    for (int still = 0, frames = 0; still < 3 && frames < 3600; ++frames) {
        side.Wait(1);
        still = side.IsAtRest() ? still + 1 : 0;
    }
}

template <class Side>
void Play(const Scene& scene, Side& side) {
    for (const Scene::Move& move : scene.moves) {
        if (!side.Take(move.thing)) continue;
        for (Place place : move.way) {
            side.Carry(move.thing, place);
            side.Wait(move.pause);
        }
        side.LetGo(move.thing);
        move.haste > 0 ? side.Wait(move.haste) : WaitForRest(side);
    }
    WaitForRest(side);
}

template <class Side>
Ending Look(const Scene& scene, Side& side) {
    Ending ending;
    for (int y = scene.Height() - 1; y >= 0; --y) {
        std::string& row = ending.rows.emplace_back();
        for (int x = 0; x < scene.Width(); ++x) row += fmt::format("{:8}", side.Draw(x, y));
    }
    // Goals that ask for dead land are reached once there is none.
    auto isDead = [](const std::string& row) { return row.find('+') != row.npos; };
    bool allLives = std::ranges::none_of(ending.rows, isDead);
    for (const auto& [what, count] : side.Told())
        if (count != 0 && !(allLives && what == "HealDeadLandWithMatch"))
            ending.more += fmt::format("{} {}, ", what, count);
    std::vector<std::string> bubbles = side.Bubbles();
    std::ranges::sort(bubbles);
    ending.more += fmt::format("in bubbles: {}", fmt::join(bubbles, " "));
    if (!side.IsAtRest()) ending.more += ", and something still moves";
    return ending;
}

/// Dead land has a cross.
std::string DrawCell(const std::string& thing, bool isDead) {
    return (thing.empty() ? "." : thing) + (isDead ? "+" : "");
}

// ---- The rules ----

struct RulesSide {
    RulesSide(const Scene& scene, Rules::Chance draw)
        : rules(scene.Width(), scene.Height(), reckoning::AllKinds(), scene.options, std::move(draw)) {
        for (int x = 0; x < scene.Width(); ++x)
            for (int y = 0; y < scene.Height(); ++y) {
                char sign = scene.LandAt(x, y);
                reckoning::Cell& cell = *rules.CellAt(x, y);
                cell.isDead = sign >= '1' && sign <= '3';
                cell.isLand = sign != ' ';
            }
        for (const Scene::Start& start : scene.things) {
            Thing& thing = rules.Add(start.kind, start.place);
            thing.isFixed = start.isFixed;
            thing.isOrnament = start.isOrnament;
        }
    }

    bool Take(size_t thing) { return rules.things[thing].isHeld = rules.CanBeTaken(rules.things[thing]); }
    void Carry(size_t thing, Place place) { rules.Carry(rules.things[thing], place); }
    void LetGo(size_t thing) { rules.LetGo(rules.things[thing]); }
    void Wait(int frames) {
        while (frames-- > 0) rules.PassTime();
    }
    bool IsAtRest() const { return rules.IsAtRest(); }

    std::string Draw(int x, int y) {
        reckoning::Cell* cell = rules.CellAt(x, y);
        return cell ? DrawCell(cell->thing ? cell->thing->kind->name : "", cell->isDead) : "";
    }
    std::vector<std::string> Bubbles() const { return rules.bubbles; }
    const std::map<std::string, int>& Told() const { return rules.told; }

    Rules rules;
};

// ---- The game ----

struct Reckoning : Merging {
    void SetUp() override {
        Merging::SetUp();
        for (const reckoning::Kind& kind : reckoning::AllKinds()) AddKind(kind);
        Ref<Node> eye = Node::Create("Camera");
        eye->AddComponent<Camera>()->SetMain(true);
        eye->AddComponent<CameraManager>();
        for (const char* look : {"SelectedObject", "CannotLock", "Yellow", "Purple", "Brown"})
            for (const char* size : {"1x1", "2x1", "1x2", "2x2"})
                Put(fmt::format("Highlight_{}{}.node", look, size), R"({"name": "Highlight"})");
        GameActionHandler::S().OnAction.Add(
            {listener.Get(), [this](GameActionTypeID id, Ref<DrawnObject> thing, int count) {
                 if (id != GameActionTypeID::Create)
                     told[EnumText(id)] += count;
                 else if (thing->RequiresCellPlacement())
                     told["Create " + thing->PrefabName] += count;
             }});
    }
    static void AddKind(const reckoning::Kind& kind) {
        if (!MatchObjectDefinition::Find(kind.name)) Merging::AddKind(kind.name);
        MatchObjectDefinition& definition = Kind(kind.name);
        definition.Draggable = kind.isMovable;
        definition.WidthInTiles = kind.width;
        definition.HeightInTiles = kind.height;
        if (kind.isEgg) definition.Categories.Add(CategoryID::Eggs);
        if (kind.becomes.empty()) return;
        Combine(kind.name, kind.becomes);
        if (kind.gives.empty()) return;
        MatchRecipe& recipe = *MatchRecipe::S().owned.Items().back();
        int count = int(kind.gives.size());
        recipe.m_chanceOfAChanceDrop = 1;
        recipe.m_defaultDropsEvenIfChanceDrops = !kind.givesOnlyThese;
        recipe.m_additionalChanceOutputs.Add({kind.gives[0], {count, count}}, 1);
    }

    void Begin(const Scene& scene) {
        GlobalHelpers::SeedRandom(scene.luck);
        Merging::Play(scene.land);
        level->Data.IsAHomeArea = scene.options.eggsNeedFive;
        GameSettings& settings = GameSettings::S();
        settings.PreferDragonMerge5 = true;  // counts only in the camp
        settings.CampMergeRequiresOverlapToInitiate = settings.LevelMergeRequiresOverlapToInitiate =
            scene.options.mergesOnlyOnTop;
        settings.LevelForbiddenChainReactions = scene.options.mergesOnlyByHand;
        settings.CampAllowChainReactions = !scene.options.mergesOnlyByHand;
        LevelGoals::ForgetAll();
        level->Data.LevelID = level->ID;
        level->Data.Goals().Add({.LevelID = level->ID,
                                 .Chain = level->Data.IsAHomeArea ? GoalChainID::A : GoalChainID::NONE,
                                 .GoalID = "Heal",
                                 .ObjectiveType = GameActionTypeID::HealDeadLandWithMatch,
                                 .Count = 1000});
        level->Data.Goals().TryUpdateActiveGoalSetIfChainsExist();
        level->m_state = LevelStateID::Playing;
        things.clear();
        ways.clear();
        for (const Scene::Start& start : scene.things)
            things.push_back(Kind(start.kind).CreateInMetaCell(Of(start.place)));
        RunFrame();
        for (size_t i = 0; i < things.size(); ++i) {
            if (scene.things[i].isFixed) things[i]->SetLockMode(true, false);
            if (scene.things[i].isOrnament) things[i]->SetInactivation();
        }
        Follow();
        for (auto& [guid, way] : ways) way.drawn.clear();
        told.clear();
    }
    static MetaCell Of(Place place) { return MetaCell(place.x, place.y, place.width, place.height); }
    static Place Of(const MetaCell& place) {
        return {place.m_xCellIndexLowerLeft, place.m_yCellIndexLowerLeft, place.m_widthInCells,
                place.m_heightInCells};
    }

    bool Take(size_t thing) {
        if (!things[thing] || !things[thing]->IsInADraggableState() || !things[thing]->Idle()) return false;
        things[thing]->Select();
        return true;
    }
    void Carry(size_t thing, Place place) {
        things[thing]->FollowPlayerTo(Of(place));
        Follow();
    }
    void LetGo(size_t thing) {
        things[thing]->Deselect();
        Follow();
    }
    void Wait(int frames) {
        while (frames-- > 0) {
            RunFrame(false);
            Follow();
        }
    }
    bool IsAtRest() const { return isAtRest; }

    std::string Draw(int x, int y) const {
        Ref<Cell> cell = board->GetCell(x, y);
        return cell ? DrawCell(cell->m_occupant ? cell->m_occupant->PrefabName : "", cell->Dead()) : "";
    }
    std::vector<std::string> Bubbles() const {
        std::vector<std::string> all;
        for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects()) {
            if (!thing->m_customLootBundle) continue;
            for (const std::string& name : thing->m_customLootBundle->PrefabLoot)
                if (MatchObjectDefinition::Find(name)) all.push_back(name);
            for (const SaveData_DrawnObject& held : thing->m_customLootBundle->InstanceLoot)
                all.push_back(held.m_prefabName);
        }
        return all;
    }
    std::map<std::string, int> Told() {
        told["HealDeadLandWithMatch"] = level->Data.Goals().GetGoal("Heal")->TimesDoneSoFar;
        return told;
    }

    /// Records the places that things go to by themselves.
    void Follow() {
        isAtRest = true;
        for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects()) {
            isAtRest &= thing->Idle();
            if (!thing->RequiresCellPlacement()) continue;
            Way& way = ways[thing->Guid()];
            Place goal = Of(thing->TargetFootprint());
            if (!thing->Selected() && thing->TargetFootprint() && goal != way.goal) way.drawn.push_back(goal);
            way.goal = goal;
        }
    }
    /// The rules play the same scene, in which things go to the same places if they may.
    Ending Reckon(const Scene& scene) {
        std::vector<std::deque<Place>> drawn;  // in the order in which the things were created
        for (const auto& [guid, way] : ways) drawn.push_back(way.drawn);
        RulesSide rules(scene, [&](const Thing& thing, const std::vector<Place>& allowed) {
            if (size_t(thing.number) >= drawn.size())
                throw std::runtime_error("there is no such " + thing.kind->name);
            if (drawn[size_t(thing.number)].empty())
                throw std::runtime_error(thing.kind->name + " stays where it is");
            Place place = drawn[size_t(thing.number)].front();
            drawn[size_t(thing.number)].pop_front();
            if (std::ranges::find(allowed, place) == allowed.end())
                throw std::runtime_error(
                    fmt::format("{} goes to {},{}, where it may not", thing.kind->name, place.x, place.y));
            return place;
        });
        std::string wrong;
        try {
            ::Play(scene, rules);
        } catch (const std::runtime_error& error) {
            wrong = error.what();
        }
        Ending ending = Look(scene, rules);
        if (!wrong.empty()) ending.more = "shown up to where, in the game, " + wrong;
        return ending;
    }

    struct Endings {
        Ending before, game, rules;
    };
    Endings PlayBoth(const Scene& scene) {
        Begin(scene);
        Endings endings;
        endings.before = Look(scene, *this);
        ::Play(scene, *this);
        endings.game = Look(scene, *this);
        endings.rules = Reckon(scene);
        Leave();
        return endings;
    }

    struct Way {
        std::optional<Place> goal;
        std::deque<Place> drawn;
    };
    std::vector<Ref<DrawnObject>> things;
    std::map<uint64_t, Way> ways;
    std::map<std::string, int> told;
    bool isAtRest = true;
};

std::string Describe(const Scene& scene, const Reckoning::Endings& endings) {
    std::string text = "At first (0,0 is at the lower left, + is dead land):\n";
    for (const std::string& row : endings.before.rows) text += "  " + row + "\n";
    for (const Scene::Start& thing : scene.things) {
        if (thing.isFixed)
            text += fmt::format("fixed: {} at {},{}\n", thing.kind, thing.place.x, thing.place.y);
        if (thing.isOrnament)
            text += fmt::format("ornament: {} at {},{}\n", thing.kind, thing.place.x, thing.place.y);
    }
    if (scene.options.mergesOnlyOnTop) text += "Things merge only on top of each other.\n";
    if (scene.options.eggsNeedFive) text += "Eggs need five.\n";
    if (scene.options.mergesOnlyByHand) text += "Nothing merges on by itself.\n";
    for (const Scene::Move& move : scene.moves) {
        const Scene::Start& thing = scene.things[move.thing];
        text += fmt::format("{} at {},{} is taken", thing.kind, thing.place.x, thing.place.y);
        for (Place place : move.way) text += fmt::format(" to {},{}", place.x, place.y);
        if (move.pause > 0) text += ", held a while there";
        text += move.haste > 0 ? fmt::format(" and let go; {} frames later\n", move.haste) : " and let go.\n";
    }
    text += fmt::format("{:{}}By the rules:\n", "The game:", scene.Width() * 8 + 4);
    for (size_t i = 0; i < endings.game.rows.size(); ++i)
        text += fmt::format("  {}{} {}\n", endings.game.rows[i],
                            endings.game.rows[i] == endings.rules.rows[i] ? " " : "|", endings.rules.rows[i]);
    return text + "The game: " + endings.game.more + "\nBy the rules: " + endings.rules.more + "\n";
}
}  // namespace

/// BOARDS=100000 plays more of them, SEED=2 starts with another one.
TEST_F(Reckoning, TheGameFollowsTheRules) {
    int seed = getenv("SEED") ? atoi(getenv("SEED")) : 1, end = seed;
    end += getenv("BOARDS") ? atoi(getenv("BOARDS")) : 4000;
    auto isBroken = [this](const Scene& scene) {
        Endings endings = PlayBoth(scene);
        return endings.game != endings.rules;
    };
    for (int failures = 0; seed < end && failures < 3; ++seed) {
        Scene scene = reckoning::RandomScene(unsigned(seed));
        if (scene.things.empty() || !isBroken(scene)) continue;
        scene = reckoning::Smallest(scene, isBroken);
        ADD_FAILURE() << "The game has a fault, or it was changed on purpose and Rules.cpp must follow.\n"
                      << "SEED=" << seed << " BOARDS=1 repeats this.\n"
                      << Describe(scene, PlayBoth(scene));
        ++failures;
    }
}

/// They are dropped over a cell, but don't occupy it.
TEST_F(Reckoning, ObjectsThatNeedNoCellFollowTheRulesToo) {
    Kind("Seed").MatchRecipe = nullptr;  // no further merges here
    for (int seed = 1; seed <= 500 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        GlobalHelpers::SeedRandom(uint32_t(seed));
        int width = Globals::RandomInt(2, 6), height = Globals::RandomInt(2, 6);
        auto anyCell = [&] {
            return Place{Globals::RandomInt(0, width - 1), Globals::RandomInt(0, height - 1)};
        };
        Merging::Play(std::vector<std::string>(size_t(height), std::string(size_t(width), '#')));
        std::vector<Ref<DrawnObject>> sparks;
        std::vector<Place> cells;
        for (int count = Globals::RandomInt(2, 14); count > 0; --count) {
            cells.push_back(anyCell());
            sparks.push_back(DrawnObject::Create("Spark", CreateReason::Default));
            sparks.back()->SetRootPosition(cells.back().Center());
        }
        Wait(3);
        cells[0] = anyCell();
        sparks[0]->Select();
        sparks[0]->SetRootPosition(cells[0].Center());
        sparks[0]->OnDrag({});
        sparks[0]->Deselect();
        WaitForRest(*this);

        int inputs = reckoning::CountHovering(cells);
        reckoning::Yield yield = reckoning::YieldOf(inputs);
        std::string places;
        for (Place cell : cells) places += fmt::format(" {},{}", cell.x, cell.y);
        SCOPED_TRACE(fmt::format("Sparks on{}; {} of them touch, including the first one.", places, inputs));
        // Leftovers fly off, and may meet others.
        if (yield.things == 0 || yield.leftOver == 0) {
            EXPECT_EQ(Count("Seed") + int(Bubbles().size()), yield.things);
            EXPECT_EQ(Count("Spark"), int(cells.size()) - inputs + yield.leftOver);
        }
        Leave();
    }
}
