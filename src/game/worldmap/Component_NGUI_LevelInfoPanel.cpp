#include "worldmap/Component_NGUI_LevelInfoPanel.h"

#include <algorithm>

#include "ads/ReRir.h"
#include "ads/ZoPlayer.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiWidget.h"
#include "foundation/Timer.h"
#include "level/ConfigMgr.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/NecessaryLevelData.h"
#include "level/challenge/ChallengeLevelData.h"
#include "loot/Currencies.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "loot/VictoryChestManager.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/Rarity.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelStatsRecord.h"
#include "save/records/ProgressRecords.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "ui/ModalDialogPlain.h"
#include "worldmap/Component_NGUI_ChallengeUIHolder_v1.h"
#include "worldmap/MapLocationMgr.h"
#include "worldmap/WorldMapManager.h"
#include "worldmap/WorldMap_UIEventHandler.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr int k_costToReset = 1;

const LevelData& DataOf(const std::string& levelId) {
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(levelId);
    if (!level) throw InvalidOperation("there is no level " + levelId);
    return *level;
}
}  // namespace

void Component_NGUI_LevelInfoPanel::Describe(Fields<Component_NGUI_LevelInfoPanel>& fields) {
    using T = Component_NGUI_LevelInfoPanel;
    fields.Add<&T::Transitioner>().Add<&T::CameraScreenOffsetWidthMarker>();
    fields.Add<&T::Label_LevelName>().Add<&T::Label_CampName>();
    fields.Add<&T::Label_BestTime>().Add<&T::Label_HighScore>();
    fields.Add<&T::Label_PlayButtonText>().Add<&T::Label_PlayButtonText_NoEnergyRing>();
    fields.Add<&T::Label_EnergyCost>().Add<&T::EnergySpriteObj>();
    fields.Add<&T::ResetBtn>();
    fields.Add<&T::ClockIconObj>().Add<&T::DragonPowerIconObj>();
    fields.Add("ToWin", &T::m_toWin).Add("ToWinIcon", &T::m_toWinIcon).Add("ToWinCount", &T::m_toWinCount);
    fields.Add("Way", &T::m_way).Add("Stars", &T::m_stars).Add("WonStars", &T::m_wonStars);
    fields.Add("Page", &T::m_page).Add("Records", &T::m_records).Add("Things", &T::m_things);
    fields.Add("More", &T::m_more);
    fields.Add("Slots", &T::m_slots).Add<&T::RewardsLockIconObj>();
    fields.Add<&T::Label_NoIndigenousEggs>();
    fields.Add<&T::Slot3Container>().Add<&T::DrawnIcon3>();
    fields.Add<&T::Slot3ProgressSlider>();
    fields.Add<&T::Label_ItemsCollected>();
    fields.Add("Chest", &T::m_chest).Add<&T::VictoryChestIcon>();
    fields.Add<&T::VictoryChestDescription>().Add<&T::Label_Guaranteed>();
    fields.Add("StarGift", &T::m_starGift).Add("StarGiftIcon", &T::m_starGiftIcon);
    fields.Add("StarGiftText", &T::m_starGiftText)
        .Add("Opens", &T::m_opens)
        .Add("OpensText", &T::m_opensText);
    fields.Add<&T::ChallengeTimeLimit>().Add<&T::ChallengeLevelUI_v1>();
    fields.Add("Healed", &T::m_healed).Add("HealedLand", &T::m_healedLand);
    fields.Add<&T::rewardedVideoButton>().Handler<&T::FilmClicked>();
    fields.Handler<&T::TimeDragonPowerClicked>()
        .Handler<&T::PointsClicked>()
        .Handler<&T::RewardHealProgressClicked>();
    fields.Handler<&T::Reward1Clicked>().Handler<&T::Reward2Clicked>().Handler<&T::Reward3Clicked>();
    fields.Handler<&T::PlayLevelButtonClicked>();
    fields.Handler<&T::ResetLevelSaveFile>().Handler<&T::Close>();
}

