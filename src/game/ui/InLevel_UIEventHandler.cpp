#include "ui/InLevel_UIEventHandler.h"

#include "board/camera/CameraManager.h"
#include "board/fog/Component_FogArea.h"
#include "board/grid/Board.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/LiveCalls.h"
#include "core/game/SceneScript.h"
#include "core/objects/Globals.h"
#include "core/services/ZoServices.h"
#include "core/start/GameFlow.h"
#include "creatures/Component_FirstDragonAnimation.h"
#include "creatures/Monster.h"
#include "creatures/SetDragonName.h"
#include "engine/core/Log.h"
#include "engine/files/Resources.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "features/harvest/ForbiddenHarvest.h"
#include "level/Goal.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "loot/BoardOrbs.h"
#include "loot/LootController.h"
#include "loot/eggbank/Component_NGUI_EggBankButton.h"
#include "loot/views/Component_CurrencyBar.h"
#include "loot/views/VictoryChestRoom.h"
#include "objects/PrefabDB.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/merge/DrawnObject.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/GuiManager.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "reports/ZoAnalyticsHelper.h"
#include "rewards/ServerRewardMgr.h"
#include "save/store/PersistencyService.h"
#include "sound/AudioManager.h"
#include "text/TimeSpans.h"
#include "ui/BouncingArrow.h"
#include "ui/Component_MatchIndicator.h"
#include "ui/Component_NGUI_GoalProgressPopup.h"
#include "ui/Component_VictoryPopup.h"
#include "ui/GoalInfoPanel.h"
#include "ui/HUDButtonSpotManager.h"
#include "ui/HudSwitches.h"
#include "ui/LevelExit.h"
#include "ui/notices/NoticeHelper.h"
#include "worldmap/Component_XMasEntrance.h"
#include "worldmap/WorldMap_UIEventHandler.h"
#include "worldmap/book/DragonBookPip.h"
#include "worldmap/discoveries/HUD_Button_Discovery.h"
#include "worldmap/tips/TomeTip.h"
#include "worldmap/tips/ZoRaziHud.h"

void InLevel_UIEventHandler::Describe(Fields<InLevel_UIEventHandler>& fields) {
    using T = InLevel_UIEventHandler;
    fields.Add<&T::Bar_Coins>().Add<&T::Bar_Stone>();
    fields.Add<&T::Bar_Premium>().Add<&T::Bar_Energy>();
    fields.Add<&T::hudContainer>().Add<&T::infoPanelContainer>();
    fields.Add<&T::m_showHomeUIButton>().Add<&T::HomeButtons>();
    fields.Add<&T::m_hiddenOnceWon>();
    fields.Add<&T::Obj_HomeArea_ExitToWorldButton>().Add<&T::Obj_NormalLevel_ExitButton>();
    fields.Add<&T::ScoreLabel>().Add<&T::ScoreLabel_PointsAmount>();
    fields.Add<&T::StarTally_Obj>().Add<&T::StarTally_Label>();
    fields.Add<&T::StarTally_RaysTransitioner>();
    fields.Add<&T::GoalButtons_Empty>().Add<&T::GoalButtons_Full>();
    fields.Add<&T::GoalProgressPopups>();
    fields.Add<&T::Headline_DragonsAsleep_WorldMapArrowReminder>();
    fields.Add<&T::firstDragonAnim>();
    fields.Add<&T::HeadlineGeneric_Label>().Add<&T::HeadlineGeneric_Transitioner>();
    fields.Handler<&T::StarTallyTapped>();
    fields.Handler<&T::ClickPoint>().Handler<&T::ResetLevelCamera>();
    fields.Handler<&T::ResetLootOrb>();
    fields.Add<&T::raziHud>().Add<&T::objectiveDisc>().Add<&T::headIcon>();
    fields.Add<&T::ScrollLockButton>().Add<&T::CameraFreeViewLockButton>().Add<&T::Obj_CompleteLevelQuick>();
    fields.Handler<&T::ExitLevelClicked>().Handler<&T::DevConsoleButtonClicked>();
    fields.Handler<&T::HideHomeUI>().Handler<&T::ShowHomeUI>();
    fields.Add<&T::ScorePointsFlyTarget>()
        .Add<&T::DiscoveryHudButton>()
        .Add<&T::DailyPassHudButton>()
        .Add<&T::AdHudButton>()
        .Add<&T::Egg_Bank>()
        .Add<&T::Land2TimedOfferButton>();
    fields.Add<&T::Obj_EggButtonSpendBannerTransitioner>()
        .Add<&T::Obj_BuildButtonSpendBannerTransitioner>()
        .Add<&T::CloudDungeon_LockInfoPanel_Transitioner>();
    fields.Handler<&T::BoosterShovel_Pressed>()
        .Handler<&T::BoosterBomb_Pressed>()
        .Handler<&T::BoosterSwapper_Pressed>();
}

