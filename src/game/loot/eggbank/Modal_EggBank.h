#pragma once
#include "engine/core/Component.h"
#include "loot/eggbank/ZoEggBankManager.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_NGUI_DrawnObjectIcon;
class Ticket;
class UiButton;
class UiLabel;
class UiSprite;
class UiWidget;

/// A place of the bank. A tap opens the egg, lets the player choose, or tells about what was in it.
class Component_EggBankItem : public Component {
public:
    void SetData(Ref<ZoEggBankItemDefinition> egg);  // or none
    void OnClick();
    static void Describe(Fields<Component_EggBankItem>& fields);

private:
    void ShowChange(const std::string& name);

    Ref<ZoEggBankItemDefinition> _data;
    std::string _iconName;
    Ref<Ticket> m_ticket;
    Ref<UiSprite> ItemIcon;
    Ref<UiLabel> TapLabel, m_name, m_about, m_rarity;
    Ref<UiWidget> m_foundText;  // where it says what was found
};

/// The eggs that the player has gathered, and the price for all that is in them.
class Modal_EggBank : public Component_NGUI_ModalDialog_ThreeButton {
public:
    /// Nothing happens while there is no egg bank.
    static void Open();

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnDisable() override;
    void OnEggBankUpdated();
    void OnOpenBank();
    /// Pays, and puts a chest with everything onto the board.
    static void CompletePurchase();
    static void Describe(Fields<Modal_EggBank>& fields);

private:
    std::vector<Ref<Component_EggBankItem>> EggList;
    std::vector<Ref<Node>> ProgressBarList;  // a mark for each egg on the way to the mystery egg
    Ref<Node> MysteryEggFx;
    Ref<UiLabel> mysteryEggLabel, openBankCostLabel;
    Ref<UiButton> openBankButton;
};
