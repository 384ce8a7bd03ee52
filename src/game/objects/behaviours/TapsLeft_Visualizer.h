#pragma once
#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "engine/core/Ptr.h"

class Animator;
class DrawnObject;
class Sprite;

/// On a child of an object: shows how many taps are left, as little pictures of what they give. Its children
/// are the slots, each as wide as its collider. Or it only shows that there are taps, by triggering "Play" on
/// its animators repeatedly.
class TapsLeft_Visualizer : public Component {
public:
    void Start() override;
    void Update() override;
    void OnDestroy() override;
    void TapAmountChanged();
    /// Updates what the object shows of its taps.
    static void Refresh(Ref<DrawnObject> object);
    static void Describe(Fields<TapsLeft_Visualizer>& fields);

private:
    void Init();
    void Remove(const std::string& reason);
    void ShowOne();
    void HideOne();

    struct Slot {
        Ref<Node> place;
        Ref<DrawnObject> icon;
        bool isShown = false;
    };
    int AnySlot(bool isShown) const;

    bool VFX_Mode = false;
    List<Ref<Animator>> animators;
    float Interval = 0.5f, speed = 1;  // seconds between two "Play" triggers; how fast they play
    float vfxTime = 0;

    Ref<DrawnObject> m_drawnObject;
    List<Slot> m_slots;
    std::string m_drawnIconPrefab;
    bool m_initialized = false;
};

/// Shows one egg in a nest for each tap left.
class Component_Nest : public Component {
public:
    void Start() override;
    void Tapped(int eggsLeft);
    static void Describe(Fields<Component_Nest>& fields);

private:
    List<Ref<Node>> m_eggGameObjectRenderers;
};

/// Changes an object's picture while there is nothing left to pick.
class Component_PickedLook : public Component {
public:
    void Start() override { TapAmountChanged(); }
    void TapAmountChanged();
    static void Describe(Fields<Component_PickedLook>& fields);

private:
    Ptr<Sprite> m_picked, m_ripe;
};
