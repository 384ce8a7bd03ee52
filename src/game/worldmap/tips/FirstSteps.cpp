#include "worldmap/tips/FirstSteps.h"

#include <algorithm>
#include <cstdlib>

#include "board/camera/CameraManager.h"
#include "board/fog/Component_FogArea.h"
#include "board/fog/Component_KeyIndicator.h"
#include "board/fog/Component_KeyObject.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/input/InputManager.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "creatures/OwnedMonsterManager.h"
#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/SpriteRenderer.h"
#include "fx/RoomOverBoard.h"
#include "fx/motion/Tween.h"
#include "level/Level.h"
#include "level/LevelUtils.h"
#include "objects/PrefabDB.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/MatchRecipe.h"
#include "ui/BouncingArrow.h"
#include "ui/GoalInfoPanel.h"
#include "worldmap/tips/TomeTip.h"

namespace {
using Things = List<Ref<DrawnObject>>;
using Kind = MatchObjectDefinition;
// Seconds without a touch.
constexpr float k_idle = 4, k_idleLater = 8, k_again = 15, k_beforeSigns = 2, k_untilLost = 30;

bool IsBeginner() {
    if (!GameSettings::S().TutorialOn) return false;
    if (Game::InHomeCampArea())
        return Monster::S().Monsters.IsEmpty() && OwnedMonsterManager::GetOwnedMonstersCount() == 0;
    const LevelData& level = Game::S().CurrentLevel->Data;
    return level.LevelID.starts_with("Level_Start_") && !level.EverCompleted();
}
bool HasMerged() {
    return Game::S().CurrentLevel->Data.LevelID != "Level_Start_1" || LevelUtils::Stats().mergeCount > 0;
}

/// Whether there still is fog that needs a key. Quick players open it before the guide speaks of it.
bool IsFogLocked() {
    for (const Ref<Cell>& cell : Board::Instance()->AllCells)
        if (cell->IsLockedKeyhole()) return true;
    return false;
}

// ---- What comes next ----

struct Step {
    Ref<DrawnObject> thing;
    Vector2 to;
    Things others;     // waiting for it there
    float way = 1e6f;  // for everything that moves
};

Things ThatCanMove(const Things& all) {
    Things here;
    for (const Ref<DrawnObject>& thing : all)
        if (thing && !thing->IsIcon && thing->Idle() && thing->Footprint() && thing->IsInADraggableState())
            here.Add(thing);
    return here;
}

/// Next to each other, or only diagonally: then players wonder why they don't merge.
Things ThatSeemToTouch(const Things& alike) {
    Things close;
    for (const Ref<DrawnObject>& thing : alike)
        if (std::ranges::any_of(alike.Items(), [&](const Ref<DrawnObject>& other) {
                return other != thing &&
                       other->Footprint().Anchor()->GetDistance(*thing->Footprint().Anchor()) == 1;
            }))
            close.Add(thing);
    return close;
}

bool HaveACommonSide(const Cell& one, const Cell& other) {
    return std::abs(one.m_xIndex - other.m_xIndex) + std::abs(one.m_yIndex - other.m_yIndex) == 1;
}
/// A free place where a third one merges with them; none if it can't touch both.
Ref<Cell> PlaceBeside(const Ref<DrawnObject>& one, const Ref<DrawnObject>& other) {
    Ref<Cell> first = one->Footprint().Anchor(), second = other->Footprint().Anchor();
    bool areNeighbors = HaveACommonSide(*first, *second);
    for (const auto& [near, far] : {std::pair(first, second), {second, first}})
        for (const Ref<Cell>& cell : Board::Instance()->GetCellRing(near, 1))
            if (cell && cell->EmptyAndAlive() && !cell->IsLockedKeyhole() && HaveACommonSide(*cell, *near) &&
                (areNeighbors || HaveACommonSide(*cell, *far)))
                return cell;
    return nullptr;
}

/// Goes to the two that are closest to each other, or if there are many, to those nearest the middle of the
/// view. If all are too far apart to merge in one move, puts the first next to another.
Step FindMergeOf(const Things& alike) {
    constexpr float k_twoMoves = 1e5f;
    Step best;
    if (alike.Count() < 3) return best;
    Vector2 seen = CameraManager::Instance() ? CameraManager::Instance()->Position2D() : Vector2();
    for (const Ref<DrawnObject>& one : alike)
        for (const Ref<DrawnObject>& other : alike)
            for (const Ref<DrawnObject>& third : alike) {
                if (other == third || third == one) continue;
                Vector2 middle = (one->Position2D() + other->Position2D()) / 2;
                float way = (one->Position2D() - other->Position2D()).Length() +
                            (third->Position2D() - middle).Length() + (middle - seen).Length() / 2;
                if (one == other) way += k_twoMoves;
                if (way >= best.way) continue;
                if (Ref<Cell> place = PlaceBeside(one, other))
                    best = {third, place->Center(), {one, other}, way};
            }
    return best;
}
Step FindMerge(auto&& isMeant, Things (*which)(const Things&) = &ThatCanMove) {
    Step best;
    for (const auto& [kind, all] : DrawnObject::Here().DrawnObjectLists)
        if (kind->Matchable() && isMeant(*kind))
            if (Step step = FindMergeOf(which(ThatCanMove(all))); step.way < best.way) best = step;
    return best;
}

/// Players who are lost are shown any way forward.
Step Next(bool isLost) {
    if (!Game::InHomeCampArea() && !isLost)
        return FindMerge([](const Kind&) { return true; }, HasMerged() ? &ThatSeemToTouch : &ThatCanMove);
    for (const Ref<Cell>& cell : Board::Instance()->AllCells) {
        if (!cell->IsLockedKeyhole() || cell->Dead()) continue;
        Ptr<Kind> key = cell->KeyObjectDefinition;
        for (const Ref<DrawnObject>& thing : ThatCanMove(DrawnObject::Here().DrawnObjectLists[key]))
            return {thing, cell->Center(), {}};
        Step merge = FindMerge([&](const Kind& kind) {
            return kind.MatchRecipe->m_defaultOutput.m_outputPrefabName == key->PrefabName;
        });
        if (merge.thing) return merge;  // otherwise the key may be sold: there are other ways to a dragon
    }
    // Not things that are better tapped.
    return FindMerge([](const Kind& kind) {
        return Game::InHomeCampArea() ? kind.HasCategory(CategoryID::Eggs) : !kind.TapBehavior;
    });
}

/// The player may have scrolled out to sea, and see at most a corner of the land.
void ReturnToLand(const Step& step) {
    Ref<CameraManager> camera = CameraManager::Instance();
    Vector2 middle = (step.thing->Position2D() + step.to) / 2;
    Rect room = RoomOverBoard::ViewWithin(*Camera::Main(), RoomOverBoard::k_allOfFrame);
    if (camera->IsAtSea() && !room.Contains(middle)) camera->SwoopTo(middle.x, middle.y);
}

void Bounce(const Ref<DrawnObject>& thing) {
    if (thing) Tween::PunchScale(thing, "Look here", {.seconds = 1, .xGrowth = 0.3f, .yGrowth = 0.3f});
}
/// The signs that only explain themselves when tapped.
void BounceSigns() {
    for (const auto& [group, area] : Board::Instance()->m_fogMap.FogAreas)
        if (area) Bounce(area->GetComponent<DrawnObject>());
    for (const Ref<Cell>& cell : Board::Instance()->AllCells)
        if (cell->KeyObjectSilhoutte && cell->KeyObjectSilhoutte->KeyIndicator())
            Bounce(cell->KeyObjectSilhoutte->KeyIndicator()->GetComponent<DrawnObject>());
}
}  // namespace