void Component_NGUI_LevelInfoPanel::Slot::Describe(Fields<Slot>& fields) {
    fields.Add("Object", &Slot::EggIconObject).Add("Icon", &Slot::EggDrawnObjectIcon);
    fields.Add("Plate", &Slot::plate).Add("Rarity", &Slot::EggRarityLabel).Add("Won", &Slot::isWon);
}
void Component_NGUI_LevelInfoPanel::Slot::SetWords(const std::string& text) {
    SetText(EggRarityLabel, text);
    Show(plate, !text.empty());
}

void Component_NGUI_LevelInfoPanel::Awake() {
    // When a chest leaves the room, the level's chest fits.
    VictoryChestManager::S().UpdatedChests.Add({this, &Component_NGUI_LevelInfoPanel::Refresh});
}

void Component_NGUI_LevelInfoPanel::ShowForLevel(const std::string& levelId, int cost) {
    ZoPlayer::S().ResetRvChaliceCount();
    m_currentLevelID = levelId;
    additionalCost = cost;
    if (!Game::InLevelOrHome()) m_currentLocation = WorldMapManager::GetLocationForLevelID(levelId);
    UpdateLevelInfo();
    Transitioner->Show(false);
}
void Component_NGUI_LevelInfoPanel::Close() {
    Transitioner->Hide();
}

bool Component_NGUI_LevelInfoPanel::IsShowingFor(const std::string& levelId) const {
    return m_currentLevelID == levelId && Transitioner && Transitioner->IsShowing();
}

void Component_NGUI_LevelInfoPanel::UpdateLevelInfo() {
    const LevelData& level = DataOf(m_currentLevelID);
    Show(Label_LevelName, level.IsALevel());
    Show(Label_CampName, !level.IsALevel());
    SetText(level.IsALevel() ? Label_LevelName : Label_CampName, level.NameOnMap());

    const SaveData_LevelStats& stats = level.Stats();
    SaveData_HomeStats home = level.IsAHomeArea ? ZoSaveLoad::LoadHomeStats() : SaveData_HomeStats();
    std::string none = " - ";
    SetText(Label_BestTime, level.IsAHomeArea       ? std::to_string(home.m_dragonPower)
                            : level.EverCompleted() ? Timer::GetDisplayString(stats.m_bestTime)
                                                    : none);
    SetText(Label_HighScore, level.IsAHomeArea       ? Globals::FormatWithCommas(home.m_runningScore)
                             : level.EverCompleted() ? Globals::FormatWithCommas(stats.m_highScore)
                                                     : none);

    bool hasRecords =
        level.IsAHomeArea ? home.m_dragonPower > 0 || home.m_runningScore > 0 : level.EverCompleted();
    Show(m_records, hasRecords);
    Show(ClockIconObj, level.IsALevel());
    Show(DragonPowerIconObj, !level.IsALevel());
    ShowGoals(level);
    for (int slot = 0; slot < int(m_slots.size()); ++slot) FillSlot(slot, nullptr);
    Show(m_way, false);
    Show(m_healed, level.IsAHomeArea && ZoSaveLoad::HasHomeStats());
    SetText(m_healedLand, Globals::FormatWithCommas(home.m_healedLand));
    bool isChallenge = ShowChallenge(level);
    if (!isChallenge) {
        level.IsALevel() ? ShowRewardEggs(level) : ShowBestDragons();
        ShowProgressReward(level);
        ShowVictoryChest(level);
    }
    ShowGains(level);
    ShareRoom();

    bool isFree = GetCost() < 1, isInProgress = Level::LevelSaveFileExists(m_currentLevelID);
    Show(Label_PlayButtonText, !isFree);
    Show(Label_PlayButtonText_NoEnergyRing, isFree);
    SetText(isFree ? Label_PlayButtonText_NoEnergyRing : Label_PlayButtonText,
            isChallenge             ? Texts::Challenge_PlayChallenge()
            : isInProgress          ? Texts::Level_Continue()
            : level.EverCompleted() ? Texts::Level_PlayAgain()
                                    : Texts::Level_Play());
    Show(ResetBtn, isInProgress && !m_currentLevelID.starts_with(Globals::k_homeLevelID));
    SetCost(GetCost());
}

