#include "devtools/Autoplayer.h"

#include <fmt/format.h>

#include <algorithm>

#include "board/fog/Component_FogArea.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/game/Game.h"
#include "creatures/Enemy.h"
#include "creatures/Monster.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/script/Console.h"
#include "level/GameActionHandler.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/MatchRecipe.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"

namespace {
List<Ref<Cell>> Neighbors(const Ref<Cell>& cell) {
    List<Ref<Cell>> all;
    for (const Ref<Cell>& next : {cell->m_left, cell->m_right, cell->m_up, cell->m_down})
        if (next) all.Add(next);
    return all;
}

using Things = List<Ref<DrawnObject>>;
using Kind = Ptr<MatchObjectDefinition>;
void Collect(const Ref<Cell>& cell, Kind kind, const Ref<DrawnObject>& moved, Things& group) {
    Ref<DrawnObject> thing = cell->m_occupant;
    if (!thing || thing == moved || thing->Definition != kind || !thing->Idle() || group.Contains(thing))
        return;
    group.Add(thing);
    for (const Ref<Cell>& next : Neighbors(cell).Items()) Collect(next, kind, moved, group);
}
/// Who would merge with one of that kind in that cell.
Things GroupAt(const Ref<Cell>& cell, Kind kind, const Ref<DrawnObject>& moved = {}) {
    Things group;
    Collect(cell, kind, moved, group);
    for (const Ref<Cell>& next : Neighbors(cell).Items()) Collect(next, kind, moved, group);
    return group;
}

bool CanCome(const Ref<DrawnObject>& thing, const Things& group) {
    return thing->IsInADraggableState() && !group.Contains(thing);
}
int CountOutside(const Things& group, const Things& alike) {
    return int(
        std::ranges::count_if(alike.Items(), [&](const auto& thing) { return CanCome(thing, group); }));
}
Ref<DrawnObject> NearestOutside(const Things& group, const Things& alike, const Ref<Cell>& cell) {
    Ref<DrawnObject> nearest;
    auto way = [&](const Ref<DrawnObject>& thing) { return (thing->Position2D() - cell->Center()).Length(); };
    for (const Ref<DrawnObject>& thing : alike.Items())
        if (CanCome(thing, group) && (!nearest || way(thing) < way(nearest))) nearest = thing;
    return nearest;
}

Things OnBoard(const Things& all) {
    Things here;
    for (const Ref<DrawnObject>& thing : all.Items())
        if (thing && !thing->IsIcon && thing->Idle() && thing->m_metaCell) here.Add(thing);
    return here;
}

/// Whether merges make one of the other.
bool LeadsTo(const MatchObjectDefinition& kind, const std::string& goal) {
    const MatchObjectDefinition* each = &kind;
    for (int tier = 0; tier < 10 && each && each->MatchRecipe; ++tier) {
        const std::string& next = each->MatchRecipe->m_defaultOutput.m_outputPrefabName;
        if (next == goal) return true;
        each = MatchObjectDefinition::Find(next).Get();
    }
    return false;
}

bool HasIdleDragon() {
    for (const Ref<Monster>& dragon : Monster::S().Monsters)
        if (dragon && dragon->State() == MatchStateID::Idle &&
            (dragon->MonsterState == MonsterStateID::Idle || dragon->MonsterState == MonsterStateID::Wander))
            return true;
    return false;
}

const std::string& Wanted() {
    return Game::S().CurrentLevel->Data.LevelCompletionPrefabNeeded;
}
int HowManyAreMissing() {
    return Game::S().CurrentLevel->Data.LevelCompletionPrefabCount -
           DrawnObject::GetObjectCountOfType(MatchObjectDefinition::Find(Wanted()));
}

List<Shared<Goal>> OpenGoals() {
    List<Shared<Goal>> open;
    for (const Shared<Goal>& goal : Game::S().CurrentLevel->Data.Goals().ActiveStarGoals)
        if (!goal->Complete()) open.Add(goal);
    return open;
}
/// A goal asks for one of it, or for what it can become.
bool IsToBeMerged(const MatchObjectDefinition& kind) {
    return std::ranges::any_of(OpenGoals().Items(), [&](const Shared<Goal>& goal) {
        return LeadsTo(kind, goal->Data.ObjectTargetPrefabName);
    });
}
/// A goal asks for something to be done with it.
bool IsToBeUsed(const MatchObjectDefinition& kind) {
    return std::ranges::any_of(OpenGoals().Items(), [&](const Shared<Goal>& goal) {
        return kind.HasCategory(goal->Data.ObjectTargetCategory);
    });
}
}  // namespace

