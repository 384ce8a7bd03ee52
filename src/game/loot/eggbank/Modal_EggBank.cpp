#include "loot/eggbank/Modal_EggBank.h"

#include <fmt/format.h>

#include "board/camera/CameraManager.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Text.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "foundation/TransformExtensions.h"
#include "fx/FloatingText.h"
#include "fx/motion/Tween.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "loot/LootBundle.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "loot/eggbank/Modal_DecisionEgg.h"
#include "objects/PrefabDB.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/Rarity.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/GuiManager.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "ui/Ticket.h"
#include "worldmap/tips/ZoCinematicController.h"

namespace Texts = ScriptLocalization::Script;
using Bank = ZoEggBankManager;
using Egg = ZoEggBankItemDefinition;

namespace {
constexpr const char *k_view = "Modal_EggBank", *k_chest = "EggBank", *k_mysteryEgg = "EggBankMystery";

/// "(Rare)", in its colour.
std::string ColouredRarity(const Rarity& rarity) {
    auto byte = [](float part) { return int(part * 255 + 0.5f); };
    Color color = rarity.ColorOnPaper();
    return fmt::format("[{:02X}{:02X}{:02X}]({})[-]", byte(color.r), byte(color.g), byte(color.b),
                       rarity.Name());
}

void TellAbout(const MatchObjectDefinition& kind) {
    std::string body = kind.DescriptionShort_Base();
    if (kind.Rarity) body += "\n\n" + ColouredRarity(*kind.Rarity);
    auto dialog = Make<ModalGeneric1ButtonDefinition>(kind.Name(), body, "Modal_EggBank_About");
    if (kind.Rarity) dialog->BodyEffect = {TextEffect::Shadow, kind.Rarity->TextShadowColor};
    dialog->ConfirmButtonLabel = Texts::Button_Okay();
    dialog->FocalObject = kind.PrefabName;
    PopupManager::Show(dialog);
}
}  // namespace

// ---- A place ----

void Component_EggBankItem::Describe(Fields<Component_EggBankItem>& fields) {
    using T = Component_EggBankItem;
    fields.Add("Ticket", &T::m_ticket).Add<&T::ItemIcon>().Add<&T::TapLabel>();
    fields.Add("Name", &T::m_name).Add("About", &T::m_about).Add("Rarity", &T::m_rarity);
    fields.Add("FoundText", &T::m_foundText).Handler<&T::OnClick>();
}

void Component_EggBankItem::SetData(Ref<Egg> egg) {
    _data = egg;
    std::string name = egg ? egg->Name : "";
    Ptr<MatchObjectDefinition> kind = egg ? MatchObjectDefinition::Find(name) : nullptr;
    bool waitsForTap = Egg::IsUnopened(name) || Egg::IsDecision(name);
    if (m_ticket)
        m_ticket->SetKind(waitsForTap ? TicketKind::Green : egg ? TicketKind::Gold : TicketKind::Grey);
    Show(ItemIcon, bool(egg));
    Show(TapLabel, waitsForTap);
    SetText(m_name, kind ? kind->Name() : "");
    SetText(m_about, kind && !waitsForTap ? kind->GetVisibleLevelText() : "");
    SetText(m_rarity, kind && !waitsForTap && kind->Rarity ? kind->Rarity->Name() : "");
    if (name == _iconName) return;
    if (ItemIcon && egg) ItemIcon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(name));
    if (egg) ShowChange(name);
    _iconName = name;
}

void Component_EggBankItem::ShowChange(const std::string& name) {
    Ref<Node> place = ItemIcon ? ItemIcon->GetNode() : GetNode();
    if (Egg::IsDecision(_iconName)) {
        Globals::CreateUIParticles("DecisionEgg_RevealFX", place);
        AudioManager::Play("DecisionEggOpened");
    } else if (Egg::IsUnopened(_iconName)) {
        Globals::CreateUIParticles("JeweledEgg_RevealFX", place);
        AudioManager::Play("SplitOpenJeweledEggShort");
        if (m_foundText) TransformExtensions::DestroyChildren(m_foundText->GetNode());  // from the last egg
        std::string text = Format(Texts::FoundItem(), MatchObjectDefinition::Find(name)->Name());
        Ref<FloatingText> found =
            FloatingText::Create(text, TextTypeID::Text, "FloatingTextPro_InfoNormal_Green", {}, {});
        if (found && m_foundText) found->OverUI(m_foundText)->Reparent(m_foundText->GetNode());
    }
}

void Component_EggBankItem::OnClick() {
    if (!_data) return;
    if (Egg::IsUnopened(_data->Name))
        Bank::Reveal(_data);
    else if (Egg::IsDecision(_data->Name))
        Modal_DecisionEgg::Open(_data);
    else
        TellAbout(*MatchObjectDefinition::Find(_data->Name));
    ZoAnalyticsHelper::SendEggBankEvent("tap", Game::S().CurrentLevel->ID, nullptr, -1);
}

// ---- The bank ----

void Modal_EggBank::Describe(Fields<Modal_EggBank>& fields) {
    using T = Modal_EggBank;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Add<&T::EggList>().Add<&T::ProgressBarList>();
    fields.Add<&T::MysteryEggFx>().Add<&T::mysteryEggLabel>();
    fields.Add<&T::openBankCostLabel>().Add<&T::openBankButton>();
    fields.Handler<&T::OnOpenBank>();
}

