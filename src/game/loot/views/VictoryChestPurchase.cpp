#include "loot/views/VictoryChestPurchase.h"

#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "loot/Currencies.h"
#include "loot/VictoryChestManager.h"
#include "loot/views/LootInformation.h"
#include "loot/views/VictoryChestRoom.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "ui/ModalDialogPlain.h"

namespace Texts = ScriptLocalization::Script;
using Chests = VictoryChestManager;
using Item = Component_NGUI_ModalVictoryChest_PurchaseConfirmationItem;

void Item::Describe(Fields<Component_NGUI_ModalVictoryChest_PurchaseConfirmationItem>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Add<&Item::drawnObjectIcon>().Add<&Item::labelName>().Add<&Item::labelReadyIn>();
    fields.Add<&Item::labelProgress>().Add<&Item::labelGemCost>().Add<&Item::slider>();
    fields.Add<&Item::buttonBuy>().Add<&Item::buttonCollect>().Handler<&Item::ButtonPressed>();
}

void Item::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    chestIndex = definition.As<VictoryChestPurchaseDefinition>()->chestIndex;
    SetChest();
}

void Item::SetChest() {
    const VictoryChestVO& chest = Chests::At(chestIndex);
    m_isReady = chest.GetState() == VictoryChestState::Ready;
    if (Ptr<MatchObjectDefinition> kind = chest.Definition()) {
        SetText(labelName, kind->Name());
        SetText(labelGemCost, std::to_string(kind->OnTapGemCost));
        if (drawnObjectIcon) drawnObjectIcon->ShowObject(kind->PrefabName, m_isReady);
    }
    Show(buttonBuy, !m_isReady);
    Show(buttonCollect, m_isReady);
    ShowTime();
}

void Item::ShowTime() {
    const VictoryChestVO& chest = Chests::At(chestIndex);
    SetText(labelReadyIn, m_isReady                                          ? Texts::Victory_Chest_Misc_5()
                          : chest.GetState() == VictoryChestState::Unlocking ? Texts::Victory_Chest_Misc_3()
                          : Chests::IsUnlockingInProgress()                  ? Texts::Victory_Chest_Misc_2()
                                                                             : "");
    ShowChestTime(chest, slider, labelProgress);
    if (m_isReady) SetText(labelProgress, "");  // the text above already says it
}

void Item::Update() {
    VictoryChestState state = Chests::At(chestIndex).GetState();
    if (state == VictoryChestState::Empty) return;  // it was opened, and the page is closing
    state == VictoryChestState::Ready && !m_isReady ? SetChest() : ShowTime();
}

void Item::ButtonPressed() {
    const VictoryChestVO& chest = Chests::At(chestIndex);
    VictoryChestState state = chest.GetState();
    if (IsClosing() || state == VictoryChestState::Empty) return;
    LogInfo("[ORVELLE] Victory Chest Purchase Confirmation Button Pressed - State " + EnumText(state));
    m_definition->TryClosePanel();
    Component_NGUI_ModalVictoryChestRoom::CloseWindow();
    if (state == VictoryChestState::Ready) {
        AudioManager::Play("SFX_VictoryChest_TapCollect");
        Chests::CollectChest(chestIndex, false);
    } else if (!Chests::TryOpenForGems(chestIndex)) {
        Currencies::ShowNotEnoughPremiumCurrency();
    }
    if (chest.GetState() == VictoryChestState::Empty && !Game::InAHomeArea())
        Component_NGUI_ModalLevelLoot::Open();
    LogInfo("[ORVELLE] Victory Chest Purchase Confirmation Button Pressed - State After " +
            EnumText(chest.GetState()));
}
