#include "events/errands/DailyQuestShip.h"

#include <fmt/format.h>

#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Screen.h"
#include "engine/motion/Tweens.h"
#include "engine/picking/Collider.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"
#include "events/errands/DailyQuestManager.h"
#include "fx/motion/Tween.h"
#include "objects/PrefabDB.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "worldmap/tips/TomeTip.h"

using Manager = DailyQuestManager;

void Component_DailyQuest_Ship::Describe(Fields<Component_DailyQuest_Ship>& fields) {
    using T = Component_DailyQuest_Ship;
    fields.Add("NewQuest", &T::m_newQuest);
    fields.Add("VortexOn", &T::m_vortexOn).Add("VortexOff", &T::m_vortexOff);
}

void Component_DailyQuest_Ship::Start() {
    m_object = GetComponent<DrawnObject>();
    m_ship = GetComponent<Renderer>();
    m_collider = GetComponent<BoxCollider>();
    if (m_object->IsIcon) return;
    ShowShip(Manager::HasQuest());
    if (m_isShown && !m_object->LoadedFromSave) Arrive().Forget();
}
void Component_DailyQuest_Ship::OnDestroy() {
    if (m_progress) Destroy(m_progress->GetNode());
}

void Component_DailyQuest_Ship::ShowShip(bool isShown) {
    m_isShown = isShown;
    m_ship->SetEnabled(isShown);
    m_collider->SetEnabled(isShown);
    Show(m_vortexOn, isShown);
    Show(m_vortexOff, !isShown);
    Show(m_newQuest, false);
    if (m_progress) Destroy(m_progress->GetNode());
    if (!isShown) return;
    Ref<Node> sign = Globals::CreateFromPrefab("NGUI_InWorld_DailyQuest_Progress");
    if (!sign) return;
    m_progress = sign->GetComponent<Component_NGUI_DailyQuest_Progress>();
    sign->SetParent(Board::InWorldUIRoot(), false);
    sign->SetLocalScale(Component_ProgressMeter::k_NGUItoWorldProgressMeterScale * 2);
    sign->SetActive(false);
}

void Component_DailyQuest_Ship::Update() {
    if (!m_object || m_object->IsIcon) return;
    Ref<DrawnObject> first = Manager::GetShip();
    if (std::exchange(m_isFirstFrame, false) && first && first != m_object)
        return m_object->DestroyDrawnObject(DeathReasonID::Error);  // there must only be one
    if (Manager::HasQuest() != m_isShown) {
        ShowShip(!m_isShown);
        if (m_isShown) Arrive().Forget();
    }
    if (!m_isShown) return;
    bool isLookedAt = Manager::Quest().playerHasLookedAtQuest;
    Show(m_newQuest, !isLookedAt);
    if (!m_progress) return;
    Vector2 place = m_object->Position2D();
    m_progress->GetNode()->SetPosition(
        {place.x, place.y + m_progress->VerticalOffset, Component_ProgressMeter::k_meterZAddition});
    Show(m_progress, isLookedAt);
}

Task<> Component_DailyQuest_Ship::Arrive() {
    constexpr float k_mist = 1.5f, k_growth = 2;  // seconds
    Ref<DrawnObject> ship = GetComponent<DrawnObject>();
    Vector3 size = ship->m_restingScale;
    Tween::StopBaseAnims(ship);
    GetNode()->SetLocalScale({0, 0, 1});
    Tweens::Start(GetNode(), {.kind = TweenKind::ScaleTo,
                              .seconds = k_growth,
                              .x = size.x,
                              .y = size.y,
                              .delay = k_mist,
                              .ease = Ease::OutCubic});
    co_await Delay(k_mist + k_growth);
    if (!ship) co_return;
    co_await Until({this, [] { return !Game::IsModalShowingInLevel(); }});
    if (!ship) co_return;
    Tween::EnableBaseAnims(ship);
    Ref<CameraManager> camera = CameraManager::Instance();
    if (TomeTip::ShowGameTip(GameTipTypeID::Tip_QuestGiver) && camera)
        camera->SwoopTo(ship->Position2D().x, ship->Position2D().y,
                        {.top = -Screen::Height() / 4});  // the camp is above it
}

// ---- The sign beside the boat ----

void Component_NGUI_DailyQuest_Progress::Describe(Fields<Component_NGUI_DailyQuest_Progress>& fields) {
    using T = Component_NGUI_DailyQuest_Progress;
    fields.Add<&T::VerticalOffset>();
    fields.Add("Icon", &T::m_icon).Add("Check", &T::m_check).Add("Label", &T::m_label);
    fields.Add("Fill", &T::m_fill).Add("GiveButton", &T::m_giveButton).Add("Pip", &T::m_pip);
    fields.Handler<&T::Give>().Handler<&T::Open>();
}

void Component_NGUI_DailyQuest_Progress::Update() {
    Ptr<MatchObjectDefinition> kind = Manager::GetRequestedItemDefinition();
    if (!Manager::HasQuest() || !kind) return;
    const SaveData_DailyQuest& quest = Manager::Quest();
    bool isDone = Manager::IsCompleted();
    if (m_icon) m_icon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(kind->PrefabName));
    Show(m_icon, !isDone);
    Show(m_check, isDone);
    SetText(m_label, isDone ? ScriptLocalization::Script::Daily_Quest_Complete()
                            : fmt::format("{}/{}", quest.collectedItemCount, quest.requestedItemCount));
    SetValue(m_fill, float(quest.collectedItemCount) / float(std::max(quest.requestedItemCount, 1)));
    int available = Manager::GetCountOfRequestedItemAvailableInCamp();
    Show(m_giveButton, available > 0);
    SetText(m_pip, std::to_string(available));
}

void Component_NGUI_DailyQuest_Progress::Give() {
    LogInfo("UI点击上交每日任务按钮!");
    Manager::CollectAvailableItemsFromCamp();
    AudioManager::Play("SFX_Zozi_TapGiveButton");
}
void Component_NGUI_DailyQuest_Progress::Open() {
    Manager::OnTap();
}
