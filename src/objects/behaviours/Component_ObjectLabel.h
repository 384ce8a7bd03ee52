#pragma once
#include <string>

#include "engine/core/Component.h"
#include "objects/merge/ISavedPart.h"

/// A text over an object.
class Component_ObjectLabel : public Component, public ISavedPart {
public:
    static Ref<Component_ObjectLabel> Create(Ref<DrawnObject> object, std::string_view text);
    void SetLabel(std::string_view text);
    const std::string& Text() const { return m_text; }
    void SetVisible(bool isVisible);
    void Remove();

    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject& record) override;
    bool KeepsOldParts() const override { return true; }

private:
    std::string m_text;
    Ref<Node> m_textObject;
};

/// On a child of an object: one more thing that belongs to it and is shown now and then.
class Component_ObjectContainer : public Component {
public:
    void Awake() override;
    void SetActive(bool isActive);
    static void Describe(Fields<Component_ObjectContainer>& fields);

private:
    Ref<Node> m_object;
};
