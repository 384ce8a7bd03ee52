#include "text/TermLabel.h"

#include "engine/ui/Ui.h"
#include "text/ScriptLocalization.h"

void TermLabel::ShowLanguage() {
    SetText(GetComponent<UiLabel>(), ScriptLocalization::Get(m_term));
}