// ---- Its life ----

void InLevel_UIEventHandler::Awake() {
    GameEventPotentialMatch::Listen({this, &InLevel_UIEventHandler::OnPotentialMatch});
    GameEventClearMatch::Listen({this, &InLevel_UIEventHandler::OnClearMatch});
    GameEventPopupWindowChanged::Listen({this, [](bool isOpen) {
                                             if (isOpen) HideBanner();
                                         }});
    UpdatePoint();
}
void InLevel_UIEventHandler::OnDestroy() {
    GameEventPotentialMatch::Unlisten({this, &InLevel_UIEventHandler::OnPotentialMatch});
    GameEventClearMatch::Unlisten({this, &InLevel_UIEventHandler::OnClearMatch});
}

void InLevel_UIEventHandler::Update() {
    Ref<Level> level = Game::S().CurrentLevel;
    if (!level || !level->LoadComplete) return;
    uint64_t points = GameSettings::S().HomeShowTotalScore ? level->TotalPoints : uint64_t(level->Points);
    if (ScoreLabel_PointsAmount)
        GuiManager::Update_Points(ScoreLabel_PointsAmount, points, ScorePointsFlyTarget);
    int stars = LevelDataManager::TotalStarsEarned();
    Show(StarTally_Obj, level->Data.IsAHomeArea && stars > 0);
    SetText(StarTally_Label, std::to_string(stars));
}

namespace {
/// Next to things that the player hasn't tried yet.
void ShowHelpArrows() {
    const GameSettings& settings = GameSettings::S();
    if (!settings.TutorialOn) return;
    if (settings.OverlayMergeEnabled && !settings.OverlayTipsSeen && Game::InAnEventArea())
        BouncingArrow::Enable(HelpArrowTypeID::OverlayMerge);
    if (settings.CameraFreeViewFeatureEnabled && !settings.CameraFreeViewTutorialSeen &&
        Game::InAHomeOrEventArea())
        BouncingArrow::Enable(HelpArrowTypeID::CameraFreeView);
    if (!settings.LockModeTutorialSeen) BouncingArrow::Enable(HelpArrowTypeID::LockMode);
}
}  // namespace

