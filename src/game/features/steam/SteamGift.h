#pragma once
#include <string>

#include "engine/core/Map.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class DrawnObject;
class FocalObjectView;
class MatchObjectDefinition;
class UiLabel;

/// What a gift of steam can unlock: the bubble machine or the egg storage. Each registers itself.
struct SteamFeature {
    enum Choice { Reward, OrbMachine, EggStorage };

    std::string ship;    // the boat that appears
    bool (*hasShown)();  // whether the player has it
    void (*show)();

    static Map<Choice, SteamFeature>& All() { return Static<Map<Choice, SteamFeature>>(); }
    /// Also true if it doesn't exist.
    static bool IsGiven(Choice choice);
    static int GetSteamFunctionLockedCount();
};

/// Lets the player choose one of them. If they have both, the gift gives something else.
class SteamUnlockChoiceModalDialogDefinition : public ModalDialogDefinition {
public:
    SteamUnlockChoiceModalDialogDefinition(bool orbMachineOk, bool eggStorageOk, Ref<DrawnObject> clickOwner)
        : ModalDialogDefinition("ModalDialog_UnlockChoice"),
          OrbMachineOk(orbMachineOk),
          EggStorageOk(eggStorageOk),
          ClickOwner(clickOwner) {}

    bool OrbMachineOk, EggStorageOk;  // whether the player has it
    Ref<DrawnObject> ClickOwner;
    SteamFeature::Choice SelectedResult = SteamFeature::Reward;
    Ptr<MatchObjectDefinition> Reward;  // drawn when the dialog opens
};

class Component_NGUI_SteamFunction : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void UnlockOrb();
    void UnlockEgg();
    void DieOnly();
    static void Describe(Fields<Component_NGUI_SteamFunction>& fields);

private:
    void Choose(SteamFeature::Choice choice);
    void ShowReward();

    Shared<SteamUnlockChoiceModalDialogDefinition> _definition;
    Ref<UiLabel> OrbPoint, EggStoragePoint, SteamPoint, ItemName, ItemDescript;
    Ref<Node> TwoItems, OneItems, ZeroItems, OrbMachineWithOne, EggStorageWithOne, UnlockItemLabel;
    Ref<FocalObjectView> Icon;
};

/// Registers its dialog, and the calls for tables: the gift's tap, and a condition for products.
void RegisterSteamGift();
