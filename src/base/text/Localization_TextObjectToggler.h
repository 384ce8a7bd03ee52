#pragma once
#include "data/TableNames.h"
#include "engine/drawing/TextMesh.h"
#include "text/IFollowsLanguage.h"

/// Shows one text on all its text meshes: a term with other texts around it, which follows the language, or a
/// plain text. In languages that support rich texts, a separate mesh replaces them.
class Localization_TextObjectToggler : public Component, public IFollowsLanguage {
public:
    /// "{#}" in the translation marks the place of the replacement. Without a term nothing changes.
    void SetText_ByLocKey(std::string_view locKey, std::string_view unlocalizedPrepend = {},
                          std::string_view unlocalizedAppend = {}, std::string_view unlocalizedReplace = {});
    static std::string GetText_ByLocKey(std::string_view locKey, std::string_view unlocalizedPrepend = {},
                                        std::string_view unlocalizedAppend = {},
                                        std::string_view unlocalizedReplace = {});
    void SetText(std::string_view text, std::string_view unlocalizedPrepend = {},
                 std::string_view unlocalizedAppend = {});
    std::string GetText() const { return m_texts.empty() ? "" : m_texts[0]->Text(); }
    bool IsRichTextActive() const { return m_richText && m_richText->GetNode()->IsActiveInTree(); }
    bool IsPlainTextMeshActive() const { return !m_texts.empty() && m_texts[0]->GetNode()->IsActiveInTree(); }
    /// None while the text is hidden.
    Ref<Node> GetActiveTextGameObject() const;

    void Awake() override;
    void ShowLanguage() override;
    static void Describe(Fields<Localization_TextObjectToggler>& fields);

private:
    void ShowOnAll(std::string_view text);

    Ref<TextMesh> m_richText;
    std::vector<Ref<TextMesh>> m_texts;
    TermName m_locKey;
    std::string m_prepend, m_append, m_replace;
};
