#include "worldmap/tips/TomeTip.h"

#include "core/app/DEBUG.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/app/Faults.h"
#include "core/app/GlobalDefine.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/SavedParts.h"
#include "data/RowReader.h"
#include "engine/core/Waits.h"
#include "engine/text/Localization.h"
#include "level/Level.h"
#include "level/challenge/ZoChallengeLevelController.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "reports/Track.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/records/ProgressRecords.h"
#include "sound/AudioManager.h"
#include "worldmap/WorldMapManager.h"
#include "worldmap/tips/CinematicsData.h"
#include "worldmap/tips/Component_TomeTipObj.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"
#include "worldmap/tips/ZoCinematicController.h"

namespace {
struct TipRow {
    std::string id;
    LevelName afterLevel;
    TemplateName speaker, focalObject;
    TermName header;
    std::string body;  // a term, or a mark for tips that are only a cinematic
    CinematicName cinematic;
    bool autoWin = false, onlyOnce = false, lockInput = false, deleteOnDone = false, force = false;
    HelpArrowTypeID arrow = HelpArrowTypeID::NONE;

    static void Describe(Fields<TipRow>& fields) {
        using T = TipRow;
        fields.Add("Dialog ID", &T::id).Add("Show In World Map After Level", &T::afterLevel);
        fields.Add("Speaker Prefab", &T::speaker).Add("Focal Object Prefab", &T::focalObject);
        fields.Add("Key - Header", &T::header).Add("Key - Body", &T::body);
        fields.Add("Cinematics ID", &T::cinematic).Add("Auto Win?", &T::autoWin);
        fields.Add("Once Only?", &T::onlyOnce).Add("Lock Input?", &T::lockInput);
        fields.Add("Delete on Done?", &T::deleteOnDone).Add("Force?", &T::force);
        fields.Add("Arrow ID", &T::arrow);
    }
};

/// A row without an id is another page of the previous tip. A new tip replaces an existing one.
void Load(const char* table, Map<std::string, TomeTip>& tips) {
    List<std::string> ids;
    TomeTip* last = nullptr;
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(table)) {
        auto row = ReadRow<TipRow>(cells);
        if (row.body.empty()) continue;
        TomeTipStep page{row.header, row.body == "CINEMATIC_ONLY" ? "" : row.body, row.speaker,
                         row.focalObject, row.arrow};
        if (!row.id.empty() && ids.Contains(row.id)) {
            ReportFault("there are two tips " + row.id);
            last = nullptr;
        } else if (!row.id.empty()) {
            TomeTip tip;
            tip.ID = row.id;
            tip.m_showInWorldMapAfterLevel = row.afterLevel;
            tip.m_cinematicsID = row.cinematic;
            tip.AutoWin = row.autoWin;
            tip.OnlyOnce = row.onlyOnce;
            tip.LockInput = row.lockInput;
            tip.DeleteOnDone = row.deleteOnDone;
            tip.ForceEvenIfTutorialIsOff = row.force;
            last = &tips.Set(row.id, std::move(tip));
            ids.Add(row.id);
        }
        if (last)
            last->Steps.Add(std::move(page));
        else
            ReportFault("a page belongs to no tip: " + row.body);
    }
}
}  // namespace

std::string TomeTipStep::Text() const {
    return m_locKey_body.empty() ? "" : Localization::Get(m_locKey_body);
}

// ---- All of them ----

Task<> TomeTip::LoadTipsSingle() {
    S().tipsRegular.Clear();
    Load(ExcelTextDatabase::Dialogs, S().tipsRegular);
    co_await NextFrame();
    S().tipsRerar = S().tipsRegular;
    Load(ExcelTextDatabase::DialogsRERAR, S().tipsRerar);
}

void TomeTip::Register() {
    RegisterTable<TipRow>(ExcelTextDatabase::Dialogs);
    RegisterTable<TipRow>(ExcelTextDatabase::DialogsRERAR);
    LoadScript::Read(LoadScriptID::TomeTips, &TomeTip::LoadTipsSingle);
    SavedParts<SaveData_Tutorial>::Add(
        [](SaveData_Tutorial& saved) { saved.m_tipsShownBefore = S().TipsShownBefore.Items(); },
        [](const SaveData_Tutorial& saved) {
            S().TipsShownBefore = List(saved.m_tipsShownBefore);
            UpdateEverViewed();
        });
}

Map<std::string, TomeTip>& TomeTip::Tips() {
    return FablecrestAppConfig::RERAR_ENABLED() ? S().tipsRerar : S().tipsRegular;
}
Ptr<TomeTip> TomeTip::Find(const std::string& id) {
    return Tips().Find(id);
}

void TomeTip::UpdateEverViewed() {
    for (auto* tips : {&S().tipsRegular, &S().tipsRerar})
        for (auto&& tip : *tips) tip.value.EverViewed = S().TipsShownBefore.Contains(tip.key);
}

void TomeTip::ResetAllProgress() {
    Track::Tell("ResetTutorial");
    S().TipsShownBefore.Clear();
    UpdateEverViewed();
    GameSettings& settings = GameSettings::S();
    for (bool* seen : {&settings.LongTouchTipsSeen, &settings.OverlayTipsSeen, &settings.HideOrbTutorialSeen,
                       &settings.HarvestPauseSeen, &settings.HarvestPointSeen, &settings.HarvestBatchSeen,
                       &settings.CameraFreeViewTutorialSeen, &settings.LockModeTutorialSeen,
                       &settings.BlackHoleTipsSeen, &settings.WormholeSeen})
        *seen = false;
}

// ---- Asking for one ----

bool TomeTip::MayBeShown() const {
    return GameSettings::S().TutorialOn || ForceEvenIfTutorialIsOff;
}

