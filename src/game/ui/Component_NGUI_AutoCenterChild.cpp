#include "ui/Component_NGUI_AutoCenterChild.h"

#include "core/game/GameSettings.h"
#include "core/services/ZoServices.h"
#include "engine/core/Waits.h"
#include "engine/ui/UiScrollView.h"
#include "save/store/IPersistencyService.h"

void Component_NGUI_AutoCenterChild::Describe(Fields<Component_NGUI_AutoCenterChild>& fields) {
    using T = Component_NGUI_AutoCenterChild;
    fields.Require<&T::CenterOnChild>().Require("ScrollView", &T::m_scrollView);
    fields.Add<&T::DelayTime>().Add<&T::SaveKey>();
}

void Component_NGUI_AutoCenterChild::Start() {
    CenterOnChild->Finished.Add({this, &Component_NGUI_AutoCenterChild::OnCentered});
    TakeTurns().Forget();
}
void Component_NGUI_AutoCenterChild::GoOnFromLastTime() {
    if (SaveKey.empty()) return;
    std::string key = "AutoCenterSaveData_" + SaveKey;
    SetLastIndex(ZoServices::GetDB().GetInt(key, -1));
    LastIndex.Subscribe({this, [key](int index) { ZoServices::GetDB().SetInt(key, index); }});
}

Task<> Component_NGUI_AutoCenterChild::TakeTurns() {
    co_await NextFrame(GetDestroyToken());  // by then the pages are in place
    GoOnFromLastTime();
    while (true) {
        co_await Delay(1, GetDestroyToken());
        bool isHeld = m_scrollView->IsDragged() || GameSettings::S().EventEntryRotationDisabled;
        _tick = isHeld ? 0 : _tick + 1;
        if (_tick >= DelayTime) MoveOn();
    }
}

void Component_NGUI_AutoCenterChild::SetLastIndex(int lastIndex) {
    LastIndex = lastIndex;
    MoveOn();
}

/// Also applies when the player has dragged to a page.
void Component_NGUI_AutoCenterChild::OnCentered(Ref<Node> page) {
    _tick = 0;
    LastIndex = page->ChildIndex();
}

/// Goes to the next existing page, checking each one once.
void Component_NGUI_AutoCenterChild::MoveOn() {
    _tick = 0;
    List<Ref<Node>> pages = CenterOnChild->GetNode()->Children();
    int count = pages.Count();
    for (int step = 1; step <= count; ++step) {
        int index = (std::max(int(LastIndex), -1) + step) % count;
        if (!pages[index]->IsActiveInTree() || index == LastIndex) continue;
        constexpr float k_atOnce = 100;
        return CenterOnChild->CenterOn(pages[index],
                                       std::exchange(_first, false) ? std::optional(k_atOnce) : std::nullopt);
    }
}
