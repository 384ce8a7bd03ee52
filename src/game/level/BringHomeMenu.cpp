#include "level/BringHomeMenu.h"

#include <algorithm>
#include <utility>

#include "ads/ReRir.h"
#include "core/game/Game.h"
#include "core/game/SavedParts.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiSprite.h"
#include "fx/motion/Tween.h"
#include "level/BringHomeOffers.h"
#include "level/ConfigMgr.h"
#include "level/GameActionHandler.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "loot/Currencies.h"
#include "loot/VictoryChestManager.h"
#include "loot/views/VictoryChestRoom.h"
#include "objects/PrefabDB.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/Rarity.h"
#include "popups/Component_NGUI_UITransition.h"
#include "reports/Track.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/SaveLoad.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/PlayerRecord.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "ui/Ticket.h"

namespace Texts = ScriptLocalization::Script;

namespace {
bool IsVictoryChest(const MatchObjectDefinition& kind) {
    return kind.TimedUnlockSeconds >= 0;
}
const std::string& LevelId() {
    return Game::S().CurrentLevel->ID;
}

/// False for rare things, which are welcome anyway.
bool IsForGoalOfCamp(const MatchObjectDefinition& kind) {
    const LevelData* camp = ConfigMgr::Instance()->GetLevels().Get(Globals::k_homeLevelID);
    if (!camp || (kind.Rarity && kind.Rarity->IsRare())) return false;
    return std::ranges::any_of(camp->Goals().ActiveStarGoals.Items(), [&](const Shared<Goal>& goal) {
        return goal->Data.ObjectTargetPrefabName == kind.PrefabName &&
               goal->GoalType() != GameActionTypeID::Create;
    });
}
/// What Zozi has asked for, if anything.
std::string ThingForErrand() {
    const auto& errand = SavedParts<SaveData_PlayerData>::Make().m_dailyQuestData;
    return errand && errand->hasActiveQuest ? errand->requestedItemId : "";
}
}  // namespace

/// If the chest room is full, a victory chest costs as much as opening it.
int BringHomeOffer::Cost() const {
    if (isFree) return 0;
    return IsVictoryChest(*kind) && kind->OnTapGemCost > 0 ? kind->OnTapGemCost : kind->TakeHomeCost;
}

// ---- A ticket ----

void Component_NGUI_BringHomeMenuItem::Describe(Fields<Component_NGUI_BringHomeMenuItem>& fields) {
    using T = Component_NGUI_BringHomeMenuItem;
    fields.Add<&T::m_button>().Add<&T::m_drawnMainIcon>();
    fields.Add<&T::m_labelName>().Add<&T::m_labelDesc>();
    fields.Add<&T::m_labelCost>().Add<&T::m_labelFree>();
    fields.Add<&T::m_cost>().Add<&T::m_iconCheckMark>();
    fields.Add<&T::m_zoziNeeds>().Add<&T::m_goalNeeds>();
    fields.Add<&T::m_lucky>().Add<&T::m_rays>();
    fields.Add<&T::m_rarityLabel>().Add<&T::m_starDecorations>();
    fields.Handler<&T::Event_Pressed>();
}

void Component_NGUI_BringHomeMenuItem::SetInfo(const BringHomeOffer& offer, bool isForErrand) {
    m_offer = offer;
    const MatchObjectDefinition& kind = *offer.kind;
    m_victoryChestCollected = false;
    m_selected = offer.Cost() == 0 && !IsVictoryChest(kind);  // so that no present is left behind unnoticed
    if (m_drawnMainIcon) m_drawnMainIcon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(kind.PrefabName));
    std::string count = offer.count > 1 ? "\u00a0x\u00a0" + std::to_string(offer.count) : "";
    Ref<Monster> dragon = offer.object ? offer.object->AsMonster() : nullptr;
    SetText(m_labelName, dragon && !dragon->FirstName.empty() ? dragon->FirstName : kind.Name() + count);
    SetText(m_labelDesc,
            IsVictoryChest(kind) ? Localization::Get("Misc/Chest_Takes") + "\n" +
                                       VictoryChestManager::FormatHours(ToInt(kind.TimedUnlockSeconds))
            : kind.HasVisibleLevel() ? kind.GetVisibleLevelText() + "\n" + kind.DescriptionShort_Base()
                                     : kind.DescriptionShort_Base());
    ShowRarity();
    SetText(m_labelCost, Globals::FormatWithCommas(offer.Cost()));
    Show(m_zoziNeeds, isForErrand);
    Show(m_goalNeeds, !isForErrand && IsForGoalOfCamp(kind));
    constexpr float k_long = 12 * 3600;  // only large chests take that many seconds
    Show(m_lucky, kind.TimedUnlockSeconds >= k_long);
    if (IsVictoryChest(kind) && VictoryChestManager::IsThereFreeSpace()) CollectVictoryChest();
    ShowState();
}

