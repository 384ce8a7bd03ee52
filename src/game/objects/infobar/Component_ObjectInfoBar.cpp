#include "objects/infobar/Component_ObjectInfoBar.h"

#include <cmath>

#include "board/grid/Board.h"
#include "board/input/InputManager.h"
#include "core/events/GameEvents.h"
#include "core/game/GameSettings.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/TextLayout.h"
#include "engine/motion/TweenComponent.h"
#include "engine/templates/Template.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiAfterimage.h"
#include "engine/ui/UiAnchor.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiPanel.h"
#include "features/orbmachine/OrbMachineToBubbleMgr.h"
#include "fx/motion/Component_AnimationEvent.h"
#include "fx/motion/Tween.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/infobar/InfoBarTool.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MasterObjectMover.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "ui/ModalDialogPlain.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"
#include "worldmap/tips/TomeTip.h"
#include "worldmap/tips/ZoCinematicController.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr float k_wayUp = 320, k_wayAcross = 1200;  // beyond the screen's edge
constexpr float k_sway = 20;                        // in units; smaller moves aren't worth it

/// In pixels, including the signs and buttons that a tap shows over it.
Bounds BoxOf(const DrawnObject& object) {
    constexpr float k_signs = 1;  // their height on the board
    Bounds drawn = object.DrawnBounds();
    if (object.Definition->TapBehavior) drawn.max.y += k_signs;
    auto pixels = [](Vector3 world) { return Vector3(Vector2(Camera::Main()->WorldToScreen(world))); };
    return {pixels(drawn.min), pixels(drawn.max)};
}
/// Its place on the screen, and the zoom.
Vector3 SightOf(const DrawnObject& object) {
    Vector2 pixels = Camera::Main()->WorldToScreen({object.Position2D(), 0});
    return {pixels, Camera::Main()->Size()};
}
}  // namespace

// ---- One layout ----

void Component_FunctionalBar::Describe(Fields<Component_FunctionalBar>& fields) {
    using T = Component_FunctionalBar;
    fields.Require<&T::Label_Info>().Require<&T::BarGrid>();
    fields.Require("Strip", &T::m_strip).Require("Tab", &T::m_tab);
    fields.Add("Narrowest", &T::m_narrowest).Add("Margin", &T::m_margin);
    fields.Add("Words", &T::m_words).Add("ToolsBeside", &T::m_toolsBeside);
    fields.Add<&T::Label_Info_short>().Add<&T::Label_Level>();
    fields.Add("Picture", &T::m_picture).Add("Action", &T::m_action).Add("ActionLabel", &T::m_actionLabel);
    fields.Handler<&T::TryTriggerObjectAction>();
}

void Component_FunctionalBar::ShowTexts(const MatchObjectDefinition& kind, const std::string& words) {
    m_name.Show(Label_Info, kind);
    SetText(Label_Info_short, words);
    SetText(Label_Level, kind.HasVisibleLevel() ? kind.GetVisibleLevelText() : "");
    if (m_picture) m_picture->ShowObject(kind.PrefabName, false);
    FitWords();
}

void Component_FunctionalBar::ShowFor(const Ref<DrawnObject>& object) {
    // Only a new object unfolds; everything else is just there.
    auto unfolding = selectedObject != object && m_picture ? m_picture->GetComponentInChildren<ScaleTween>()
                                                           : Ref<ScaleTween>();
    selectedObject = object;
    ShowTexts(*object->Definition, object->GetDescriptionForInfoBar());
    ShowAction(object);
    for (const auto& tool : BarGrid->GetComponentsInChildren<InfoBarButton>(true)) tool->ShowFor(object);
    for (const auto& sell : BarGrid->GetComponentsInChildren<ObjectInfoBar_SellBtn>(true))
        sell->ShowFor(object);
    if (unfolding) unfolding->Restart();
}

void Component_FunctionalBar::ShowForDefinition(const MatchObjectDefinition& kind) {
    ObjectDeselected();
    ShowTexts(kind, kind.DescriptionShort_Base());
}

void Component_FunctionalBar::ObjectDeselected() {
    selectedObject = nullptr;
    SetText(Label_Info, Texts::Selection_Nothing());
    SetText(Label_Info_short, "");
    SetText(Label_Level, "");
    if (m_picture) m_picture->ShowObject("", false);
    ShowAction(nullptr);
    for (const auto& tool : BarGrid->GetComponentsInChildren<InfoBarButton>(true)) tool->ShowFor(nullptr);
    for (const auto& sell : BarGrid->GetComponentsInChildren<ObjectInfoBar_SellBtn>(true))
        sell->ShowFor(nullptr);
}

void Component_FunctionalBar::ShowAction(const Ref<DrawnObject>& object) {
    std::string action = object && !object->IsOrnament() ? object->Definition->ActionText() : "";
    if (!m_action) return;
    Show(m_action, !action.empty());
    if (action.empty()) return;
    SetText(m_actionLabel, action);
}

