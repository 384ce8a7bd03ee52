#pragma once
#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class MatchObjectDefinition;
class ScaleTween;
class UiLabel;
class UiSprite;
class UiWidget;

/// A card in the discovery menu: one thing in a chain, or just its outline if it is unknown.
class ScrollItem_ItemDiscovered : public Component {
public:
    void SetInfo(Ptr<MatchObjectDefinition> kind, bool isLastInChain);
    void Event_Clicked();
    static void Describe(Fields<ScrollItem_ItemDiscovered>& fields);

private:
    void ShowState(bool withRays);
    void UpdateDescriptionState();
    bool ShouldShowDescriptionBasedOnChainPosition() const;
    void TriggerUnlock();
    void TryPlayAudioCueForDiscovery() const;

    Ptr<MatchObjectDefinition> m_def;
    Ref<Node> m_lockedStateContainer, m_unlockedStateContainer, m_tapToUnlock, m_arrow, m_rays;
    Ref<UiSprite> m_drawnIcon_main, m_baubelIcon;
    Ref<UiWidget> m_particleBurstLocatorWidget;
    Ref<ScaleTween> m_baubelPulser;
    Ref<UiLabel> m_labelName, m_itemDesc, m_labelLevel, m_labelRarity, m_questionMarks;
};
