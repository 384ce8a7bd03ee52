#pragma once
#include "loot/eggbank/ZoEggBankItemDropManager.h"
#include "loot/eggbank/ZoEggBankManager.h"

/// A decision egg offers three things, and the player takes one. They stay the same until
/// the choice is confirmed or the game is closed.
struct ZoDecisionEggManager {
    struct Statics {
        Ref<ZoEggBankItemDefinition> ProcessedEgg;
        EggContentSlot SelectedSlot = EggContentSlot::None;
        Map<EggContentSlot, std::string> _eggContentCache;
        Event<> Updated;  // another one was selected
    };
    static Statics& S() { return Static<Statics>(); }

    /// What the slot offers, drawn on first use.
    static std::string GetEgg(EggContentSlot slot);
    /// Draws again; empty if there is nothing to draw. Also used for closed eggs, which ignore purchases.
    static std::string GetEggNameForSlot(EggContentSlot slot);
    /// Neither one of the bank's eggs, nor already on offer.
    static bool Acceptable(const std::string& name);
    static void Select(EggContentSlot slot);
    /// Turns the egg into the selected thing. False if there is nothing to confirm.
    static bool Submit();
};
