#include "worldmap/Component_XMasEntrance.h"

#include "board/camera/CameraManager.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Text.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "level/Level.h"
#include "level/LevelUtils.h"
#include "level/PlayedEvents.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/LifeTimer.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "text/TimeSpans.h"
#include "worldmap/EventWorldMapMgr.h"

using Winter = Component_XMasEntrance;
using Offer = Component_Land2TimedOffer;

namespace {
constexpr const char* k_panelName = "NGUI_InWorld_XmasMap";
}

void Winter::Start() {
    m_lifeTimer = GetComponent<DrawnObject>()->AddComponent<LifeTimer>();
    if (int64_t left = EventWorldMapMgr::MapCountdownSpin(EventWorldMapMgr::EVENT_XMAS);
        left > 0 && !m_lifeTimer->IsExecuting() && !m_lifeTimer->IsExpired())
        m_lifeTimer->StartCoolDown(double(left), false);
    m_lifeTimer->AddOnTimeExpired({this, [this] { m_lifeTimer->SetToDie(); }});
}

void Winter::ShowWayIn(bool isTapped) {
    m_goesWithCard = isTapped;
    auto fill = [this](Ref<UiProgressBar> bar, Ref<Node> panel, bool) {
        if (m_goesWithCard && !GetComponent<DrawnObject>()->Selected())
            return Component_NGUI_InWorld_Adapter::Hide(k_panelName);
        bool isRunning = m_lifeTimer->IsExecuting();
        SetValue(bar, isRunning ? m_lifeTimer->Value() : 0);
        SetText(panel->GetComponentInChildren<UiLabel>(true),
                TimeSpans::Format(isRunning ? m_lifeTimer->TimeRemaining() : 0));
    };
    auto go = [this](Ref<Node>) { AskToGo().Forget(); };
    // Its button is the only way in, so new players need it, too.
    Component_NGUI_InWorld_Adapter::ShowSingle(
        k_panelName, GetNode(),
        {.callback = {this, fill}, .speedUp = {this, go}, .alwaysShowSpeedUpBtn = true});
}
Task<> Winter::AskToGo() {
    std::string left = Replaced(TimeSpans::Format(m_lifeTimer->TimeRemaining()), " ", "\u00a0");
    auto question = ModalGeneric2ButtonDefinition::Create(GetComponent<DrawnObject>()->Definition->Name(),
                                                          Format(Localization::Get("Misc/Winter_Ask"), left));
    question->FocalObject = k_prefabName;
    question->ShowRaysForFocalObject = true;
    if (!co_await PopupManager::ShowAsync(question)) co_return;
    GameSettings::S().worldMapName = EventWorldMapMgr::EVENT_XMAS;
    Game::Request_LoadWorldMap();
}

namespace {
/// A globe that was turned into an ornament doesn't count.
Ref<DrawnObject> FindEntrance() {
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        if (!object->IsOrnament() && object->GetComponent<Winter>()) return object;
    return nullptr;
}
/// None if there already is one, or no room.
Ref<DrawnObject> PutIntoCamp() {
    if (!MatchObjectDefinition::Find(Winter::k_prefabName) || FindEntrance()) return nullptr;
    return DrawnObject::CreateInFreeCell(Winter::k_prefabName, {.allowLootOrb = false});
}
/// Appears by itself for players who know about events.
void OnLevelEvent(Ref<Level>, EnumLevelEvent event) {
    if (event == EnumLevelEvent::Enter && Game::InAHomeArea() && PlayedEvents::CanSeeEventPopup() &&
        EventWorldMapMgr::MapEnabled(EventWorldMapMgr::EVENT_XMAS))
        PutIntoCamp();
}
}  // namespace

// ---- The tab ----

void Offer::Describe(Fields<Offer>& fields) {
    fields.Require("TimeLeft", &Offer::m_timeLeft).Handler<&Offer::OnClick>();
}

void Offer::TryToStartLandOfferChecker() {
    if (!std::exchange(m_isWatching, true)) Watch().Forget();
}
Task<> Offer::Watch() {
    for (;;) {
        co_await DelayUnscaled(1, Ref<Object>(this));
        int64_t left = EventWorldMapMgr::MapCountdownSpin(EventWorldMapMgr::EVENT_XMAS);
        Show(GetNode(), left > 0);
        SetText(m_timeLeft, TimeSpans::Format(double(left)));
    }
}

void Offer::OnClick() {
    Ref<DrawnObject> entrance = FindEntrance();
    if (!entrance) entrance = PutIntoCamp();
    if (!entrance) return ToastMgr::Toast(Localization::Get("Script/Info_NeedMoreSpace"));
    CameraManager::Instance()->SwoopTo(entrance->Position2D().x, entrance->Position2D().y);
    ShowWayIn(entrance).Forget();
}
Task<> Offer::ShowWayIn(Ref<DrawnObject> entrance) {
    co_await NextFrame(Ref<Object>(entrance));  // it may have just been made
    entrance->GetComponent<Winter>()->ShowWayIn(false);
}

// ---- Both ----

void Winter::Register() {
    CustomCalls::Register("AddXMasEntranceComponent", [](Ref<DrawnObject> object, CallDetails) {
        if (object->IsOnlyARecord) return false;
        object->AddComponent<Component_XMasEntrance>();
        return true;
    });
    CustomCalls::Register("CustomCall_XMasEntrance", [](Ref<DrawnObject> object, CallDetails) {
        auto entrance = object->GetComponent<Component_XMasEntrance>();
        if (entrance) entrance->ShowWayIn(true);
        return bool(entrance);
    });
    GameEventLevelEvent::Listen(&OnLevelEvent);
    RegisterComponent<Component_Land2TimedOffer>();
}
