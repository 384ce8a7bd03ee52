#include "events/screens/EventRewardPopups.h"

#include <algorithm>
#include <cmath>

#include "core/game/Game.h"
#include "data/FCConsts.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Waits.h"
#include "engine/motion/Tweens.h"
#include "engine/text/Format.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "events/live/ZoEventManager.h"
#include "foundation/GlobalHelpers.h"
#include "foundation/logging/LoggerManager.h"
#include "level/ConfigMgr.h"
#include "level/Level.h"
#include "level/LevelData.h"
#include "loot/Currencies.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "objects/PrefabDB.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/SaveLoad.h"
#include "save/engine/ZoSaveLoad.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

Shared<ModalGeneric1ButtonDefinition> NoteOfReward(const MatchObjectDefinition& kind) {
    auto note = ModalGeneric1ButtonDefinition::Create(
        Texts::Event_Reward_Title(), Format(Texts::Event_Reward_Description(), 1, kind.Name()));
    note->FocalObject = kind.PrefabName;
    note->ShowRaysForFocalObject = true;
    return note;
}

// ---- Both ----

Ptr<SaveData_Event> EventOffer::Event() const {
    return ZoEventManager::GetEventSaveDataByID(m_eventId);
}

void EventOffer::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    m_offer = definition;
    m_eventId = definition.As<EventRewardPopupDefinition>()->eventId;
    Ptr<SaveData_Event> event = Event();
    if (!event) return;
    const std::vector<int>& thresholds = event->m_rewardProgressThresholds;
    m_reached = event->TiersReached();
    int before = m_reached > 0 ? thresholds[size_t(m_reached - 1)] : 0;
    m_gained = event->m_eventProgress - before;
    m_size = m_reached < int(thresholds.size()) ? thresholds[size_t(m_reached)] - before : 0;
    track->SetRewards(event->m_rewardIds, thresholds);
    track->SetProgress(m_reached, m_size > 0 ? float(m_gained) / float(m_size) : 0);
}

/// By then the offer and its view are closed.
Task<> EventOffer::ShowRewards(std::vector<std::string> rewardIds) {
    AudioManager::Play("SFX_EventOverCollectReward");
    for (const std::string& id : rewardIds)
        co_await PopupManager::ShowAsync(NoteOfReward(*MatchObjectDefinition::Find(id)));
}

Task<bool> EventOffer::AskToLeave(std::string gift) {
    auto question =
        ModalGeneric2ButtonDefinition::Create(ScriptLocalization::Dialogs::Settings_OpenTipsButton(),
                                              Texts::Thanksgiving_End_of_Event_Offer2_Confirm_Exit());
    question->FocalObject = std::move(gift);
    co_return co_await PopupManager::ShowAsync(question);
}

void EventOffer::Describe(Fields<EventOffer>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&EventOffer::track>();
    fields.Require<&EventOffer::ButtonDescription>();
}

// ---- The next reward ----

using After = EventRewardPopupDefinition;

Shared<ModalDialogDefinition> After::Due() {
    if (!Game::InAHomeArea()) return {};
    if (Ptr<SaveData_Event> missed = ZoEventManager::ShouldShowUpSellPopup())
        return Make<After>(Type::UPSELL, *missed);
    if (Ptr<SaveData_Event> won = ZoEventManager::ShouldShowEventDoublePopup())
        return Make<After>(Type::DOUBLE_REWARD, *won);
    return {};
}

using Upsell = Component_NGUI_ModalLiveEvent_Upsell;

void Upsell::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    EventOffer::InitFromDefinition(definition);
    Ptr<SaveData_Event> event = Event();
    if (!event || m_reached >= int(event->m_rewardIds.size())) return;
    hasItemBeenAwarded = false;
    rewardId = event->m_rewardIds[size_t(m_reached)];
    purchaseCost = int(std::ceil(float(m_size - m_gained) * 0.05f));
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(event->m_eventName);
    SetText(titleLabel, Format(Texts::Thanksgiving_End_of_Event_Title(),
                               level ? level->NameOnMap() : event->m_eventName));
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(rewardId);
    SetText(EventOverItemDescription,
            Format(Texts::Thanksgiving_End_of_Event_Offer1(), kind ? kind->Name() : rewardId));
    SetText(ButtonDescription, GlobalHelpers::FormatWithCommas(purchaseCost));
    reward->Show(rewardId);
    track->Preview(m_reached + 1);
}

