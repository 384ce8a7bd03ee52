#include "data/LoadedXmlData.h"

#include "core/app/Faults.h"
#include "engine/core/Log.h"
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