void Modal_EggBank::Open() {
    if (!Bank::IsFeatureActive()) return;
    // When the last egg opens the bank by itself, the player may just have opened it.
    if (Ref<Component_NGUI_UITransition> open = PopupManager::GetCurrentTransition();
        open && open->IsShowing() && open->GetComponent<Modal_EggBank>())
        return;
    auto definition = ModalDialogDefinition::Create(k_view);
    // While covered, it remembers how each egg looked, so that it can show the changes later.
    definition->TransientPersist = true;
    PopupManager::Show(definition);
}

void Modal_EggBank::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    Bank::S().Updated.Add({this, &Modal_EggBank::OnEggBankUpdated});
    AudioManager::Play("OpenedEggBank");
    OnEggBankUpdated();
}
void Modal_EggBank::OnDisable() {
    Bank::S().Updated.Remove({this, &Modal_EggBank::OnEggBankUpdated});
    Component_NGUI_ModalDialog_ThreeButton::OnDisable();
}

void Modal_EggBank::OnEggBankUpdated() {
    int count = Bank::GetCollectedEggsCount();
    for (size_t i = 0; i < EggList.size(); ++i) EggList[i]->SetData(Bank::GetEggAt(int(i)));
    for (size_t i = 0; i < ProgressBarList.size(); ++i) Show(ProgressBarList[i], int(i) < count);
    Show(MysteryEggFx, Bank::IsFull());
    SetText(mysteryEggLabel, Bank::IsFull() ? Texts::EggBank_Modal_MysteryBody_B()
                                            : Format(Texts::EggBank_Modal_MysteryBody_A(),
                                                     Bank::GetRemainingEggCountForMysteryEgg()));
    SetText(openBankCostLabel, std::to_string(Bank::GetCost()));
    SetUsable(openBankButton, count > 0 && !Bank::HasUnopenedEggs() && !Bank::HasDecisionEggs());
}

void Modal_EggBank::OnOpenBank() {
    auto question = Make<ModalConfirmPurchaseDefinition>(Texts::Dialog_ConfirmPurchase_Header(),
                                                         ScriptLocalization::Get("Misc/EggBank_Ask"),
                                                         CurrencyID::Premium, Bank::GetCost());
    question->FocalObject = k_chest;
    question->ConfirmCallback = &Modal_EggBank::CompletePurchase;
    PopupManager::Show(PurchasePresets::PurchaseConfirmation(question));
}

// ---- Buying what is in it ----

namespace {
SaveData_DrawnObject MakeMysteryEgg() {
    SaveData_DrawnObject egg =
        DrawnObject::Create_SaveData(MatchObjectDefinition::Find(k_mysteryEgg), CreateReason::Default);
    ZoEggBankMysteryEggLoot drawn = ZoEggBankItemDropManager::GetRandomMysteryEggLoot();
    LootBundle loot;
    loot.PrefabLoot = List<std::string>(std::vector<std::string>(size_t(drawn.count), drawn.prefabId));
    egg.m_exists_customLootBundle = true;
    egg.m_customLootData = loot.GetSaveDataObject();
    return egg;
}

void FillChest(LootBundle& chest, const ZoRoyalEggBankContents& contents) {
    chest.Clear();
    for (const std::string& name : contents.prefabs)
        if (Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(name))
            chest.AddLoot(DrawnObject::Create_SaveData(kind, CreateReason::Default));
    if (contents.rewardMysteryEgg) chest.AddLoot(MakeMysteryEgg());
}

void Celebrate(Ref<DrawnObject> chest) {
    if (Ref<CameraManager> camera = CameraManager::Instance()) camera->SetFollowTarget(chest, true);
    if (ZoCinematicController::Exists() &&
        ZoCinematicController::Instance()->TryStartCinematic({.zoom = 3.5f}))
        ZoCinematicController::Instance()->EndCinematic(1.5f);
    Globals::WaitThenDo(1,
                        {chest,
                         [=] {
                             FloatingText::CreateCelebrationText(chest->GetNode()->Position());
                             Globals::PlayFireworks(2);
                         }},
                        true);
    Tween::ShakeCamera_VerticalImpact();
    AudioManager::Play("BuyingEggBankContents");
}
}  // namespace

void Modal_EggBank::CompletePurchase() {
    int price = Bank::GetCost();
    PopupManager::RemoveFromQueue(k_view);
    if (!Currencies::CanAfford(CurrencyID::Premium, price))
        return Currencies::ShowNotEnoughPremiumCurrency(true);
    Ref<DrawnObject> chest = DrawnObject::Create(k_chest, CreateReason::Default);
    if (!chest) return;
    chest->SetRootPosition(Vector2(GuiManager::GetScreenCenterInWorldSpace()));
    Currencies::Charge(CurrencyID::Premium, price, EnumEconSpendType::EGG_BANK);
    FillChest(*chest->CustomLootBundle(), Bank::OpenBank());
    Ref<DrawnObject> placed = Globals::SwoopDropToFreeMetaCell_OrShoveIntoOrb(chest, true);
    ZoSaveLoad::SaveEssentials();  // gems, bank and chest in one save
    Celebrate(placed);
    ZoAnalyticsHelper::SendEggBankEvent("get_eggs", Game::S().CurrentLevel->ID, nullptr, -1);
    ZoAnalyticsHelper::SendEggBankEconSpendEvent(price, CurrencyID::Premium);
}
