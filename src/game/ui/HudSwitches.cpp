#include "ui/HudSwitches.h"

#include "ads/ReRir.h"
#include "board/camera/CameraManager.h"
#include "board/fog/FogAreaController.h"
#include "board/input/InputManager.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "fx/motion/Tween.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/NecessaryLevelData.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "reports/ZoAnalyticsHelper.h"
#include "sound/AudioManager.h"
#include "ui/BouncingArrow.h"
#include "worldmap/tips/TomeTip.h"

// ---- The view ----

void Component_NGUI_Button_ScrollLock::Describe(Fields<Component_NGUI_Button_ScrollLock>& fields) {
    fields.Add("Check", &Component_NGUI_Button_ScrollLock::m_check);
    fields.Handler<&Component_NGUI_Button_ScrollLock::Event_ButtonPressed>();
}

void Component_NGUI_Button_ScrollLock::Init_LevelLoaded() {
    Ptr<TomeTip> tip = TomeTip::Find(EnumText(GameTipTypeID::Tip_ScreenDragLock));
    SetScrollLockState(Game::S().ScrollLock_SavedState && !(tip && tip->EverViewed));
    if (Ref<CameraManager> camera = CameraManager::Instance())
        camera->OnHeldBack.Add({this, &Component_NGUI_Button_ScrollLock::TellThatItStays});
    GameSettings::S().CameraFreeViewFeatureEnabled.Subscribe(
        {this, &Component_NGUI_Button_ScrollLock::FollowFreeView});
}

/// If free view is available, it replaces the scroll lock.
void Component_NGUI_Button_ScrollLock::FollowFreeView(bool isOn) {
    bool isPuzzle = Game::InAnEventArea_Type2_ScorePuzzle();
    // The first level has enough to learn already.
    bool isNeeded = LevelDataManager::GetNumLevelsWon() > 0;
    bool isOffered = isNeeded && !isPuzzle && !(isOn && Game::InAHomeOrEventArea());
    Show(GetNode(), isOffered);
    Ref<CameraManager> camera = CameraManager::Instance();
    // Without the button the player couldn't unlock it.
    if (camera) camera->isLocked = isOffered ? Game::ScrollLockActive() : isPuzzle;
}

void Component_NGUI_Button_ScrollLock::SetScrollLockState(bool isLocked) {
    Game::S().ScrollLock_SavedState = isLocked;
    if (Ref<CameraManager> camera = CameraManager::Instance()) camera->isLocked = Game::ScrollLockActive();
    Show(m_check, isLocked);
}

void Component_NGUI_Button_ScrollLock::TellThatItStays() {
    if (!std::exchange(m_hasTold, true)) ToastMgr::Toast(Localization::Get("Dialogs/Tip_ScreenDragLock"));
}

void Component_NGUI_Button_ScrollLock::Event_ButtonPressed() {
    ZoAnalyticsHelper::SendUIEvent("HUD", "ScrollLockButton");
    bool isLocked = !Game::S().ScrollLock_SavedState;
    SetScrollLockState(isLocked);
    Tween::PunchScale(GetNode(), isLocked ? "ScrollLock_Active" : "ScrollLock_DeActive", 0.65f, 0.2f);
    TomeTip::ShowGameTip(GameTipTypeID::Tip_ScreenDragLock);
    BouncingArrow::Disable(HelpArrowTypeID::ScrollLock);
    AudioManager::Play(isLocked ? "SFX_OptionToggleOff" : "SFX_OptionToggleOn");
}

