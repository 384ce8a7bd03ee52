#pragma once
#include <string>
#include <string_view>

#include "engine/core/List.h"
#include "engine/core/Shared.h"
#include "foundation/UberDictionary.h"

/// An element of an XML description. Its children are found by name, in order.
class XmlDataItem : public Object {
public:
    Ref<XmlDataItem> Parent;
    UberDictionary<std::string, List<Shared<XmlDataItem>>> DataItems{"DataItems", "XmlDataItem.cs"};
    UberDictionary<std::string, std::string> Attributes{"Attributes", "XmlDataItem.cs"};
    std::string Name, Text;

    /// None if there is no such child.
    Shared<XmlDataItem> GetFirstElementWithName(const std::string& name) const;
    std::string GetTextFromFirstElementWithName(const std::string& name) const;
    std::string Attribute(const std::string& name) const { return Attributes[name]; }
    // Both throw `FormatError` if the text isn't a whole number.
    int GetTextAsIntFromFirstElementWithName(const std::string& name) const;
    int AttributeInt32(const std::string& name) const;
};

/// Data that used to be described in XML. The package no longer contains any: every load fails, is reported
/// to the developers, and the caller uses its fallback.
class LoadedXmlData {
public:
    explicit LoadedXmlData(const std::string& resourcePath);
    const Shared<XmlDataItem>& Data() const { return mData; }
    bool HadLoadError = true;  // given; nothing in the game reads it

    /// Returns the tree of an XML text, below a root without a name. Throws `FormatError` if it isn't XML.
    static Shared<XmlDataItem> BuildLoadedXmlData(std::string_view xml);

private:
    Shared<XmlDataItem> mData = Make<XmlDataItem>();
};
