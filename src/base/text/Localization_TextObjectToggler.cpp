#include "text/Localization_TextObjectToggler.h"

#include "core/app/Faults.h"
#include "data/RowReader.h"
#include "engine/core/Text.h"
#include "text/LanguageManager.h"
#include "text/ScriptLocalization.h"

void Localization_TextObjectToggler::Describe(Fields<Localization_TextObjectToggler>& fields) {
    fields.Add("richText", &Localization_TextObjectToggler::m_richText)
        .Add("texts", &Localization_TextObjectToggler::m_texts)
        .Add("term", &Localization_TextObjectToggler::m_locKey);
}

void Localization_TextObjectToggler::Awake() {
    if (!m_texts.empty()) return ShowLanguage();
    ReportFault(GetNode()->Path() + ": Localization_TextObjectToggler needs at least one text mesh");
    GetNode()->SetActive(false);
}

void Localization_TextObjectToggler::ShowLanguage() {
    if (m_richText) {
        bool isRich = LanguageManager::CurrentLanguageSupportsRichText();
        m_richText->GetNode()->SetActive(isRich);
        for (const Ref<TextMesh>& mesh : m_texts) mesh->GetNode()->SetActive(!isRich);
    }
    if (!m_locKey.empty()) ShowOnAll(GetText_ByLocKey(m_locKey, m_prepend, m_append, m_replace));
}

void Localization_TextObjectToggler::SetText_ByLocKey(std::string_view locKey, std::string_view prepend,
                                                      std::string_view append, std::string_view replace) {
    if (locKey.empty()) return;
    m_locKey.assign(locKey);
    m_prepend = prepend;
    m_append = append;
    m_replace = replace;
    ShowLanguage();
}

std::string Localization_TextObjectToggler::GetText_ByLocKey(std::string_view locKey,
                                                             std::string_view prepend,
                                                             std::string_view append,
                                                             std::string_view replace) {
    std::string text = std::string(prepend) + ScriptLocalization::Get(locKey) + std::string(append);
    return replace.empty() ? text : Replaced(text, "{#}", replace);
}

void Localization_TextObjectToggler::SetText(std::string_view text, std::string_view prepend,
                                             std::string_view append) {
    m_locKey.clear();
    ShowOnAll(std::string(prepend) + std::string(text) + std::string(append));
}

Ref<Node> Localization_TextObjectToggler::GetActiveTextGameObject() const {
    return IsRichTextActive()        ? m_richText->GetNode()
           : IsPlainTextMeshActive() ? m_texts[0]->GetNode()
                                     : nullptr;
}

void Localization_TextObjectToggler::ShowOnAll(std::string_view text) {
    if (m_richText) m_richText->SetText(text);
    for (const Ref<TextMesh>& mesh : m_texts) mesh->SetText(text);
}
