#pragma once
#include "engine/core/Component.h"

class Painter;

/// A component that draws. The order of drawing is: draw queue, sorting layer, order, z (smaller z in front),
/// age. A sorting group on a node above orders the whole subtree as one.
class Renderer : public Component {
public:
    static constexpr int k_usualQueue = 3000;

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    virtual void Draw(Painter& painter) = 0;
    /// The box of what it draws, in the node's space; right at once after any change, also while disabled.
    virtual Bounds LocalBounds() const = 0;
    Bounds WorldBounds() const { return GetNode()->WorldMatrix().Box(LocalBounds()); }

    int Queue() const { return m_queue; }
    void SetQueue(int queue) { m_queue = queue; }
    int SortingLayer() const { return m_sortingLayer; }
    void SetSortingLayer(int id) { m_sortingLayer = id; }
    void SetSortingLayer(std::string_view name);
    int Order() const { return m_order; }
    void SetOrder(int order) { m_order = order; }

    static void Describe(Fields<Renderer>& fields);

private:
    friend class Stage;
    int m_queue = k_usualQueue;
    int m_sortingLayer = 0;
    int m_order = 0;
    int m_place = -1;  // among the renderers that are on
};

/// The sorting layers by name, from back to front: "Default" is 0, "Screen UI" lies above all others.
int SortingLayerId(std::string_view name);
std::string SortingLayerName(int id);
