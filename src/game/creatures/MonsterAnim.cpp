#include "creatures/MonsterAnim.h"

#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "fx/motion/Component_RotatesWithMovement.h"
#include "fx/motion/Tween.h"
#include "objects/merge/DrawnObject.h"

namespace {
void Face(const Ref<DrawnObject>& dragon, bool isOn) {
    if (auto turner = dragon->GetComponent<Component_RotatesWithMovement>()) turner->Enabled = isOn;
}
}  // namespace

/// It hops forward and back, hammering.
void MonsterAnim::PlayBuild(Ref<DrawnObject> dragon) {
    float x = Globals::Random(-0.75f, 0.75f), y = Globals::Random(0.5f, 0.7f);
    if (auto turner = dragon->GetComponent<Component_RotatesWithMovement>()) {
        x = Globals::Random(-0.5f, 0.5f) * (turner->m_facing == FacingDirectionID::Right ? -1 : 1);
        turner->Enabled = false;
    }
    dragon->m_tweenBuildVFXThrottle = 0;
    Tweens::Start(
        dragon->m_localPositionAnimTarget,
        {.name = k_BuildMonsterAnimName,
         .kind = TweenKind::MoveBy,
         .seconds = 0.35f,
         .x = x,
         .y = y,
         .loop = TweenLoop::PingPong,
         .onComplete = {dragon.Get(), [=] { dragon->TweenBuildOnUpdateCallback(k_BuildMonsterAnimName); }}});
}
void MonsterAnim::StopBuild(Ref<DrawnObject> dragon) {
    Tweens::Stop(dragon->m_localPositionAnimTarget, k_BuildMonsterAnimName);
    Tween::EaseBackToOriginalPosition(dragon);
    Face(dragon, true);
}

void MonsterAnim::PlayHarvest(Ref<DrawnObject> dragon) {
    Tween::RotateByWithCallback(
        dragon, k_HarvestMonsterAnimName, 0.35f, 45, TweenLoop::PingPong, Ease::OutQuad,
        {dragon.Get(), [=] { dragon->TweenRotateByOnCompleteCallback(k_HarvestMonsterAnimName); }});
}
void MonsterAnim::StopHarvest(Ref<DrawnObject> dragon) {
    Tweens::Stop(dragon->GetNode(), k_HarvestMonsterAnimName);
    Tween::EaseBackToOriginalRotation(dragon);
}

void MonsterAnim::PlayGoInside(Ref<DrawnObject> dragon, Ref<DrawnObject> house) {
    if (!house) return ReportFault("PlayGoInside(home) was passed a null home.");
    Tween::ScaleTo(dragon, k_GoInsideAnimName, k_PlayGoInside_AnimTime, 0,
                   Tween::GetRelativeScaleFactor(dragon, 0.5f), TweenLoop::None);
    Tween::PunchScale(house, "Go Inside Home - Home Punch", {.xGrowth = 0.1f, .yGrowth = 0.1f});
}
void MonsterAnim::StopGoInside(Ref<DrawnObject> dragon) {
    Tweens::Stop(dragon->GetNode(), k_GoInsideAnimName);
    Tween::EaseBackToOriginalScale(dragon);
}
