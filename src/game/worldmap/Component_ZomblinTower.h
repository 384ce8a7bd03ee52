#pragma once
#include <string>
#include <vector>

#include "board/input/IGameObjectInputListener.h"
#include "engine/core/Component.h"
#include "engine/core/Task.h"

class Animator;

/// The animations of a tower.
class Component_ZomblinTower_Anim : public Component {
public:
    void Start() override;
    void PlayTapAnim();
    /// Completes when the tower is on the ground.
    Task<> PlayDestroyAnim();
    static void Describe(Fields<Component_ZomblinTower_Anim>& fields);

private:
    Ref<Animator> animator;
};

/// On the guide's map until its level is won: the level that refers to the tower, whose id
/// is also the node's name.
class Component_ZomblinTower : public Component, public IGameObjectInputListener {
public:
    void Start() override;
    void On_GameObject_Tapped() override;
    void On_GameObject_DoubleTapped() override { On_GameObject_Tapped(); }
    static void Describe(Fields<Component_ZomblinTower>& fields);

private:
    void CycleTapText();
    void HideTapText();
    Task<> HideTextLater();
    Task<> Fall();

    std::string type;  // "camp", "star" ...
    int tapCount = 0;
    bool isActive = false;  // its level can be entered
    bool isFalling = false;
    Ref<Node> arrow;
    Ref<Component_ZomblinTower_Anim> animation;
    std::vector<Ref<Node>> TapTexts;
};
