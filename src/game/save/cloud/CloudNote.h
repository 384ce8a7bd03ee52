#pragma once
#include "data/TableNames.h"
#include "engine/ui/UiLabel.h"
#include "text/IFollowsLanguage.h"

/// Says what the cloud is good for. Where the game's server is inside the game, no other device sees it: then
/// it names the folder to take along.
class CloudNote : public Component, public IFollowsLanguage {
public:
    void Awake() override { ShowLanguage(); }
    void ShowLanguage() override;
    static void Describe(Fields<CloudNote>& fields);

private:
    TermName m_term;
};
