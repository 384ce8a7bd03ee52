#pragma once
#include "data/TableNames.h"
#include "engine/ui/UiLabel.h"
#include "text/IFollowsLanguage.h"

/// Explains what the cloud is for. If the game's server is built in, no other device can reach it: then it
/// names the folder to copy.
class CloudNote : public Component, public IFollowsLanguage {
public:
    void Awake() override { ShowLanguage(); }
    void ShowLanguage() override;
    static void Describe(Fields<CloudNote>& fields);

private:
    TermName m_term;
};
