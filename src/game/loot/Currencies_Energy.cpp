// Energy, called chalices in the game: it comes back over time, and gems refill it.
#include <algorithm>

#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/TableValues.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/ui/UiSprite.h"
#include "loot/Currencies.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "loot/views/Component_CurrencyBar.h"
#include "popups/PopupManager.h"
#include "reports/Track.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "ui/InLevel_UIEventHandler.h"
#include "worldmap/WorldMapManager.h"
#include "worldmap/WorldMap_UIEventHandler.h"

using C = CurrencyID;
namespace Texts = ScriptLocalization::Script;

void Currencies::UpdateEnergyFromAppointment() {
    std::optional<TimeStamp>& next = S().s_nextEnergyTime;
    if (!next) {
        ReportFault(
            "Trying to update energy based on time since last login, but s_nextEnergyTime is null. It should "
            "have been loaded.");
        next.emplace(S().k_energyEveryNSeconds);
        return;
    }
    int interval = S().k_energyEveryNSeconds;
    if (interval > 0 && next->SecondsLeft() > interval) next->ResetTo(interval);  // the clock was set back
    // Time counts even while there is no room, so points don't accumulate.
    int points = next->Appointment_GetElapsedCycles(interval, true);
    if (points > 0) Credit(C::Energy, points, EnumEconEarnType::TIME_PASS);
}

void Currencies::UpdateLifeFromAppointment() {
    LogWarning("'Life' currency is deprecated!");
}

// ---- Filling it up ----

namespace {
int MissingEnergy() {
    int cap = Currencies::S().CurrencyCaps.Get(C::Energy);
    return GameSettings::S().FillAllEnergy ? Currencies::GetNumOfLeftToFill(C::Energy)
                                           : std::max(cap - Currencies::GetCurrencyAmount(C::Energy), 0);
}

void ShowRefillParticles() {
    Ref<Component_CurrencyBar> bar;
    if (InLevel_UIEventHandler::Exists()) bar = InLevel_UIEventHandler::Instance()->Bar_Energy;
    if (WorldMap_UIEventHandler::Exists()) bar = WorldMap_UIEventHandler::Instance()->Bar_Energy;
    if (!bar || !bar->Icon()) return;
    Globals::CreateParticlesOverUI("ParticleRoot_ChalicePurchase", bar->Icon(), bar->Icon()->GetNode());
}

/// Since the question, gems may have been spent, and energy may have come back.
void RefillEnergy() {
    int cost = Currencies::CostToRefillEnergy();
    if (!Currencies::CanAfford(C::Premium, cost))
        return ReportFault("Somehow confirmed a Chalice purchase when the player can't afford it. Cost: " +
                           std::to_string(cost) + " " + EnumText(C::Premium));
    if (int missing = MissingEnergy()) Currencies::Credit(C::Energy, missing, EnumEconEarnType::BUY_ENERGY);
    AudioManager::Play("SFX_RefillEnergy");
    ShowRefillParticles();
    Currencies::Charge(C::Premium, cost, EnumEconSpendType::BUY_ENERGY);
    Track::SpendGems(ZoAnalyticsHelper::GetCurrentScreenId(), cost, "Refill Chalices");
    Track::Tell("SpendGems_RefillChalices", cost);
    ZoSaveLoad::SaveEssentials();
}

/// Whether the player said no. Not true for players who couldn't pay anyway.
Task<bool> IsRefillDeclined(std::string header, std::string body) {
    auto question = Make<ModalConfirmPurchaseDefinition>(std::move(header), std::move(body), C::Premium,
                                                         Currencies::CostToRefillEnergy());
    question->ConfirmCallback = &RefillEnergy;
    bool isConfirmed = co_await PopupManager::ShowAsync(question);
    co_return !isConfirmed && !question->WasTooDear;
}

/// If players can't enter a level, suggests going to the camp.
Task<> OfferRefillOrCamp() {
    std::string body =
        Texts::Dialog_NotEnoughChalices_BodyA() + "\n" + Texts::Dialog_NotEnoughChalices_BodyB();
    bool isDeclined = co_await IsRefillDeclined(Texts::Dialog_NotEnoughChalices_Title(), body);
    bool isCampOpen = WorldMapManager::IsSecondVersion() ? WorldMapManager::isWorldMapV2CampUnlocked()
                                                         : Game::IsCampUnlocked();
    if (!isDeclined || !Game::InWorld() || !isCampOpen) co_return;
    auto way = ModalGeneric1ButtonDefinition::Create(Texts::Dialog_NoEnergy_ShortcutToCamp_Header(),
                                                     Texts::Dialog_NoEnergy_ShortcutToCamp_Body());
    way->ConfirmButtonLabel = Texts::Button_PlayCamp();
    way->FocalObject = "Tutorial_GoToCamp";
    way->ConfirmCallback = [] {
        if (Game::IsCampUnlocked()) return Game::Request_LoadHome(false);
        Game::LoadLevel(Globals::k_homeLevelID);  // never visited so far
    };
    PopupManager::Show(way);
}
}  // namespace

int Currencies::CostToRefillEnergy() {
    return MissingEnergy() * TableValues::Get().EnergyCostInPremium;
}
int Currencies::CostToRefillEnergyMax() {
    return GetNumOfLeftToFill(C::Energy) * TableValues::Get().EnergyCostInPremium;
}
bool Currencies::CanRefillEnergy() {
    return MissingEnergy() > 0;
}

void Currencies::ShowRefillEnergyDialog() {
    if (CanRefillEnergy())
        IsRefillDeclined(Texts::Dialog_RefillChalices_Title(), Texts::Dialog_RefillChalices_Body()).Forget();
}

void Currencies::ShowNotEnoughEnergyDialog() {
    if (!CanRefillEnergy()) return;
    AudioManager::Play("SFX_ShowNeedChalices");
    OfferRefillOrCamp().Forget();
}
