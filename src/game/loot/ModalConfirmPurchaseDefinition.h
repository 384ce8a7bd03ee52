#pragma once
#include "data/CurrencyID.h"
#include "engine/core/Ptr.h"
#include "engine/core/Task.h"
#include "popups/ModalGenericDefinition.h"

class MatchObjectDefinition;

/// Asks whether an amount of a currency may be spent.
class ModalConfirmPurchaseDefinition : public ModalGeneric1ButtonDefinition {
public:
    ModalConfirmPurchaseDefinition(std::string header, std::string body, CurrencyID currency, int cost,
                                   std::string_view prefabName = "ModalDialogConfirmPurchase")
        : ModalGeneric1ButtonDefinition(std::move(header), std::move(body), prefabName),
          CurrencyType(currency),
          Cost(cost) {}

    CurrencyID CurrencyType;
    int Cost;
    int FullPrice = 0;        // shown struck through before a lower price
    bool WasTooDear = false;  // the player agreed, but no longer had enough
};

/// The same for a price in money. Given; nothing in the game uses it. For the store's products,
/// `BoughtGemsPopupDefinition` asks.
class ModalConfirmStarterPackDefinition : public ModalGeneric1ButtonDefinition {
public:
    ModalConfirmStarterPackDefinition(std::string header, std::string body, std::string localizedCost)
        : ModalGeneric1ButtonDefinition(std::move(header), std::move(body),
                                        "ModalDialogConfirmStarterPackPurchase") {
        ConfirmButtonLabel = std::move(localizedCost);
        ConfirmButtonStyle = ButtonStyle::OrangeButton;
    }
};

/// What to show for such a question, with its callbacks set. While purchases are off, questions about money
/// or gems are replaced by a dialog that says so, and nothing is bought. Questions that also bring news are
/// shown as they are, with a price that says that gems are locked.
struct PurchasePresets {
    static Shared<ModalDialogDefinition> PurchasesAreOff();
    static Shared<ModalDialogDefinition> PurchaseConfirmation(
        Shared<ModalConfirmPurchaseDefinition> question);
    static Shared<ModalDialogDefinition> StarterPackPurchaseConfirmation(
        Shared<ModalConfirmStarterPackDefinition> question);

    enum class Answer { Yes, No, TooDear };
    /// Whether the player wants the thing for that many gems. Players without enough are told so.
    static Task<Answer> AskForGems(Ptr<const MatchObjectDefinition> kind, int cost);
    /// The same for something that isn't an object, with its own text.
    static Task<Answer> AskForGems(std::string body, int cost, std::string picture = "");
};
