#include "worldmap/book/DragonBookPip.h"

#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "ui/BouncingArrow.h"
#include "worldmap/book/DragonBookMerges.h"

void DragonBookPip::Describe(Fields<DragonBookPip>& fields) {
    using T = DragonBookPip;
    fields.Require("DragonBook_Pip", &T::m_pip).Require("Label_DragonBook_PipCount", &T::m_count);
    fields.Handler<&T::OnClick>();
}

void DragonBookPip::OnClick() {
    ZoAnalyticsHelper::SendUIEvent("InGame", "DragonBook");
    ShowDragonBook();
}

bool DragonBookPip::ShouldDragonBookButtonBeVisible() {
    constexpr int k_enoughPower = 5;
    return Game::InHomeCampArea() && DrawnObject::Here().TotalDragonPower >= k_enoughPower;
}

void DragonBookPip::ShowDragonBook() {
    BouncingArrow::Disable(HelpArrowTypeID::DragonBook);
    auto book = ModalDialogDefinition::Create(k_book);
    book->Persist = true;
    book->CloseWithExternalTap = false;
    PopupManager::Show(book);
}

void DragonBookPip::Awake() {
    DrawnObject::Statics& objects = DrawnObject::S();
    objects.OnObjectSpawn.Add({this, &DragonBookPip::TryUpdateDragonBookPIP});
    objects.OnBecomeAlive.Add({this, &DragonBookPip::TryUpdateDragonBookPIP});
    objects.OnObjectDestroy.Add({this, &DragonBookPip::TryUpdateDragonBookPIP});
    objects.OnMayBeTakenChanged.Add({this, &DragonBookPip::TryUpdateDragonBookPIP});
    GameEventDragonPowerChanged::Listen({this, [this](int, int) { TryAppear(); }});
    GameEventLevelEvent::Listen({this, [this](Ref<Level>, EnumLevelEvent) { TryAppear(); }});
    GameEventPopupWindowChanged::Listen({this, &DragonBookPip::OnPopup});
    Show(GetNode(), ShouldDragonBookButtonBeVisible());
}

void DragonBookPip::TryAppear() {
    if (ShouldDragonBookButtonBeVisible()) Show(GetNode(), true);
}
void DragonBookPip::TryUpdateDragonBookPIP(Ref<DrawnObject> object) {
    IsDirty |= DragonBookMerges::IsTypeMergeableFromDragonBook(*object->Definition);
}

void DragonBookPip::LateUpdate() {
    if (!std::exchange(IsDirty, false)) return;
    int kinds = DragonBookMerges::CountMergesForDragonBookPIP();
    SetText(m_count, std::to_string(kinds));
    Show(m_pip, kinds > 0);
}
