#include "commerce/premium/NoPurchaseMode.h"

#include "commerce/gold/GoldShop.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "foundation/GlobalHelpers.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/Track.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "sound/AudioManager.h"
#include "text/Terms.h"

namespace Texts = ScriptLocalization::Script;

namespace {
void Switch(bool isOn) {
    GameSettings::S().NoPurchaseModeOn = isOn;
    ZoAnalyticsHelper::SendNoPurchaseModeEvent(isOn);
    Track::Tell("SettingChanged", "Child Mode", isOn);
    Component_NGUI_PremiumPurchaseButton::UpdateStatusForCurrentNoPurchaseMode();
    auto note = isOn ? ModalGeneric1ButtonDefinition::Create(Texts::Dialog_EnableNoPurchaseMode_Title(),
                                                             Texts::Dialog_EnableNoPurchaseMode_Body())
                     : ModalGeneric1ButtonDefinition::Create(Texts::Dialog_DisableNoPurchaseMode_Title(),
                                                             Texts::Dialog_DisableNoPurchaseMode_Body());
    PopupManager::Show(note, PopupAdditionMode::REPLACE);
    AudioManager::Play(isOn ? "SFX_OptionToggleOff" : "SFX_OptionToggleOn");
    ZoSaveLoad::SaveEssentials();
}
}  // namespace

void Modal_NoPurchaseModeEntry::Describe(Fields<Modal_NoPurchaseModeEntry>& fields) {
    using T = Modal_NoPurchaseModeEntry;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::m_currentSettingLabel>()
        .Require<&T::m_toggleButtonText>()
        .Handler<&T::TogglePressed>();
}

void Modal_NoPurchaseModeEntry::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    bool isOn = GameSettings::S().NoPurchaseModeOn;
    SetText(m_currentSettingLabel, Format(Texts::NoPurchaseMode_CurrentSetting(),
                                          "- " + (isOn ? Texts::On() : Texts::Off()) + " -"));
    SetText(m_toggleButtonText, isOn ? Texts::Button_Disable() : Texts::Button_Enable());
}
void Modal_NoPurchaseModeEntry::TogglePressed() {
    if (IsClosing()) return;
    PopupManager::Show("ModalChildModeToggle", PopupAdditionMode::REPLACE);
}

void Modal_NoPurchaseModeToggle::Describe(Fields<Modal_NoPurchaseModeToggle>& fields) {
    using T = Modal_NoPurchaseModeToggle;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::m_headerLabel>()
        .Require<&T::m_bodyLabel>()
        .Require<&T::m_codeLabel>()
        .Require<&T::m_input>()
        .Handler<&T::TryEnterValidCode>();
}

void Modal_NoPurchaseModeToggle::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    bool canBuy = Game::CanMakePurchase();
    SetText(m_headerLabel, canBuy ? Texts::NoPurchaseMode_Enable() : Texts::NoPurchaseMode_Disable());
    SetText(m_bodyLabel, canBuy ? Texts::Dialog_NoPurchaseMode_Directions_Enable()
                                : Texts::Dialog_NoPurchaseMode_Directions_Disable());
    m_input->SetValue("");
    MakeCode();
}

void Modal_NoPurchaseModeToggle::MakeCode() {
    m_code.clear();
    std::string words;
    for (int i = 0; i < 4; ++i) {
        std::string digit = std::to_string(GlobalHelpers::RandomInt(0, 9));
        m_code += digit;
        words += (words.empty() ? "" : " ") + Localization::Get("Script/Number_" + digit);
    }
    SetText(m_codeLabel, words);
}

void Modal_NoPurchaseModeToggle::TryEnterValidCode() {
    if (IsClosing()) return;  // otherwise the same code would switch it back
    std::string typed = m_input->Value();
    std::erase(typed, ' ');
    if (typed == m_code) return Switch(Game::CanMakePurchase());
    MakeCode();
    m_input->SetValue("");
    SetText(m_bodyLabel, Texts::NoPurchaseMode_IncorrectCode());
}
