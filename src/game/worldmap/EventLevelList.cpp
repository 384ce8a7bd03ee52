#include "worldmap/EventLevelList.h"

#include "ads/ReRir.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "level/ConfigMgr.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelData.h"
#include "level/LevelGoals.h"
#include "level/NecessaryLevelData.h"
#include "loot/Currencies.h"
#include "loot/LootAdsDefinition.h"
#include "loot/PriceButton.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelRecords.h"
#include "services/AnalyticsTypes.h"
#include "ui/ModalDialogPlain.h"
#include "worldmap/LevelInfoDialog.h"

// ---- The thing and its list ----

void Component_LevelListPanel::Describe(Fields<Component_LevelListPanel>& fields) {
    fields.Add<&Component_LevelListPanel::Panel>();
}
void Component_LevelListPanel::RegisterCall() {
    CustomCalls::Register("CustomCall_ShowEventLevelListPanel", [](Ref<DrawnObject> object, CallDetails) {
        auto list = object->GetComponent<Component_LevelListPanel>();
        if (!list) return false;
        Ptr<LootAdsDefinition> group = LootAdsDefinition::Find(object->Definition->AdsLootID);
        auto levels = group ? group->Prob() : std::nullopt;  // the items are levels
        PopupManager::Show(Make<EventLevelListDefinition>(
            list->Panel, levels.value_or(Map<std::string, int>()), object->Guid()));
        return true;
    });
}

void EventLevelListPanel::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto list = definition.As<EventLevelListDefinition>();
    GoalManager::InitActiveGoalsWithSaveFileData(Globals::k_homeLevelID);
    FillRows<ShowLevelPanelBtn>(
        grid, "EventLevelButton", list->levels,
        [&](ShowLevelPanelBtn& button, const auto& level) { button.SetLevel(level.key, list->originID); });
}
void EventLevelListPanel::Describe(Fields<EventLevelListPanel>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&EventLevelListPanel::grid>();
}

// ---- A level ----

namespace {
/// Shows a level's picture, if the goal that opens it has one.
void ShowIsland(const Ref<FocalObjectView>& view, const Ref<Goal>& goal) {
    if (view && goal && !goal->Data.IconPrefab.empty()) view->ShowObject(goal->Data.IconPrefab, false);
}
}  // namespace

void ShowLevelPanelBtn::SetLevel(const std::string& levelId, uint64_t originId) {
    LevelID = levelId;
    originID = originId;
    auto& levels = ConfigMgr::Instance()->GetLevels();
    const LevelData *level = levels.Get(levelId), *camp = levels.Get(Globals::k_homeLevelID);
    if (!level || level->UnlockIndexGoal.empty())
        LogError("没有配置关卡表中" + levelId + "的[UnlockIndexGoal]字段?");
    else if (camp)
        UnlockGoal = camp->Goals().GetGoal(level->UnlockIndexGoal).Get();
    ShowIsland(Picture, UnlockGoal);
    const NecessaryLevelData& played = NecessaryLevelData::Of(levelId);
    SetText(m_name, Localization::Get(played.M_LocKey_OnMap));
    for (int i = 0; i < Stars.Count(); ++i)
        SetSprite(Stars[i], i < played.DisplayStars() ? "awards/icon_star_full" : "awards/icon_star_empty");
    ShowLock();
}
bool ShowLevelPanelBtn::IsOpen() const {
    return (UnlockGoal && UnlockGoal->PlusCompleted) || NecessaryLevelData::Of(LevelID).EverCompleted();
}
void ShowLevelPanelBtn::ShowLock() {
    Show(locked, !IsOpen());
}

void ShowLevelPanelBtn::ShowPanel() {
    if (IsOpen()) return PopupManager::Show(Make<LevelInfoDefinition>(LevelID, originID, k_priceOfWay));
    if (!UnlockGoal) return ToastMgr::Toast(Localization::Get("Script/EventStagelIndex_1"));
    PopupManager::Show(Make<UnlockIndexDefinition>(UnlockGoal));
}
void ShowLevelPanelBtn::Describe(Fields<ShowLevelPanelBtn>& fields) {
    using T = ShowLevelPanelBtn;
    fields.Require("Name", &T::m_name).Require<&T::locked>().Add<&T::Stars>().Add<&T::Picture>();
    fields.Handler<&T::ShowPanel>();
}

