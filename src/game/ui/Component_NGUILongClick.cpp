#include "ui/Component_NGUILongClick.h"

#include "engine/ui/UiTouchBox.h"

void Component_NGUILongClick::Describe(Fields<Component_NGUILongClick>& fields) {
    fields.Add<&Component_NGUILongClick::OnLongPressed>();
}
void Component_NGUILongClick::Awake() {
    GetComponent<UiTouchBox>()->LongPressed.Add({this, &Component_NGUILongClick::OnLongPress});
}
void Component_NGUILongClick::OnLongPress() {
    OnLongPressed.Invoke();
}
