#include "data/PackedCodec.h"

#include "foundation/Ranges.h"

namespace {
/// A range is a minimum and an optional maximum; without it, both ends are equal.
template <class R, class Read>
void ReadRange(ByteReader& bytes, void* value, Read read) {
    auto min = read();
    *static_cast<R*>(value) = {min, bytes.Byte() ? read() : min};
}

[[noreturn]] void ThrowNoForm(const TypeInfo& type) {
    throw InvalidOperation(std::string("no packed form for ") + type.name);
}
/// Only numbers of 4 bytes are packed.
template <class N, class Value>
N& Number(const TypeInfo& type, Value* value) {
    if (type.size != sizeof(N)) ThrowNoForm(type);
    return *static_cast<N*>(value);
}
}  // namespace

void ReadPacked(ByteReader& bytes, const TypeInfo& type, void* value) {
    if (&type == &TypeOf<RangeI>())
        return ReadRange<RangeI>(bytes, value, [&] { return bytes.CompactInt(); });
    if (&type == &TypeOf<RangeF>()) return ReadRange<RangeF>(bytes, value, [&] { return bytes.Float(); });
    switch (type.kind) {
        case TypeKind::Bool: *static_cast<bool*>(value) = bytes.Byte() != 0; break;
        case TypeKind::Int:
        case TypeKind::Enum: Number<int32_t>(type, value) = bytes.CompactInt(); break;
        case TypeKind::Float: Number<float>(type, value) = bytes.Float(); break;
        case TypeKind::Text: *static_cast<std::string*>(value) = bytes.CompactText(); break;
        case TypeKind::Record:
            for (const FieldInfo& field : type.fields().All())
                ReadPacked(bytes, *field.type, field.In(value));
            break;
        case TypeKind::Optional:
            if (bytes.Byte()) ReadPacked(bytes, type.element(), type.emplace(value, nullptr));
            break;
        case TypeKind::List: {
            int count = bytes.Count(bytes.CompactUInt());
            type.resize(value, count);
            for (int i = 0; i < count; ++i) ReadPacked(bytes, type.element(), type.at(value, i));
            break;
        }
        case TypeKind::Custom:
            if (std::string problem = type.fromJson(Json(bytes.CompactText()), value); !problem.empty())
                throw FormatError(problem);
            break;
        default: ThrowNoForm(type);
    }
}

void WritePacked(ByteWriter& bytes, const TypeInfo& type, const void* value) {
    auto range = [&](const auto& ends, auto write) {
        write(ends.Min);
        bytes.Value(uint8_t(ends.Max != ends.Min));
        if (ends.Max != ends.Min) write(ends.Max);
    };
    if (&type == &TypeOf<RangeI>())
        return range(*static_cast<const RangeI*>(value), [&](int end) { bytes.CompactUInt(uint32_t(end)); });
    if (&type == &TypeOf<RangeF>())
        return range(*static_cast<const RangeF*>(value), [&](float end) { bytes.Value(end); });
    switch (type.kind) {
        case TypeKind::Bool: bytes.Value(uint8_t(*static_cast<const bool*>(value))); break;
        case TypeKind::Int:
        case TypeKind::Enum: bytes.CompactUInt(Number<const uint32_t>(type, value)); break;
        case TypeKind::Float: bytes.Value(Number<const float>(type, value)); break;
        case TypeKind::Text: bytes.CompactText(*static_cast<const std::string*>(value)); break;
        case TypeKind::Record:
            for (const FieldInfo& field : type.fields().All())
                WritePacked(bytes, *field.type, field.In(value));
            break;
        case TypeKind::Optional: {
            struct Context {
                ByteWriter& bytes;
                const TypeInfo& element;
                bool isThere = false;
            } context{bytes, type.element()};
            type.visit(value, &context, [](void* raw, const void*, const void* inner) {
                auto& context = *static_cast<Context*>(raw);
                context.isThere = true;
                context.bytes.Value(uint8_t(1));
                WritePacked(context.bytes, context.element, inner);
            });
            if (!context.isThere) bytes.Value(uint8_t(0));
            break;
        }
        case TypeKind::List:
            bytes.CompactUInt(uint32_t(type.count(value)));
            for (int i = 0; i < type.count(value); ++i)
                WritePacked(bytes, type.element(), type.at(const_cast<void*>(value), i));
            break;
        case TypeKind::Custom: bytes.CompactText(type.toJson(value).AsText()); break;
        default: ThrowNoForm(type);
    }
}
