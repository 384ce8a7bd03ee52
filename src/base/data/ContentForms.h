#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"

// The types that the files of content/ are read into, for the packer's checks. Registered by the folder that
// reads them.

/// Some columns of a table, or all of them.
struct TableForm {
    std::string table;  // the table's logical name
    const FieldList* fields;
};
std::vector<TableForm>& TableForms();
template <class Row>
void RegisterTable(std::string_view table) {
    TableForms().push_back({std::string(table), &FieldsOf<Row>()});
}

/// A file of content/settings/.
struct SettingsForm {
    std::string name;
    const TypeInfo* type;
    std::shared_ptr<void> (*make)();
};
std::vector<SettingsForm>& SettingsForms();
template <class T>
void RegisterSettings(std::string_view name) {
    SettingsForms().push_back(
        {std::string(name), &TypeOf<T>(), []() -> std::shared_ptr<void> { return std::make_shared<T>(); }});
}
