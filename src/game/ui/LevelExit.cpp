#include "ui/LevelExit.h"

#include "ads/ReRir.h"
#include "board/input/InputManager.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/objects/Globals.h"
#include "core/services/ZoServices.h"
#include "engine/drawing/Screen.h"
#include "engine/platform/NativeDialog.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiLabel.h"
#include "level/Level.h"
#include "level/LevelUtils.h"
#include "level/challenge/ZoChallengeLevelController.h"
#include "popups/CloseBox.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/records/LevelStatsRecord.h"
#include "save/store/IPersistencyService.h"
#include "services/AnalyticsTypes.h"
#include "shop/UberShop.h"
#include "sound/MusicManager.h"
#include "text/ScriptLocalization.h"
#include "ui/BouncingArrow.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/ToggleDisabledToast.h"
#include "worldmap/EventLevelList.h"
#include "worldmap/LocationLevels.h"
#include "worldmap/WorldMapManager.h"

namespace Texts = ScriptLocalization::Script;

namespace {
void GoToWorldMap() {
    GameSettings::S().worldMapName = Game::LegacyWorldName;
    Game::Request_LoadWorldMap();
}

void LeaveCamp() {
    if (!ZoServices::GetDB().GetBool(LevelExit::k_confirmKey, false)) return GoToWorldMap();
    // Leaving is the red answer.
    auto question = Make<ModalGeneric2ButtonDefinition>(
        Texts::Dialog_WorldMapConfirmLabel_Head(), Texts::Dialog_WorldMapConfirm(), Texts::Button_Cancel(),
        "ModalDialogGeneric2ButtonMute");
    question->DeclineButtonLabel = Texts::Button_Okay();
    question->ObscureScreen = false;
    question->CancelCallback = &GoToWorldMap;
    PopupManager::Show(question);
}

bool IsLevelPlayed() {
    const Shared<Level>& level = Game::S().CurrentLevel;
    return level && level->m_state == LevelStateID::Playing;
}

void ShowChallengeExit() {
    PopupManager::Show("ModalChallengeExit");
    ZoChallengeLevelController::Report("stuck");
}
}  // namespace

void LevelExit::Request() {
    for (HelpArrowTypeID arrow : {HelpArrowTypeID::MapButton, HelpArrowTypeID::ExitLevel})
        BouncingArrow::Disable(arrow);
    if (Game::InAHomeArea())
        LeaveCamp();
    else if (Game::S().CurrentLevel->m_state == LevelStateID::Defeat)
        Game::S().CurrentLevel->HurryDefeat();
    else if (!IsLevelPlayed())
        return;
    else if (Game::InAChallengeArea() && ZoChallengeLevelController::IsRunning())
        ShowChallengeExit();
    else
        ShowLevelOptions();
}

void LevelExit::ShowLevelOptions() {
    ZoAnalyticsHelper::SendUIEvent("InLevel", "LevelOptionsButton");
    constexpr int k_atLevelOptions = 6;
    ReRir::ShowInsertAds(k_atLevelOptions);
    PopupManager::Show("ModalLevelOptions");
}

void LevelExit::BackKeyPressed() {
    const Game::Statics& game = Game::S();
    constexpr double k_doubleTap = PopupManager::k_secondsOfADoubleTap;
    // Pressing once too often to close windows isn't a request to leave.
    if (game.NumAndroidBackButtonHandlersShowing > 0 || PopupManager::HasJustClosed() ||
        CloseBox::HasTakenBackKey(k_doubleTap) || NativeDialog::HasJustClosed(k_doubleTap))
        return;
    // Neither is a press during a drag, or while something covers the game, such as a film. The game's own
    // buttons are at the edges of the screen.
    Ref<Node> middle = UiEvents::NodeAt({Screen::Width() / 2.f, Screen::Height() / 2.f});
    bool isCovered = middle && (UiEvents::CameraMask() >> middle->Layer() & 1);  // not by a place on the map
    if (isCovered || InputManager::IsDown(KeyInputID::MainAction)) return;
    if (Game::InWorld()) {
        if (game.NumModalsShowingOnWorldMap == 0) Game::Quit();
        return;
    }
    const Shared<Level>& level = game.CurrentLevel;
    if (!level || !level->ActivePausers.IsEmpty()) return;
    Request();
}

// ---- The options of a level ----

void Component_NGUI_ModalLevelOptions::Describe(Fields<Component_NGUI_ModalLevelOptions>& fields) {
    using T = Component_NGUI_ModalLevelOptions;
    fields.Require<&T::m_buttonLoadHome>().Require<&T::m_buttonReset>();
    fields.Add<&T::m_labelBody>();
    fields.Handler<&T::Event_WorldButtonPressed>()
        .Handler<&T::Event_CampButtonPressed>()
        .Handler<&T::Event_ResetLevelButtonPressed>()
        .Handler<&T::Event_CloseBoxPressed>();
}