// ---- The game ----

void Autoplayer::Play(float seconds, bool wantsStars) {
    if (!Game::InLevelOrHome()) throw InvalidOperation("no level is open");
    Ref<Autoplayer> player = Exists() ? Instance() : Node::Create("Autoplayer")->AddComponent<Autoplayer>();
    player->m_state = "playing";
    player->m_levelID = Game::S().CurrentLevel->ID;
    player->m_wantsStars = wantsStars;
    player->m_secondsLeft = seconds;
    player->m_pause = k_secondsPerMove;
    player->m_moves = 0;
}
std::string Autoplayer::State() {
    return Exists() ? Instance()->m_state : "idle";
}

Event<bool>& Autoplayer::Searching() {
    struct Told {
        Event<bool> event;
    };
    return Static<Told>().event;
}

void Autoplayer::End(const char* state) {
    m_state = state;
    const Shared<Level>& level = Game::S().CurrentLevel;
    LogInfo(fmt::format("autoplay: {} {} after {} moves and {:.0f} s, with stars {}", m_levelID, state,
                        m_moves, level ? level->PlayerTime : 0, Console::Get("goals").value_or("")));
}
void Autoplayer::Tell(const std::string& what) const {
    Searching()(false);
    LogInfo(fmt::format("autoplay {:5.1f}: {}", Game::S().CurrentLevel->PlayerTime, what));
}

void Autoplayer::Update() {
    if (m_state != "playing") return;
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (!level || level->ID != m_levelID || level->m_state == LevelStateID::Defeat) return End("lost");
    if (level->m_state == LevelStateID::Complete) return End("won");
    m_pause -= Time::Delta();
    if (NGUI_TomeTipDialog::IsAnyShowing()) {
        if (m_pause < 0) NGUI_TomeTipDialog::Instance()->Tapped();
        if (m_pause < 0) m_pause = k_secondsPerMove;
    }
    if (Game::IsModalShowingInLevel()) return ClosePopup();
    m_popupSeconds = 0;
    if (!level->ShouldSimulateLevel()) return;
    m_secondsLeft -= Time::Delta();
    if (m_secondsLeft < 0) return End("late");
    if (m_pause > 0) return;
    m_pause = k_secondsPerMove;
    m_moves += Move();
}

/// The player reads it, and goes back.
void Autoplayer::ClosePopup() {
    constexpr float k_reading = 5;
    m_popupSeconds += Time::UnscaledDelta();
    if (m_popupSeconds < k_reading) return;
    m_popupSeconds = 0;
    ConsoleCommands::S().TEST_SimulateAndroidBackButtonPress = true;
}

bool Autoplayer::Move() {
    Searching()(true);
    bool isCrowded = Board::Instance()->EmptyLivingCells.Count() < 8;
    bool hasMoved = Fight() || OpenFog() || Merge(Use::Winning) || (isCrowded && Merge(Use::Other)) ||
                    Merge(Use::Helpful) || Tap(Use::Helpful) || SendDragon() || Merge(Use::Other) ||
                    Tap(Use::Other);
    if (!hasMoved) Searching()(false);
    return hasMoved;
}

Autoplayer::Use Autoplayer::UseOf(const MatchObjectDefinition& kind) const {
    if (LeadsTo(kind, Wanted())) return Use::Winning;
    for (CategoryID category : {CategoryID::Eggs, CategoryID::Nests, CategoryID::TreasureChests,
                                CategoryID::LootOrbs, CategoryID::DragonPortals})
        if (kind.HasCategory(category)) return Use::Helpful;
    bool isLife = kind.HasCategory(CategoryID::LifeOrbs) || kind.HasCategory(CategoryID::LifeFlowers) ||
                  LeadsTo(kind, "Life_Flower_1");
    if (isLife && !Board::Instance()->DeadCells.IsEmpty()) return Use::Helpful;
    if (IsToBeMerged(kind)) return Use::Helpful;
    for (const Ref<Cell>& cell : Board::Instance()->AllCells)
        if (cell->IsLockedKeyhole() && LeadsTo(kind, cell->KeyObjectDefinition->PrefabName))
            return Use::Helpful;
    return Use::Other;
}

