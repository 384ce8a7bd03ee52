#pragma once
#include "engine/core/Task.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class CurrencyAmounts;
class UiLabel;

/// Collects the gifts of all month cards when it opens, and shows the cards' state.
class Component_NGUI_MonthCardTips : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    static void Describe(Fields<Component_NGUI_MonthCardTips>& fields);

private:
    struct Card {
        Ref<Node> node;
        Ref<UiLabel> Title, Collected, Missed, Left;
        static void Describe(Fields<Card>& fields);
    };
    Task<> Collect();
    void ShowCards();

    std::vector<Card> MonthCardInfos;  // in the order of `MonthCardMgr::mcIds`
    Ref<CurrencyAmounts> m_amounts;
    Ref<UiLabel> DaysLeft;
    Ref<Node> SeeYouTommorw, AlreadyCollected;
    bool m_hasDaysLeft = false;
};
