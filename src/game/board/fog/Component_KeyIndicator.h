#pragma once
#include "engine/core/Component.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Ptr.h"

class MatchObjectDefinition;
class SpriteRenderer;

/// The sign over a keyhole. A tap on it says what is needed.
class Component_KeyIndicator : public Component {
public:
    void MakeDead();
    void MakeAlive();
    void ValidUnlockPending();
    void ValidUnlockPending_Ended();
    void ShowInfoPopup();

    Ptr<MatchObjectDefinition> key;
    static void Describe(Fields<Component_KeyIndicator>& fields);

private:
    Color aliveColor, deadColor;
    Ref<SpriteRenderer> spriteRenderer;
    Ref<Node> particleSystem;          // on living land
    Ref<Node> pendingUnlockParticles;  // while the key is over the keyhole
    Ref<Node> m_note;                  // its latest message
};