void Upsell::OnPurchaseClicked() {
    if (hasItemBeenAwarded || !Event() || !MatchObjectDefinition::Find(rewardId)) return;
    if (!Currencies::CanAfford(CurrencyID::Premium, purchaseCost))
        return Currencies::ShowNotEnoughPremiumCurrency();
    Buy().Forget();
}
Task<> Upsell::Buy() {
    auto answer = co_await PurchasePresets::AskForGems(MatchObjectDefinition::Find(rewardId), purchaseCost);
    if (answer != PurchasePresets::Answer::Yes || hasItemBeenAwarded || !Event()) co_return;
    hasItemBeenAwarded = true;
    Currencies::Charge(CurrencyID::Premium, purchaseCost, EnumEconSpendType::EVENT_FINAL_ITEM,
                       {.definition = MatchObjectDefinition::Find(rewardId), .level = Event()->m_eventName});
    Event()->m_eventProgress += m_size - m_gained + 1;
    if (Game::InAHomeArea())
        Level::DropLevelLootOrb(Level::CreateLootOrb({rewardId}, CreateReason::CreateLevelLootOrb));
    else
        SaveLoad::AddItemToSavedBringHomeRewards(rewardId, BringHomeType::Level, CreateReason::Default);
    Decide();
    TellAndGoHome(rewardId).Forget();
}
Task<> Upsell::TellAndGoHome(std::string rewardId) {
    co_await ShowRewards({rewardId});
    if (!Game::InAHomeArea()) Game::Request_LoadHome(true);
}

void Upsell::OnCloseClicked() {
    if (!hasItemBeenAwarded) Leave().Forget();
}
Task<> Upsell::Leave() {
    if (co_await AskToLeave(rewardId)) Decide();
}
/// The price, the reward and the decision are in the same save.
void Upsell::Decide() {
    ZoAnalyticsHelper::SendEventOverPopupEvent(
        hasItemBeenAwarded ? "True" : "False", MatchObjectDefinition::Find(rewardId), 0,
        std::to_string(m_size > 0 ? 100 * m_gained / m_size : 0), std::to_string(purchaseCost));
    if (Ptr<SaveData_Event> event = Event()) event->m_hasUserSeenEventUpSellPopup = true;
    ZoSaveLoad::SavePlayerData();
    Close();
}

void Upsell::Describe(Fields<Component_NGUI_ModalLiveEvent_Upsell>& fields) {
    fields.Inherit<EventOffer>();
    fields.Require<&Upsell::titleLabel>().Require<&Upsell::reward>();
    fields.Require<&Upsell::EventOverItemDescription>();
    fields.Handler<&Upsell::OnPurchaseClicked>();
    fields.Handler<&Upsell::OnCloseClicked>();
}

// ---- A reel ----

using Slot = Component_NGUI_LiveEvent_RewardDisc_Slot;

