#include "ui/settings/Modal_LanguageSelector.h"

#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiScrollView.h"
#include "popups/Component_NGUI_UITransition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "sound/AudioManager.h"
#include "text/LanguageManager.h"

void LanguageSelectorItem::Describe(Fields<LanguageSelectorItem>& fields) {
    using T = LanguageSelectorItem;
    fields.Require<&T::label_languageName>().Require<&T::m_selectionHighlight>().Handler<&T::Event_Tapped>();
}

void LanguageSelectorItem::SetInfo(std::string_view languageName, std::string_view code) {
    SetText(label_languageName, languageName);
    m_code = code;
}

void LanguageSelectorItem::Event_Tapped() {
    GetComponentInParent<Modal_LanguageSelector>()->Event_LanguageSelected(this);
}

void LanguageSelectorItem::ShowSelection(bool isSelected) {
    Show(m_selectionHighlight, isSelected);
}

void Modal_LanguageSelector::Describe(Fields<Modal_LanguageSelector>& fields) {
    using T = Modal_LanguageSelector;
    fields.Require<&T::m_grid>().Handler<&T::Event_SaveAndExit>().Handler<&T::Event_CancelCloseBox>();
}

void Modal_LanguageSelector::InitFromDefinition(Shared<ModalDialogDefinition>) {
    if (GridChildren.IsEmpty()) {
        GridChildren = FillRows<LanguageSelectorItem>(m_grid, "LanguageSelectorItem",
                                                      LanguageManager::LocalizedLanguageNameToCode,
                                                      [](LanguageSelectorItem& row, const auto& language) {
                                                          row.SetInfo(language.name, language.code);
                                                      });
        m_grid->GetComponentInParent<UiScrollView>()->ResetPosition();
    }
    int current = GridChildren.FindIndex([](const Ref<LanguageSelectorItem>& row) {
        return row->LanguageCode() == LanguageManager::CurrentLangaugeCode();
    });
    Select(current < 0 ? nullptr : GridChildren[current]);
}

void Modal_LanguageSelector::Select(Ref<LanguageSelectorItem> item) {
    m_currentSelection = item;
    for (const Ref<LanguageSelectorItem>& row : GridChildren) row->ShowSelection(row == item);
}

void Modal_LanguageSelector::Event_LanguageSelected(Ref<LanguageSelectorItem> item) {
    Select(item);
    AudioManager::Play("SFX_OptionToggleOn");
}

void Modal_LanguageSelector::Event_SaveAndExit() {
    if (m_currentSelection) {
        ZoAnalyticsHelper::SendUIEvent("ModalSettings", "LanguageValueChanged");
        LanguageManager::PlayerSelectedNewLanguage(m_currentSelection->Name());
    }
    Event_CancelCloseBox();
}

void Modal_LanguageSelector::Event_CancelCloseBox() {
    GetComponent<Component_NGUI_UITransition>()->Hide();
}
