#pragma once
#include <string>

#include "engine/core/Component.h"
#include "objects/merge/ISavedPart.h"
#include "text/IFollowsLanguage.h"

/// A text over an object: a term, which follows the language, or a plain text.
class Component_ObjectLabel : public Component, public ISavedPart, public IFollowsLanguage {
public:
    static Ref<Component_ObjectLabel> Create(Ref<DrawnObject> object, std::string_view text);
    void SetLabel(std::string_view text);
    /// As the player reads it.
    std::string Text() const;
    void ShowLanguage() override;
    void SetVisible(bool isVisible);
    void Remove();

    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject& record) override;

private:
    std::string m_text;
    Ref<Node> m_textObject;
};

/// On a child of an object: an extra that is only shown now and then.
class Component_ObjectContainer : public Component {
public:
    void Awake() override;
    void SetActive(bool isActive);
    static void Describe(Fields<Component_ObjectContainer>& fields);

private:
    Ref<Node> m_object;
};
