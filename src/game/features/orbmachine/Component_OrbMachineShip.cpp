#include "features/orbmachine/Component_OrbMachineShip.h"

#include "board/grid/Board.h"
#include "core/events/GameEvents.h"
#include "engine/core/Scene.h"
#include "engine/drawing/Renderer.h"
#include "engine/picking/Collider.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "features/orbmachine/OrbMachineMgr.h"
#include "features/orbmachine/OrbMachineToBubbleMgr.h"
#include "foundation/GlobalHelpers.h"
#include "objects/merge/DrawnObject.h"
#include "text/ScriptLocalization.h"

void Component_OrbMachineShip::Start() {
    drawnObject = GetComponent<DrawnObject>();
    if (drawnObject->IsIcon) return;
    quickPopup = Board::CreateInWorldUI("NGUI_InWorld_BubbleMachine", drawnObject->Position2D());
    OrbMachineMgr::GetInstance().MachineData.HasShown.Subscribe({this, &Component_OrbMachineShip::ShowShip});
    OrbMachineToBubbleMgr::Instance().InBubbleMode.Subscribe({this, [this](bool) { Refresh(); }});
    GameEventMagicPoolChanged::Listen({this, &Component_OrbMachineShip::Refresh});
}
void Component_OrbMachineShip::OnDestroy() {
    Destroy(quickPopup);
}

void Component_OrbMachineShip::ShowShip(bool isShown) {
    GetComponent<Renderer>()->SetEnabled(isShown);
    GetComponent<BoxCollider>()->SetEnabled(isShown);
    Refresh();
}
void Component_OrbMachineShip::Refresh() {
    if (!quickPopup) return;
    bool isMaking = OrbMachineToBubbleMgr::Instance().InBubbleMode;
    Show(quickPopup, OrbMachineMgr::GetInstance().MachineData.HasShown &&
                         (isMaking || OrbMachineMgr::IsAddOrb2MachineMode()));
    Show(quickPopup->Find("Making"), isMaking);
    Show(quickPopup->Find("Adding"), !isMaking);
}

Ptr<Observable<int>> Component_UI_OrbMachineLabel::GetReactiveProperty() const {
    return &OrbMachineMgr::GetInstance().MachineData.OrbsCnt;
}
std::string Component_UI_OrbMachineLabel::GetCurrencyString(bool showLabel) const {
    return Format(showLabel ? ScriptLocalization::Script::OrbMachine_OrbCnt() : "{0}/{1}", "{0}",
                  GlobalHelpers::FormatWithCommas(OrbMachineMgr::OrbMachineMax));
}
