#pragma once
#include "data/ContentForms.h"
#include "data/ExcelTextDatabase.h"
#include "data/TableNames.h"

// A table row is described only once, by the field list of its record: a field's name is its caption. The
// loader, the check of the captions and the packer's check of the cells all use that list.

/// Converts a cell's text to a value of any described type: number, flag, text, enum, range, or
/// list of texts: "a, b".
void ReadCell(const ExcelCell& cell, const TypeInfo& type, void* value);
/// Fills a record from the columns named by its field list; fields that the table lacks keep their value.
void ReadRow(const ExcelRow& row, const FieldList& fields, void* record);
template <class T>
T ReadRow(const ExcelRow& row) {
    T record{};
    ReadRow(row, FieldsOf<T>(), &record);
    return record;
}

template <Names kind>
struct ValueJson<NameIn<kind>> {
    static std::string Read(const Json& json, NameIn<kind>& name) {
        name.assign(json.AsText());
        return json.IsText() || json.IsNone() ? "" : "expected a text";
    }
    static Json Write(const NameIn<kind>& name) { return Json(std::string(name)); }
};