void Slot::Show(const std::string& rewardId, bool isDoubled) {
    rewardIcon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(rewardId));
    ::Show(FrameGlow, false);
    ::Show(BlurredNumbers, false);
    SetWheel(isDoubled ? 0 : 0.5f);
}
/// The strip has two faces; after a full turn it shows the upper one, "twice".
void Slot::SetWheel(float offset) {
    for (const Ref<UiPicture>& picture : {UnblurredImage, BlurredNumbers})
        picture->SetArea({0, offset, 1, 0.5f});
}
void Slot::SpinTheWheel(bool isDoubled, int slotIndex, Callback<void()> onComplete) {
    ::Show(FrameGlow, false);
    float end = isDoubled ? 5 : 5.5f;
    Tweens::Start({.seconds = float(slotIndex) * 0.2f + 1.2f + GlobalHelpers::Random(0.1f),
                   .onStep = {this,
                              [this, end](float value) {
                                  SetWheel(end * value);
                                  ::Show(BlurredNumbers, value < 0.8f);
                                  ::Show(UnblurredImage, value >= 0.8f);
                              }},
                   .ease = Ease::OutBack,
                   .onComplete = {this, [this, isDoubled, onComplete] {
                                      ::Show(FrameGlow, isDoubled);
                                      AudioManager::Play(isDoubled ? "SFX_WheelPremiumStopped"
                                                                   : "SFX_WheelStop");
                                      onComplete();
                                  }}});
}
void Slot::Describe(Fields<Component_NGUI_LiveEvent_RewardDisc_Slot>& fields) {
    fields.Require<&Slot::rewardIcon>().Require<&Slot::FrameGlow>();
    fields.Require<&Slot::UnblurredImage>().Require<&Slot::BlurredNumbers>();
}

// ---- Twice ----

using Double = Component_NGUI_ModalLiveEvent_DoubleItems;

namespace {
int NextCost(int spins) {
    return FCConsts::EVENT_DOUBLE_SPIN_COSTS[std::min(spins, 5)];
}
/// As many as possible, at most three, all equally likely.
std::vector<bool> GenerateDoublingVector(int count) {
    std::vector<int> indices;
    for (int i = 0; i < count; ++i) indices.push_back(i);
    for (int i = count - 1; i > 0; --i)
        std::swap(indices[size_t(i)], indices[size_t(GlobalHelpers::RandomInt(0, i))]);
    std::vector<bool> doubled(size_t(std::max(count, 0)));
    for (int i = 0; i < std::min(count, Double::k_doubled); ++i) doubled[size_t(indices[size_t(i)])] = true;
    return doubled;
}
std::vector<int> GetCurrentObjectIndices(const SaveData_Event& event) {
    std::vector<int> indices;
    for (size_t i = 0; i < std::min(event.doubleItem.size(), event.m_rewardIds.size()); ++i)
        if (event.doubleItem[i]) indices.push_back(int(i));
    return indices;
}
}  // namespace

void Double::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    EventOffer::InitFromDefinition(definition);
    Ptr<SaveData_Event> event = Event();
    if (!event) return;
    prizeCollected = false;
    numSlotsSpinning = 0;
    std::vector<std::string> won(
        event->m_rewardIds.begin(),
        event->m_rewardIds.begin() + std::min(ptrdiff_t(m_reached), ptrdiff_t(event->m_rewardIds.size())));
    int index = 0;
    rewardSlots = FillRows<Slot>(slots, "LiveEvent_Slot", won, [&](Slot& slot, const std::string& id) {
        slot.Show(id, size_t(index) < event->doubleItem.size() && event->doubleItem[size_t(index)]);
        ++index;
    });
    ShowButtons();
}

void Double::ShowButtons() {
    int spins = Event()->spinTime;
    purchaseCost = NextCost(spins);
    SetText(ButtonDescription, GlobalHelpers::FormatWithCommas(purchaseCost));
    Show(CollectButton, spins > 0);
    buttons->Reposition();
    Show(RespinText, spins > 0);
    Show(CTAText, spins == 0);
}