void ComponentNGUIButtonCameraFreeView::Describe(Fields<ComponentNGUIButtonCameraFreeView>& fields) {
    fields.Add("Check", &ComponentNGUIButtonCameraFreeView::m_check);
    fields.Handler<&ComponentNGUIButtonCameraFreeView::Event_ButtonPressed>();
}
void ComponentNGUIButtonCameraFreeView::Init_LevelLoaded() {
    GameSettings::S().CameraFreeViewFeatureEnabled.Subscribe({this, [this](bool isOn) {
                                                                  SetScrollLockState(false);
                                                                  Show(GetNode(),
                                                                       isOn && Game::InAHomeOrEventArea());
                                                              }});
}
void ComponentNGUIButtonCameraFreeView::SetScrollLockState(bool isOn) {
    _cameraFreeView = isOn;
    InputManager::S().MuteMode = isOn;
    Show(m_check, isOn);
}
void ComponentNGUIButtonCameraFreeView::Event_ButtonPressed() {
    AudioManager::Play(_cameraFreeView ? "SFX_OptionToggleOff" : "SFX_OptionToggleOn");
    if (_cameraFreeView) return SetScrollLockState(false);
    TryEnableFreeView().Forget();
}
Task<> ComponentNGUIButtonCameraFreeView::TryEnableFreeView() {
    BouncingArrow::Disable(HelpArrowTypeID::CameraFreeView);
    if (!std::exchange(GameSettings::S().CameraFreeViewTutorialSeen, true)) {
        auto tip = ModalDialogDefinition::Create("ModalDialog_PerspectiveMovement2");
        if (!(co_await PopupManager::ShowAsyncThird(tip)).value_or(false)) co_return;
    }
    auto question = Make<ModalDialogDefinition_FocusObj>("", Localization::Get("Misc/FreeView_Ask"),
                                                         "ModalDialog_PerspectiveMovement1");
    if ((co_await PopupManager::ShowAsyncThird(question)).value_or(false) && GetNode())
        SetScrollLockState(true);
}

// ---- The fog ----

namespace {
bool IsFogHidden() {
    return GameSettings::S().LevelUIDisabled & 1;
}
}  // namespace

void Component_NGUI_HiddenHomeUI::Describe(Fields<Component_NGUI_HiddenHomeUI>& fields) {
    fields.Add("Check", &Component_NGUI_HiddenHomeUI::m_check);
    fields.Handler<&Component_NGUI_HiddenHomeUI::Event_ButtonPressed>();
}
void Component_NGUI_HiddenHomeUI::OnEnable() {
    Show(m_check, IsFogHidden());
}
void Component_NGUI_HiddenHomeUI::Event_ButtonPressed() {
    FogAreaController::GetInstance().SetFogAreaVisible(IsFogHidden());
    Show(m_check, IsFogHidden());
}

// ---- A mastered level ----

namespace {
bool IsMastered(const LevelData& level) {
    const NecessaryLevelData& summary = level.Summary();
    return summary.EverCompleted() && !summary.IsChallenge &&
           summary.Stats.m_maxStarsAchieved >= summary.MaxStars;
}
}  // namespace

void CompleteLevelQuicklyButton::Describe(Fields<CompleteLevelQuicklyButton>& fields) {
    fields.Add("Icon", &CompleteLevelQuicklyButton::m_icon);
    fields.Handler<&CompleteLevelQuicklyButton::CompleteLevelQuickly>();
}

void CompleteLevelQuicklyButton::Init_LevelLoaded() {
    const LevelData& level = Game::S().CurrentLevel->Data;
    Show(GetNode(), level.Summary().MaxStars > 2 && !Game::InAHomeOrEventArea());
    // A tap says what is missing, so the button stays enabled.
    constexpr Color k_notYet{0.8f, 0.8f, 0.8f};
    GetComponent<UiButton>()->SetNormalColor(IsMastered(level) ? Color() : k_notYet);
    if (m_icon) m_icon->SetGrey(!IsMastered(level));
}

void CompleteLevelQuicklyButton::CompleteLevelQuickly() {
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (!level) return LogError("[扫荡]当前关卡为空");
    if (level->m_state != LevelStateID::Playing) return;  // it has already been won or lost
    if (!IsMastered(level->Data)) return ToastMgr::Toast(Localization::Get("Ads/SweepingStage_2"));
    ReRir::ShowRewardVideoWithPopup(Localization::Get("Ads/SweepingStage_1"), "QuickComplete",
                                    {this, [id = level->ID] {
                                         const Shared<Level>& now = Game::S().CurrentLevel;
                                         if (!now || now->ID != id)
                                             return LogError("[扫荡]当前关卡与请求时的关卡不匹配");
                                         now->WinAsBefore();
                                     }});
}