void Component_NGUI_BringHomeMenuItem::ShowRarity() {
    Ptr<const Rarity> rarity = IsVictoryChest(*m_offer.kind) ? nullptr : m_offer.kind->Rarity;
    int rareness = rarity ? int(rarity->Rareness) : 0;
    for (int i = 0; i < m_starDecorations.Count(); ++i) Show(m_starDecorations[i], i < rareness - 1);
    Show(m_rays, rarity && rarity->IsRare());
    Show(m_rarityLabel, rareness > 0);
    if (!rarity || !m_rarityLabel) return;
    // Printed dark: the colours of rarities are made for dark backgrounds.
    SetText(m_rarityLabel, rarity->Name() + std::string(size_t(std::max(rareness - 2, 0)), '!'));
    // Centred, but long words end where the check mark begins.
    constexpr float k_checkMark = 77;
    Ref<Node> place = m_rarityLabel->GetNode();
    float middle = std::min(k_checkMark - m_rarityLabel->Layout().Size().x / 2, 0.0f);
    place->SetLocalPosition({middle, place->LocalPosition().y, 0});
}

/// Taken along automatically: flies to the chest room.
void Component_NGUI_BringHomeMenuItem::CollectVictoryChest() {
    VictoryChestManager::AddNewChestToInventory(m_offer.kind->PrefabName);
    m_victoryChestCollected = true;
    Component_NGUI_BringHomeMenu::Instance()->FlyToChestRoom(m_drawnMainIcon).Forget();
}

void Component_NGUI_BringHomeMenuItem::ShowState() {
    bool isFree = m_offer.Cost() == 0 || m_victoryChestCollected;
    m_button->SetKind(IsHad() ? TicketKind::Gold : isFree ? TicketKind::Plain : TicketKind::Orange);
    Show(m_iconCheckMark, IsHad());
    Show(m_cost, !isFree);
    SetText(m_labelFree, isFree ? Texts::FreeExclamation() : "");
}

bool Component_NGUI_BringHomeMenuItem::TrySelectThisItem() {
    int cost = m_offer.Cost();
    if (cost > 0 && !Currencies::CanAfford(CurrencyID::Premium, cost)) {
        Currencies::ShowNotEnoughPremiumCurrency();
        return false;
    }
    if (cost > 0) {
        Currencies::Charge(CurrencyID::Premium, cost, EnumEconSpendType::BRING_HOME_ITEM,
                           {.definition = m_offer.kind});
        Track::SpendGems(LevelId(), cost, "Take Home: " + Track::GetDrawnObjDisplayName(*m_offer.kind));
    }
    static constexpr const char* k_stings[] = {"",
                                               "SFX_SpendLow",
                                               "SFX_SpendMed",
                                               "SFX_SpendHigh",
                                               "SFX_SpendEpic",
                                               "SFX_SpendEpic",
                                               "SFX_SpendEpic"};
    size_t rareness = m_offer.kind->Rarity ? size_t(m_offer.kind->Rarity->Rareness) : 0;
    AudioManager::Play("SFX_ButtonClick1");
    if (rareness > 0 && rareness < std::size(k_stings)) AudioManager::Play(k_stings[rareness]);
    if (m_drawnMainIcon) Tween::PunchScale(m_drawnMainIcon->GetNode(), "Punch Item", 0.6f, 0.2f);
    return m_selected = true;
}
void Component_NGUI_BringHomeMenuItem::Deselect() {
    m_selected = false;
    if (int cost = m_offer.Cost())
        Currencies::Credit(CurrencyID::Premium, cost, EnumEconEarnType::BRING_HOME_CANCEL,
                           {.definition = m_offer.kind});
    AudioManager::Play("SFX_ButtonUnClick1");
}

void Component_NGUI_BringHomeMenuItem::Event_Pressed() {
    if (m_victoryChestCollected) return;
    if (m_selected)
        Deselect();
    else if (!TrySelectThisItem())
        return;
    ShowState();
    Component_NGUI_BringHomeMenu::Instance()->SelectionChanged();
}

// ---- The menu ----

void Component_NGUI_BringHomeMenu::Describe(Fields<Component_NGUI_BringHomeMenu>& fields) {
    using T = Component_NGUI_BringHomeMenu;
    fields.Require<&T::BringHomeMenu_Container>();
    fields.Require<&T::BringHomeMenu_Grid>();
    fields.Add<&T::BringHomeMenu_SelectedObjectCount>();
    fields.Add("Flight", &T::m_flight).Add("DoneLabel", &T::m_doneLabel).Add("Title", &T::m_title);
    fields.Handler<&T::DoneWithBringHomeMenuClicked>();
}

bool Component_NGUI_BringHomeMenu::TryShow() {
    if (!Exists()) return false;
    ReRir::ShowInsertAds(7);
    List<BringHomeOffer> offers = DrawBringHomeOffers(Game::S().CurrentLevel->Data);
    if (offers.IsEmpty()) return false;
    Component_NGUI_VictoryChestsEntryButton::ShowChestHUD(true);
    try {
        GoalManager::InitActiveGoalsWithSaveFileData(Globals::k_homeLevelID);
    } catch (...) {
        ReportCaughtError("the goals of the camp");  // the tickets only use them for their marks
    }
    Component_NGUI_BringHomeMenu& menu = *Instance();
    menu.m_isOpen = true;
    menu.BringHomeMenu_Container->Show(false);
    SetText(menu.m_title, Game::S().CurrentLevel->Data.NameOnMap());
    menu.NGUI_MenuItems = FillRows<Component_NGUI_BringHomeMenuItem>(
        menu.BringHomeMenu_Grid, "NGUI_BringHomeMenu_Scroll_Item", offers,
        [forErrand = ThingForErrand()](Component_NGUI_BringHomeMenuItem& item, const BringHomeOffer& offer) {
            item.SetInfo(offer, offer.kind->PrefabName == forErrand);
        });
    // From here on the player may close the game: the choice is kept, and nothing is drawn again.
    Game::S().CurrentLevel->RewardsSavedToFile = true;
    menu.SelectionChanged();
    return true;
}

