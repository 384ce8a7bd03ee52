#pragma once
#include <climits>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Shared.h"

class XmlDataItem;

/// A comment on a node of a scene or template, written in an editor. The game only stores it.
class Note : public Component {
public:
    std::string text, iconPath;
    bool isOfTemplate = false, expanded = true, lockHeight = false, wordWrap = false;
    float height = 45, managerHeight = 45, maxHeight = 800;
    Vector2 managerScrollPos, scrollPos;
    std::vector<std::string> tags;
    std::string tagsStr;  // as displayed

    std::string title() const;
    int instanceID() const;

    using Component::GetNode;
    /// Creates an element below another one.
    Shared<XmlDataItem> GetNode(Ref<XmlDataItem> parent) const;
    /// Values that are missing from the element, or unreadable, stay as they are.
    void SetNode(const XmlDataItem& node);
    static void Describe(Fields<Note>& fields);

private:
    template <class N, class F>
    static void ForEachAttribute(N& note, F visit);

    mutable int _instanceID = INT_MIN;  // not requested yet
};