void Component_FunctionalBar::Update() {
    if (m_action && selectedObject && m_action->IsUsable() != selectedObject->HasTapsAvailable())
        m_action->SetUsable(!m_action->IsUsable());  // taps run out, and come back
}

void Component_FunctionalBar::Fit() {
    BarGrid->Reposition();
    std::optional<Rect> tools = UiBoundsOf(*BarGrid->GetNode(), *m_strip->GetNode());
    float width = std::max(m_narrowestNow, tools ? tools->x + tools->width + m_margin : 0);
    if (std::abs(width - m_strip->Size().x) > k_sway) UiIntent::RenewMoved(*m_tab);
    m_strip->SetSize({width, m_strip->Size().y});
}

/// Long words, or a long name above them, get more room; tools beside them move.
void Component_FunctionalBar::FitWords() {
    m_narrowestNow = m_narrowest;
    if (!Label_Info_short) return;
    bool areToolsBeside = m_toolsBeside > 0;
    float name = areToolsBeside ? TextLayout(Label_Info->Text(), Label_Info->Style()).Size().x : 0;
    Vector2 room{std::clamp(name, m_words.x, m_words.y), Label_Info_short->Size().y};
    TextStyle style = Label_Info_short->Style();
    for (; room.x < m_words.y; room.x += 20) {
        style.maxWidth = room.x;
        if (TextLayout(Label_Info_short->Text(), style).Size().y <= room.y) break;
    }
    Label_Info_short->SetSize(room);
    float end = Label_Info_short->GetNode()->LocalPosition().x + room.x;
    m_narrowestNow = std::max(m_narrowest, end + m_margin);
    if (!areToolsBeside) return;
    Label_Info->SetSize({room.x, Label_Info->Size().y});
    Vector3 tools = BarGrid->GetNode()->LocalPosition();
    BarGrid->GetNode()->SetLocalPosition({end + m_toolsBeside, tools.y, tools.z});
    if (std::abs(end + m_toolsBeside - tools.x) > k_sway) UiIntent::RenewMoved(*BarGrid->GetNode());
}

void Component_FunctionalBar::TryTriggerObjectAction() {
    Ref<DrawnObject> object = selectedObject;
    if (!object || !object->IsInASelectableState()) return;
    if (object->Definition->RequiresCellPlacement) {
        Ref<Board> board = Board::Instance();
        if (!board->InBounds_WorldSpace(object->Position2D(), true)) return;
        MetaCell place = board->GetMetaCell_CenteredOn(object->Position2D(), object);
        if (!place || place.Dead()) return;
    }
    if (object->IsBusy()) return DrawnObject::ShowBusy();
    if (CustomCalls::Run(object->Definition->InterceptTapFunc, object,
                         {.input = TapBehaviorInput::ActionBtn}))
        return;
    object->TriggerTapBehavior(TapBehaviorInput::ActionBtn);
}

// ---- The bar ----

void Component_ObjectInfoBar::Describe(Fields<Component_ObjectInfoBar>& fields) {
    using T = Component_ObjectInfoBar;
    fields.Require("Bars", &T::m_bars).Require<&T::SwitchBarContainer>();
    fields.Add("Nothing", &T::m_nothing).Add<&T::ShowHideButton_RightArrow>().Add<&T::IndicatorAnim>();
    fields.Handler<&T::ShowHideButtonPressed>()
        .Handler<&T::SwitchToShortBar>()
        .Handler<&T::SwitchToLongBar>()
        .Handler<&T::SwitchToThirdBar>();
}

void Component_ObjectInfoBar::Awake() {
    GameEventMagicPoolChanged::Listen({this, &Component_ObjectInfoBar::Refresh});
    OrbMachineToBubbleMgr::Instance().InBubbleMode.Subscribe({this, [this](bool) { Refresh(); }});
    GameSettings::S().HideWormhole.Subscribe({this, [](bool) { ClearInfo(); }});
    GameSettings::S().ShowOrbInfo.Subscribe({this, [this](bool) { Refresh(); }});
    GameSettings::S().EnableExtraBar.Subscribe({this, [this](bool) {
                                                    Refresh();
                                                    if (m_isFilled) UpdateVisibility(S().Status, false);
                                                }});
    GameEventTrashBtnChanged::Listen({this, &Component_ObjectInfoBar::Refresh});
}
void Component_ObjectInfoBar::OnDestroy() {
    GameEventTrashBtnChanged::Unlisten({this, &Component_ObjectInfoBar::Refresh});
    GameEventMagicPoolChanged::Unlisten({this, &Component_ObjectInfoBar::Refresh});
}

