#include "engine/core/JsonCodec.h"

#include <cstring>

#include "engine/core/Errors.h"

namespace {
bool SameName(std::string_view a, std::string_view b, bool anyCase) {
    if (!anyCase) return a == b;
    auto next = [](std::string_view& text) -> int {
        while (text.starts_with('_')) text.remove_prefix(1);
        if (text.empty()) return -1;
        char c = text.front();
        text.remove_prefix(1);
        return c >= 'A' && c <= 'Z' ? c + 32 : c;
    };
    while (true) {
        int x = next(a), y = next(b);
        if (x != y) return false;
        if (x < 0) return true;
    }
}

template <class T>
void Store(void* value, T number) {
    std::memcpy(value, &number, sizeof number);
}

void StoreWhole(void* value, uint32_t size, uint64_t bits) {  // little-endian
    std::memcpy(value, &bits, size);
}

bool FitsSigned(long long number, uint32_t size) {
    return size == 8 || (number >= -(1ll << (size * 8 - 1)) && number < 1ll << (size * 8 - 1));
}

long long LoadSigned(const void* value, uint32_t size) {
    uint64_t bits = 0;
    std::memcpy(&bits, value, size);
    int unused = 64 - int(size) * 8;
    return (long long)(bits << unused) >> unused;
}

uint64_t LoadUnsigned(const void* value, uint32_t size) {
    uint64_t bits = 0;
    std::memcpy(&bits, value, size);
    return bits;
}

Json NumberFromText(const std::string& text) {
    try {
        Json json = Json::Parse(text);
        return json.IsNumber() || json.GetKind() == Json::Kind::Bool ? json : Json();
    } catch (const FormatError&) {
        return {};
    }
}
}  // namespace

void JsonReader::Problem(std::string_view what) {
    std::string path;
    for (const Step& step : m_steps) {
        if (step.name.empty())
            path += "[" + std::to_string(step.index) + "]";
        else
            path += (path.empty() ? "" : ".") + step.name;
    }
    problems.push_back(path.empty() ? std::string(what) : path + ": " + std::string(what));
}

void JsonReader::ReadReference(const Json&, const TypeInfo&, void*) {
    Problem("a reference can't be read here");
}

void JsonReader::Read(const Json& given, const TypeInfo& type, void* value) {
    if (given.IsNone() && type.kind != TypeKind::Optional && type.kind != TypeKind::Custom) return;
    bool wantsNumber = type.kind == TypeKind::Int || type.kind == TypeKind::UInt ||
                       type.kind == TypeKind::Float || type.kind == TypeKind::Bool;
    Json converted;
    if (anyCase && wantsNumber && given.IsText()) converted = NumberFromText(given.AsText());
    const Json& json = converted.IsNone() ? given : converted;

    switch (type.kind) {
        case TypeKind::Bool:
            if (json.GetKind() != Json::Kind::Bool && !(anyCase && json.IsNumber()))
                return Problem("expected true or false");
            Store(value, json.AsBool());
            break;
        case TypeKind::Int:
            if (!json.IsNumber()) return Problem("expected a number");
            if (!FitsSigned(json.AsInt(), type.size)) return Problem("the number is out of range");
            StoreWhole(value, type.size, uint64_t(json.AsInt()));
            break;
        case TypeKind::UInt:
            if (!json.IsNumber()) return Problem("expected a number");
            if (json.AsFloat() < 0 || (type.size < 8 && json.AsUInt() >> (type.size * 8)))
                return Problem("the number is out of range");
            StoreWhole(value, type.size, json.AsUInt());
            break;
        case TypeKind::Float:
            if (!json.IsNumber()) return Problem("expected a number");
            type.size == 8 ? Store(value, json.AsFloat()) : Store(value, float(json.AsFloat()));
            break;
        case TypeKind::Text:
            if (!json.IsText()) return Problem("expected a text");
            *static_cast<std::string*>(value) = json.AsText();
            break;
        case TypeKind::Enum: {
            std::optional<long long> number;
            if (json.IsNumber())
                number = json.AsInt();
            else if (json.IsText())
                number = type.enumInfo->Parse(json.AsText());
            if (!number || !FitsSigned(*number, type.size)) return Problem("no such value: " + json.Text());
            Store(value, int(*number));
            break;
        }
        case TypeKind::Record:
            if (!json.IsObject()) return Problem("expected an object");
            ReadFields(json, type.fields(), value);
            break;
        case TypeKind::List:
            if (!json.IsArray()) return Problem("expected an array");
            type.clear(value);
            type.resize(value, json.Count());
            for (int i = 0; i < json.Count(); ++i) {
                m_steps.push_back({{}, i});
                Read(json[i], type.element(), type.at(value, i));
                m_steps.pop_back();
            }
            break;
        case TypeKind::Map:
            if (!json.IsObject()) return Problem("expected an object");
            type.clear(value);
            for (const auto& [name, member] : json.Members()) {
                m_steps.push_back({name});
                const TypeInfo& keyType = type.key();
                if (keyType.kind == TypeKind::Text) {
                    Read(member, type.element(), type.emplace(value, &name));
                } else {
                    Json number = keyType.kind == TypeKind::Enum ? Json(name) : NumberFromText(name);
                    alignas(8) char key[8] = {};
                    size_t before = problems.size();
                    Read(number.IsNone() ? Json(name) : number, keyType, key);
                    if (problems.size() == before) Read(member, type.element(), type.emplace(value, key));
                }
                m_steps.pop_back();
            }
            break;
        case TypeKind::Optional:
            if (json.IsNone())
                type.clear(value);
            else
                Read(json, type.element(), type.emplace(value, nullptr));
            break;
        case TypeKind::Node:
        case TypeKind::Component:
        case TypeKind::Bindings: ReadReference(json, type, value); break;
        case TypeKind::Custom: {
            std::string problem = type.fromJson(json, value);
            if (!problem.empty()) Problem(problem);
            break;
        }
    }
}

