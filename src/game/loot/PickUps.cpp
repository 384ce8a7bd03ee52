#include "loot/PickUps.h"

#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "fx/Flasher.h"
#include "fx/FloatingText.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "loot/views/Component_CurrencyBar.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "services/AnalyticsTypes.h"
#include "ui/InLevel_UIEventHandler.h"
#include "worldmap/tips/TomeTip.h"

namespace {
using Hud = InLevel_UIEventHandler;

struct PickUp {
    const char* call;  // as named in the tables
    CurrencyID currency;
    Ref<Component_CurrencyBar> Hud::*bar;
    // For currencies with a store: the message when it is full, and the object for the excess.
    const char *fullTerm = nullptr, *overflowPrefab = nullptr;
};
constexpr PickUp k_coins{"CustomCall_EmblemTapped", CurrencyID::Emblems, &Hud::Bar_Coins,
                         "Script/Storage_CoinsFull", "Magic_Coin_Overflow"},
    k_stone{"CustomCall_StoneTapped", CurrencyID::Stone, &Hud::Bar_Stone, "Script/Storage_StoneFull",
            "Stone_Overflow"},
    k_gems{"CustomCall_PremiumTapped", CurrencyID::Premium, &Hud::Bar_Premium},
    k_energy{"CustomCall_EnergyTapped", CurrencyID::Energy, &Hud::Bar_Energy};

Ref<Node> IconOf(const PickUp& pickUp) {
    if (!Hud::Exists()) return nullptr;
    Ref<Component_CurrencyBar> bar = Hud::Instance().Get()->*pickUp.bar;
    return bar ? bar->Icon()->GetNode() : nullptr;
}

/// The excess returns to the board, so there must be a place for it.
bool HasRoom(const Ref<DrawnObject>& object, const PickUp& pickUp, int amount) {
    constexpr int k_cellsToSpare = 2;
    auto refuse = [&](const char* term) {
        FloatingText::CreateInfoText(Localization::Get(term), InfoTextColorID::Red, object);
        return false;
    };
    if (Currencies::IsFull(pickUp.currency)) {
        if (pickUp.currency == CurrencyID::Stone || Game::InAHomeArea())
            Hud::ShowSpendBanner(pickUp.currency);
        TomeTip::ShowGameTip(pickUp.currency == CurrencyID::Stone ? GameTipTypeID::Tip_StoneFull
                                                                  : GameTipTypeID::Tip_CoinsFull);
        return refuse(pickUp.fullTerm);
    }
    if (amount > Currencies::GetNumOfLeftToFill(pickUp.currency) &&
        Board::Instance()->BoardTooFullForCount(k_cellsToSpare))
        return refuse("Script/Info_NeedMoreSpace");
    return true;
}

void PutDown(int remainder, const PickUp& pickUp, Vector2 place) {
    if (remainder > 0 && pickUp.overflowPrefab)
        Globals::HandleCurrencyRemainderCreation(place, pickUp.overflowPrefab, float(remainder));
}

/// Removes the object first, so that it can't be credited twice, whatever happens. The excess appears where
/// it was, in the player's view.
void Arrive(const Ref<DrawnObject>& object, const PickUp& pickUp, int amount, Vector2 place) {
    if (!object->TrySetToSetToDying(DeathReasonID::ReachedTarget, true)) return;
    int remainder =
        Currencies::Credit(pickUp.currency, amount, EnumEconEarnType::COLLECT, {.object = object});
    object->VacateMetaCell();  // otherwise it is on the board until its next update
    PutDown(remainder, pickUp, place);
}

bool Send(Ref<DrawnObject> object, const PickUp& pickUp, float strength) {
    int amount = int(strength);
    std::string text = "+" + std::to_string(amount);
    if (pickUp.currency == CurrencyID::Energy) text = "+" + ToText(strength);
    if (pickUp.currency == CurrencyID::Premium) text += "!";
    Vector2 place = object->Position2D();
    if (!FlyToCounter(object, IconOf(pickUp),
                      {object, [=, &pickUp] { Arrive(object, pickUp, amount, place); }}))
        return false;
    FloatingText::CreateCurrencyFloatingText(text, pickUp.currency, place, object->Definition->ItemLevel);
    return true;
}

bool Tap(const Ref<DrawnObject>& object, const PickUp& pickUp, float strength) {
    if (pickUp.fullTerm && !HasRoom(object, pickUp, int(strength))) return false;
    if (!Send(object, pickUp, strength)) return false;
    if (pickUp.currency == CurrencyID::Stone) TomeTip::ShowGameTip(GameTipTypeID::Tip_StoneCollected);
    return true;
}

bool Brings(const Ref<DrawnObject>& object, const PickUp& pickUp) {
    return object && object->Definition->TapBehavior &&
           object->Definition->TapBehavior->Event_CustomTapFunction == pickUp.call;
}
/// Chalices without room would be lost. Others may still be on their way there.
const char* ObjectionToChalice(const Ref<DrawnObject>&) {
    int coming = 0;
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        if (Brings(object, k_energy) && object->State() == MatchStateID::FlyingToUI)
            coming += int(object->Strength());
    bool isFull = Currencies::GetNumOfLeftToFill(CurrencyID::Energy) <= coming;
    return isFull ? "Script/Dialog_Energy_Full" : nullptr;
}

template <const PickUp& pickUp>
bool Take(Ref<DrawnObject> object, CallDetails) {
    return Tap(object, pickUp, object->Strength());
}

bool TapPoints(Ref<DrawnObject> object, CallDetails) {
    float points = object->Strength();
    Vector2 place = object->Position2D();
    auto arrive = [=] {  // not earlier: until then the object is also saved
        if (object->TrySetToSetToDying(DeathReasonID::ReachedTarget, true))
            DrawnObject::CurrentLevel()->UpdatePointsCount(int(points), true);
    };
    if (!FlyToCounter(object, Hud::Exists() ? Hud::Instance()->ScorePointsFlyTarget : nullptr,
                      {object, arrive}))
        return false;
    FloatingText::CreateBonusPointsText("+" + ToText(points), int(points), place);
    return true;
}
}  // namespace

bool FlyToCounter(const Ref<DrawnObject>& object, Ref<Node> counter, const Callback<void()>& onArrival) {
    object->Deselect();
    if (!object->TryFlyToUIAtScreenLocation(counter, onArrival)) return false;
    if (!counter) onArrival();
    Flasher::FlashWhite(object);
    return true;
}
bool PickUpAsCoins(const Ref<DrawnObject>& object, int coins) {
    return Tap(object, k_coins, float(coins));
}

void CreditOrPutDown(CurrencyID currency, int amount, Vector2 place) {
    PutDown(currency, Currencies::Credit(currency, amount), place);
}
void PutDown(CurrencyID currency, int remainder, Vector2 place) {
    PutDown(remainder, currency == CurrencyID::Stone ? k_stone : k_coins, place);
}

void PickUpAll() {
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        for (const PickUp* pickUp : {&k_coins, &k_stone, &k_gems, &k_energy})
            if (Brings(object, *pickUp) && !Currencies::IsFull(pickUp->currency))
                Send(object, *pickUp, object->Strength());
}

void RegisterPickUps() {
    CustomCalls::Register(k_coins.call, &Take<k_coins>);
    CustomCalls::Register(k_stone.call, &Take<k_stone>);
    CustomCalls::Register(k_gems.call, &Take<k_gems>);
    CustomCalls::Register(k_energy.call, &Take<k_energy>, &ObjectionToChalice);
    CustomCalls::Register("CustomCall_PointsTapped", &TapPoints);
}