void InLevel_UIEventHandler::CurrentLevelReady() {
    const LevelData& data = Game::S().CurrentLevel->Data;
    CrashReports::SetKey("InWorld", "false");
    CrashReports::SetKey("CurrentLevel", data.LevelID);
    for (const Ref<Node>& button : HomeButtons) Show(button, data.IsAHomeArea);
    bool hasWorldMap = Resources::Exists("Scene_WorldMap", Resources::k_scene);
    Show(Obj_HomeArea_ExitToWorldButton, data.IsAHomeArea && hasWorldMap);
    Show(Obj_NormalLevel_ExitButton, !data.IsAHomeArea);
    if (Component_ObjectInfoBar::Exists()) Component_ObjectInfoBar::Instance()->ShowAsBefore();
    Show(infoPanelContainer, LevelDataManager::GetNumLevelsWon() > 0);  // the first level explains itself
    bool hasGuide = FablecrestAppConfig::RERAR_ENABLED() && data.LevelID != "Level_Start_1";
    Show(raziHud, hasGuide);
    Show(objectiveDisc, !hasGuide);
    if (ScrollLockButton) ScrollLockButton->Init_LevelLoaded();
    if (CameraFreeViewLockButton) CameraFreeViewLockButton->Init_LevelLoaded();
    if (Obj_CompleteLevelQuick) Obj_CompleteLevelQuick->Init_LevelLoaded();
    Component_NGUI_VictoryChestsEntryButton::ShowChestHUD(false);
    if (Egg_Bank) Egg_Bank->OnLevelReady();
    HUDButtonSpotManager::UpdateButtonVisibility();
    ShowGoals();
    ShowHelpArrows();
    SceneScript::Run(SceneMoment::LevelShown);
    if (data.IsEventLevel_Type2_ScorePuzzle()) TellDeprecated();
    ShowBanner(data.LevelBanner());
    if (!data.IsAHomeArea) return;
    if (const auto& pause = ForbiddenHarvestMgr::Instance(); pause.IsCountDown())
        ShowBanner(
            Format(Localization::Get("Script/PauseHarvestBanner"), TimeSpans::Format(pause.GetCountDown())));
    SetHeadIcon(Game::S().headIcon);
    if (ZoServices::IsReady()) {
        ServerRewardMgr::Ins().RequestReward();
        NoticeHelper::RequestNotice().Forget();
    }
    LiveCalls::Get().BeginOfferTabs();
    if (Land2TimedOfferButton) Land2TimedOfferButton->TryToStartLandOfferChecker();
    if (FablecrestAppConfig::RERAR_ENABLED() && DragonBookPip::ShouldDragonBookButtonBeVisible())
        TomeTip::ShowGameTip(GameTipTypeID::Tip_DragonBook);
    HideOrbManager::OnEnterCamp();
    if (GameSettings::S().LevelUIDisabled & 2) HideHomeUI();
}

void InLevel_UIEventHandler::ShowRaziHudQuestDialog() {
    OnTomeTipFinish();
    if (Exists()) Instance()->didShowRaziHudQuestDialog = true;
}
void InLevel_UIEventHandler::OnTomeTipFinish() {
    if (!Exists() || Instance()->didShowRaziHudQuestDialog) return;
    const LevelData& data = Game::S().CurrentLevel->Data;
    ZoRaziHud::ShowGoalBubble(data.LevelCompletionPrefabNeeded, data.LevelCompletionPrefabCount);
}

void InLevel_UIEventHandler::HideNonLevelWinUI() {
    for (const Ref<Node>& part : m_hiddenOnceWon) Show(part, false);
    if (GoalInfoPanel::Exists()) GoalInfoPanel::Instance()->Hide();
}

void InLevel_UIEventHandler::HideHomeUI() {
    SetHomeUIVisible(false);
}
void InLevel_UIEventHandler::ShowHomeUI() {
    SetHomeUIVisible(true);
}
void InLevel_UIEventHandler::SetHomeUIVisible(bool isVisible) {
    Show(hudContainer, isVisible);
    Show(infoPanelContainer, isVisible);
    Show(m_showHomeUIButton, !isVisible);
    uint8_t& hidden = GameSettings::S().LevelUIDisabled;
    hidden = isVisible ? hidden & ~2 : hidden | 2;
}

void InLevel_UIEventHandler::SetHeadIcon(const std::string& head) {
    Game::S().headIcon = head;
    if (Exists() && Instance()->headIcon)
        Instance()->headIcon->SetSprite(PrefabDB::GetSpriteFromSpriteReference("Icon/" + head));
}

// ---- Points, camera, exit ----