namespace {
/// The way back into a level with a price costs more each time.
std::string WhatAwaits(const LevelData& level) {
    std::string text = ScriptLocalization::Get("Misc/Level_Options_Body");
    if (level.EnergyCost() < 1) return text;
    int way = level.UnlockIndexGoal.empty() ? 0 : ShowLevelPanelBtn::k_priceOfWay;
    int price = WorldMapManager::PriceToGoOn(level, level.Stats().m_timesExitedWithoutEnd + 1, way);
    return text + "\n" + Format(ScriptLocalization::Get("Misc/Level_Options_Price"), price);
}
}  // namespace

void Component_NGUI_ModalLevelOptions::InitFromDefinition(Shared<ModalDialogDefinition>) {
    m_suppressMusicFadeIn = false;
    if (MusicManager::Exists()) MusicManager::Instance()->AudioPlayer()->FadeToSoft(1);
    m_buttonLoadHome->SetUsable(Game::IsCampUnlocked());
    bool isOnMap = LocationLevels{Globals::k_homeLevelID, ""}.IsUnlocked();  // the first visit starts there
    m_buttonLoadHome->GetComponent<ToggleDisabledToast>()->ToastString =
        isOnMap ? ScriptLocalization::Get("Misc/Level_NoCamp") : Texts::Dialog_CampButtonFail_Body();
    Show(m_labelBody, !Game::InAnEventArea());
    SetText(m_labelBody, WhatAwaits(Game::S().CurrentLevel->Data));
    auto screen = InLevel_UIEventHandler::Instance();
    Show(m_buttonReset, !Game::InAnEventArea_Type2_ScorePuzzle() && !(screen && screen->IsInEvent()));
}

/// It may be won or lost in the meantime.
void Component_NGUI_ModalLevelOptions::Update() {
    if (!IsLevelPlayed()) Hide(true);
}

void Component_NGUI_ModalLevelOptions::OnDisable() {
    if (!m_suppressMusicFadeIn && MusicManager::Exists())
        MusicManager::Instance()->AudioPlayer()->FadeIn(1, false);
}

void Component_NGUI_ModalLevelOptions::Hide(bool isLeaving) {
    m_suppressMusicFadeIn = isLeaving;
    GetComponent<Component_NGUI_UITransition>()->Hide();
}

void Component_NGUI_ModalLevelOptions::Event_WorldButtonPressed() {
    ZoAnalyticsHelper::SendUIEvent("LevelOptions", "WorldButton");
    Hide(true);
    Game::Request_LoadWorldMap();
}

void Component_NGUI_ModalLevelOptions::Event_CampButtonPressed() {
    ZoAnalyticsHelper::SendUIEvent("LevelOptions", "CampButton");
    if (Game::S().IsShuttingDown) return;
    Hide(true);
    LevelUtils::EndLevel(Game::S().CurrentLevel, EnumLevelEndStatus::CAMP);
    Game::Request_LoadHome(false);
}

void Component_NGUI_ModalLevelOptions::Event_ResetLevelButtonPressed() {
    ZoAnalyticsHelper::SendUIEvent("LevelOptions", "ResetLevelButton");
    auto question = ModalGeneric2ButtonDefinition::Create(
        Texts::Dialog_ResetLevel_Title(), Texts::Dialog_ResetLevel_Body(), Texts::Button_Reset());
    question->ConfirmCallback = [] {
        // It may have been won during the question.
        if (Game::InAwayLevel() && IsLevelPlayed()) Game::S().CurrentLevel->SetState(LevelStateID::Resetting);
    };
    Hide(false);
    PopupManager::Show(question, PopupAdditionMode::ENQUEUE);
}

void Component_NGUI_ModalLevelOptions::Event_CloseBoxPressed() {
    ZoAnalyticsHelper::SendUIEvent("LevelOptions", "Close");
    Hide(false);
}

// ---- Challenges ----

void Modal_ChallengeExit::Describe(Fields<Modal_ChallengeExit>& fields) {
    using T = Modal_ChallengeExit;
    fields.Handler<&T::OnGetMoreTimeClicked>()
        .Handler<&T::OnShopClicked>()
        .Handler<&T::ExitAnyway>()
        .Handler<&T::Hide>();
}
void Modal_ChallengeExit::Update() {
    if (!IsLevelPlayed()) Hide();
}
void Modal_ChallengeExit::Hide() {
    GetComponent<Component_NGUI_UITransition>()->Hide();
}
void Modal_ChallengeExit::OnGetMoreTimeClicked() {
    Hide();
    ZoChallengeLevelController::Instance()->OpenBuyTime();
}
void Modal_ChallengeExit::OnShopClicked() {
    Hide();
    Component_NGUI_UberShop::Instance()->ShowUberShop();
}
void Modal_ChallengeExit::ExitAnyway() {
    Hide();
    LevelExit::ShowLevelOptions();
}