/// Parts without content yet leave their room to others: if no rewards are known, what wins the level is
/// shown large below its stars.
void Component_NGUI_LevelInfoPanel::ShareRoom() {
    if (!m_toWin || !m_stars || !m_records || !m_things || !m_more || !m_page) return;
    bool hasMore = !m_toWin->IsActiveSelf(), hasStars = m_stars->IsActiveSelf(),
         hasRecords = m_records->IsActiveSelf();
    Ref<Node> noEggs = Label_NoIndigenousEggs ? Label_NoIndigenousEggs->GetNode() : nullptr;
    for (const Ref<Node>& part : m_more->Children()) hasMore |= part != noEggs && part->IsActiveSelf();
    if (noEggs) noEggs->SetLocalPosition({0, !hasMore ? -338.f : m_toWin->IsActiveSelf() ? -130.f : -200.f});
    m_page->SetSize({m_page->Size().x, hasMore ? 560.f : 330.f});
    m_page->GetNode()->SetLocalPosition({0, hasMore ? -100.f : -215.f});
    // Two things are centred, too.
    constexpr float k_slot = 250;
    float aside = 0;
    int shown = 0;
    for (int slot = 0; slot < int(m_slots.size()); ++slot) {
        if (m_slots[size_t(slot)].object.empty()) continue;
        aside += float(1 - slot) * k_slot;
        ++shown;
    }
    if (shown > 0) aside /= float(shown);
    m_things->SetLocalPosition({aside, hasMore ? 0.f : -255.f});
    m_records->SetLocalPosition({0, hasMore || hasStars ? 0.f : 140.f});
    constexpr float k_toMiddle = 65;  // centres a thing with its count
    if (hasMore) {
        float row = hasRecords ? 420 : 350, size = hasRecords || hasStars ? 1 : 1.5f;
        m_toWin->SetLocalPosition({hasStars ? -250.f : -k_toMiddle * size, row});
        m_toWin->SetLocalScale({size, size, 1});
        m_stars->SetLocalPosition({170, row - 10});
    } else {
        constexpr float k_bottom = -50, k_height = 250, k_largest = 1.9f;
        float top = hasStars && hasRecords ? 200 : hasStars || hasRecords ? 330 : 500;
        float scale = std::min((top - k_bottom) / k_height, k_largest);
        m_toWin->SetLocalPosition({-k_toMiddle * scale, (top + k_bottom) / 2});
        m_toWin->SetLocalScale({scale, scale, 1});
        m_stars->SetLocalPosition({0, 410});
    }
}

void Component_NGUI_LevelInfoPanel::ShowGoals(const LevelData& level) {
    const NecessaryLevelData& summary = level.Summary();
    Show(m_toWin, level.HasWinCondition());
    if (m_toWinIcon) m_toWinIcon->ShowObject(level.LevelCompletionPrefabNeeded, false);
    SetText(m_toWinCount, "x" + std::to_string(level.LevelCompletionPrefabCount));
    Show(m_stars, level.IsALevel() && summary.MaxStars > 0);
    int first = summary.MaxStars == 1 ? 1 : 0;  // a single one is in the middle
    for (int i = 0; i < int(m_wonStars.size()); ++i) {
        Show(m_wonStars[size_t(i)]->Parent(), summary.MaxStars != 1 || i == first);
        Show(m_wonStars[size_t(i)], i - first < summary.DisplayStars());
    }
}

// ---- What it gives ----

