#pragma once
#include <string>

#include "engine/core/Shared.h"

class ModalDialogDefinition;
class ZoEventDefinition;

/// The one thing that a live event sells for money: a bundle of things.
struct ZoTimedEventOfferManager {
    static constexpr const char* k_shown = "EVENT_OFFER_SHOWN_FOR_";  // followed by the event's name
    /// Whether its popup has already been shown.
    static bool GetCurrentOfferShown(const std::string& eventName);
    static void SetCurrentOfferShown(const std::string& eventName, bool shown);
    static void ClearDB(const std::string& eventName);
    /// None until enough of the event level's land is alive.
    static Shared<ModalDialogDefinition> Due();

    /// The key under which a bought offer is stored.
    static std::string GetUniqueEventIdForTimedOffer(const ZoEventDefinition& event);
    static bool IsBought(const ZoEventDefinition& event);
    /// Delivers it to the board if that is open; otherwise the things wait there. False if it is empty.
    static bool OnPurchaseEventOffer(const ZoEventDefinition& event);
};
