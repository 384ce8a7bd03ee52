#include "data/RowReader.h"

#include "core/app/Faults.h"

void ReadCell(const ExcelCell& cell, const TypeInfo& type, void* value) {
    if (&type == &TypeOf<RangeI>()) {
        if (auto range = cell.RangeI()) *static_cast<RangeI*>(value) = *range;
        return;
    }
    if (&type == &TypeOf<RangeF>()) {
        if (auto range = cell.RangeF()) *static_cast<RangeF*>(value) = *range;
        return;
    }
    if (&type == &TypeOf<int64_t>()) {
        *static_cast<int64_t*>(value) = cell.Int64();
        return;
    }
    if ((type.kind == TypeKind::Int || type.kind == TypeKind::Float) && type.size != 4)
        throw InvalidOperation("a number in a table must have 4 bytes, or be an integer of 8");
    switch (type.kind) {
        case TypeKind::Bool: *static_cast<bool*>(value) = cell.Bool(); break;
        case TypeKind::Int: *static_cast<int*>(value) = cell.Int32(); break;
        case TypeKind::Float: *static_cast<float*>(value) = cell.Float(); break;
        case TypeKind::Text: *static_cast<std::string*>(value) = cell.String(); break;
        case TypeKind::Enum: {
            auto number = cell.HasValue() ? type.enumInfo->Parse(cell.View()) : 0;
            if (!number) ReportEnumError(cell.View(), type.enumInfo->Name());
            *static_cast<int*>(value) = int(number.value_or(0));
            break;
        }
        case TypeKind::Optional:
            if (cell.HasValue()) ReadCell(cell, type.element(), type.emplace(value, nullptr));
            break;
        case TypeKind::List: {
            auto parts = cell.StringArray();
            type.resize(value, parts ? int(parts->size()) : 0);
            for (int i = 0; parts && i < int(parts->size()); ++i)
                ReadCell(ExcelCell((*parts)[size_t(i)]), type.element(), type.at(value, i));
            break;
        }
        case TypeKind::Custom:
            if (std::string problem = type.fromJson(Json(cell.String()), value); !problem.empty())
                ReportFault(FormatError(problem), cell.GetTracePath());
            break;
        default: throw InvalidOperation(std::string("a cell can't hold ") + type.name);
    }
}

void ReadRow(const ExcelRow& row, const FieldList& fields, void* record) {
    for (const FieldInfo& field : fields.All())
        if (row.HasColumn(field.name)) ReadCell(row[field.name], *field.type, field.In(record));
}
