#pragma once
#include "loot/eggbank/ZoEggBankItemDropManager.h"
#include "loot/eggbank/ZoEggBankManager.h"

/// A decision egg offers three things, of which the player takes one. They stay the same until he has
/// confirmed his choice.
struct ZoDecisionEggManager {
    struct Statics {
        Ref<ZoEggBankItemDefinition> ProcessedEgg;
        EggContentSlot SelectedSlot = EggContentSlot::None;
        Map<EggContentSlot, std::string> _eggContentCache;
        Event<> Updated;  // another one is selected
    };
    static Statics& S() { return Static<Statics>(); }

    /// What the slot offers, drawn when it is asked for the first time.
    static std::string GetEgg(EggContentSlot slot);
    /// Draws anew; empty when there is nothing to draw. Also serves closed eggs, where purchases don't count.
    static std::string GetEggNameForSlot(EggContentSlot slot);
    /// Neither an egg of the bank, nor offered already.
    static bool Acceptable(const std::string& name);
    static void Select(EggContentSlot slot);
    /// The egg becomes what was selected. False when there is nothing to confirm.
    static bool Submit();
};
