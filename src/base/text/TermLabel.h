#pragma once
#include "data/TableNames.h"
#include "engine/ui/UiLabel.h"
#include "text/IFollowsLanguage.h"

/// Sets the text of the label on its node to that of a term.
class TermLabel : public Component, public IFollowsLanguage {
public:
    void Awake() override { ShowLanguage(); }
    void ShowLanguage() override;
    static void Describe(Fields<TermLabel>& fields);

private:
    TermName m_term;
};
