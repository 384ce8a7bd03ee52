#pragma once
#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class TomeTip;

/// A thing on the board that shows its level's tip when tapped.
class Component_TomeTipObj : public Component {
public:
    void Awake() override;
    void Start() override;
    void DrawnObjectTapped();
    /// Once the tip was read, nothing draws attention to it.
    void UpdateQuestionMarkAndEffectsState();
    void CompletedTheTip();
    static void Describe(Fields<Component_TomeTipObj>& fields);

private:
    Ptr<TomeTip> m_tomeTip;
    Ref<Node> m_bouncingArrow;
    Ref<Node> m_blockAllInputObject;  // blocks all touches until the tip is read
};
