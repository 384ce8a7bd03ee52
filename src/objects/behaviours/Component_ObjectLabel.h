#pragma once
#include <string>

#include "engine/core/Component.h"

class DrawnObject;
class TextMesh;

/// A text over an object.
class Component_ObjectLabel : public Component {
public:
    static Ref<Component_ObjectLabel> Create(Ref<DrawnObject> object, std::string_view text);
    void SetLabel(std::string_view text);
    const std::string& Text() const { return m_text; }
    void Remove();

private:
    std::string m_text;
    Ref<Node> m_textObject;
};