// ---- Merging ----

Autoplayer::Drag Autoplayer::FindMerge(const Things& alike) {
    Drag best;
    Kind kind = alike.First()->Definition;
    for (const Ref<DrawnObject>& thing : alike.Items()) {
        List<Ref<Cell>> places = Neighbors(thing->m_metaCell.Anchor());
        places.Add(thing->m_metaCell.Anchor());
        for (const Ref<Cell>& place : places.Items()) {
            if (place->Dead() || place->IsLockedKeyhole() ||
                (place->m_occupant && place->m_occupant->Definition != kind))
                continue;
            Things group = GroupAt(place, kind);
            Ref<DrawnObject> other = NearestOutside(group, alike, place);
            Things movable = other ? Things{other} : alike;
            for (const Ref<DrawnObject>& moved : movable.Items()) {
                if (!moved->IsInADraggableState() || place->m_occupant == moved) continue;
                int meeting = std::min(GroupAt(place, kind, moved).Count() + 1, 5);
                // Where all stand alone, two meet first, and then a third one comes.
                bool isOfUse = meeting >= 3 || (!place->m_occupant && CountOutside(group, alike) >= 2);
                if (isOfUse && meeting > best.meeting) best = {moved, place, meeting};
            }
        }
    }
    return best.meeting >= 2 ? best : Drag();
}

Autoplayer::Drag Autoplayer::FindStepToFive(const Things& alike) {
    Drag best;
    Kind kind = alike.First()->Definition;
    for (const Ref<Cell>& middle : Board::Instance()->EmptyLivingCells) {
        Ref<Cell> free;
        int places = 0;
        for (const Ref<Cell>& next : Neighbors(middle).Items())
            if (next->EmptyAndAlive() && !next->IsLockedKeyhole() && GroupAt(next, kind).Count() <= 1) {
                free = next;
                ++places;
            }
        Things group = GroupAt(middle, kind);
        int here = group.Count();
        // The last one drops into the middle.
        if (here + places >= 4 && here + CountOutside(group, alike) >= 5 && here + 1 > best.meeting)
            best = {NearestOutside(group, alike, free), free, here + 1};
    }
    return best;
}

bool Autoplayer::Merge(Use use) {
    // Where there is nothing to win, points count, and five at once bring most.
    bool wantsFives = Wanted().empty(), hasRoom = Board::Instance()->EmptyLivingCells.Count() >= 15;
    Drag best;
    for (const auto& [kind, all] : DrawnObject::Here().DrawnObjectLists) {
        Things alike = OnBoard(all);
        if (!kind->Matchable() || kind->AreaInTiles() != 1 || alike.Count() < 3 || UseOf(*kind) != use ||
            kind->PrefabName == Wanted())
            continue;
        // Three chests hold more than a better one, and three flowers bear more.
        bool isBetterAlone = kind->HasCategory(CategoryID::TreasureChests) || kind->TapRechargeMax > 0;
        if (use != Use::Winning && isBetterAlone && !IsToBeMerged(*kind)) continue;
        // In the camp, three keys or eggs are worth more than five later.
        bool mayWait = use != Use::Helpful || !Game::InAHomeArea();
        if (wantsFives && hasRoom && mayWait && alike.Count() < 5) continue;
        Drag merge = FindMerge(alike);
        bool makesWanted = kind->MatchRecipe->m_defaultOutput.m_outputPrefabName == Wanted(),
             isLast = makesWanted && HowManyAreMissing() == 1;
        if (makesWanted && m_wantsStars && !OpenGoals().IsEmpty()) continue;
        if ((use == Use::Winning || wantsFives) && alike.Count() >= 5 && merge.meeting < 5 && !isLast)
            if (Drag step = FindStepToFive(alike); step.thing) return DragTo(step, "gathers");
        if (merge.meeting > best.meeting) best = merge;
    }
    return best.thing && DragTo(best, best.meeting < 3 ? "gathers" : "merges");
}