void Double::OnPurchaseClicked() {
    if (!Event() || numSlotsSpinning > 0 || prizeCollected) return;
    if (!Currencies::CanAfford(CurrencyID::Premium, purchaseCost))
        return Currencies::ShowNotEnoughPremiumCurrency();
    BuySpin().Forget();
}
Task<> Double::BuySpin() {
    auto answer = co_await PurchasePresets::AskForGems(Texts::Event_Double_First(), purchaseCost);
    if (answer != PurchasePresets::Answer::Yes) co_return;
    co_await NextFrame();  // the question covered the reels, which are now being rebuilt
    Ptr<SaveData_Event> event = Event();
    if (!event || numSlotsSpinning > 0 || prizeCollected) co_return;
    bool isAgain = event->spinTime > 0;
    ZoAnalyticsHelper::SendEventOverDoubleEvent(
        isAgain ? "respin" : "spin", isAgain ? GetCurrentObjectIndices(*event) : std::vector<int>(),
        m_reached, event->spinTime, std::to_string(purchaseCost));
    Currencies::Charge(CurrencyID::Premium, purchaseCost,
                       isAgain ? EnumEconSpendType::RESPIN : EnumEconSpendType::SPIN,
                       {.level = event->m_eventName});
    event->doubleItem = GenerateDoublingVector(rewardSlots.Count());
    ++event->spinTime;
    ZoSaveLoad::SavePlayerData();
    SpinWheel(event->doubleItem);
    ShowButtons();
}
void Double::SpinWheel(const std::vector<bool>& doubled) {
    numSlotsSpinning = rewardSlots.Count();
    for (int i = 0; i < rewardSlots.Count(); ++i)
        rewardSlots[i]->SpinTheWheel(doubled[size_t(i)], i, {this, [this] { --numSlotsSpinning; }});
}

void Double::OnCollectClicked() {
    if (Event() && Event()->spinTime > 0 && numSlotsSpinning == 0 && !prizeCollected) Collect();
}

/// The rewards and the decision are saved together, before the player is told.
void Double::Collect() {
    prizeCollected = true;
    Ptr<SaveData_Event> event = Event();
    std::vector<int> indices = GetCurrentObjectIndices(*event);
    std::vector<std::string> prizes;
    for (int i : indices) {
        const std::string& id = event->m_rewardIds[size_t(i)];
        if (!MatchObjectDefinition::Find(id)) continue;
        prizes.push_back(id);
        if (Game::InAHomeArea())
            DrawnObject::CreateInFreeCell(
                id, {.particlesPrefab = "ParticleRoot_ShopBuyImpact", .shakeCameraVerticalImpact = true});
        else
            SaveLoad::AddItemToSavedBringHomeRewards(id, BringHomeType::Level, CreateReason::Default);
    }
    int spins = event->spinTime;
    Decide(*event);
    LoggerManager::Logger().Debug(
        Format("活动结束,收集双倍奖励{0},LevelReached:{1},SpinCount:{2},PurchaseCost:{3}",
               ToJson(indices).Text(), m_reached, spins, purchaseCost));
    ZoSaveLoad::SetNeedLogSaveResult();
    ZoAnalyticsHelper::SendEventOverDoubleEvent("collect", indices, m_reached, spins,
                                                std::to_string(purchaseCost));
    ShowRewards(std::move(prizes)).Forget();
}

void Double::OnCloseClicked() {
    if (numSlotsSpinning == 0 && !prizeCollected) Leave().Forget();
}
/// Paid rewards aren't lost.
Task<> Double::Leave() {
    if (!co_await AskToLeave() || prizeCollected || !Event()) co_return;
    if (Event()->spinTime > 0)
        OnCollectClicked();
    else
        Reject();
}
void Double::Reject() {
    ZoAnalyticsHelper::SendEventOverDoubleEvent("reject", {}, m_reached, 0, std::to_string(purchaseCost));
    Decide(*Event());
}
void Double::Decide(SaveData_Event& event) {
    event.m_hasUserSeenDoubleOffer = true;
    ZoEventManager::NoteDecided(event);
    ZoSaveLoad::SavePlayerData();
    Close();
}

void Double::Describe(Fields<Component_NGUI_ModalLiveEvent_DoubleItems>& fields) {
    fields.Inherit<EventOffer>();
    fields.Require<&Double::slots>().Require<&Double::buttons>().Require<&Double::CollectButton>();
    fields.Add<&Double::RespinText>().Add<&Double::CTAText>();
    fields.Handler<&Double::OnPurchaseClicked>();
    fields.Handler<&Double::OnCollectClicked>();
    fields.Handler<&Double::OnCloseClicked>();
}
