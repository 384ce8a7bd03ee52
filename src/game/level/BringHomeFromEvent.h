#pragma once
#include "engine/core/List.h"
#include "engine/core/MathTypes.h"
#include "loot/LootAdsDefinition.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class MatchObjectDefinition;
class UiGrid;
class UiLabel;
class UiSprite;
enum class CurrencyID : int;

/// Asks for one of the prices of a thing on the board, and then sends its loot to the camp.
class BringHomeFromEventDefinition : public ModalDialogDefinition {
public:
    enum class PanelType { BringHome, OpenItem };

    /// Without loot, the caller is told of the payment, and that is all.
    BringHomeFromEventDefinition(Ptr<MatchObjectDefinition> kind, Ptr<LootAdsDefinition> loot, Vector2 place,
                                 PanelType panel, Callback<void()> onPaid);
    /// "CustomCall_BringHomeFromEvent".
    static void RegisterCall();

    const Ptr<MatchObjectDefinition> objectDefinition;
    const PanelType type;
    Callback<int()> timesLeft;  // asked after paying: how often the thing can still give something
    Callback<bool()> isOfUse;   // checked before paying, as the thing may be gone

    // Works once: a second tap while the view closes does nothing.
    void Pay(CurrencyID currency, int price);
    void WatchVideo();

private:
    using Drawn = LootAdsDefinition::Drawn;
    Drawn Draw() const;
    void BringHome(const Drawn& loot);
    /// Says what now waits in the camp, and how much more the thing gives.
    void TellOf(const Map<std::string, int>& loot) const;

    const Ptr<LootAdsDefinition> adsLoot;
    const Vector2 drawnPostion;
    const Callback<void()> bringHomeCallback;
    bool m_isPaid = false;
};

/// Has a button for each price.
class Component_NGUI_BringHomeFromLevel : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_NGUI_BringHomeFromLevel>& fields);

private:
    void PayCoins();
    void PayStone();
    void WatchVideo();
    void PayGems();

    Ref<UiGrid> grid;
    Ref<UiSprite> m_thing;
    List<Ref<Node>> labels;                                // the title of each type
    Ref<Node> Currency1, Currency2, Currency3, Currency4;  // coins, stone, a film, gems
    List<Ref<UiLabel>> m_prices;                           // of coins, stone and gems
    Shared<BringHomeFromEventDefinition> m_offer;
};
