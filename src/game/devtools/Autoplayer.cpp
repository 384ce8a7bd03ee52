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
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/infobar/MagnetController.h"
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
/// The things that would merge with one of that kind in that cell.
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
        if (thing && !thing->IsIcon && thing->Idle() && thing->Footprint()) here.Add(thing);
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

Kind OutcomeOf(const MatchObjectDefinition& kind) {
    return kind.MatchRecipe
               ? MatchObjectDefinition::Find(kind.MatchRecipe->m_defaultOutput.m_outputPrefabName)
               : nullptr;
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
    return Game::S().CurrentLevel->Data.LevelCompletionPrefabCount - GoalManager::CountToWin();
}

/// There are enough for a merge, and they aren't the final goal.
bool CanMerge(const MatchObjectDefinition& kind, const Things& alike) {
    return kind.Matchable() && kind.AreaInTiles() == 1 && alike.Count() >= 3 && kind.PrefabName != Wanted();
}

List<Shared<Goal>> OpenGoals() {
    List<Shared<Goal>> open;
    for (const Shared<Goal>& goal : Game::S().CurrentLevel->Data.Goals().ActiveStarGoals)
        if (!goal->Complete()) open.Add(goal);
    return open;
}
bool IsOpen(GameActionTypeID goal) {
    return std::ranges::any_of(OpenGoals().Items(),
                               [&](const Shared<Goal>& each) { return each->GoalType() == goal; });
}
/// It only gives life, and there is no dead land left.
bool BearsForNothing(const MatchObjectDefinition& kind) {
    return kind.HarvestRequiresDeadLand && Board::Instance()->DeadCells.IsEmpty();
}
/// A goal needs one of these, or something that it merges into.
bool IsToBeMerged(const MatchObjectDefinition& kind) {
    return std::ranges::any_of(OpenGoals().Items(), [&](const Shared<Goal>& goal) {
        return LeadsTo(kind, goal->Data.ObjectTargetPrefabName);
    });
}
/// A goal needs something to be done with it.
bool IsToBeUsed(const MatchObjectDefinition& kind) {
    return std::ranges::any_of(OpenGoals().Items(), [&](const Shared<Goal>& goal) {
        return kind.HasCategory(goal->Data.ObjectTargetCategory);
    });
}
}  // namespace

// ---- The game ----

void Autoplayer::Play(float seconds, Manner manner) {
    if (!Game::InLevelOrHome()) throw InvalidOperation("no level is open");
    Ref<Autoplayer> player = Exists() ? Instance() : Node::Create("Autoplayer")->AddComponent<Autoplayer>();
    player->m_state = "playing";
    player->m_levelID = Game::S().CurrentLevel->ID;
    player->m_manner = manner;
    player->m_secondsLeft = seconds;
    player->m_pause = k_secondsPerMove;
    player->m_moves = player->m_looks = player->m_gathers = 0;
    player->m_looksOnFor = player->m_longest = 0;
    player->m_gathered = nullptr;
    player->m_tried.Clear();
}
std::string Autoplayer::State() {
    return Exists() ? Instance()->m_state : "idle";
}

float Autoplayer::ShareLookingOn() {
    if (!Exists() || Instance()->m_looks == 0) return 0;
    return 1 - float(Instance()->m_moves) / float(Instance()->m_looks);
}