void InLevel_UIEventHandler::ClickPoint() {
    GameSettings::S().HomeShowTotalScore = !GameSettings::S().HomeShowTotalScore;
    UpdatePoint();
}
void InLevel_UIEventHandler::StarTallyTapped() {
    WorldMap_UIEventHandler::ExplainStars();
}
void InLevel_UIEventHandler::UpdatePoint() {
    SetText(ScoreLabel,
            Localization::Get(GameSettings::S().HomeShowTotalScore ? "Misc/Score" : "Misc/AvailableScore"));
}

void InLevel_UIEventHandler::ShowLanguage() {
    UpdatePoint();
    SetText(ScoreLabel_PointsAmount, "");  // the next frame rewrites it in the new language
}

void InLevel_UIEventHandler::ResetLootOrb() {
    BoardOrbs::AskToListLootOrb();
}
void InLevel_UIEventHandler::ResetLevelCamera() {
    Ref<CameraManager> camera = CameraManager::Instance();
    if (auto start = Game::S().CurrentLevel->Data.StartCameraVars(); start && camera)
        camera->CenterAt(start->center.x, start->center.y);
    if (camera) camera->SetZoom(k_zoomAtStart);
    ToastMgr::Toast(Localization::Get("Script/CameraResetTips"));
}

void InLevel_UIEventHandler::DevConsoleButtonClicked() {
    ZoAnalyticsHelper::SendUIEvent("InLevel", "DevConsoleButton");
    DeveloperPanel::Show(true);
}

void InLevel_UIEventHandler::ShowTrashcanPanel() {
    PopupManager::Show("TrashPanel");
}
bool InLevel_UIEventHandler::IsFriendModeRequirementMet() {
    constexpr int k_powerOfHermits = 7;
    return DrawnObject::Here().TotalDragonPower > k_powerOfHermits;
}

void InLevel_UIEventHandler::ExitLevelClicked() {
    LevelExit::Request();
}

void InLevel_UIEventHandler::SetInEvent(bool isInEvent, int cellsForShop) {
    m_cellsForShop = cellsForShop;
    if (std::exchange(_isEvent, isInEvent) == isInEvent) return;  // others may have hidden them since
    Show(Bar_Energy, !isInEvent);
    Show(ScorePointsFlyTarget, !isInEvent);
}
bool InLevel_UIEventHandler::IsShopUnlocked() {
    return !Exists() || !Instance()->IsInEvent() ||
           Board::Instance()->GetHealedCellCount() > Instance()->m_cellsForShop;
}

// ---- What happens on the board ----

void InLevel_UIEventHandler::ShowBanner(const std::string& text) {
    if (!Exists() || text.empty()) return;
    SetText(Instance()->HeadlineGeneric_Label, text);
    if (Instance()->HeadlineGeneric_Transitioner) Instance()->HeadlineGeneric_Transitioner->Show(false);
}
void InLevel_UIEventHandler::ShowVictoryAnimation(const std::string& text) {
    if (Component_VictoryPopup::Exists()) Component_VictoryPopup::Instance()->Show(text);
    AudioManager::Play("SFX_MediumCelebration_7");
    Globals::PlayFireworks(2);
}
/// Remembered per player, as others may use this device.
void InLevel_UIEventHandler::PlayFirstDragonAnimation() {
    const List<Ref<Monster>>& dragons = Monster::S().Monsters;
    if (!Exists() || !Instance()->firstDragonAnim || !Game::InAHomeArea() || dragons.IsEmpty()) return;
    const std::string wasAsked = "FirstDragonNamed_" + GameFlow::S().gameId;
    if (!ZoServices::IsReady() || ZoServices::GetDB().GetBool(wasAsked, false)) return;
    MonsterInfo dragon = dragons[0]->CreateMonsterInfo();
    auto askForName = [=] {
        if (Game::S().IsChangingScenes) return;  // there is nobody to answer
        ZoServices::GetDB().SetBool(wasAsked, true);
        ZoServices::GetDB().PersistDataSoon();
        Game::S().CurrentLevel->ForceAutoSave();  // otherwise, that mark could outlive the dragon
        PopupManager::Show(Make<SetDragonNamePopupDefinition>(true, dragon));
    };
    Instance()->firstDragonAnim->Show({Instance(), askForName}, dragon.Definition->PrefabName);
}

