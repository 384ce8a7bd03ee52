#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Json.h"

/// Fills a value from JSON by its field list. Missing members keep their value. So do members of the wrong
/// kind, which are listed as problems.
class JsonReader {
public:
    bool anyCase = false;  // member names match regardless of case and underscores; numbers may be texts
    bool reportUnknown = false;
    std::vector<std::string> problems;  // "children[2].size: expected a number"

    virtual ~JsonReader() = default;
    void Read(const Json& json, const TypeInfo& type, void* value);
    /// Reads only the members that the JSON object has, and returns which fields those are.
    std::vector<const FieldInfo*> ReadFields(const Json& json, const FieldList& fields, void* record);
    void Problem(std::string_view what);

protected:
    /// References and bindings have no JSON form of their own: whatever builds a tree of nodes resolves them.
    virtual void ReadReference(const Json& json, const TypeInfo& type, void* value);

    /// One step of the path from the outermost value to the one being read: a member or an item.
    struct Step {
        std::string name;
        int index = 0;
    };
    std::vector<Step> m_steps;
};

/// Members in the order of the fields, none as null, enums as numbers.
Json ToJson(const TypeInfo& type, const void* value);
template <class T>
Json ToJson(const T& value) {
    return ToJson(TypeOf<T>(), &value);
}

/// The record in a JSON text; none when the text isn't valid JSON or a member has the wrong kind.
bool ReadJsonText(std::string_view text, const TypeInfo& type, void* value, bool anyCase);
template <class T>
std::optional<T> FromJsonText(std::string_view text, bool anyCase = false) {
    T value{};
    return ReadJsonText(text, TypeOf<T>(), &value, anyCase) ? std::optional<T>(std::move(value))
                                                            : std::nullopt;
}