bool TomeTip::ShowGameTip(GameTipTypeID tip) {
    if (Find(EnumText(tip))) return ShowDialog(EnumText(tip));
    ReportFault("Trying to show gameTip that isn't in the Tips Dictionary: " + EnumText(tip));
    return false;
}
bool TomeTip::ShowAgain(const std::string& id) {
    Ptr<TomeTip> tip = Find(id);
    if (!tip || tip->CurrentStep().Text().empty()) return false;  // films are only shown once
    S().TipsShownBefore.Remove(id);
    return ShowDialog(id);
}
bool TomeTip::ShowDialog(const std::string& id) {
    Ptr<TomeTip> tip = Find(id);
    return tip && tip->Show({});
}
bool TomeTip::ShowAfterLevel(const std::string& levelId) {
    for (auto&& tip : Tips())
        if (tip.value.m_showInWorldMapAfterLevel == levelId) {
            tip.value.Show({});
            return true;
        }
    return false;
}

bool TomeTip::AnyTutorialShowing() {
    return Game::InLevelOrHome() && NGUI_TomeTipDialog::IsAnyShowing();
}

bool TomeTip::TryStartCinematic(CinematicsTiming timing, Callback<void()> onComplete) {
    if (m_cinematicsID.empty()) return false;
    Ptr<const CinematicsData> cinematic = CinematicsData::Find(m_cinematicsID);
    if (!cinematic) {
        ReportFault("the tip " + ID + " has a cinematic that doesn't exist: " + m_cinematicsID);
        return false;
    }
    return cinematic->timing == timing && ZoCinematicController::Exists() &&
           ZoCinematicController::Instance()->TryStartCinematic(*cinematic, onComplete);
}

bool TomeTip::Show(const Request& request) {
    if (!request.isManual && !MayBeShown()) return false;
    if (OnlyOnce && !DEBUG::S().Tips_AllowRepeats && S().TipsShownBefore.Contains(ID)) return false;
    if (!NGUI_TomeTipDialog::Exists() || NGUI_TomeTipDialog::IsAnyShowing()) return false;
    if (request.withCinematic) {
        bool isCinematicOnly = CurrentStep().m_locKey_header.empty();
        Request afterwards = request;
        afterwards.withCinematic = false;
        Callback<void()> showAfterwards{NGUI_TomeTipDialog::Instance(), [=, this] {
                                            if (!isCinematicOnly) Show(afterwards);
                                        }};
        if (TryStartCinematic(CinematicsTiming::Before, showAfterwards)) {
            if (isCinematicOnly) RememberAsShown();
            return true;
        }
    }
    S().s_mostRecentTomeTipObjectComponent = request.object;
    DialogComplete = false;
    m_page = 0;
    if (m_locKey_header.empty()) m_locKey_header = CurrentStep().m_locKey_header;
    NGUI_TomeTipDialog::Instance()->Open(this);
    AudioManager::Play("SFX_OpenTomeTip");
    Report();
    return true;
}

// ---- While one is shown ----

void TomeTip::Report() const {
    ZoAnalyticsHelper::SendTutorialEvent(Game::InLevelOrHome() ? Game::S().CurrentLevel->ID : "World Map", ID,
                                         PageNumber());
}

void TomeTip::RememberAsShown() {
    EverViewed = true;
    if (!S().TipsShownBefore.Contains(ID)) S().TipsShownBefore.Add(ID);
}

std::string TomeTip::Header() const {
    return m_locKey_header.empty() ? "" : Localization::Get(m_locKey_header);
}

void TomeTip::Advance() {
    if (PageNumber() < Steps.Count()) {
        ++m_page;
        if (!CurrentStep().m_locKey_header.empty()) m_locKey_header = CurrentStep().m_locKey_header;
    } else {
        DialogComplete = true;
        Ref<Level> level = Game::S().CurrentLevel;
        if (level) level->TomeTipFinishedShowing();
        RememberAsShown();
        if (Ref<Component_TomeTipObj> object = S().s_mostRecentTomeTipObjectComponent) {
            object->UpdateQuestionMarkAndEffectsState();
            object->CompletedTheTip();
        }
        if (AutoWin && level) level->SetState(LevelStateID::Complete);
    }
    Report();
    AudioManager::Play("SFX_Bundle_PageFlipSound");
}

void TomeTip::GoBackOnePage() {
    if (m_page == 0) return;
    --m_page;
    if (!CurrentStep().m_locKey_header.empty()) m_locKey_header = CurrentStep().m_locKey_header;
    AudioManager::Play("SFX_Bundle_PageFlipSound");
    Report();
}

namespace {
void PointAtFlower() {
    for (const char* name : TomeTip::k_doubleTapFlowers) {
        Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(name);
        for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
            if (object && kind && object->Definition == kind && object->TryAddDoubleTapArrow()) return;
    }
}
}  // namespace

void TomeTip::TomeTipFinishedShowing() {
    if (Game::InLevelOrHome() && !Game::InAHomeArea()) {
        const LevelData& level = Game::S().CurrentLevel->Data;
        if (level.LevelID == GlobalDefine::Get().DoubleTipsLevelName &&
            ID == EnumText(GameTipTypeID::Tip_DoubleTap))
            PointAtFlower();
        else if (level.LevelStartTipID == ID && ZoChallengeLevelController::IsRunning())
            ZoChallengeLevelController::Instance()->StartLevel();
    }
    if (ID == "RERAR_ZoziCallForHelp" && Game::InWorld() && FablecrestAppConfig::RERAR_ENABLED())
        WorldMapManager::Instance()->JumpToHighestUnlockedLevel();
    TryStartCinematic(CinematicsTiming::After, [] {
        if (Game::InWorld() && WorldMapManager::Exists()) WorldMapManager::ShowRaziQuestBubble();
    });
}
