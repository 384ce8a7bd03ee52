#include "objects/merge/ObjectAnim.h"

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/objects/Globals.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/motion/Tweens.h"
#include "fx/motion/Tween.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "sound/AudioManager.h"

namespace {
constexpr const char* k_potentialMatch = "PotentialMatch_ObjectAnim";
constexpr const char* k_appear = "NewObjectAppear_Scale_ObjectAnim";
constexpr const char* k_targetted = "ObjectTargettedByEnemy";

/// The growth is relative to the resting scale.
void PunchScale(const Ref<DrawnObject>& object, const char* name, float growthX, float growthY,
                bool resetFirst = true, bool evenWhileScaling = false) {
    Ref<Node> node = object->GetNode();
    if (Tweens::IsScaling(node) && !evenWhileScaling) return;
    Vector3 rest = object->m_restingScale;
    if (resetFirst) node->SetLocalScale(rest);
    Tweens::Start(node, {.name = name,
                         .kind = TweenKind::PunchScale,
                         .seconds = 1.5f,
                         .x = growthX * rest.x,
                         .y = growthY * rest.y});
}

/// A looping one starts even while a single one is running.
void PunchPosition(const Ref<Node>& node, const char* name, float seconds, Vector2 way,
                   TweenLoop loop = TweenLoop::None) {
    if (node && (loop != TweenLoop::None || !Tweens::IsRunning(node, name)))
        Tweens::Start(node, {.name = name,
                             .kind = TweenKind::PunchPosition,
                             .seconds = seconds,
                             .x = way.x,
                             .y = way.y,
                             .loop = loop});
}

void Tremble(const Ref<DrawnObject>& object, TweenLoop loop) {
    PunchPosition(object->m_localPositionAnimTarget, k_targetted, 0.3f,
                  {Globals::Random(0.3f), Globals::Random(0.2f)}, loop);
}
}  // namespace

void ObjectAnim::EaseBackToOriginalPosition(Ref<DrawnObject> object) {
    Tween::EaseBackToOriginalPosition(object);
}
void ObjectAnim::EaseBackToOriginalScale(Ref<DrawnObject> object) {
    Tween::EaseBackToOriginalScale(object);
}
void ObjectAnim::StopTweensOn(Ref<DrawnObject> object) {
    Tween::StopTweensOn(object);
}

// ---- Merges ----

void ObjectAnim::PlayPotentialMatch(Ref<DrawnObject> owner, Ref<DrawnObject> partner,
                                    const MetaCell& target) {
    Vector2 goal = target ? target.Center : owner->Position2D();
    Vector2 way = (goal - partner->Position2D()).Normalized() * 0.4f;
    Tween::StopBaseAnims(partner);
    partner->GetNode()->SetLocalRotation(partner->m_originalRotation);
    TweenRequest lean{.name = k_potentialMatch,
                      .kind = TweenKind::MoveBy,
                      .seconds = 0.5f,
                      .x = way.x,
                      .y = way.y,
                      .loop = TweenLoop::PingPong};
    Tweens::Start(partner->m_localPositionAnimTarget, lean);
    lean.kind = TweenKind::ScaleBy;
    lean.x = lean.y = 1.15f;
    Tweens::Start(partner->GetNode(), lean);
}
void ObjectAnim::StopPotentialMatch(Ref<DrawnObject> partner) {
    Tweens::Stop(partner->GetNode(), k_potentialMatch);
    Tweens::Stop(partner->m_localPositionAnimTarget, k_potentialMatch);
    EaseBackToOriginalPosition(partner);
    EaseBackToOriginalScale(partner);
}
void ObjectAnim::PlayPotentialMatch_OnOwner(Ref<DrawnObject> owner) {
    Tween::DisableBaseAnims(owner);
    owner->RestoreLocalPositionScaleRotation();
}
void ObjectAnim::StopPotentialMatch_OnOwner(Ref<DrawnObject> owner) {
    Tween::EnableBaseAnims(owner);
}

// ---- Reactions ----