void Component_ObjectInfoBar::ShowFor(Ref<DrawnObject> selectedObject) {
    if (!Exists() || Instance()->m_activeInfoObject == selectedObject) return;
    Instance()->m_activeInfoObject = selectedObject;
    Instance()->m_isFilled = true;
    Instance()->Refresh();
    Instance()->UpdateVisibility(S().Status, false);
}
void Component_ObjectInfoBar::Refresh() {
    if (!m_activeInfoObject) return;
    GameSettings::S().SelectedObjectIsLockMode = m_activeInfoObject->InLockMode();
    for (const auto& bar : m_bars) bar->ShowFor(m_activeInfoObject);
    m_isChanged = true;
}
void Component_ObjectInfoBar::ClearInfo() {
    if (!Exists()) return;
    Instance()->m_activeInfoObject = nullptr;
    Instance()->m_isCleared = true;
}
void Component_ObjectInfoBar::ClearInfoOf(const Ref<DrawnObject>& object) {
    if (Exists() && Instance()->m_activeInfoObject == object) ClearInfo();
}

void Component_ObjectInfoBar::ExpectNextSale() {
    constexpr double k_secondsToNext = 2;
    if (Exists()) Instance()->m_nextSaleBy = Time::SeenClock() + k_secondsToNext;
}
bool Component_ObjectInfoBar::IsSaleInDoubt(const Node& button) {
    constexpr double k_secondsToKnow = 0.8, k_longestTap = 0.25;  // a sale happens as the tap ends
    return Exists() && Time::SeenClock() >= Instance()->m_nextSaleBy &&
           !UiIntent::IsHeard(button, k_secondsToKnow + k_longestTap);
}

/// Touching another thing first deselects the last one; the strip stays where it is for that.
void Component_ObjectInfoBar::LateUpdate() {
    if (std::exchange(m_isCleared, false) && !m_activeInfoObject) {
        m_isFilled = false;
        UpdateVisibility(S().Status, false);
        for (const auto& bar : m_bars) bar->ObjectDeselected();
    }
    if (std::exchange(m_isChanged, false)) {
        UiAnchor::ApplyAll();  // for tools that have only just appeared
        for (const auto& bar : m_bars) bar->Fit();
        return KeepClearOfObject();
    }
    if (!m_activeInfoObject) return;
    // The object flies, or the view moves. The strip follows once that is over, and never during a press.
    Vector3 before = std::exchange(m_sight, SightOf(*m_activeInfoObject));
    if (!(m_sight == before))
        m_hasMoved = true;
    else if (m_hasMoved && !InputManager::MainActionDown())
        KeepClearOfObject();
}

/// Another press on the object must not hit a tool that has moved there.
void Component_ObjectInfoBar::KeepClearOfObject() {
    constexpr float k_gap = 24, k_gapForName = 72;  // in units
    m_hasMoved = false;
    Ref<Node> shown;
    for (const Ref<Node>& strip : GetNode()->Children())
        if (!shown && strip->IsActiveSelf()) shown = strip;
    if (!m_activeInfoObject || !shown) return LieAt(0);
    UiAnchor::ApplyAll();  // its paper and its tab follow its size
    float unitsInPixel = UiRoot::Height() / float(Screen::Height());
    // Its final place: it may still be sliding in.
    Rect strip = UiEvents::InPixels(*GetNode(), *UiBoundsOf(*shown, *shown));
    float edge = strip.y - m_height / unitsInPixel;
    Bounds object = BoxOf(*m_activeInfoObject);
    if (!Bounds{{strip.x, edge}, {strip.x + strip.width, edge + strip.height}}.Intersects(object))
        return LieAt(0);
    float height =
        std::min(object.max.y * unitsInPixel + (m_activeInfoObject->ObjectLabel ? k_gapForName : k_gap),
                 UiRoot::Height() - strip.height * unitsInPixel);
    if (std::abs(height - m_height) > k_sway) LieAt(height);
}
void Component_ObjectInfoBar::LieAt(float height) {
    if (std::exchange(m_height, height) == height) return;
    if (Ref<UiAnchor> anchor = GetComponent<UiAnchor>()) anchor->shift.y = height;
    for (const auto& bar : m_bars)  // from below it would cross the object, where a second tap may follow
        if (auto unfolding = bar->GetComponent<PositionTween>()) {
            unfolding->from = height > 0 ? Vector2{-k_wayAcross, 0} : Vector2{0, -k_wayUp};
            if (unfolding->IsOn()) unfolding->Restart();
        }
    UiIntent::RenewMoved(*GetNode());
}

/// Slides it out over the screen's edge; the way in is in its template.
void Component_ObjectInfoBar::ShowStrip(const Ref<Node>& strip, bool on) const {
    if (!on) UiAfterimage::Leave(strip, {.seconds = 0.2f, .fall = k_wayUp + m_height, .isFading = false});
    Show(strip, on);
}

