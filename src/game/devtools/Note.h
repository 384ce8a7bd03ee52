#pragma once
#include <climits>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Shared.h"

class XmlDataItem;

/// What an editor's user has written to a node of a scene or template. The game only keeps it.
class Note : public Component {
public:
    std::string text, iconPath;
    bool isOfTemplate = false, expanded = true, lockHeight = false, wordWrap = false;
    float height = 45, managerHeight = 45, maxHeight = 800;
    Vector2 managerScrollPos, scrollPos;
    std::vector<std::string> tags;
    std::string tagsStr;  // as they are shown

    std::string title() const;
    int instanceID() const;

    using Component::GetNode;
    /// As an element below another one.
    Shared<XmlDataItem> GetNode(Ref<XmlDataItem> parent) const;
    /// What the element lacks, or has in a form that can't be read, stays as it is.
    void SetNode(const XmlDataItem& node);
    static void Describe(Fields<Note>& fields);

private:
    template <class N, class F>
    static void ForEachAttribute(N& note, F visit);

    mutable int _instanceID = INT_MIN;  // not asked for yet
};
