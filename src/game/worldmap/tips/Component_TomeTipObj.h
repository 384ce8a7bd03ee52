#pragma once
#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class TomeTip;

/// A thing on the board that tells its level's tip when it is tapped.
class Component_TomeTipObj : public Component {
public:
    void Awake() override;
    void Start() override;
    void DrawnObjectTapped();
    /// Nothing invites to a tip that was read.
    void UpdateQuestionMarkAndEffectsState();
    void CompletedTheTip();
    static void Describe(Fields<Component_TomeTipObj>& fields);

private:
    Ptr<TomeTip> m_tomeTip;
    Ref<Node> m_bouncingArrow;
    Ref<Node> m_blockAllInputObject;  // takes all touches until the tip was read
};