void Component_ObjectInfoBar::MakeRoomForOthers() {
    bool isFilm = ZoCinematicController::Exists() && ZoCinematicController::Instance()->IsInCinematic();
    bool isDrag = MasterObjectMover::Instance().IsDraggingObject();
    if (Exists())
        Instance()->ShowStrip(Instance()->GetNode(),
                              !isFilm && !isDrag && !NGUI_TomeTipDialog::IsAnyShowing());
}
void Component_ObjectInfoBar::ShowForDefinition(const MatchObjectDefinition& kind) {
    for (const auto& bar : m_bars) bar->ShowForDefinition(kind);
    m_isFilled = true;
    m_isCleared = false;
    UpdateVisibility(S().Status, false);
}

void Component_ObjectInfoBar::ShowAsBefore() {
    ClearInfo();
}

void Component_ObjectInfoBar::UpdateVisibility(ObjectBarStatus status, bool playOpenCloseSound) {
    bool isOpen = status != ObjectBarStatus::Hidden;
    // If another strip replaces the last one, that disappears at once, or both would be read together.
    auto show = [=, this](const Ref<Node>& strip, bool on) {
        isOpen ? Show(strip, on) : ShowStrip(strip, on);
    };
    const GameSettings& settings = GameSettings::S();
    // Without the option, the player couldn't change the choice.
    size_t chosen = settings.EnableExtraBar ? std::min(size_t(settings.PreferBarId), m_bars.size() - 1) : 0;
    for (size_t i = 0; i < m_bars.size(); ++i)
        show(m_bars[i]->GetNode(), isOpen && m_isFilled && i == chosen);
    show(m_nothing, isOpen && !m_isFilled);
    Show(ShowHideButton_RightArrow, !isOpen);
    show(SwitchBarContainer, false);
    m_isChanged = true;
    if (playOpenCloseSound) AudioManager::Play(isOpen ? "SFX_OptionToggleOn" : "SFX_OptionToggleOff");
}

// ---- The amount of detail ----

void Component_ObjectInfoBar::ShowHideButtonPressed() {
    if (SwitchBarContainer->IsActiveSelf()) return UpdateVisibility(S().Status, false);
    bool wasOpen = S().Status != ObjectBarStatus::Hidden;
    S().Status = wasOpen                              ? ObjectBarStatus::Hidden
                 : GameSettings::S().PreferBarId != 0 ? ObjectBarStatus::Function
                                                      : ObjectBarStatus::Full;
    UpdateVisibility(S().Status, true);
    if (wasOpen) TomeTip::ShowGameTip(GameTipTypeID::Tip_InfoBar);
}

void Component_ObjectInfoBar::SwitchBetweenShortOrLongBar() {
    if (!GameSettings::S().EnableExtraBar) return;
    UpdateVisibility(ObjectBarStatus::Hidden, false);
    Show(SwitchBarContainer, true);
}
void Component_ObjectInfoBar::Choose(uint16_t barId, ObjectBarStatus status) {
    GameSettings::S().PreferBarId = barId;
    S().Status = status;
    UpdateVisibility(status, true);
}

// ---- Long presses ----

void Component_ObjectInfoBar::Update() {
    if (!GameSettings::S().LongTouchIndicatorEnabled) return;
    bool isCancelled = MasterObjectMover::Instance().TestClickIndicator() == ObjectMoverStatus::Canceled;
    if (isCancelled && !m_wasPressCancelled) ShowLongPress();
    m_wasPressCancelled = isCancelled;
}

namespace {
Task<> ShowLongPressSign(Ref<Node> sign, Ref<DrawnObject> object) {
    constexpr float k_seconds = 2;
    const float speed = Component_ObjectInfoBar::S().AnimationSpeed;
    Bounds drawn = object->DrawnBounds();
    sign->SetPosition({drawn.Center().x, drawn.max.y, object->Z() - 2});  // the finger covers the rest
    if (auto motion = sign->GetComponent<ScaleTween>()) motion->seconds /= speed;
    if (auto animation = sign->GetComponent<Component_AnimationEvent>())
        co_await animation->WaitComplete();
    else
        co_await Delay(k_seconds / speed);
    Destroy(sign);
}
}  // namespace

/// From now on, letting go doesn't count as a tap.
void Component_ObjectInfoBar::ShowLongPress() {
    if (!std::exchange(GameSettings::S().LongTouchTipsSeen, true))
        PopupManager::Show("ModalDialogLongPressTips");
    Ref<DrawnObject> object = MasterObjectMover::Instance().ActiveObject();
    if (object && !IndicatorAnim.empty())
        ShowLongPressSign(IndicatorAnim[S().AnimatorCnt++ % IndicatorAnim.size()]->Create(), object).Forget();
}