void Component_NGUI_LevelInfoPanel::FillSlot(int slot, Ptr<MatchObjectDefinition> kind) {
    if (size_t(slot) >= m_slots.size()) return;
    Slot& shown = m_slots[size_t(slot)];
    shown.object = kind ? std::string(kind->PrefabName) : "";
    Show(shown.EggIconObject, bool(kind));
    Show(shown.isWon, false);
    if (!kind) return;
    if (shown.EggDrawnObjectIcon) shown.EggDrawnObjectIcon->ShowObject(shown.object, false);
    shown.SetWords(kind->Rarity ? kind->Rarity->Name() : "");
    if (kind->Rarity) kind->Rarity->FormatRarityLabel(shown.EggRarityLabel);
}

void Component_NGUI_LevelInfoPanel::ShowRewardEggs(const LevelData& level) {
    bool isLocked = !LevelDataManager::UnlockedRewardsYet();
    Show(RewardsLockIconObj, isLocked && level.FreeRewardEgg() && !level.HasProgressRewards());
    Show(Label_NoIndigenousEggs, !isLocked && !level.FreeRewardEgg());
    SetText(Label_NoIndigenousEggs, ScriptLocalization::Get("Misc/Level_NoEggs"));
    Ptr<MatchObjectDefinition> egg = level.FreeRewardEgg(), left = level.FreeReward_Chance1(),
                               right = level.FreeReward_Chance2();
    if (isLocked || (!egg && !left && !right))
        return ShowWayTo(MatchObjectDefinition::Find(level.LevelCompletionPrefabNeeded));
    FillSlot(1, egg);
    FillSlot(0, left != egg ? left : nullptr);
    if (!VictoryChestManager::FeatureIsActive()) right = level.RareRewardEggDefinition();
    FillSlot(2, right != egg && right != left ? right : nullptr);
}

void Component_NGUI_LevelInfoPanel::ShowWayTo(Ptr<MatchObjectDefinition> wanted) {
    Show(m_way, bool(wanted));
    for (int slot = 0; wanted && slot < int(m_slots.size()); ++slot) {
        int tier = wanted->ChainPosition - int(m_slots.size()) + 1 + slot;
        FillSlot(slot, DiscoveryChain::GetChainSiblingAtIndex(wanted, tier));
        m_slots[size_t(slot)].SetWords("");
    }
}

void Component_NGUI_LevelInfoPanel::ShowBestDragons() {
    SaveData_HomeStats home = ZoSaveLoad::LoadHomeStats();
    Show(RewardsLockIconObj, false);
    Show(Label_NoIndigenousEggs, home.m_bestDragon1.empty());
    SetText(Label_NoIndigenousEggs, ScriptLocalization::Get("Misc/Level_NoDragons"));
    if (home.m_bestDragon1.empty()) return ShowWayTo(MatchObjectDefinition::Find("Dragon_Crimson_2_Root"));
    FillSlot(1, MatchObjectDefinition::Find(home.m_bestDragon1));
    if (home.m_bestDragon2.empty()) return;
    FillSlot(0, MatchObjectDefinition::Find(home.m_bestDragon2));
    if (!home.m_bestDragon3.empty()) FillSlot(2, MatchObjectDefinition::Find(home.m_bestDragon3));
}

void Component_NGUI_LevelInfoPanel::ShowProgressReward(const LevelData& level) {
    Show(Slot3Container, level.HasProgressRewards());
    if (!level.HasProgressRewards()) return;
    if (DrawnIcon3) DrawnIcon3->ShowObject(level.GetProgressRewardPrefabName(), false);
    SetText(Label_ItemsCollected, std::to_string(level.GetProgressToProgressReward()) + " / " +
                                      std::to_string(level.GetTotalWinsNeededForThisProgressReward()) + " " +
                                      Texts::Level_Wins());
    SetValue(Slot3ProgressSlider, level.GetProgressPercentToProgressReward());
}

