#pragma once
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiLabel.h"
#include "popups/ModalDialogDefinition.h"

class Component_NGUI_UITransition;
class Modal_LanguageSelector;

/// A language in the list.
class LanguageSelectorItem : public Component {
public:
    void SetInfo(std::string_view languageName, std::string_view code);
    void Event_Tapped();
    void ShowSelection(bool isSelected);
    std::string Name() const { return label_languageName->Text(); }
    const std::string& LanguageCode() const { return m_code; }

    static void Describe(Fields<LanguageSelectorItem>& fields);

private:
    Ref<UiLabel> label_languageName;
    Ref<Node> m_selectionHighlight;
    std::string m_code;
};

/// The popup for choosing a language. Nothing changes until it is saved.
class Modal_LanguageSelector : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Event_LanguageSelected(Ref<LanguageSelectorItem> item);
    void Event_SaveAndExit();
    void Event_CancelCloseBox();

    static void Describe(Fields<Modal_LanguageSelector>& fields);

private:
    void Select(Ref<LanguageSelectorItem> item);

    Ref<UiGrid> m_grid;
    List<Ref<LanguageSelectorItem>> GridChildren;
    Ref<LanguageSelectorItem> m_currentSelection;
};
