#include "text/TermLabel.h"

#include "data/RowReader.h"
#include "engine/ui/Ui.h"
#include "text/ScriptLocalization.h"

void TermLabel::Describe(Fields<TermLabel>& fields) {
    fields.Add("term", &TermLabel::m_term);
}
void TermLabel::ShowLanguage() {
    SetText(GetComponent<UiLabel>(), ScriptLocalization::Get(m_term));
}
