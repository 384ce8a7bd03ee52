#pragma once
#include "data/ExcelTextDatabase.h"
#include "data/TableNames.h"
#include "engine/core/Fields.h"

// A table row is described once, by the field list of its record: a field's name is its caption. That list
// serves the loader, the check of the captions and the packer's check of the cells.

/// A cell's text as a value of any described type: number, flag, text, enum, range, or "a, b" for a list of
/// texts.
void ReadCell(const ExcelCell& cell, const TypeInfo& type, void* value);
/// Fills a record from the columns that its field list names; those that the table lacks keep their value.
void ReadRow(const ExcelRow& row, const FieldList& fields, void* record);
template <class T>
T ReadRow(const ExcelRow& row) {
    T record{};
    ReadRow(row, FieldsOf<T>(), &record);
    return record;
}

VALUE_JSON(TemplateName);
VALUE_JSON(TermName);
VALUE_JSON(LootTableName);
VALUE_JSON(ObjectName);
VALUE_JSON(CallName);

/// The tables whose rows are described, for the packer. Registered by the folder that loads them.
struct TableForm {
    std::string table;  // logical name
    const FieldList* fields;
};
const std::vector<TableForm>& TableForms();
void AddTableForm(std::string_view table, const FieldList& fields);
template <class Row>
void RegisterTable(std::string_view table) {
    AddTableForm(table, FieldsOf<Row>());
}
