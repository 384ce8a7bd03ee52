#pragma once
#include "engine/core/Component.h"

class Renderer;
enum class TapBehaviorInput : int;

/// The egg storage's boat: hidden until the player has chosen it. While the pool's quick eggs are active,
/// taps on eggs store them, and a sign over the boat has the switch for this.
class Component_EggStorageShip : public Component {
public:
    void Awake() override;
    void Start() override;
    void OnDestroy() override;
    static void Describe(Fields<Component_EggStorageShip>& fields);

private:
    void ShowShip(bool isShown);
    void SetUp();
    void FollowMagic();
    void SetQuickMode(bool isOn);

    Ref<Renderer> ShipRenderer;
    Ref<Node> quickPopup;
    bool _inited = false, m_isMagicAtWork = false;
};

/// Opens the storage from the HUD's drawer.
class Component_HUD_EggStorageBtn : public Component {
public:
    void Start() override;
    void Open();
    static void Describe(Fields<Component_HUD_EggStorageBtn>& fields);

private:
    void Refresh();

    Ref<Node> Main;
};