void Component_NGUI_LevelInfoPanel::ShowVictoryChest(const LevelData& level) {
    using Chests = VictoryChestManager;
    std::vector<std::string> chests = level.TimedChests_BasicSize();
    size_t tier = size_t(Chests::GetCurrentTierIndex());
    bool isGiven = Chests::FeatureIsActive() && LevelDataManager::UnlockedRewardsYet() &&
                   level.FreeRewardEgg() && level.HasTimedChests();
    auto chest = isGiven && tier < chests.size() ? MatchObjectDefinition::Find(chests[tier]) : nullptr;
    Show(m_chest, bool(chest));
    if (!chest) return;
    bool isRoom = Chests::IsThereFreeSpace();
    if (VictoryChestIcon) {
        VictoryChestIcon->ShowObject(chest->PrefabName, false);
        SetAlpha(VictoryChestIcon->GetComponent<UiWidget>(), isRoom ? 1 : 0.5f);
    }
    SetText(Label_Guaranteed, isRoom ? Texts::Chest_Guaranteed() : Texts::Chest_Full());
    SetText(VictoryChestDescription,
            chest->Name() + "\n" + Chests::FormatTimeSpanWithUnits(ToInt(chest->TimedUnlockSeconds)));
}

void Component_NGUI_LevelInfoPanel::ShowGains(const LevelData& level) {
    bool isAlone = level.IsALevel() && !level.FreeRewardEgg() && !ChallengeLevelData::Next(level);
    const NecessaryLevelData& summary = level.Summary();
    auto gift = isAlone && summary.DisplayStars() < summary.MaxStars
                    ? MatchObjectDefinition::Find(level.GoalRewardPrefabName)
                    : nullptr;
    Show(m_starGift, bool(gift));
    if (gift && m_starGiftIcon) m_starGiftIcon->ShowObject(gift->PrefabName, false);
    if (gift) SetText(m_starGiftText, Format(ScriptLocalization::Get("Misc/Level_StarGift"), gift->Name()));

    std::string names;
    for (const std::string& id : level.LevelUnlockIDs())
        names += (names.empty() ? "" : ", ") + DataOf(id).NameOnMap();
    bool isNew = isAlone && !level.EverCompleted() && !names.empty();
    Show(m_opens, isNew);
    SetText(m_opensText, Format(ScriptLocalization::Get("Misc/Level_Opens"), names));
    // One row each, or a single one in the middle.
    constexpr float k_middle = -236, k_halfRow = 52;
    float apart = gift && isNew ? k_halfRow : 0;
    if (m_starGift) m_starGift->SetLocalPosition({0, k_middle + apart});
    if (m_opens) m_opens->SetLocalPosition({0, k_middle - apart});
}

bool Component_NGUI_LevelInfoPanel::ShowChallenge(const LevelData& level) {
    auto next = ChallengeLevelData::Next(level);
    bool isSingle = ChallengeLevelData::Stages() == 1;
    Show(ChallengeTimeLimit, next && !isSingle);
    Show(ChallengeLevelUI_v1, next && isSingle);
    if (!next) return false;
    Show(Label_NoIndigenousEggs, false);
    for (const Ref<Node>& other : {RewardsLockIconObj, Slot3Container, m_chest}) Show(other, false);
    if (isSingle && ChallengeLevelUI_v1) ChallengeLevelUI_v1->Init(level);
    if (isSingle) return true;
    SetText(ChallengeTimeLimit, next->LimitText());
    for (int stage = 0; stage < std::min(int(m_slots.size()), ChallengeLevelData::Stages()); ++stage) {
        ChallengeLevelData data = ChallengeLevelData::Of(level, stage);
        bool isWon = stage < int(next->Difficulty);
        FillSlot(stage, data.Reward);
        m_slots[size_t(stage)].SetWords(isWon         ? TimeSpans::Format(data.TimeLimit())
                                        : data.Reward ? data.Reward->Name()
                                                      : "");
        Show(m_slots[size_t(stage)].isWon, isWon);
    }
    return true;
}

