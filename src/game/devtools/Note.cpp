#include "devtools/Note.h"

#include "data/LoadedXmlData.h"
#include "engine/core/Text.h"
#include "engine/text/Numbers.h"

namespace {
std::string Joined(const std::vector<std::string>& words, const char* between) {
    std::string text;
    for (const std::string& word : words) text += (text.empty() ? "" : between) + word;
    return text;
}
}  // namespace

void Note::Describe(Fields<Note>& fields) {
    fields.Add<&Note::text>().Add<&Note::iconPath>().Add<&Note::isOfTemplate>().Add<&Note::tags>();
}

template <class N, class F>
void Note::ForEachAttribute(N& note, F visit) {
    visit("expanded", note.expanded);
    visit("height", note.height);
    visit("lockHeight", note.lockHeight);
    visit("managerHeight", note.managerHeight);
    visit("managerScrollPosX", note.managerScrollPos.x);
    visit("managerScrollPosY", note.managerScrollPos.y);
    visit("scrollPosX", note.scrollPos.x);
    visit("scrollPosY", note.scrollPos.y);
    visit("wordWrap", note.wordWrap);
}

std::string Note::title() const {
    return (isOfTemplate ? "Template: " : "") + GetNode()->Name();
}
int Note::instanceID() const {
    if (_instanceID == INT_MIN) _instanceID = int(GetNode()->HandleIndex());
    return _instanceID;
}

Shared<XmlDataItem> Note::GetNode(Ref<XmlDataItem> parent) const {
    auto node = Make<XmlDataItem>();
    node->Parent = parent;
    node->Name = "Note";
    node->Text = text;
    node->Attributes.Set("id", ToText(instanceID()));
    node->Attributes.Set("icon", iconPath);
    node->Attributes.Set("tags", Joined(tags, ";"));
    ForEachAttribute(*this, [&](const char* name, auto value) { node->Attributes.Set(name, ToText(value)); });
    return node;
}

void Note::SetNode(const XmlDataItem& node) {
    text = node.Text;
    if (const std::string* icon = node.Attributes.TryGetValue("icon")) iconPath = *icon;
    ForEachAttribute(*this, [&]<class T>(const char* name, T& value) {
        if (const std::string* word = node.Attributes.TryGetValue(name))
            value = TryParse<T>(*word).value_or(value);
    });
    if (const std::string* all = node.Attributes.TryGetValue("tags")) {
        tags.clear();
        if (!all->empty())
            for (std::string_view tag : Split(*all, ';')) tags.emplace_back(tag);
        tagsStr = Joined(tags, "; ");
    }
}