// ---- The arrow ----

void FirstSteps::Update() {
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (!level || !level->LoadComplete) return;
    if (!IsBeginner()) {
        Hide();
        return SetEnabled(false);
    }
    // The arrow shows what the guide talks about first.
    bool isFirst = Game::InHomeCampArea() || !HasMerged();
    bool isFree = level->ShouldSimulateLevel() || (isFirst && TomeTip::AnyTutorialShowing());
    if (InputManager::MainActionDown() || !isFree || level->m_state != LevelStateID::Playing) {
        m_idle = m_still = 0;
        m_hasPointed = false;
        return Hide();
    }
    m_idle += Time::Delta();
    m_still += Time::Delta();
    if (m_idle > k_beforeSigns && !std::exchange(m_haveSignsBounced, true)) {
        BounceSigns();
        if (Game::InHomeCampArea() && IsFogLocked()) TomeTip::ShowGameTip(GameTipTypeID::Tip_Home);
    }
    bool isReading = GoalInfoPanel::Exists() && GoalInfoPanel::Instance()->IsOpen();
    if (m_idle < (m_hasPointed || isReading ? k_again : isFirst ? k_idle : k_idleLater)) return;
    m_idle = 0;
    m_hasPointed = true;
    Point();
}

void FirstSteps::Point() {
    constexpr float k_seconds = 1.6f;
    constexpr int k_ways = 3;
    bool isLost = m_still > k_untilLost;
    Step step = Next(isLost);
    if (!step.thing) {
        // There is more to merge on healed land. What the level's own tip asks for may be done already.
        if (isLost && !Game::InHomeCampArea()) TomeTip::ShowGameTip(GameTipTypeID::Tip_HealLand);
        return;
    }
    ReturnToLand(step);
    if (GoalInfoPanel::Exists()) GoalInfoPanel::Instance()->Hide();  // it may cover the path
    if (!HasMerged()) TomeTip::ShowAgain(Game::S().CurrentLevel->Data.LevelStartTipID);
    if (!m_arrow) m_arrow = Globals::CreateFromPrefab("InWorld_HelpArrow");
    Ref<Node> carried = m_arrow->Find("Carried/Thing");
    carried->SetLocalScale(step.thing->GetNode()->LocalScale());
    carried->GetComponent<SpriteRenderer>()->SetSprite(
        PrefabDB::GetSpriteFromSpriteReference(step.thing->Definition->PrefabName));
    m_arrow->SetPosition(step.thing->Position2D());
    m_waysLeft = k_ways;
    BouncingArrow::Enable(HelpArrowTypeID::InWorld_Generic);
    Bounce(step.thing);
    Tweens::Start(m_arrow, {.name = "Help",
                            .isLocal = false,
                            .seconds = k_seconds,
                            .x = step.to.x,
                            .y = step.to.y,
                            .ease = Ease::InOutQuad,
                            .loop = TweenLoop::Loop,
                            .onComplete = {this, [this, step] {
                                               for (const Ref<DrawnObject>& other : step.others)
                                                   Bounce(other);
                                               if (m_waysLeft <= 1) return Hide();
                                               --m_waysLeft;
                                               Bounce(step.thing);
                                           }}});
}
void FirstSteps::Hide() {
    if (std::exchange(m_waysLeft, 0) == 0) return;
    Tweens::Stop(m_arrow, "Help");
    BouncingArrow::Disable(HelpArrowTypeID::InWorld_Generic);
}
