#include "features/steam/SteamGift.h"

#include "core/events/GameEvents.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "loot/LootTable.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "text/ScriptLocalization.h"
#include "ui/ModalDialogPlain.h"

namespace Texts = ScriptLocalization::Script;

bool SteamFeature::IsGiven(Choice choice) {
    auto feature = All().Find(choice);
    return !feature || feature->hasShown();
}
int SteamFeature::GetSteamFunctionLockedCount() {
    return int(!IsGiven(OrbMachine)) + int(!IsGiven(EggStorage));
}

// ---- The dialog ----

void Component_NGUI_SteamFunction::Describe(Fields<Component_NGUI_SteamFunction>& fields) {
    using T = Component_NGUI_SteamFunction;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::OrbPoint>().Require<&T::EggStoragePoint>();
    fields.Require<&T::SteamPoint>().Require<&T::TwoItems>();
    fields.Require<&T::OneItems>().Require<&T::ZeroItems>();
    fields.Require<&T::OrbMachineWithOne>();
    fields.Require<&T::EggStorageWithOne>();
    fields.Require<&T::UnlockItemLabel>().Require<&T::Icon>();
    fields.Require<&T::ItemName>().Require<&T::ItemDescript>();
    fields.Handler<&T::UnlockOrb>().Handler<&T::UnlockEgg>();
    fields.Handler<&T::DieOnly>();
}

void Component_NGUI_SteamFunction::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    _definition = definition.As<SteamUnlockChoiceModalDialogDefinition>();
    if (!_definition) return CloseButtonPressed();
    auto show = [](const Ref<UiLabel>& label, CurrencyID currency) {
        SetText(label, std::to_string(Currencies::GetCurrencyAmount(currency)));
    };
    show(OrbPoint, CurrencyID::Orbs);
    show(EggStoragePoint, CurrencyID::EggStorage);
    show(SteamPoint, CurrencyID::Steam);
    int given = int(_definition->OrbMachineOk) + int(_definition->EggStorageOk);
    Show(TwoItems, given == 0);
    Show(OneItems, given == 1);
    Show(ZeroItems, given == 2);
    Show(UnlockItemLabel, given < 2);
    Show(OrbMachineWithOne, !_definition->OrbMachineOk);
    Show(EggStorageWithOne, !_definition->EggStorageOk);
    if (given == 2) ShowReward();
}
void Component_NGUI_SteamFunction::ShowReward() {
    auto loot = _definition->ClickOwner ? _definition->ClickOwner->DeathLootTable() : nullptr;
    _definition->Reward = loot ? MatchObjectDefinition::Find(loot->DropPrefab()) : nullptr;
    if (!_definition->Reward) return CloseButtonPressed();
    std::string name = _definition->Reward->Name();
    Icon->ShowObject(_definition->Reward->PrefabName, false);
    SetText(ItemName, name);
    SetText(ItemDescript, Format(Texts::UnlockAllRewards(), name));
}

void Component_NGUI_SteamFunction::Choose(SteamFeature::Choice choice) {
    if (_definition) _definition->SelectedResult = choice;
}
void Component_NGUI_SteamFunction::UnlockOrb() {
    Choose(SteamFeature::OrbMachine);
    ConfirmButtonPressed();
}
void Component_NGUI_SteamFunction::UnlockEgg() {
    Choose(SteamFeature::EggStorage);
    CancelButtonPressed();
}
void Component_NGUI_SteamFunction::DieOnly() {
    Choose(SteamFeature::Reward);
    ConfirmButtonPressed();
}

// ---- The gift ----

namespace {
Task<> UnlockSteam(Ref<DrawnObject> gift) {
    auto choice =
        Make<SteamUnlockChoiceModalDialogDefinition>(SteamFeature::IsGiven(SteamFeature::OrbMachine),
                                                     SteamFeature::IsGiven(SteamFeature::EggStorage), gift);
    if (!co_await PopupManager::ShowAsyncThird(choice)) co_return;  // it was just closed
    const SteamFeature* feature = SteamFeature::All().Find(choice->SelectedResult);
    auto wanted = feature ? MatchObjectDefinition::Find(feature->ship) : choice->Reward;
    if (!wanted) co_return;
    auto question = ModalDialogDefinition_FocusObj::Create(
        Localization::Get("Dialogs/Settings_OpenTipsButton"),
        Format(feature ? Texts::ConfirmChargeTips1() : Texts::ConfirmChargeTips2(), wanted->Name()));
    question->FocalObject = wanted->PrefabName;
    question->ShowRaysForFocalObject = true;
    if (!co_await PopupManager::ShowAsync(question) || !gift) co_return;
    if (!feature) {
        // Must be what was promised, whatever else the table could give.
        gift->OnCreateDeathLoot.Add({gift, [wanted](std::string& name) { name = wanted->PrefabName; }});
        gift->TrySetToSetToDying(DeathReasonID::Tapped);
        co_return;
    }
    if (feature->hasShown() || !gift->TrySetToSetToDying(DeathReasonID::UnlockFunction)) co_return;
    feature->show();
    GameEvent_SteamFunctionUnlocked::Fire();
    if (Ref<Level> level = DrawnObject::CurrentLevel()) level->ForceAutoSave();
}
}  // namespace

void RegisterSteamGift() {
    RegisterComponent<Component_NGUI_SteamFunction>();
    CustomCalls::Register("CustomCall_UnlockSteam", [](Ref<DrawnObject> gift, CallDetails) {
        UnlockSteam(gift).Forget();
        return true;
    });
    CustomCalls::Register(
        "CustomCall_SteamFunctionLockedCountGEThen", [](Ref<DrawnObject>, CallDetails details) {
            if (!details.parameters.empty())
                return SteamFeature::GetSteamFunctionLockedCount() >= Parse<int>(details.parameters[0]);
            LogInfo("CustomCall_SteamFunctionLockedCountGEThen 函数,没有填写参数");
            return false;
        });
}