bool Autoplayer::DragTo(const Drag& drag, const char* what) {
    Tell(fmt::format("{} {} {}", what, drag.meeting, drag.thing->Definition->PrefabName.c_str()));
    drag.thing->Select();
    drag.thing->UpdateDragOrClickTargetCell(MetaCell(drag.to));
    drag.thing->m_userDirectedOnGridSwoop = drag.thing->State() == MatchStateID::SwoopingToCell;
    drag.thing->PlayerDroppedFromDrag();
    drag.thing->Deselect();
    return true;
}

bool Autoplayer::OpenFog() {
    for (const Ref<Cell>& cell : Board::Instance()->AllCells) {
        if (!cell->IsLockedKeyhole() || cell->Dead() || cell->m_occupant) continue;
        for (const Ref<DrawnObject>& key :
             OnBoard(DrawnObject::Here().DrawnObjectLists[cell->KeyObjectDefinition]).Items())
            if (key->IsInADraggableState()) return DragTo({key, cell, 1}, "opens the fog with");
    }
    // Other land has a price, too, which only players pay.
    for (const auto& [group, area] : Board::Instance()->m_fogMap.FogAreas)
        if (area && !area->IsClearing() && area->FogGoal() && area->FogGoal()->Complete() &&
            area->FogGoal()->GoalType() == GameActionTypeID::DragonPower) {
            Tell("opens the fog");
            area->Tapped();
            return true;
        }
    return false;
}

// ---- Taps ----

namespace {
/// A tap on it opens a question, which only players answer.
bool Asks(const OnTapBehaviorDefinition& behavior) {
    return behavior.Event_CustomTapFunction == "CustomCall_OpenCharger" ||
           behavior.Event_CustomTapFunction == "CustomCall_BringHomeFromEvent";
}
}  // namespace

bool Autoplayer::Tap(Use use) {
    bool hasRoom = Board::Instance()->EmptyLivingCells.Count() >= 4;
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects().Items()) {
        if (!thing || thing->IsIcon || !thing->Idle() || !thing->IsInASelectableState()) continue;
        const MatchObjectDefinition& kind = *thing->Definition;
        if (!kind.TapBehavior || kind.IsUIKindOfObject || m_menus.Contains(thing->Definition) ||
            !thing->HasTapsAvailable() || thing->OnTapRequiresPayment() || Asks(*kind.TapBehavior))
            continue;
        if (!hasRoom && !kind.TapBehavior->CreateOnTap.empty() && !kind.HasCategory(CategoryID::LifeOrbs))
            continue;
        Use found = UseOf(kind);
        bool isNeeded = kind.PrefabName == Wanted() || (found == Use::Winning && kind.TapBehavior->DieOnTap);
        bool isLifeToKeep = kind.HasCategory(CategoryID::LifeOrbs) && found == Use::Other;
        if (isNeeded || isLifeToKeep || (found == Use::Other) != (use == Use::Other)) continue;
        Tell("taps " + std::string(kind.PrefabName));
        thing->ConfirmedTap();
        if (thing && thing->Idle() && kind.TapBehavior->CreateOnTap.empty()) m_menus.Add(thing->Definition);
        return true;
    }
    return false;
}

bool Autoplayer::Fight() {
    for (const Ref<Enemy>& enemy : List(Enemy::S().Enemies).Items())
        if (enemy && enemy->BeingIsAttackable() && enemy->m_numDragonAttackers == 0 && HasIdleDragon()) {
            Tell("sends all dragons to " + std::string(enemy->Definition->PrefabName));
            enemy->DoubleTapped();
            return true;
        }
    return false;
}

bool Autoplayer::SendDragon() {
    if (!HasIdleDragon()) return false;
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects().Items()) {
        if (!thing || thing->IsIcon || !thing->AvailableForGeneralUse() || thing->AsBeing()) continue;
        bool isToBreak = thing->Definition->DragonBreakable && thing->m_numDragonAttackers == 0 &&
                         (UseOf(*thing->Definition) != Use::Winning || IsToBeUsed(*thing->Definition));
        if (!isToBreak && !thing->Harvest_IsAvailable(AutonomyLevelID::UserDirected)) continue;
        Tell("sends a dragon to " + std::string(thing->Definition->PrefabName));
        Monster::TrySendDragonToInteractWithTarget_FromDoubleTap(thing);
        return true;
    }
    return false;
}
