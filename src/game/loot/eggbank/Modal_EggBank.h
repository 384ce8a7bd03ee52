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

/// An egg's place in the bank. A tap opens the egg, offers the choice, or describes what was in it.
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
    Ref<UiWidget> m_foundText;  // where the finding is announced
};

/// The eggs that the player has collected, and the price for all their contents.
class Modal_EggBank : public Component_NGUI_ModalDialog_ThreeButton {
public:
    /// Does nothing without an egg bank.
    static void Open();

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnDisable() override;
    void OnEggBankUpdated();
    void OnOpenBank();
    /// Pays, and puts a chest with all the contents on the board.
    static void CompletePurchase();
    static void Describe(Fields<Modal_EggBank>& fields);

private:
    std::vector<Ref<Component_EggBankItem>> EggList;
    std::vector<Ref<Node>> ProgressBarList;  // one mark for each egg until the mystery egg
    Ref<Node> MysteryEggFx;
    Ref<UiLabel> mysteryEggLabel, openBankCostLabel;
    Ref<UiButton> openBankButton;
};
