#include "save/engine/ZoSyncObject.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/text/Numbers.h"
#include "engine/text/SaveText.h"

namespace {
const Json& Empty() {
    static const Json empty = Json::MakeObject();
    return empty;
}

std::string TextOf(const Json& value) {
    switch (value.GetKind()) {
        case Json::Kind::None: return {};
        case Json::Kind::Text: return value.AsText();
        case Json::Kind::Bool: return ToText(value.AsBool());
        default: return ToSaveText(value);
    }
}

template <class T>
T Whole(const Json& value) {
    return TryParse<T>(TextOf(value)).value_or(0);
}

void Patch(Json& tree, const Json& patch) {
    if (patch.Count() == 0) {
        tree = Empty();
        return;
    }
    for (const auto& [key, value] : patch.Members()) {
        if (!value.IsObject() || !tree[key].IsObject()) {
            tree.Set(key, value);
            continue;
        }
        Json part = tree[key];
        Patch(part, value);
        tree.Set(key, std::move(part));
    }
}
}  // namespace

ZoSyncObject::ZoSyncObject(Json tree) : m_tree(std::make_shared<Json>(std::move(tree))) {
    if (!m_tree->IsObject()) *m_tree = Empty();
}

const Json& ZoSyncObject::Tree() const {
    return m_tree ? *m_tree : Empty();
}

Json& ZoSyncObject::Own() {
    if (!m_tree || m_tree.use_count() > 1) m_tree = std::make_shared<Json>(Tree());
    return *m_tree;
}

std::optional<ZoSyncObject> ZoSyncObject::ReadFromJson(std::string_view text) {
    try {
        Json tree = ParseSaveText(text);
        if (tree.IsObject()) return ZoSyncObject(std::move(tree));
    } catch (const FormatError&) {
        // told below
    }
    LogError("[ZoSyncObject] Failed to read from json: " + std::string(text.substr(0, 200)));
    return std::nullopt;
}

std::string ZoSyncObject::WriteToJson() const {
    return ToSaveText(Tree());
}

std::vector<std::string> ZoSyncObject::GetKeys() const {
    std::vector<std::string> keys;
    for (const auto& member : Tree().Members()) keys.push_back(member.first);
    return keys;
}

int ZoSyncObject::GetInt(const Key& key) const {
    double value = GetFloat(key);
    const Json& stored = GetValue(key);
    if (stored.GetKind() == Json::Kind::Float) value = std::nearbyint(stored.AsFloat());
    if (stored.GetKind() == Json::Kind::Int || stored.GetKind() == Json::Kind::UInt)
        value = double(stored.AsInt());
    return int(
        std::clamp(value, double(std::numeric_limits<int>::min()), double(std::numeric_limits<int>::max())));
}

float ZoSyncObject::GetFloat(const Key& key) const {
    const Json& value = GetValue(key);
    if (value.IsText()) return TryParse<float>(value.AsText()).value_or(0);
    if (value.GetKind() == Json::Kind::Bool) return value.AsBool();
    return float(value.AsFloat());
}

int64_t ZoSyncObject::GetLong(const Key& key) const {
    return Whole<int64_t>(GetValue(key));
}
uint64_t ZoSyncObject::GetULong(const Key& key) const {
    return Whole<uint64_t>(GetValue(key));
}

bool ZoSyncObject::GetBool(const Key& key) const {
    const Json& value = GetValue(key);
    return value.IsNumber() ? value.AsFloat() != 0 : value.AsBool();
}

std::string ZoSyncObject::GetString(const Key& key) const {
    return TextOf(GetValue(key));
}

ZoSyncObject ZoSyncObject::GetSyncObject(const Key& key) const {
    const Json& value = GetValue(key);
    if (!value.IsNone() && !value.IsObject())
        LogError("ZoSyncObject tried to get an invalid nested object! key=" + key.Text());
    return ZoSyncObject(value);
}

std::vector<ZoSyncObject> ZoSyncObject::GetUnorderedList() const {
    std::vector<ZoSyncObject> parts;
    for (const auto& [key, value] : Tree().Members()) {
        if (value.IsObject())
            parts.emplace_back(value);
        else
            LogError("ZoSyncObject tried to get an invalid nested object!");
    }
    return parts;
}

void ZoSyncObject::SetValue(const Key& key, Json value) {
    Own().Set(key.Text(), std::move(value));
}

void ZoSyncObject::AddNew(const Key& key, Json value) {
    Json& tree = Own();
    if (!tree.IsObject()) tree = Empty();
    tree.Members().emplace_back(key.Text(), std::move(value));
}

void ZoSyncObject::ApplyPatch(const ZoSyncObject& patch) {
    Patch(Own(), patch.Tree());
}
