#pragma once
#include <string>

#include "engine/core/Shared.h"

class ModalDialogDefinition;
class ZoEventDefinition;

/// The one thing that a live event sells for money: several things together.
struct ZoTimedEventOfferManager {
    static constexpr const char* k_shown = "EVENT_OFFER_SHOWN_FOR_";  // and the event's name
    /// Whether its popup has shown itself already.
    static bool GetCurrentOfferShown(const std::string& eventName);
    static void SetCurrentOfferShown(const std::string& eventName, bool shown);
    static void ClearDB(const std::string& eventName);
    /// Once enough land of the event's level lives; else none.
    static Shared<ModalDialogDefinition> Due();

    /// Under which a bought offer is remembered.
    static std::string GetUniqueEventIdForTimedOffer(const ZoEventDefinition& event);
    static bool IsBought(const ZoEventDefinition& event);
    /// Hands it out: onto the board where that is open, else the things wait there. False when there is
    /// nothing in it.
    static bool OnPurchaseEventOffer(const ZoEventDefinition& event);
};
