#include "save/engine/ZoSyncObject.h"

#include <atomic>
#include <charconv>
#include <cmath>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/text/Numbers.h"
#include "engine/text/SaveText.h"

struct ZoSyncObject::Content {
    struct Entry {
        std::string key;
        SyncValue value;
    };
    static constexpr size_t k_largestWalked = 16;

    /// Returns the index of a key, or the number of entries if it is missing.
    size_t Find(std::string_view key) const {
        if (places.empty()) {
            for (size_t i = 0; i < entries.size(); ++i)
                if (entries[i].key == key) return i;
            return entries.size();
        }
        size_t place = places[SlotOf(key)];
        return place ? place - 1 : entries.size();
    }
    void Add(std::string_view key, SyncValue value) {
        entries.push_back({std::string(key), std::move(value)});
        if (entries.size() <= k_largestWalked) return;
        if (entries.size() * 2 > places.size()) {
            places.assign(places.empty() ? k_largestWalked * 8 : places.size() * 4, 0);
            for (size_t i = 0; i < entries.size(); ++i) places[SlotOf(entries[i].key)] = uint32_t(i + 1);
        } else {
            places[SlotOf(key)] = uint32_t(entries.size());
        }
    }

    std::vector<Entry> entries;

private:
    /// Returns the slot where the key is, or would be.
    size_t SlotOf(std::string_view key) const {
        size_t slot = std::hash<std::string_view>()(key) & (places.size() - 1);
        while (places[slot] && entries[places[slot] - 1].key != key) slot = (slot + 1) & (places.size() - 1);
        return slot;
    }
    std::vector<uint32_t> places;  // for a large tree: a hash table of indexes, counted from 1
};

ZoSyncObject::Key::Key(Number number)
    : m_text(m_digits,
             size_t(std::to_chars(m_digits, m_digits + sizeof m_digits, number.value).ptr - m_digits)) {}

ZoSyncObject::Content& ZoSyncObject::Own() {
    if (!m_content)
        m_content = std::make_shared<Content>();
    else if (m_content.use_count() > 1)
        m_content = std::make_shared<Content>(*m_content);
    else
        std::atomic_thread_fence(std::memory_order_acquire);  // a worker may have been its last reader
    return *m_content;
}

int ZoSyncObject::GetCount() const {
    return m_content ? int(m_content->entries.size()) : 0;
}

std::vector<std::string> ZoSyncObject::GetKeys() const {
    std::vector<std::string> keys;
    if (m_content)
        for (const auto& entry : m_content->entries) keys.push_back(entry.key);
    return keys;
}

const SyncValue* ZoSyncObject::Find(const Key& key) const {
    size_t place = m_content ? m_content->Find(key.Text()) : 0;
    return place < size_t(GetCount()) ? &m_content->entries[place].value : nullptr;
}

void ZoSyncObject::SetValue(const Key& key, SyncValue value) {
    Content& content = Own();
    size_t place = content.Find(key.Text());
    if (place < content.entries.size())
        content.entries[place].value = std::move(value);
    else
        content.Add(key.Text(), std::move(value));
}

int64_t ZoSyncObject::GetLong(const Key& key) const {
    return TryParse<int64_t>(GetString(key)).value_or(0);
}
uint64_t ZoSyncObject::GetULong(const Key& key) const {
    return TryParse<uint64_t>(GetString(key)).value_or(0);
}
uint16_t ZoSyncObject::GetUShort(const Key& key) const {
    return TryParse<uint16_t>(GetString(key)).value_or(0);
}

bool ZoSyncObject::GetBool(const Key& key) const {
    const SyncValue* value = Find(key);
    if (!value || value->IsNull()) return false;
    if (const bool* stored = std::get_if<bool>(&value->m_value)) return *stored;
    value->ThrowUnfit("a stored bool");
}

ZoSyncObject ZoSyncObject::GetSyncObject(const Key& key) const {
    const SyncValue* value = Find(key);
    if (!value) return {};
    if (value->Tree()) return *value->Tree();
    LogError("ZoSyncObject tried to get an invalid nested object! key=" + std::string(key.Text()) +
             " value=" + value->Text());
    return {};
}

std::vector<ZoSyncObject> ZoSyncObject::GetUnorderedList() const {
    std::vector<ZoSyncObject> parts;
    if (!m_content) return parts;
    for (const auto& entry : m_content->entries) {
        if (entry.value.Tree())
            parts.push_back(*entry.value.Tree());
        else
            LogError("ZoSyncObject tried to get an invalid nested object!");
    }
    return parts;
}

std::vector<std::string> ZoSyncObject::GetStrings() const {
    std::vector<std::string> texts;
    if (m_content)
        for (const auto& entry : m_content->entries) texts.push_back(entry.value.Text());
    return texts;
}

void ZoSyncObject::InsertValue(SyncValue value, std::span<const int> pathToValue) {
    if (pathToValue.empty()) return;
    if (pathToValue.size() > 1) {
        ZoSyncObject part = GetSyncObject(pathToValue[0]);
        part.InsertValue(std::move(value), pathToValue.subspan(1));
        value = std::move(part);
    }
    SetValue(pathToValue[0], std::move(value));
}