// ---- What it all means ----

namespace {
struct Explanation {
    std::string title, body, button, object;
    bool withRays = false;
};
void Explain(const Explanation& text) {
    auto dialog = ModalGeneric1ButtonDefinition::Create(text.title, text.body);
    dialog->ConfirmButtonLabel = text.button;
    dialog->FocalObject = text.object;
    dialog->ShowRaysForFocalObject = text.withRays;
    PopupManager::Show(dialog);
}
std::string Filled(std::string text, std::string_view mark, const std::string& value) {
    if (size_t at = text.find(mark); at != text.npos) text.replace(at, mark.size(), value);
    return text;
}
}  // namespace

void Component_NGUI_LevelInfoPanel::TimeDragonPowerClicked() {
    const LevelData& level = DataOf(m_currentLevelID);
    if (level.IsAHomeArea) {
        std::string power = Globals::FormatWithCommas(ZoSaveLoad::LoadHomeStats().m_dragonPower);
        std::string body = ZoSaveLoad::HasHomeStats() ? Texts::Dialog_LevelInfo_DragonPower_TallyA() + " " +
                                                            Texts::Dialog_LevelInfo_DragonPower_TallyB()
                                                      : Texts::Dialog_LevelInfo_DragonPower_None();
        return Explain({Texts::TotalDragonPower(), Filled(body, "{DRAGONPOWER}", power),
                        Texts::Button_Right(), "LevelInfo_DragonPowerIcon", true});
    }
    std::string body = level.EverCompleted() ? Texts::Dialog_LevelInfo_FastestTime_Tally() + " [A804FF]" +
                                                   Timer::GetDisplayString(level.Stats().m_bestTime) + "[-]!"
                                             : Texts::Dialog_LevelInfo_FastestTime_None();
    Explain({Texts::Dialog_LevelInfo_FastestTime_Title(), body, Texts::Button_Okay(), "LevelInfo_Time"});
}

void Component_NGUI_LevelInfoPanel::PointsClicked() {
    const LevelData& level = DataOf(m_currentLevelID);
    bool isHome = level.IsAHomeArea, isKnown = isHome ? ZoSaveLoad::HasHomeStats() : level.EverCompleted();
    int points = isHome ? ZoSaveLoad::LoadHomeStats().m_runningScore : level.Stats().m_highScore;
    std::string title =
        isHome ? Texts::Dialog_LevelInfo_HomeScore_Title() : Texts::Dialog_LevelInfo_Points_Title();
    std::string none =
        isHome ? Texts::Dialog_LevelInfo_HomeScore_None() : Texts::Dialog_LevelInfo_Points_None();
    std::string tally =
        isHome ? Texts::Dialog_LevelInfo_HomeScore_Tally() : Texts::Dialog_LevelInfo_Points_Tally();
    Explain({title, isKnown ? Filled(tally, "{HIGHSCOREPOINTS}", Globals::FormatWithCommas(points)) : none,
             Texts::Button_Okay(), "TriPhase_6_Root"});
}

void Component_NGUI_LevelInfoPanel::RewardHealProgressClicked() {
    const LevelData& level = DataOf(m_currentLevelID);
    if (level.IsAHomeArea) {
        std::string healed = std::to_string(ZoSaveLoad::LoadHomeStats().m_healedLand);
        return Explain({Texts::Dialog_LevelInfo_HealedLand_Title(),
                        ZoSaveLoad::HasHomeStats()
                            ? Filled(Texts::Dialog_LevelInfo_HealedLand_Tally(), "{TOTALHEALEDLAND}", healed)
                            : Texts::Dialog_LevelInfo_HealedLand_None(),
                        Texts::Button_Okay(), "HomeInfo_HealLand"});
    }
    std::string reward = level.GetProgressRewardPrefabName();
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(reward);
    int wins = level.GetWinsNeededForNextReward();
    std::string body =
        wins == 1 ? Texts::Dialog_MultiWinReward_Body_Singular() : Texts::Dialog_MultiWinReward_Body_Plural();
    body =
        Filled(Filled(body, "{WINSNEEDED}", std::to_string(wins)), "{REWARDNAME}", kind ? kind->Name() : "");
    Explain({Texts::Dialog_MultiWinReward_Progress(), body, Texts::Button_Sweet(), reward, true});
}

