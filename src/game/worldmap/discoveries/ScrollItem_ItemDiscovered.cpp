#include "worldmap/discoveries/ScrollItem_ItemDiscovered.h"

#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/MonsterDefinition.h"
#include "engine/motion/TweenComponent.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "fx/motion/Tween.h"
#include "level/Level.h"
#include "objects/PrefabDB.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/Rarity.h"
#include "reports/ZoAnalyticsHelper.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "ui/Silhouette.h"
#include "worldmap/discoveries/Menu_ItemsDiscovered.h"

namespace Texts = ScriptLocalization::Script;
using enum DiscoveryItemStateID;

void ScrollItem_ItemDiscovered::Describe(Fields<ScrollItem_ItemDiscovered>& fields) {
    using T = ScrollItem_ItemDiscovered;
    fields.Add<&T::m_lockedStateContainer>().Add<&T::m_unlockedStateContainer>();
    fields.Require<&T::m_drawnIcon_main>().Require<&T::m_baubelIcon>();
    fields.Add<&T::m_baubelPulser>();
    fields.Add<&T::m_particleBurstLocatorWidget>();
    fields.Add<&T::m_labelName>().Add<&T::m_itemDesc>();
    fields.Add<&T::m_labelLevel>().Add<&T::m_labelRarity>();
    fields.Add<&T::m_questionMarks>().Add<&T::m_tapToUnlock>();
    fields.Add<&T::m_arrow>().Add<&T::m_rays>();
    fields.Handler<&T::Event_Clicked>();
}

void ScrollItem_ItemDiscovered::SetInfo(Ptr<MatchObjectDefinition> kind, bool isLastInChain) {
    m_def = kind;
    Show(m_arrow, !isLastInChain);
    Ptr<Sprite> picture = PrefabDB::GetSpriteFromSpriteReference(kind->PrefabName);
    m_drawnIcon_main->SetSprite(picture);
    m_baubelIcon->SetSprite(picture);
    ShowKnown(m_baubelIcon, false);
    SetText(m_labelName, kind->Name());
    SetText(m_labelLevel, kind->IsEgg               ? Texts::Egg()
                          : kind->HasVisibleLevel() ? kind->GetVisibleLevelText()
                          : kind->IsWonder()        ? Texts::HeroItem()
                                                    : "");
    ShowState(false);
}

void ScrollItem_ItemDiscovered::ShowState(bool withRays) {
    bool isKnown = m_def->m_discoveryState == Discovered,
         isNew = m_def->m_discoveryState == JustDiscoveredAndUnlockable;
    Show(m_unlockedStateContainer, isKnown);
    Show(m_lockedStateContainer, !isKnown);
    Show(m_drawnIcon_main, isKnown);
    Show(m_baubelIcon, !isKnown);
    if (m_baubelPulser) m_baubelPulser->SetEnabled(isNew);
    Show(m_tapToUnlock, isNew);
    Show(m_rays, isNew || withRays);
    SetText(m_questionMarks, isNew ? Texts::Discovery_YouDiscovered() : "?");
    Show(m_labelRarity, isKnown && m_def->Rarity);
    if (m_def->Rarity) m_def->Rarity->FormatRarityLabel(m_labelRarity, "(" + m_def->Rarity->Name() + ")");
    UpdateDescriptionState();
}

void ScrollItem_ItemDiscovered::UpdateDescriptionState() {
    Show(m_itemDesc, m_def->m_discoveryState == Discovered || ShouldShowDescriptionBasedOnChainPosition());
    auto* dragon = dynamic_cast<const MonsterDefinition*>(m_def.Get());
    std::string text = m_def->DescriptionShort_Base();
    if (dragon)
        text = Texts::DragonPower() + ": [FFF858]" + std::to_string(dragon->DragonPower) + "[-]\n" +
               Texts::CampActionsLabel() + ": [EDAEFF]" + std::to_string(dragon->WorkCapacity) + "[-]";
    SetText(m_itemDesc, "[2B2B2B]" + text + "[-]");
    if (!m_itemDesc) return;
    TextStyle style = m_itemDesc->Style();
    // Like paper, a dragon's numbers are light.
    style.effect = dragon ? TextEffect::Outline8 : TextEffect::None;
    style.bold = bool(dragon);
    m_itemDesc->SetStyle(style);
}

/// Players who have come close may read what is next.
bool ScrollItem_ItemDiscovered::ShouldShowDescriptionBasedOnChainPosition() const {
    constexpr int k_alwaysShown = 3;
    if (m_def->ChainPosition <= k_alwaysShown) return true;
    if (m_def->IsWonder()) return false;
    auto isKnown = [&](int stepsBelow) {
        Ptr<MatchObjectDefinition> member =
            m_def->ChainObj->Chain[size_t(m_def->ChainPosition - 1 - stepsBelow)];
        return member && member->m_discoveryState == Discovered;
    };
    return isKnown(1) || isKnown(2);
}

// ---- A new one is turned over ----

void ScrollItem_ItemDiscovered::Event_Clicked() {
    ZoAnalyticsHelper::SendUIEvent("Discover", "Item");
    if (m_def->m_discoveryState == JustDiscoveredAndUnlockable) TriggerUnlock();
}

void ScrollItem_ItemDiscovered::TriggerUnlock() {
    TryPlayAudioCueForDiscovery();
    Menu_ItemsDiscovered::MarkDiscovered(m_def);
    ShowState(true);
    Tween::PunchScale(m_drawnIcon_main->GetNode(), "ObjectDiscover");
    if (m_particleBurstLocatorWidget && m_rays)
        Globals::CreateParticlesOverUI("ParticleRoot_ChestUnlock", m_particleBurstLocatorWidget, m_rays);
}

/// The fanfare is only played once in a while.
void ScrollItem_ItemDiscovered::TryPlayAudioCueForDiscovery() const {
    AudioManager::Play("SFX_Unlock");
    Timer& silence = Level::S().TimeUntilCanReplayDiscoverySound;
    if (silence.Going()) return;
    constexpr float k_seconds = 300;
    silence.Set(k_seconds);
    AudioManager::Play(m_def->IsAMonsterDef() ? "SFX_DiscoverNewDragonReveal"
                                              : "SFX_DiscoverNewObjectReveal");
}