void ZoSyncObject::ApplyPatch(const ZoSyncObject& patch) {
    if (patch.IsEmpty()) return Clear();
    ZoSyncObject held = patch;  // it may be a part of this tree
    for (const auto& [key, value] : held.m_content->entries) {
        if (!value.Tree() || !HasKey(key)) {
            SetValue(key, value);
            continue;
        }
        ZoSyncObject part = GetSyncObject(key);
        part.ApplyPatch(*value.Tree());
        SetValue(key, std::move(part));
    }
}

namespace {
SyncValue FromJson(const Json& json) {
    switch (json.GetKind()) {
        case Json::Kind::None: return {};
        case Json::Kind::Bool: return json.AsBool();
        case Json::Kind::Int: return json.AsInt();
        case Json::Kind::UInt: return json.AsUInt();
        case Json::Kind::Float: return json.AsFloat();
        case Json::Kind::Text: return json.AsText();
        case Json::Kind::Array: {
            SyncValue::List list;
            for (const Json& item : json.Items()) list.push_back(FromJson(item));
            return list;
        }
        case Json::Kind::Object: break;
    }
    ZoSyncObject tree;
    for (const auto& [key, value] : json.Members()) tree.SetValue(key, FromJson(value));
    return tree;
}
}  // namespace

std::optional<ZoSyncObject> ZoSyncObject::ReadFromJson(std::string_view json) {
    try {
        Json parsed = ParseSaveText(json);
        if (parsed.IsObject()) return *FromJson(parsed).Tree();
    } catch (const FormatError&) {
        // reported below
    }
    LogError("[ZoSyncObject] Failed to read from json: " + std::string(json));
    return {};
}

std::string ZoSyncObject::WriteToJson() const {
    std::string json;
    AppendTo(json);
    return json;
}

void ZoSyncObject::AppendTo(std::string& json) const {
    json += '{';
    for (int i = 0; i < GetCount(); ++i) {
        if (i) json += ',';
        AppendSaveText(json, m_content->entries[i].key);
        json += ':';
        m_content->entries[i].value.AppendTo(json);
    }
    json += '}';
}

void SyncValue::AppendTo(std::string& json) const {
    if (IsNull()) {
        json += "null";
    } else if (const bool* flag = std::get_if<bool>(&m_value)) {
        json += *flag ? "true" : "false";
    } else if (const std::string* text = std::get_if<std::string>(&m_value)) {
        AppendSaveText(json, *text);
    } else if (Tree()) {
        Tree()->AppendTo(json);
    } else if (const List* list = std::get_if<List>(&m_value)) {
        json += '[';
        for (const SyncValue& item : *list) {
            if (&item != list->data()) json += ',';
            item.AppendTo(json);
        }
        json += ']';
    } else {
        // JSON has no word for infinity: it would make the whole file unreadable.
        json += std::isfinite(ToReal()) ? Text() : "null";
    }
}

std::string SyncValue::Text() const {
    return std::visit(
        [](const auto& value) -> std::string {
            using T = std::decay_t<decltype(value)>;
            if constexpr (std::same_as<T, std::string>)
                return value;
            else if constexpr (std::is_arithmetic_v<T>)
                return ::ToText(value);
            else if constexpr (std::same_as<T, ZoSyncObject>)
                return value.WriteToJson();
            else
                return {};
        },
        m_value);
}

void SyncValue::ThrowUnfit(const char* wanted) const {
    throw FormatError("a save file contains '" + Text().substr(0, 100) + "' instead of " + wanted);
}

bool SyncValue::ToBool() const {
    if (const std::string* text = std::get_if<std::string>(&m_value)) {
        if (std::optional<bool> value = TryParse<bool>(*text)) return *value;
        ThrowUnfit("a bool");
    }
    return ToReal() != 0;
}

int64_t SyncValue::ToWhole(int64_t least, int64_t most) const {
    std::optional<int64_t> whole;
    if (IsNull()) {
        whole = 0;
    } else if (const int64_t* stored = std::get_if<int64_t>(&m_value)) {
        whole = *stored;
    } else if (const std::string* text = std::get_if<std::string>(&m_value)) {
        whole = TryParse<int64_t>(*text);
    } else if (double real = std::nearbyint(ToReal()); std::abs(real) < 0x1p63) {
        whole = int64_t(real);
    }
    if (!whole || *whole < least || *whole > most) ThrowUnfit("a whole number in its range");
    return *whole;
}

uint64_t SyncValue::ToUnsigned() const {
    if (const uint64_t* stored = std::get_if<uint64_t>(&m_value)) return *stored;
    if (const std::string* text = std::get_if<std::string>(&m_value))
        if (std::optional<uint64_t> value = TryParse<uint64_t>(*text)) return *value;
    return uint64_t(ToWhole(0, INT64_MAX));
}

double SyncValue::ToReal() const {
    return std::visit(
        [this](const auto& value) -> double {
            using T = std::decay_t<decltype(value)>;
            if constexpr (std::is_arithmetic_v<T>) {
                return double(value);
            } else if constexpr (std::same_as<T, std::monostate>) {
                return 0;
            } else if constexpr (std::same_as<T, std::string>) {
                if (std::optional<double> number = TryParse<double>(value)) return *number;
            }
            ThrowUnfit("a number");
        },
        m_value);
}
