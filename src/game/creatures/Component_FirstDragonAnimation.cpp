#include "creatures/Component_FirstDragonAnimation.h"

#include <utility>

#include "engine/motion/Animator.h"
#include "engine/ui/UiAfterimage.h"
#include "engine/ui/UiSprite.h"
#include "objects/PrefabDB.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "sound/AudioManager.h"
#include "ui/ModalDialogPlain.h"

void Component_FirstDragonAnimation::Show(Callback<void()> completion, std::string_view prefabName) {
    if (GetNode()->IsActiveSelf()) return;
    callback = std::move(completion);
    GetNode()->SetActive(true);
    m_dragon->ShowObject(prefabName, false);
    auto kind = MatchObjectDefinition::Find(std::string(prefabName));
    if (m_egg && kind && kind->HasChain)
        m_egg->SetSprite(PrefabDB::GetSpriteFromSpriteReference(kind->ChainObj->Chain[0]->PrefabName));
    if (animator) animator->Play("Hatch");
    AudioManager::Play("SFX_Celebrate_FirstDragon_AnimationAudio");
}

void Component_FirstDragonAnimation::OnAnimationOver() {
    UiAfterimage::Leave(GetNode());
    GetNode()->SetActive(false);
    if (auto completion = std::exchange(callback, {})) completion();
}

void Component_FirstDragonAnimation::Describe(Fields<Component_FirstDragonAnimation>& fields) {
    using T = Component_FirstDragonAnimation;
    fields.Require<&T::animator>().Require("dragon", &T::m_dragon);
    fields.Add("egg", &T::m_egg);
    fields.Handler<&T::OnAnimationOver>();
}
