// A player who buys things on their board, in a game that is killed after any of their actions. Each child
// process of these tests runs the whole game in the camp, starting with what the last one left behind.
// Everything paid for must be there exactly once.
#include "commerce/Billing.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/offers/GiftPacks.h"
#include "devtools/ConsoleCommands.h"
#include "engine/files/Preferences.h"
#include "engine/platform/NativeDialog.h"
#include "engine/ui/UiButton.h"
#include "loot/Currencies.h"
#include "loot/LootBundle.h"
#include "objects/behaviours/Modal_ProgressionDupeOffer.h"
#include "objects/behaviours/ProgressionDupe.h"
#include "tests/KilledGame.h"

namespace {
constexpr int k_manyGems = 1'000'000, k_most = 8;  // things of one kind, before some are cleared away

Ref<DrawnObject> Create(const char* kind) {
    Ref<DrawnObject> thing = DrawnObject::CreateInFreeCell(kind, {.allowLootOrb = false});
    RunFrame();
    return thing;
}
/// Agrees to questions, and closes everything else.
void Answer() {
    if (!NativeDialog::Shown().empty()) NativeDialog::Answer(true);
    auto popup = PopupManager::GetCurrentTransition();
    if (!popup || !popup->IsShowing()) return;
    Shared<ModalDialogDefinition> question = PopupManager::GetCurrentDefinition();
    question->TryClosePanel();
    question->Confirm();
}

// ---- Glass cases, for gems ----

constexpr const char *k_thing = "Flower_4", *k_case = "ProgressionDupe_Case_1x1",
                     *k_cracked = "ProgressionDupe_Case_Purchased_1x1";

void CheckCases() {
    int spent = k_manyGems - Currencies::GetCurrencyAmount(CurrencyID::Premium);
    int bought = spent / MatchObjectDefinition::Find(k_thing)->GetDupeCostGems(false);
    KilledGame::Expect("flowers", KilledGame::Count("made") + bought - KilledGame::Count("cleared"),
                       KilledGame::OnBoard(k_thing).Count() + KilledGame::OnBoard(k_cracked).Count());
}

[[noreturn]] void BuyCases(unsigned seed) {
    std::mt19937 random(seed);
    auto chance = [&](unsigned of) { return random() % of == 0; };
    ConsoleCommands::S().TEST_ALWAYS_PROGRESSION_DUPE = true;
    for (;; RunFrame()) {
        auto cases = KilledGame::OnBoard(k_case), bought = KilledGame::OnBoard(k_cracked),
             flowers = KilledGame::OnBoard(k_thing);
        auto popup = PopupManager::GetCurrentTransition();
        if (Ref<Node> buy = popup && popup->IsShowing() ? popup->GetNode()->Find("Buy") : nullptr) {
            buy->GetComponent<UiButton>()->Click();
            KilledGame::Did();
        } else if (!cases.IsEmpty() && chance(10)) {
            Modal_ProgressionDupeOffer::Show(cases.First());
        }
        if (!bought.IsEmpty() && chance(10)) {
            bought.First()->GetComponent<ProgressionDupe>()->AwardDupe().Forget();
            KilledGame::Did();
        }
        if (flowers.Count() > k_most) {
            flowers.First()->DestroyDrawnObject(DeathReasonID::Replaced);
            ++KilledGame::Count("cleared");
        } else if (cases.Count() < 3 && chance(10)) {
            ++KilledGame::Count("made");
            ZoProgressionDupeController::CreateCase(Create(k_thing));
        }
        if (chance(10)) ZoSaveLoad::SavePlayerData();
    }
}

// ---- Gifts and baby dragons, for money ----

constexpr const char *k_parcel = "Gift_Parcel", *k_gift = "ItemLimit_Parcel_1",
                     *k_price = "timelimit_offer_2", *k_inside = "Chest_2";
constexpr const char *k_babies = "baby_dragons_2", *k_baby = "Dragon_Rain_1_Root";

/// According to the server's records.
int PaidFor(const char* product) {
    localserver::Database book(KilledProcess::Folder() + "/player/server/server.db");
    localserver::Rows count =
        book.Query("SELECT count(*) FROM purchases WHERE product = ?", std::string(product));
    return count.Next() ? int(count.Int(0)) : -1;
}

/// Bubbles and chests that contain one of these.
List<Ref<DrawnObject>> Holding(const char* thing) {
    List<Ref<DrawnObject>> holders;
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        if (object->ShouldSave() && object->m_customLootBundle &&
            object->m_customLootBundle->GetAllItems().Contains(thing))
            holders.Add(object);
    return holders;
}
/// Removes some if there are too many.
bool Clear(const char* thing) {
    auto holders = Holding(thing);
    if (holders.Count() <= k_most) return false;
    holders.First()->DestroyDrawnObject(DeathReasonID::Replaced);
    ++KilledGame::Count(thing);
    return true;
}

void CheckGoods() {
    for (int frame = 0; frame < 300 || Preferences::GetText("SdkOwnedPurchases", "[]") != "[]"; ++frame) {
        if (frame > 20'000) KilledProcess::Fail("a payment stays open");
        Answer();
        RunFrame();
    }
    int gifts = PaidFor(k_price);
    KilledGame::Expect("gifts", gifts - KilledGame::Count(k_inside), Holding(k_inside).Count());
    KilledGame::Expect("parcels", KilledGame::Count("made") - gifts, KilledGame::OnBoard(k_parcel).Count());
    KilledGame::Expect("baby dragons", PaidFor(k_babies) - KilledGame::Count(k_baby),
                       Holding(k_baby).Count());
}

[[noreturn]] void BuyGoods(unsigned seed) {
    std::mt19937 random(seed);
    auto chance = [&](unsigned of) { return random() % of == 0; };
    for (;; RunFrame()) {
        PremiumCurrencyPackDefinition::Find(k_gift)->CoolDown = 0;
        auto parcels = KilledGame::OnBoard(k_parcel);
        if (chance(4)) Answer();
        Shared<GiftItem> gift =
            parcels.IsEmpty() ? nullptr : GiftPackMgr::GetGiftInfo(parcels.First()->giftItemId);
        if (gift && !gift->hasPurchased && chance(30)) {
            GiftPackMgr::BuyGiftPack(*gift);
            KilledGame::Did();
        } else if (chance(60)) {
            Billing::TryMakePurchase(k_babies);
            KilledGame::Did();
        }
        if (!Clear(k_inside) && !Clear(k_baby) && parcels.Count() < 3 && chance(10)) {
            ++KilledGame::Count("made");
            Create(k_parcel);
        }
        if (chance(10)) ZoSaveLoad::SavePlayerData();
    }
}
}  // namespace

/// Run by the next test, in a separate process.
TEST(KilledCases, DISABLED_Plays) {
    KilledGame::EnterCamp();
    if (KilledGame::Count("made") == 0) {
        KilledGame::Count("made") = KilledGame::OnBoard(k_thing).Count();
        Currencies::SetCurrencyAmount(CurrencyID::Premium, k_manyGems);
    }
    CheckCases();
    KilledGame::Did();
    BuyCases(KilledProcess::Seed());
}
TEST(KilledCases, DeliverWhatWasPaidForExactlyOnce) {
    KilledGame::KillAfterDeeds("KilledCases.DISABLED_Plays");
}

/// Run by the next test, in a separate process.
TEST(KilledGoods, DISABLED_Plays) {
    Places::AddOverlay("build/tour");
    KilledGame::EnterCamp();
    CheckGoods();
    KilledGame::Did();
    BuyGoods(KilledProcess::Seed());
}
TEST(KilledGoods, AreDeliveredOncePerPayment) {
    KilledGame::KillAfterDeeds("KilledGoods.DISABLED_Plays");
    for (const char* product : {k_price, k_babies}) EXPECT_GT(PaidFor(product), 0) << product;
}
