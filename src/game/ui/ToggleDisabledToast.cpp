#include "ui/ToggleDisabledToast.h"

#include "data/RowReader.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiToggle.h"
#include "popups/ToastMgr.h"

void ToggleDisabledToast::OnUiPress(bool isDown) {
    if (!isDown) return;
    auto toggle = GetComponent<UiToggle>();
    auto button = GetComponent<UiButton>();
    m_wasDisabled = toggle ? !toggle->IsOn() : button && !button->IsUsable();
}

void ToggleDisabledToast::OnUiClick() {
    if (!m_wasDisabled) return;
    if (Instead) return Instead();
    if (!m_term.empty()) return ToastMgr::Toast(Localization::Get(m_term));
    if (Localizated || ToastParams.empty()) return ToastMgr::Toast(ToastString);
    std::vector<FormatValue> values(ToastParams.begin(), ToastParams.end());
    ToastMgr::Toast(FormatValues(ToastString, values.data(), int(values.size())));
}

void ToggleDisabledToast::Describe(Fields<ToggleDisabledToast>& fields) {
    using T = ToggleDisabledToast;
    fields.Add("term", &T::m_term).Add<&T::ToastString>().Add<&T::ToastParams>().Add<&T::Localizated>();
}
