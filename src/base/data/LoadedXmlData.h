#pragma once
#include <string>
#include <string_view>

#include "engine/core/List.h"
#include "engine/core/Shared.h"
#include "foundation/UberDictionary.h"

/// An element of a description in XML. Its children stand by their name, in their order.
class XmlDataItem : public Object {
public:
    Ref<XmlDataItem> Parent;
    UberDictionary<std::string, List<Shared<XmlDataItem>>> DataItems{"DataItems", "XmlDataItem.cs"};
    UberDictionary<std::string, std::string> Attributes{"Attributes", "XmlDataItem.cs"};
    std::string Name, Text;

    /// None when there is no such child.
    Shared<XmlDataItem> GetFirstElementWithName(const std::string& name) const;
    std::string GetTextFromFirstElementWithName(const std::string& name) const;
    std::string Attribute(const std::string& name) const { return Attributes[name]; }
    // Both throw `FormatError` for a text that is no whole number.
    int GetTextAsIntFromFirstElementWithName(const std::string& name) const;
    int AttributeInt32(const std::string& name) const;
};

/// What was once described in XML. The package holds none of it any more: every load fails, reported to the
/// developers, and who asks goes the way that he has for that.
class LoadedXmlData {
public:
    explicit LoadedXmlData(const std::string& resourcePath);
    const Shared<XmlDataItem>& Data() const { return mData; }
    bool HadLoadError = true;  // given; nothing in the game reads it

    /// The tree of a text in XML, below a root without a name. Throws `FormatError` where the text is none.
    static Shared<XmlDataItem> BuildLoadedXmlData(std::string_view xml);

private:
    Shared<XmlDataItem> mData = Make<XmlDataItem>();
};
