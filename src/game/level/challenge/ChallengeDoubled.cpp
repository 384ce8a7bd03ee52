#include "level/challenge/ChallengeDoubled.h"

#include "core/objects/Globals.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "ui/ModalDialogPlain.h"

ChallengeDoubledDefinition::ChallengeDoubledDefinition(std::string reward)
    : ModalDialogDefinition("ModalChallengeDoubled"), Reward(std::move(reward)) {
    CloseWithExternalTap = false;  // it closes by itself
}

void Component_NGUI_ChallengeVictory::Describe(Fields<Component_NGUI_ChallengeVictory>& fields) {
    using T = Component_NGUI_ChallengeVictory;
    fields.Require<&T::DrawnObjectIcon>().Require<&T::DoubledDrawnObjectIcon>();
    fields.Add<&T::RewardDescription>().Add<&T::DoubleParticleLocator>();
}

void Component_NGUI_ChallengeVictory::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    const std::string& reward = definition.As<ChallengeDoubledDefinition>()->Reward;
    for (const Ref<FocalObjectView>& icon : {DrawnObjectIcon, DoubledDrawnObjectIcon})
        icon->ShowObject(reward, true);
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(reward);
    SetText(RewardDescription, kind ? kind->Name() : "");
    Globals::CreateUIParticles("ParticleRoot_StarSlam", DoubleParticleLocator);
}
