#pragma once
#include "engine/core/Enum.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/ScreenComponent.h"

class Painter;
class SortingGroup;
struct Tint;

ENUM(MaskInteraction, None, Inside)

/// A sorting layer, given by name in templates.
struct DrawLayer {
    int id = 0;
};
VALUE_JSON(DrawLayer);

/// The sorting layers by name, from back to front: "Default" is 0, "Screen UI" is above all others.
int SortingLayerId(std::string_view name);
std::string SortingLayerName(int id);

/// A component that draws. Draw order: draw queue, sorting layer, order, z (smaller z in front), age. A
/// sorting group on a node above orders the whole subtree as one.
class Renderer : public ScreenComponent {
public:
    static constexpr int k_usualQueue = Material::k_usualQueue;

    Renderer();
    void OnSight(bool isInSight) override;
    void OnMoved() override { BoxChanged(); }

    /// Starts unclipped, whatever others have clipped. Must not destroy anything.
    virtual void Draw(Painter& painter) = 0;
    /// The box of what it draws, in the node's space; up to date after any change, even while disabled.
    virtual Bounds LocalBounds() const = 0;
    virtual Bounds WorldBounds() const { return GetNode()->WorldMatrix().Box(LocalBounds()); }
    /// Whether it calls `BoxChanged` for every change of its box except moves of its node. Others are asked
    /// for their box in every picture.
    virtual bool TellsOfItsBox() const { return false; }

    /// Never none. Changing it affects everything that shares it.
    const Shared<Material>& SharedMaterial() const { return m_material; }
    void SetSharedMaterial(Shared<Material> material);
    /// Its own copy, made on the first call.
    const Shared<Material>& OwnMaterial();

    int Queue() const { return m_material->Queue(); }
    void SetQueue(int queue);  // sets it on its own material
    int SortingLayer() const { return m_layer.id; }
    void SetSortingLayer(int id) { m_layer.id = id; }
    void SetSortingLayer(std::string_view name) { m_layer.id = SortingLayerId(name); }
    int Order() const { return m_order; }
    void SetOrder(int order) { m_order = order; }
    /// Inside: clipped by the nearest clipping panel above.
    MaskInteraction Mask() const { return m_mask; }
    void SetMask(MaskInteraction mask) { m_mask = mask; }

    static void Describe(Fields<Renderer>& fields);

protected:
    void BoxChanged();
    /// A colour combined with the material's changes.
    Tint TintOf(Color color) const;
    /// The rectangle with a small depth, so that adjacent boxes can touch.
    static Bounds FlatBox(Rect place);

private:
    friend class Stage;
    Shared<Material> m_material;
    bool m_ownsMaterial = false;
    MaskInteraction m_mask = MaskInteraction::None;
    DrawLayer m_layer;
    int m_order = 0;
    uint32_t m_age;
    int m_place = -1;  // its index among the active renderers
    // The sorting group above, cached for this version of the node's transform.
    Ref<SortingGroup> m_group;
    uint64_t m_groupVersion = 0;
};
