#include "worldmap/Component_NGUI_ChallengeUIHolder_v1.h"

#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "level/challenge/ChallengeLevelData.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "text/ScriptLocalization.h"
#include "ui/ModalDialogPlain.h"

void Component_NGUI_ChallengeUIHolder_v1::Describe(Fields<Component_NGUI_ChallengeUIHolder_v1>& fields) {
    using T = Component_NGUI_ChallengeUIHolder_v1;
    fields.Require<&T::RewardIcon>().Require<&T::RewardDescription>();
    fields.Require<&T::ChallengeTimeLimit>();
}

void Component_NGUI_ChallengeUIHolder_v1::Init(const LevelData& level) {
    ChallengeLevelData stage = ChallengeLevelData::Of(level, 0);
    Ptr<MatchObjectDefinition> reward = stage.Reward;
    std::string text = reward ? reward->Name() : "";
    if (reward && reward->IsAMonsterDef())
        text += "\n(" + ScriptLocalization::Script::DragonPower() + " " + ToText(reward->DragonPower) + ")";
    RewardIcon->ShowObject(reward ? reward->PrefabName : "", false);
    SetText(RewardDescription, text);
    SetText(ChallengeTimeLimit, stage.LimitText());
}
