#include "worldmap/tips/Component_TomeTipObj.h"

#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "engine/ui/Ui.h"
#include "level/Level.h"
#include "objects/behaviours/Component_ObjectLabel.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MasterObjectMover.h"
#include "worldmap/tips/TomeTip.h"

void Component_TomeTipObj::Describe(Fields<Component_TomeTipObj>& fields) {
    using T = Component_TomeTipObj;
    fields.Add<&T::m_bouncingArrow>().Add<&T::m_blockAllInputObject>().Handler<&T::DrawnObjectTapped>();
}

void Component_TomeTipObj::Awake() {
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (level && level->Data.HasTomeTip()) m_tomeTip = TomeTip::Find(level->Data.TomeTipID);
    if (!m_tomeTip) {
        ReportFault("TomeTipObj is reporting that there is no TomeTip set for this level in Level Data!");
        return SetEnabled(false);
    }
    Show(m_bouncingArrow,
         !m_tomeTip->EverViewed && m_tomeTip->MayBeShown() && level->Data.ShowArrowOnTomeTip);
}
void Component_TomeTipObj::Start() {
    if (m_tomeTip) UpdateQuestionMarkAndEffectsState();
}

void Component_TomeTipObj::UpdateQuestionMarkAndEffectsState() {
    bool isInviting = !m_tomeTip->EverViewed && m_tomeTip->MayBeShown();
    auto object = GetComponent<DrawnObject>();
    if (object && object->ObjContainer) object->ObjContainer->SetActive(isInviting);
    Show(m_blockAllInputObject, isInviting && m_tomeTip->LockInput);
}

void Component_TomeTipObj::DrawnObjectTapped() {
    if (m_tomeTip) m_tomeTip->Show({.object = this, .isManual = true});
    BouncingArrow::Disable(HelpArrowTypeID::TomeTipPointer);
    Show(m_bouncingArrow, false);
}

void Component_TomeTipObj::CompletedTheTip() {
    auto object = GetComponent<DrawnObject>();
    if (!object) return;
    if (MasterObjectMover::Instance().ActiveObject() == object)
        MasterObjectMover::Instance().DeselectActiveObject(false);
    if (m_tomeTip->DeleteOnDone) object->DestroyDrawnObject(DeathReasonID::PurposeFulfilled);
}