void InLevel_UIEventHandler::ShowDragonsAsleep() {
    ShowBanner(Localization::Get("Script/Headline_DragonsAsleep"));
    if (Exists() && Instance()->Headline_DragonsAsleep_WorldMapArrowReminder)
        Instance()->Headline_DragonsAsleep_WorldMapArrowReminder->Show(false);
}
bool InLevel_UIEventHandler::IsBannerShown() {
    if (!Exists()) return false;
    if (Component_VictoryPopup::Exists() && Component_VictoryPopup::Instance()->IsShowing()) return true;
    Ref<Component_NGUI_UITransition> banner = Instance()->HeadlineGeneric_Transitioner;
    return banner && banner->GetNode()->IsActiveInTree() &&
           banner->State() != UIStateTransitionID::TransitionOut;
}

void InLevel_UIEventHandler::HideBanner() {
    if (IsBannerShown()) Instance()->HeadlineGeneric_Transitioner->HideSoon();
}

void InLevel_UIEventHandler::OnPotentialMatch(Ref<DrawnObject> object, int count) {
    Ref<Node> panel = Component_NGUI_InWorld_Adapter::ShowSingle("NGUI_MergingQuantity", object->GetNode());
    auto indicator = panel ? panel->GetComponentInChildren<Component_MatchIndicator>(true) : nullptr;
    if (!indicator) return;
    indicator->SetCount(count);
    indicator->SetMatch5(count % 5 == 0);
    if (auto marker = panel->GetComponent<Component_NGUI_InWorld_Diff_DrawnTop>())
        indicator->SetTopLevelMode(marker->DiffTop);
}
void InLevel_UIEventHandler::OnClearMatch(Ref<DrawnObject>) {
    Component_NGUI_InWorld_Adapter::Hide("NGUI_MergingQuantity");
}

Ref<Component_NGUI_UITransition> InLevel_UIEventHandler::SpendBanner(CurrencyID currency) {
    if (!Exists()) return nullptr;
    return currency == CurrencyID::Emblems ? Instance()->Obj_EggButtonSpendBannerTransitioner
                                           : Instance()->Obj_BuildButtonSpendBannerTransitioner;
}
void InLevel_UIEventHandler::ShowSpendBanner(CurrencyID currency) {
    if (auto banner = SpendBanner(currency); banner && !banner->IsShowing()) banner->Show();
}
void InLevel_UIEventHandler::HideSpendBanner(CurrencyID currency) {
    if (auto banner = SpendBanner(currency)) banner->HideSoon();
}

void InLevel_UIEventHandler::TryShowFogGoalInfoPanel(Ref<Component_FogArea> area) {
    const Goal& goal = *area->FogGoal();
    Ref<Node> panel = Board::CreateInWorldUI("NGUI_InWorld_FogGoal", area->GetNode()->Position());
    if (auto label = panel ? panel->GetComponentInChildren<UiLabel>() : nullptr)
        SetText(label, goal.HelpText() + "\n" + goal.CountLabelText());
}

void InLevel_UIEventHandler::ShowCloudDungeonLockPanel() {
    auto panel = Exists() ? Instance()->CloudDungeon_LockInfoPanel_Transitioner : nullptr;
    if (panel && !panel->IsShowing()) panel->Show();
}

// ---- Score puzzles, no longer used by any event ----

void InLevel_UIEventHandler::TellDeprecated() {
    LogError("Competition events are deprecated!");
}
void InLevel_UIEventHandler::BoosterShovel_Pressed() {
    TellDeprecated();
}
void InLevel_UIEventHandler::BoosterBomb_Pressed() {
    TellDeprecated();
}
void InLevel_UIEventHandler::BoosterSwapper_Pressed() {
    TellDeprecated();
}
