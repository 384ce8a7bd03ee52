#include "level/BringHomeFromEvent.h"

#include "ads/ReRir.h"
#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "foundation/GlobalHelpers.h"
#include "loot/Currencies.h"
#include "objects/PrefabDB.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/WatchVideoAds.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/SaveLoad.h"
#include "save/engine/ZoSaveLoad.h"
#include "services/AnalyticsTypes.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;
using Offer = BringHomeFromEventDefinition;
using View = Component_NGUI_BringHomeFromLevel;

namespace {
constexpr const char* k_template = "ModalDialogEventAdsWin";
}

Offer::BringHomeFromEventDefinition(Ptr<MatchObjectDefinition> kind, Ptr<LootAdsDefinition> loot,
                                    Vector2 place, PanelType panel, Callback<void()> onPaid)
    : ModalDialogDefinition(k_template),
      objectDefinition(kind),
      type(panel),
      adsLoot(loot),
      drawnPostion(place),
      bringHomeCallback(std::move(onPaid)) {}

void Offer::RegisterCall() {
    CustomCalls::Register("CustomCall_BringHomeFromEvent", [](Ref<DrawnObject> object, CallDetails) {
        bool isMerging = object->IsMatchLeader() || !object->MatchPartners().IsEmpty();
        if (isMerging || object->IsDying()) {
            LogWarning(isMerging ? "当前状态不会弹出合并" : "当前状态不会弹出Dying");
            return false;
        }
        const std::string& id = object->OriginalDefinition->AdsLootID;
        Ptr<LootAdsDefinition> loot = LootAdsDefinition::Find(id);
        if (!loot) {
            LogError("不存在该 掉落组ID " + id + " 道具:" + object->Definition->PrefabName);
            return false;
        }
        object->Deselect();
        auto useOnce = [=] {
            WatchVideoAds::RenewFilms(*object);  // the offer may have stayed open overnight
            if (--object->adsLeftCount == 0 && object->Definition->AdsAutoDie)
                object->TrySetToSetToDying(DeathReasonID::Tapped);
        };
        auto offer = Make<Offer>(object->Definition, loot, object->Position2D(), PanelType::BringHome,
                                 Callback<void()>{object, useOnce});
        offer->timesLeft = {object, [=] { return object->adsLeftCount; }};
        offer->isOfUse = {object, [=] { return !object->IsDying(); }};
        PopupManager::Show(offer);
        return true;
    });
}

// ---- Paying. The loot is drawn first, so that nobody pays for nothing ----

Offer::Drawn Offer::Draw() const {
    if (!adsLoot) return Drawn(std::in_place);
    Drawn drawn = adsLoot->Prob();
    if (!drawn || drawn->IsEmpty()) {
        LogError("该掉落组没有掉落物品" + objectDefinition->AdsLootID);
        return std::nullopt;
    }
    return drawn;
}

void Offer::Pay(CurrencyID currency, int price) {
    if (m_isPaid) return;
    if (isOfUse && !isOfUse()) return TryClosePanel();
    bool isGems = currency == CurrencyID::Premium;
    if (!Currencies::CanAfford(currency, price))
        return isGems ? Currencies::ShowNotEnoughPremiumCurrency()
                      : ToastMgr::Toast(Localization::Get("Script/ResourceNotEnough"));
    Drawn loot = Draw();
    if (!loot) return;
    Currencies::Charge(currency, price, EnumEconSpendType::BRING_HOME_FROM_ITEM,
                       {.definition = objectDefinition});
    BringHome(loot);
}

void Offer::WatchVideo() {
    Drawn loot = m_isPaid ? std::nullopt : Draw();
    if (!loot) return;
    auto self = Shared<Offer>(this);  // its view is gone by then
    ReRir::ShowRewardVideoWithPopup(
        Localization::Get(type == PanelType::OpenItem ? "Ads/Ads_Tips_8" : "Ads/Ads_Tips_4"),
        "bringhomevideo", {this, [self, loot] { self->BringHome(loot); }},
        {.modalName = k_template, .isOfUse = isOfUse});
}

void Offer::BringHome(const Drawn& loot) {
    if (std::exchange(m_isPaid, true)) return;
    bringHomeCallback();
    TryClosePanel();
    bool isInCamp = Game::InHomeCampArea();
    for (const auto& [name, count] : *loot)
        for (int left = count; left > 0; --left)
            if (isInCamp)
                DrawnObject::CreateAtPointAndSwoopToFreeCell(name, drawnPostion, CreateReason::Default);
            else
                SaveLoad::AddPrefabToSavedBringHomeRewards(name);
    if (isInCamp) return;
    ZoSaveLoad::SavePlayerData();
    if (!loot->IsEmpty()) TellOf(*loot);
}

void Offer::TellOf(const Map<std::string, int>& loot) const {
    std::string names;
    for (const auto& [name, count] : loot)
        if (Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(name))
            GlobalHelpers::AddToNames(names, kind->Name(), count);
    int count = timesLeft();
    std::string left = count > 0 ? Format(Localization::Get("Misc/Suitcase_Left"), count)
                                 : Localization::Get("Misc/Suitcase_Empty");
    auto note = ModalGeneric1ButtonDefinition::Create(
        Texts::Event_Reward_Title(), Format(Texts::Dialog_LevelLootInfo_Body(), names) + "\n" + left);
    note->FocalObject = (*loot.begin()).key;
    note->ShowRaysForFocalObject = true;
    PopupManager::Show(note);
}

// ---- The buttons ----

void View::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    m_offer = definition.As<Offer>();
    const MatchObjectDefinition& kind = *m_offer->objectDefinition;
    if (m_thing) m_thing->SetSprite(PrefabDB::GetSpriteFromSpriteReference(kind.PrefabName));
    for (int i = 0; i < labels.Count(); ++i) Show(labels[i], i == int(m_offer->type));
    Show(Currency1, kind.bringHomeMagic > 0);
    Show(Currency2, kind.bringHomeStone > 0);
    Show(Currency3, kind.bringHomeAds > 0);
    Show(Currency4, kind.bringHomeGold > 0);
    int prices[] = {kind.bringHomeMagic, kind.bringHomeStone, kind.bringHomeGold};
    for (int i = 0; i < m_prices.Count(); ++i)
        SetText(m_prices[i], Format(Localization::Get("Script/TakeEventItemCost"), prices[i]));
    grid->Reposition();
}

void View::PayCoins() {
    m_offer->Pay(CurrencyID::Emblems, m_offer->objectDefinition->bringHomeMagic);
}
void View::PayStone() {
    m_offer->Pay(CurrencyID::Stone, m_offer->objectDefinition->bringHomeStone);
}
void View::PayGems() {
    m_offer->Pay(CurrencyID::Premium, m_offer->objectDefinition->bringHomeGold);
}
void View::WatchVideo() {
    m_offer->WatchVideo();
}

void View::Describe(Fields<Component_NGUI_BringHomeFromLevel>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Add("Thing", &View::m_thing);
    fields.Require<&View::grid>().Add<&View::labels>().Add("Prices", &View::m_prices);
    fields.Require<&View::Currency1>().Require<&View::Currency2>();
    fields.Require<&View::Currency3>().Require<&View::Currency4>();
    fields.Handler<&View::PayCoins>().Handler<&View::PayStone>();
    fields.Handler<&View::WatchVideo>().Handler<&View::PayGems>();
}