std::vector<const FieldInfo*> JsonReader::ReadFields(const Json& json, const FieldList& fields,
                                                     void* record) {
    std::vector<const FieldInfo*> read;
    for (const auto& [name, member] : json.Members()) {
        const FieldInfo* found = nullptr;
        for (const FieldInfo& field : fields.All())
            if (SameName(field.name, name, anyCase)) found = &field;
        m_steps.push_back({name});
        if (found) {
            read.push_back(found);
            Read(member, *found->type, found->In(record));
        } else if (reportUnknown) {
            Problem("no such field");
        }
        m_steps.pop_back();
    }
    return read;
}

Json ToJson(const TypeInfo& type, const void* value) {
    switch (type.kind) {
        case TypeKind::Bool: return *static_cast<const bool*>(value);
        case TypeKind::Int:
        case TypeKind::Enum: return LoadSigned(value, type.size);
        case TypeKind::UInt: {
            uint64_t number = LoadUnsigned(value, type.size);
            return number <= INT64_MAX ? Json((long long)number) : Json(number);
        }
        case TypeKind::Float:
            return type.size == 8 ? Json(*static_cast<const double*>(value))
                                  : Json(*static_cast<const float*>(value));
        case TypeKind::Text: return *static_cast<const std::string*>(value);
        case TypeKind::Record: {
            Json json = Json::MakeObject();
            for (const FieldInfo& field : type.fields().All())
                json.Members().emplace_back(field.name, ToJson(*field.type, field.In(value)));
            return json;
        }
        case TypeKind::List: {
            Json json = Json::MakeArray();
            for (int i = 0; i < type.count(value); ++i)
                json.Add(ToJson(type.element(), type.at(const_cast<void*>(value), i)));
            return json;
        }
        case TypeKind::Map: {
            struct Context {
                const TypeInfo& type;
                Json json = Json::MakeObject();
            } context{type};
            type.visit(value, &context, [](void* context, const void* key, const void* entry) {
                auto& [type, json] = *static_cast<Context*>(context);
                Json name = ToJson(type.key(), key);
                json.Members().emplace_back(name.IsText() ? name.AsText() : name.Text(),
                                            ToJson(type.element(), entry));
            });
            return std::move(context.json);
        }
        case TypeKind::Optional: {
            struct Context {
                const TypeInfo& type;
                Json json;
            } context{type, {}};
            type.visit(value, &context, [](void* context, const void*, const void* entry) {
                auto& [type, json] = *static_cast<Context*>(context);
                json = ToJson(type.element(), entry);
            });
            return std::move(context.json);
        }
        case TypeKind::Custom: return type.toJson(value);
        case TypeKind::Node:
        case TypeKind::Component:
        case TypeKind::Bindings: return {};
    }
    return {};
}

bool ReadJsonText(std::string_view text, const TypeInfo& type, void* value, bool anyCase) {
    try {
        JsonReader reader;
        reader.anyCase = anyCase;
        Json json = Json::Parse(text);
        if (json.IsNone()) return false;
        reader.Read(json, type, value);
        return reader.problems.empty();
    } catch (const FormatError&) {
        return false;
    }
}