void ObjectAnim::PlayNewObjectAppear(Ref<DrawnObject> object, bool resetToRestingScaleFirst) {
    PunchScale(object, k_appear, 0.5f, 0.5f, resetToRestingScaleFirst);
}
void ObjectAnim::PlayNewUIIconObjectAppear(Ref<DrawnObject> icon) {
    PunchScale(icon, "NewUIIconObjectAppear_Scale_ObjectAnim", 0.05f, 0.05f);
}
void ObjectAnim::PlayGrabbed(Ref<DrawnObject> object) {
    PunchScale(object, "Grabbed_ObjectAnim", 0.2f, 0.2f);
}
void ObjectAnim::PlayHitBoundary(Ref<DrawnObject> object) {
    PunchScale(object, "HitABoundary_ObjectAnim", 0.5f, 0.5f);
}
void ObjectAnim::PlaySpawnedSomething(Ref<DrawnObject> object) {
    PunchScale(object, "SpawnedSomething", 0.5f, 0, true, true);
}
void ObjectAnim::PlayTapBehaviorJitter(Ref<DrawnObject> object) {
    PunchPosition(object->m_localPositionAnimTarget, "ObjectOnTapBehaviorSuccess", 0.3f,
                  {Globals::Random(0.6f), Globals::Random(0.2f)});
}
void ObjectAnim::PlayObjectHitByProjectile(Ref<DrawnObject> object) {
    Tremble(object, TweenLoop::None);
}
void ObjectAnim::PlayObjectTargettedByEnemy(Ref<DrawnObject> target) {
    Tremble(target, TweenLoop::Loop);
}
void ObjectAnim::Stop_ObjectTargettedByEnemy(Ref<DrawnObject> target) {
    Tweens::Stop(target->m_localPositionAnimTarget, k_targetted);
    EaseBackToOriginalPosition(target);
}
void ObjectAnim::PlayBeingFiredProjectile(Ref<DrawnObject> being, Ref<DrawnObject> firedAt) {
    Vector2 back = Vector2(being->DrawnObjectPosition()) - Vector2(firedAt->DrawnObjectPosition());
    PunchPosition(being->m_localPositionAnimTarget, "BeingFiredProjectile", 1.5f,
                  back.Normalized() * Globals::Random(0.2f, 0.4f));
}
void ObjectAnim::PlayNewEnemyAppear(Ref<DrawnObject> object) {
    if (Tweens::IsScaling(object->GetNode())) return;
    object->m_root->SetLocalScale({0.7f, 0, 1});
    Tweens::Start(object->m_root, {.name = "NewEnemyAppear_Scale_ObjectAnim",
                                   .kind = TweenKind::ScaleTo,
                                   .seconds = 0.6f,
                                   .x = 1,
                                   .y = 1});
}
void ObjectAnim::PlayDieFromTimeout(Ref<DrawnObject> object) {
    for (const Ref<SpriteRenderer>& part : object->m_root->GetComponentsInChildren<SpriteRenderer>())
        Tweens::Start(part->GetNode(), {.name = "DieFromTimeout",
                                        .kind = TweenKind::ScaleTo,
                                        .seconds = 0.6f,
                                        .x = 0.001f,
                                        .y = 0.001f});
}
void ObjectAnim::PlayGreenArrowAppear(Ref<DrawnObject> arrow) {
    arrow->GetNode()->SetLocalScale(arrow->m_restingScale);  // it may have been used before
    Tweens::Start(arrow->GetNode(),
                  {.name = "GreenArrowAppear", .kind = TweenKind::ScaleTo, .seconds = 0.25f});
}

// ---- Making room ----

void ObjectAnim::PlayPushed(Ref<DrawnObject> pushed, const MetaCell& pushZone) {
    bool toTheLeft = !pushed->Footprint() || pushed->Footprint().OverlapsLeftwardOn(pushZone);
    Vector2 way = Board::MapGridToWorld(toTheLeft ? -0.3f : 0.3f, 0);
    Tweens::Start(pushed->m_localPositionAnimTarget,
                  {.name = "Push", .kind = TweenKind::MoveBy, .seconds = 0.3f, .x = way.x, .y = way.y});
}
void ObjectAnim::StopPushed(Ref<DrawnObject> pushed) {
    Tweens::Stop(pushed->m_localPositionAnimTarget, "Push");
    EaseBackToOriginalPosition(pushed);
}

void ObjectAnim::PlayDropFromCarry(Ref<DrawnObject> object, Vector2 destination) {
    Tweens::Start(object->m_root, {.name = "DropFromCarry",
                                   .kind = TweenKind::MoveTo,
                                   .isLocal = false,
                                   .seconds = 0.5f,
                                   .x = destination.x,
                                   .y = destination.y,
                                   .onComplete = {object.Get(), [=] { object->UpdateZ(true); }}});
    PlayDropFromCarry_ScaleUpOnly(object);
}
void ObjectAnim::PlayDropFromCarry_ScaleUpOnly(Ref<DrawnObject> object) {
    Ref<Node> node = object->GetNode();
    if (Tweens::IsScaling(node)) {
        Tweens::Stop(node, k_appear);
        return EaseBackToOriginalScale(object);
    }
    Vector3 rest = object->m_restingScale;
    Tweens::Start(node, {.name = "EaseScaleHome",
                         .kind = TweenKind::ScaleTo,
                         .seconds = 0.25f,
                         .x = rest.x,
                         .y = rest.y,
                         .delay = 0.75f});
}

void ObjectAnim::StopDropFromCarry(Ref<DrawnObject> object) {
    Tweens::Stop(object->m_root, "DropFromCarry");
}

void ObjectAnim::PlayCellAppears(int xCellIndex, int yCellIndex) {
    Ref<Cell> cell = Board::Instance()->GetCell(xCellIndex, yCellIndex);
    if (!cell) return;
    PunchPosition(cell->GetNode(), "CellAppear", 1.5f, {0, 0.3f});
    if (cell->m_occupant)
        PunchPosition(cell->m_occupant->m_localPositionAnimTarget, "CellAppear_EntityOccupant", 1.5f,
                      {0, 0.3f});
}

void ObjectAnim::HandOver(Ref<DrawnObject> item, Ref<DrawnObject> receiver, bool isLast) {
    constexpr float k_flight = 1;  // seconds
    Ref<DrawnObject> picture = DrawnObject::CreateIcon_ForInWorld(item->Definition->PrefabName);
    Vector2 start = item->Position2D();
    item->DestroyDrawnObject(DeathReasonID::ToStorage);
    if (!picture) return;
    picture->SetRootPosition(start);
    picture->AttachParticles("ItemTrailFX", 0.5f);
    Vector3 goal = receiver->DrawnCenter();
    Tweens::Start(picture->m_root,
                  {.kind = TweenKind::MoveTo,
                   .isLocal = false,
                   .seconds = k_flight,
                   .x = goal.x,
                   .y = goal.y,
                   .ease = Ease::InOutCubic,
                   .onComplete = {picture.Get(), [=] {
                                      Globals::CreateFromPrefabAt("ItemHitFX", goal);
                                      AudioManager::PlayAt("SFX_Zozi_ItemHitsShip", picture->GetNode());
                                      if (isLast) AudioManager::Play("SFX_Zozi_QuestConditionComplete");
                                      picture->DestroyDrawnObject_UI_Icon();
                                  }}});
}
