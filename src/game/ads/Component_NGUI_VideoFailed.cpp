#include "ads/Component_NGUI_VideoFailed.h"

#include "popups/Component_NGUI_UITransition.h"

void Component_NGUI_VideoFailed::Describe(Fields<Component_NGUI_VideoFailed>& fields) {
    using T = Component_NGUI_VideoFailed;
    fields.Require<&T::m_transitioner>().Handler<&T::OnOkay>();
}

void Component_NGUI_VideoFailed::Show(const Callback<void()>& callback) {
    m_callback = callback;
    m_transitioner->Show();
}

void Component_NGUI_VideoFailed::OnOkay() {
    std::exchange(m_callback, {})();
    m_transitioner->Hide();
}