float Autoplayer::LongestLookingOn() {
    return Exists() ? Instance()->m_longest : 0;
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
    LogInfo(
        fmt::format("autoplay: {} {} after {} moves and {:.0f} s, {:.0f} % without a move, with stars {}, "
                    "and {} points",
                    m_levelID, state, m_moves, level ? level->PlayerTime : 0, ShareLookingOn() * 100,
                    Console::Get("goals").value_or(""), level ? level->Points : 0));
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
    ++m_looks;
    bool hasMoved = m_manner == Manner::Careless ? MoveCarelessly() : Move();
    if (!hasMoved && m_looksOnFor == 0)
        LogInfo(fmt::format("autoplay {:5.1f}: finds no move, {} cells dead, with stars {}",
                            level->PlayerTime, Board::Instance()->DeadCells.Count(),
                            Console::Get("goals").value_or("")));
    if (hasMoved && m_looksOnFor > 0)
        LogInfo(fmt::format("autoplay {:5.1f}: looked on for {:.0f} s", level->PlayerTime, m_looksOnFor));
    m_looksOnFor = hasMoved ? 0 : m_looksOnFor + k_secondsPerMove;
    m_longest = std::max(m_longest, m_looksOnFor);
    m_moves += hasMoved;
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
    bool wantsStars = WantsStars(), isCrowded = Board::Instance()->EmptyLivingCells.Count() < 8;
    m_waitsForFive = wantsStars && !isCrowded && IsOpen(GameActionTypeID::Match5Plus);
    bool hasMoved = Fight() || OpenFog() || (wantsStars && MoveForGoals()) || Merge(Use::Winning) ||
                    (isCrowded && Merge(Use::Other)) || Merge(Use::Helpful) || Tap(Use::Helpful) ||
                    SendDragon() || Merge(Use::Other) || Tap(Use::Other);
    if (!hasMoved && std::exchange(m_waitsForFive, false))
        hasMoved = Merge(Use::Winning) || Merge(Use::Helpful) || Merge(Use::Other);
    if (!hasMoved) Searching()(false);
    return hasMoved;
}

/// Things that take long, or that are missed by only merging.
bool Autoplayer::MoveForGoals() {
    bool needsDragons = IsOpen(GameActionTypeID::DropDragonOn) || IsOpen(GameActionTypeID::DestroyFromNoHP);
    return MergeDragons() || (needsDragons && SendDragon()) ||
           (IsOpen(GameActionTypeID::MatchCombo) && Combine());
}