void Component_NGUI_LevelInfoPanel::ExplainReward(int slot) {
    Ptr<MatchObjectDefinition> kind =
        size_t(slot) < m_slots.size() ? MatchObjectDefinition::Find(m_slots[size_t(slot)].object) : nullptr;
    if (!kind)
        return ReportFault(
            "Trying to show info for a null DrawnObject in the Reward Items / Best Dragons array.");
    Explain({kind->Name(), kind->DescriptionShort_Base(), Texts::Button_Okay(), kind->PrefabName,
             kind->Rarity && kind->Rarity->Rareness > RarityID::Common});
}

// ---- What it costs ----

int Component_NGUI_LevelInfoPanel::GetCost() const {
    const LevelData& level = DataOf(m_currentLevelID);
    bool isDearer = level.EnergyCost() > 0 && Level::LevelSaveFileExists(m_currentLevelID);
    return WorldMapManager::PriceToGoOn(level, isDearer ? level.Stats().m_timesExitedWithoutEnd : 0,
                                        additionalCost);
}
void Component_NGUI_LevelInfoPanel::SetCost(int cost) {
    m_cost = cost;
    Show(EnergySpriteObj, cost >= 1);
    SetText(Label_EnergyCost, std::to_string(cost));
}

void Component_NGUI_LevelInfoPanel::Update() {
    Show(rewardedVideoButton,
         Currencies::GetCurrencyAmount(CurrencyID::Energy) < m_cost && ReRir::CanShowRewardedVideo());
}
void Component_NGUI_LevelInfoPanel::FilmClicked() {
    WorldMap_UIEventHandler::OfferChalice();
}

void Component_NGUI_LevelInfoPanel::PlayLevelButtonClicked() {
    if (m_currentLevelID.empty())
        return ReportFault(
            "Trying to enter level when LevelInfoPanel's current level ID is set to an empty string.");
    WorldMapManager::TryEnterLevelAndChargeProperEnergyCost(m_currentLevelID,
                                                            {.uiTransitionerToHide = Transitioner,
                                                             .mapLocation = m_currentLocation,
                                                             .originItemID = OriginID,
                                                             .additiveCost = additionalCost});
}

void Component_NGUI_LevelInfoPanel::ResetLevelSaveFile() {
    AskAndReset().Forget();
}
Task<> Component_NGUI_LevelInfoPanel::AskAndReset() {
    std::string levelId = m_currentLevelID;
    if (!Currencies::CanAfford(CurrencyID::Energy, k_costToReset))
        co_return Currencies::ShowNotEnoughEnergyDialog();
    auto question = Make<ModalConfirmPurchaseDefinition>(
        Texts::Dialog_ResetLevel_Title(), Texts::WorldResetStage(), CurrencyID::Energy, k_costToReset);
    if (!co_await PopupManager::ShowAsync(question)) co_return;
    Currencies::Charge(CurrencyID::Energy, k_costToReset);
    GoalManager::ResetLevelGoals(DataOf(levelId));
    ZoSaveLoad::SaveAll().Forget();  // the price, in the write that deletes the level
    co_await ZoSaveLoad::ClearLevelData(levelId);
    if (!GetNode() || m_currentLevelID != levelId) co_return;
    if (m_currentLocation) m_currentLocation->IsInProgressHidden = true;
    UpdateLevelInfo();
}
