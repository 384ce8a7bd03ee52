#include "data/ContentForms.h"

std::vector<TableForm>& TableForms() {
    static auto* forms = new std::vector<TableForm>;
    return *forms;
}
std::vector<SettingsForm>& SettingsForms() {
    static auto* forms = new std::vector<SettingsForm>;
    return *forms;
}