/// Things that win come first. Taps only when there is nothing left to gather.
bool Autoplayer::MoveCarelessly() {
    Searching()(true);
    auto& lists = DrawnObject::Here().DrawnObjectLists;
    if (Kind kind = std::exchange(m_gathered, nullptr))
        if (Drag merge = FindMerge(OnBoard(lists[kind])); merge.thing) return DragTo(merge, "drops");
    Things chosen;
    for (const auto& [kind, all] : lists) {
        Things alike = OnBoard(all);
        if (!CanMerge(*kind, alike) || m_tried.Contains(kind) ||
            (!chosen.IsEmpty() && UseOf(*kind) >= UseOf(*chosen.First()->Definition)))
            continue;
        Things alive = alike;
        alive.RemoveAll([](const Ref<DrawnObject>& thing) { return !thing->IsInADraggableState(); });
        if (alive.Count() >= 3 || FindMerge(alike).meeting >= 3) chosen = alive;
    }
    if (!chosen.IsEmpty()) {
        Tell("gathers all " + std::string(chosen.First()->Definition->PrefabName));
        m_gathered = chosen.First()->Definition;
        m_tried.Add(m_gathered);
        MagnetController::Magnet(chosen.First(), false).Forget();
        return true;
    }
    m_tried.Clear();
    bool hasMoved = OpenFog() || Fight() || Tap(Use::Helpful) || Tap(Use::Other);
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

Autoplayer::Drag Autoplayer::FindMerge(const Things& alike) const {
    Drag best;
    if (alike.IsEmpty()) return best;
    Kind kind = alike.First()->Definition, outcome = OutcomeOf(*kind);
    for (const Ref<DrawnObject>& thing : alike.Items()) {
        List<Ref<Cell>> places = Neighbors(thing->Footprint().Anchor());
        places.Add(thing->Footprint().Anchor());
        for (const Ref<Cell>& place : places.Items()) {
            if (place->Dead() || place->IsLockedKeyhole() ||
                (place->m_occupant && place->m_occupant->Definition != kind))
                continue;
            Things group = GroupAt(place, kind);
            Ref<DrawnObject> other = NearestOutside(group, alike, place);
            Things movable = other ? Things{other} : alike;
            int beside = outcome ? GroupAt(place, outcome).Count() : 0;
            for (const Ref<DrawnObject>& moved : movable.Items()) {
                if (!moved->IsInADraggableState() || place->m_occupant == moved) continue;
                Things partners = GroupAt(place, kind, moved);
                Drag drag{moved, place, std::min(partners.Count() + 1, 5)};
                // If all are separate, bring two together first, and then a third.
                bool isOfUse = drag.meeting >= 3 || (!place->m_occupant && CountOutside(group, alike) >= 2);
                if (drag.meeting >= 3) {
                    drag.healed = int(std::ranges::count_if(partners.Items(), &DrawnObject::Dead));
                    drag.beside = std::min(beside, 2);
                }
                // The result must not merge on into the winning thing.
                if (outcome && WinsTooEarly(*outcome) && drag.beside + (drag.meeting >= 5) >= 2) continue;
                if (isOfUse && drag.Worth() > best.Worth()) best = drag;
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
        // The last one is dropped into the middle.
        if (free && here + places >= 4 && here + CountOutside(group, alike) >= 5 && here + 1 > best.meeting)
            best = {NearestOutside(group, alike, free), free, here + 1};
    }
    return best;
}

Autoplayer::Drag Autoplayer::FindStepToCombo(const Drag& merge) {
    Kind outcome = OutcomeOf(*merge.thing->Definition);
    Things alike = OnBoard(DrawnObject::Here().DrawnObjectLists[outcome]),
           beside = GroupAt(merge.to, outcome);
    for (const Ref<Cell>& place : Neighbors(merge.to).Items()) {
        if (!place->EmptyAndAlive() || place->IsLockedKeyhole()) continue;
        Things there = GroupAt(place, outcome);
        if (there.Count() > 1) continue;  // they would merge at once
        there.AddRange(beside);
        if (Ref<DrawnObject> other = NearestOutside(there, alike, place)) return {other, place, 2};
    }
    return {};
}

/// The result of one merge is the last piece that the next merge waits for.
bool Autoplayer::Combine() {
    Drag best, bestStep;
    for (const auto& [kind, all] : DrawnObject::Here().DrawnObjectLists) {
        Things alike = OnBoard(all);
        Kind outcome = CanMerge(*kind, alike) ? OutcomeOf(*kind) : nullptr;
        if (!outcome || !outcome->Matchable() || WinsTooEarly(*kind) || WinsTooEarly(*outcome)) continue;
        if (Kind last = OutcomeOf(*outcome); last && WinsTooEarly(*last)) continue;  // it might merge on
        Drag merge = FindMerge(alike);
        if (m_waitsForFive && m_gathers < k_mostGathers && alike.Count() >= 5 && merge.meeting < 5)
            if (Drag five = FindStepToFive(alike); five.thing) return Gather(five);
        if (merge.meeting < 3 || merge.beside < best.beside) continue;
        Drag step = merge.beside < 2 ? FindStepToCombo(merge) : Drag();
        if (merge.beside < 2 && !step.thing) continue;
        best = merge;
        bestStep = step;
    }
    if (bestStep.thing) return DragTo(bestStep, "prepares");
    return best.thing && DragTo(best, "combines");
}

/// Stars come before winning.
bool Autoplayer::WinsTooEarly(const MatchObjectDefinition& kind) const {
    return WantsStars() && kind.MatchRecipe && !OpenGoals().IsEmpty() &&
           kind.MatchRecipe->m_defaultOutput.m_outputPrefabName == Wanted();
}

bool Autoplayer::Merge(Use use) {
    // If there is nothing to win, points count, and merging five at once gives most.
    int room = Board::Instance()->EmptyLivingCells.Count();
    bool isForPoints = Wanted().empty(), wantsFives = isForPoints || m_waitsForFive || use == Use::Winning;
    Drag best;
    for (const auto& [kind, all] : DrawnObject::Here().DrawnObjectLists) {
        Things alike = OnBoard(all);
        if (m_manner == Manner::Plain)
            alike.RemoveAll([](const Ref<DrawnObject>& thing) { return thing->Dead(); });
        if (!CanMerge(*kind, alike) || UseOf(*kind) != use || WinsTooEarly(*kind)) continue;
        // Three chests hold more than one better chest, and three flowers give more.
        bool isBetterAlone = m_manner != Manner::Plain &&
                             (kind->HasCategory(CategoryID::TreasureChests) || kind->TapRechargeMax > 0);
        if (use != Use::Winning && isBetterAlone && !IsToBeMerged(*kind) && room >= 4) continue;
        // In the camp, three keys or eggs now are worth more than five later.
        bool mayWait = use != Use::Helpful || !Game::InAHomeArea();
        if ((m_waitsForFive || (isForPoints && room >= 15 && mayWait)) && alike.Count() < 5) continue;
        Drag merge = FindMerge(alike);
        bool isLast =
            kind->MatchRecipe->m_defaultOutput.m_outputPrefabName == Wanted() && HowManyAreMissing() == 1;
        if (wantsFives && m_gathers < k_mostGathers && alike.Count() >= 5 && merge.meeting < 5 && !isLast)
            if (Drag step = FindStepToFive(alike); step.thing) return Gather(step);
        if (merge.Worth() > best.Worth()) best = merge;
    }
    return best.thing && (best.meeting < 3 ? Gather(best) : DragTo(best, "merges"));
}

bool Autoplayer::Gather(const Drag& drag) {
    int gathers = m_gathers + 1;
    DragTo(drag, "gathers");
    m_gathers = gathers;
    return true;
}

/// Dragons need no cells, and come when called.
bool Autoplayer::MergeDragons() {
    for (const auto& [kind, all] : DrawnObject::Here().DrawnObjectLists) {
        if (!kind->IsAMonsterDef() || !kind->MatchRecipe || !IsToBeMerged(*kind)) continue;
        Things alike;
        for (const Ref<DrawnObject>& dragon : all.Items())
            if (dragon && !dragon->IsIcon && dragon->IsInASelectableState() && alike.Count() < 3)
                alike.Add(dragon);
        if (alike.Count() < 3) continue;
        Tell("merges 3 " + std::string(kind->PrefabName));
        Ref<DrawnObject> leader = alike.First();
        alike.RemoveAt(0);
        leader->MergeWith(alike);
        return true;
    }
    return false;
}

bool Autoplayer::DragTo(const Drag& drag, const char* what) {
    Tell(fmt::format("{} {} {}", what, drag.meeting, drag.thing->Definition->PrefabName.c_str()));
    m_gathers = 0;
    drag.thing->Select();
    drag.thing->FollowPlayerTo(MetaCell(drag.to));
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
    // Other land also has a price, which only human players pay.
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
/// A tap on it asks a question, which only human players answer.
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
        // Half of a life orb would be spent on the zomblins that are there.
        bool isLifeToKeep = kind.HasCategory(CategoryID::LifeOrbs) &&
                            (found == Use::Other || (m_manner == Manner::Stars && kind.ItemLevel >= 3 &&
                                                     Enemy::GetNumLivingEnemies() > 0));
        if (isNeeded || isLifeToKeep || BearsForNothing(kind) || (found == Use::Other) != (use == Use::Other))
            continue;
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
    // Closing the caves first would mean no more zomblins.
    bool needsCaves = m_manner == Manner::Stars && IsOpen(GameActionTypeID::KillZomblins);
    Ref<DrawnObject> chosen;
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects().Items()) {
        if (!thing || thing->IsIcon || !thing->AvailableForGeneralUse() || thing->AsBeing() ||
            (needsCaves && thing->HasCategory(CategoryID::ZomblinSpawner)))
            continue;
        const MatchObjectDefinition& kind = *thing->Definition;
        bool isWanted = IsToBeUsed(kind), isToBreak = kind.DragonBreakable &&
                                                      thing->m_numDragonAttackers == 0 &&
                                                      (isWanted || UseOf(kind) != Use::Winning);
        if (!isToBreak &&
            (BearsForNothing(kind) || !thing->Harvest_IsAvailable(AutonomyLevelID::UserDirected)))
            continue;
        if (m_manner == Manner::Plain && !isWanted) continue;
        // Prefers what breaks soonest, if a goal needs it.
        if (!chosen || (isWanted &&
                        (!IsToBeUsed(*chosen->Definition) || kind.ItemLevel < chosen->Definition->ItemLevel)))
            chosen = thing;
    }
    if (!chosen) return false;
    Tell("sends a dragon to " + std::string(chosen->Definition->PrefabName));
    Monster::TrySendDragonToInteractWithTarget_FromDoubleTap(chosen);
    return true;
}