Task<> Component_NGUI_BringHomeMenu::FlyToChestRoom(Ref<UiSprite> chest) {
    constexpr float k_flight = 0.5f, k_shrinking = 0.3f, k_size = 0.2f;
    if (co_await OrCancelled(Delay(1, GetDestroyToken()))) co_return;
    Ref<Node> room = Component_NGUI_VictoryChestsEntryButton::GetChestTransform();
    if (!room) co_return;
    if (m_flight && chest && m_isOpen) {
        Ref<Node> picture = m_flight->GetNode();
        m_flight->SetSprite(chest->GetSprite());
        picture->SetPosition(chest->GetNode()->Position());
        picture->SetLocalScale({1, 1, 1});
        Show(picture, true);
        Vector3 target = room->Position();
        Tween::MoveTo(picture, "Fly", false, k_flight, target.x, target.y);
        Tween::ScaleTo(picture, "Shrink", k_shrinking, k_size, k_size, TweenLoop::None);
        if (co_await OrCancelled(Delay(k_flight, GetDestroyToken()))) co_return;
        Show(picture, false);
    }
    Tween::PunchScale(room, "Punch Chest", 1.5f, 0.25f);
    AudioManager::Play("SFX_VictoryChestHitsHUD");
}

void Component_NGUI_BringHomeMenu::UpdateCount() {
    int selected = 0;
    for (const auto& item : NGUI_MenuItems) selected += item->IsHad();
    SetText(BringHomeMenu_SelectedObjectCount,
            std::to_string(selected) + "/" + std::to_string(NGUI_MenuItems.Count()));
    SetText(m_doneLabel, selected ? Format(Texts::BringHome_Take(), selected) : Texts::Button_Okay());
}

void Component_NGUI_BringHomeMenu::SelectionChanged() {
    UpdateCount();
    SaveData_BringHome before = std::exchange(m_chosen, {});
    for (const auto& item : NGUI_MenuItems) {
        const BringHomeOffer& offer = item->Offer();
        if (!item->IsSelected()) continue;
        for (int i = 0; i < offer.count; ++i) {
            SaveData_DrawnObject record =
                offer.object ? offer.object->GetSaveDataObject()
                             : DrawnObject::Create_SaveData(offer.kind, CreateReason::BringHomeMenu);
            if (!offer.object) record.m_onTapCostPaid = true;
            if (record.m_monsterData) record.m_monsterData->m_currentLevelID.clear();
            record.m_bringHomeType = BringHomeType::Level;
            m_chosen.m_drawnObjectsData.push_back(record);
        }
    }
    SaveLoad::ReplaceBringHomeRewards(before, m_chosen);
    ZoSaveLoad::SavePlayerData();  // together with the gems, and the end of the level
}

void Component_NGUI_BringHomeMenu::TrackSelectedPurchases() const {
    for (const auto& item : NGUI_MenuItems) {
        const BringHomeOffer& offer = item->Offer();
        if (item->IsSelected() && offer.Cost() > 0) {
            ZoAnalyticsHelper::SendEconSpendEvent(CurrencyID::Premium, EnumEconSpendType::LEVEL_REWARD,
                                                  LevelId(), offer.kind, -1, offer.Cost());
            if (IsVictoryChest(*offer.kind))
                ZoAnalyticsHelper::SendRewardChestEvent("victory", "purchased", offer.kind->PrefabName,
                                                        VictoryChestManager::NumberOfOccupiedSlots(), -1);
        }
        ZoAnalyticsHelper::SendLevelRewardEvent(LevelId(), offer.kind, -1, item->IsSelected(),
                                                CurrencyID::Premium, offer.Cost());
    }
}

void Component_NGUI_BringHomeMenu::DoneWithBringHomeMenuClicked() {
    if (!std::exchange(m_isOpen, false)) return;  // a second press while it closes
    ZoAnalyticsHelper::SendUIEvent("BringHomeMenu", "DoneWithBringHomeMenu");
    TrackSelectedPurchases();
    BringHomeMenu_Container->HideWithParams(false);
    Game::S().CurrentLevel->BringHomeMenuDone();
}

void Component_NGUI_BringHomeMenu::Update() {
    // A popup over the menu gets the key first.
    if (m_isOpen && Game::S().CurrentLevel->ActivePausers.IsEmpty() && Game::AndroidBackButtonOrESCPressed())
        DoneWithBringHomeMenuClicked();
}
