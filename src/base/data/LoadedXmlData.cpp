#include "data/LoadedXmlData.h"

#include <algorithm>

#include "core/app/Faults.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/text/Codecs.h"
#include "engine/text/Numbers.h"

Shared<XmlDataItem> XmlDataItem::GetFirstElementWithName(const std::string& name) const {
    const List<Shared<XmlDataItem>>* items = DataItems.TryGetValue(name);
    return items && !items->IsEmpty() ? items->First() : nullptr;
}

std::string XmlDataItem::GetTextFromFirstElementWithName(const std::string& name) const {
    Shared<XmlDataItem> item = GetFirstElementWithName(name);
    return item ? item->Text : "";
}

int XmlDataItem::GetTextAsIntFromFirstElementWithName(const std::string& name) const {
    return Parse<int>(GetTextFromFirstElementWithName(name));
}
int XmlDataItem::AttributeInt32(const std::string& name) const {
    return Parse<int>(Attribute(name));
}

LoadedXmlData::LoadedXmlData(const std::string& resourcePath) {
    std::string text = "Could not find resource with name: " + resourcePath;
    ReportFault(text);
    LogError(text);
}

namespace {
bool TakeMark(std::string_view& xml, std::string_view mark) {
    if (!xml.starts_with(mark)) return false;
    xml.remove_prefix(mark.size());
    return true;
}
/// Returns the text before the mark, and removes both.
std::string_view TakeUntil(std::string_view& xml, std::string_view mark) {
    size_t end = xml.find(mark);
    if (end == xml.npos) throw FormatError("the XML lacks a " + std::string(mark));
    std::string_view taken = xml.substr(0, end);
    xml.remove_prefix(end + mark.size());
    return taken;
}
void SkipBlanks(std::string_view& xml) {
    xml.remove_prefix(std::min(xml.find_first_not_of(" \t\r\n"), xml.size()));
}
/// The name of an element or attribute.
std::string TakeName(std::string_view& xml) {
    std::string name(xml.substr(0, xml.find_first_of(" \t\r\n=/>")));
    if (name.empty()) throw FormatError("a name is missing in the XML");
    xml.remove_prefix(name.size());
    SkipBlanks(xml);
    return name;
}

/// Starts after the "<". Returns the element if its content follows: an empty one has none.
Ref<XmlDataItem> TakeElement(std::string_view& xml, Ref<XmlDataItem> parent) {
    auto element = Make<XmlDataItem>();
    element->Parent = parent;
    element->Name = TakeName(xml);
    while (!xml.empty() && xml[0] != '>' && xml[0] != '/') {
        std::string name = TakeName(xml);
        bool isSet = TakeMark(xml, "=");
        SkipBlanks(xml);
        const char* quote = xml.starts_with('"') ? "\"" : "'";
        if (!isSet || !TakeMark(xml, quote)) throw FormatError("the XML attribute " + name + " has no value");
        element->Attributes.Add(name, UnescapeMarkup(TakeUntil(xml, quote)));
        SkipBlanks(xml);
    }
    auto* siblings = parent->DataItems.TryGetValue(element->Name);
    if (!siblings) siblings = &parent->DataItems.Set(element->Name, {});
    siblings->Add(element);
    bool isEmpty = !TakeUntil(xml, ">").empty();
    return isEmpty ? parent : Ref<XmlDataItem>(element);
}
}  // namespace

Shared<XmlDataItem> LoadedXmlData::BuildLoadedXmlData(std::string_view xml) {
    auto root = Make<XmlDataItem>();
    Ref<XmlDataItem> current = root;
    while (!xml.empty()) {
        std::string_view text = xml.substr(0, xml.find('<'));
        xml.remove_prefix(text.size());
        if (!Trimmed(text).empty()) current->Text = UnescapeMarkup(text);
        if (TakeMark(xml, "<!--")) {
            TakeUntil(xml, "-->");
        } else if (TakeMark(xml, "<![CDATA[")) {
            current->Text = TakeUntil(xml, "]]>");
        } else if (TakeMark(xml, "<?") || TakeMark(xml, "<!")) {  // declarations about the document
            TakeUntil(xml, ">");
        } else if (TakeMark(xml, "</")) {
            std::string name(Trimmed(TakeUntil(xml, ">")));
            if (name != current->Name || !current->Parent)
                throw FormatError("the XML element " + name + " ends inside of " + current->Name);
            current = current->Parent;
        } else if (TakeMark(xml, "<")) {
            current = TakeElement(xml, current);
        }
    }
    if (current->Parent) throw FormatError("the XML ends inside of " + current->Name);
    return root;
}
