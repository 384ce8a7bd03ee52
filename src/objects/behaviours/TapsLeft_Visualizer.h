#pragma once
#include "engine/core/Component.h"
#include "engine/core/List.h"

class DrawnObject;

/// On a child of an object: shows how many taps are left, as little pictures of what they give. Its own
/// children are the places, each as wide as its collider.
class TapsLeft_Visualizer : public Component {
public:
    void Start() override;
    void OnDestroy() override;
    void TapAmountChanged();
    /// The object's display, if it has one.
    static void Refresh(Ref<DrawnObject> object);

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

    Ref<DrawnObject> m_drawnObject;
    List<Slot> m_slots;
    std::string m_drawnIconPrefab;
    bool m_initialized = false;
};

/// Shows as many eggs in a nest as it has taps.
class Component_Nest : public Component {
public:
    void Start() override;
    void Tapped(int eggsLeft);
    static void Describe(Fields<Component_Nest>& fields);

private:
    List<Ref<Node>> m_eggGameObjectRenderers;
};