// ---- Its price ----

using Unlock = Component_UnlockLevelIndex;

void Unlock::OnDestroy() {
    GameEventGoal::Unlisten({this, &Unlock::OnGoal});
}
void Unlock::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    goal = definition.As<UnlockIndexDefinition>()->goal;
    for (const Ref<UiLabel>& label : Labels)
        SetText(label, Format(Localization::Get("Script/TakeEventItemCost"), ""));
    ShowIsland(Picture, goal);
    UpdateInfo();
    GameEventGoal::Unlisten({this, &Unlock::OnGoal});
    GameEventGoal::Listen({this, &Unlock::OnGoal});
}
void Unlock::OnGoal(Ref<Goal> changed) {
    if (changed == goal) UpdateInfo();
}
void Unlock::UpdateInfo() {
    PriceButton::Show(ResourcesGem, CurrencyID::Emblems, goal->m_resourceCost);
    PriceButton::Show(ResourcesStone, CurrencyID::Stone, goal->m_scoreCost);
    PriceButton::Show(GoldStone, CurrencyID::Premium, goal->m_premiumCost);
}

namespace {
/// The camp's goals are in its save. While the player is elsewhere, nothing else updates them there.
void KeepInCamp(const Goal& goal) {
    auto saved = Game::InHomeCampArea() ? nullptr : Level::LoadSaveFileWithID(Globals::k_homeLevelID);
    if (!saved) return;
    SaveData_Level camp = *saved;
    std::erase_if(camp.m_goals, [&](const SaveData_Goal& old) { return old.m_localID == goal.Data.GoalID; });
    camp.m_goals.push_back(goal.GetSaveDataObject());
    ZoSaveLoad::Save(camp, ZoSaveLoad::GetLevelFileName(Globals::k_homeLevelID));
}

void Pay(Goal& goal, CurrencyID currency, int price) {
    if (goal.PlusCompleted) return;
    if (!PriceButton::CanPay(currency, price)) return PriceButton::TellTooDear(currency);
    Currencies::Charge(currency, price, EnumEconSpendType::UNLOCK_LEVEL_INDEX);
    goal.PlusCompleted = true;
    KeepInCamp(goal);
    ZoSaveLoad::SaveAll().Forget();  // in one write with the price
    PopupManager::RemoveFromQueue(UnlockIndexDefinition::k_prefabName);
}
void AskFor(const Ref<Goal>& goal, CurrencyID currency, int price, const char* nameTerm) {
    PriceButton::AskToPay(currency, price, nameTerm, {goal, [=] { Pay(*goal, currency, price); }});
}
}  // namespace

void Unlock::UnlockByGem() {
    AskFor(goal, CurrencyID::Emblems, goal->m_resourceCost, "Script/Currency_Coins_Plural");
}
void Unlock::UnlockByStone() {
    AskFor(goal, CurrencyID::Stone, goal->m_scoreCost, "Script/Currency_StoneBricks");
}
void Unlock::UnlockByGold() {
    AskFor(goal, CurrencyID::Premium, goal->m_premiumCost, "Obj/Name/Premium_1_Root");
}
void Unlock::DoUnlockByPremium() {
    Pay(*goal, CurrencyID::Premium, goal->m_premiumCost);
}
/// A film lowers all prices.
void Unlock::WatchVideo() {
    ReRir::ShowRewardVideoWithPopup(Localization::Get("Ads/Ads_Tips_7"), "UnlockLevel",
                                    {goal, [goal = goal] {
                                         goal->ReduceCost();
                                         KeepInCamp(*goal);
                                         GameEventGoal::Fire(goal);
                                     }});
}

void Unlock::Describe(Fields<Component_UnlockLevelIndex>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&Unlock::ResourcesGem>().Require<&Unlock::ResourcesStone>();
    fields.Require<&Unlock::GoldStone>().Add<&Unlock::Labels>().Add<&Unlock::Picture>();
    fields.Handler<&Unlock::UnlockByGem>().Handler<&Unlock::UnlockByStone>();
    fields.Handler<&Unlock::UnlockByGold>().Handler<&Unlock::DoUnlockByPremium>();
    fields.Handler<&Unlock::WatchVideo>();
}
