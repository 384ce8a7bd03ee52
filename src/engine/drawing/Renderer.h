#pragma once
#include "engine/core/Enum.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/ScreenComponent.h"

class Painter;
class SortingGroup;
struct Tint;

ENUM(MaskInteraction, None, Inside)

/// A sorting layer, in templates by its name.
struct DrawLayer {
    int id = 0;
};
VALUE_JSON(DrawLayer);

/// The sorting layers by name, from back to front: "Default" is 0, "Screen UI" lies above all others.
int SortingLayerId(std::string_view name);
std::string SortingLayerName(int id);

/// A component that draws. The order of drawing is: draw queue, sorting layer, order, z (smaller z in front),
/// age. A sorting group on a node above orders the whole subtree as one.
class Renderer : public ScreenComponent {
public:
    static constexpr int k_usualQueue = Material::k_usualQueue;

    Renderer();
    void OnSight(bool isInSight) override;
    void OnMoved() override { BoxChanged(); }

    /// Begins unclipped, whatever others have clipped. Must not destroy anything.
    virtual void Draw(Painter& painter) = 0;
    /// The box of what it draws, in the node's space; right at once after any change, also while disabled.
    virtual Bounds LocalBounds() const = 0;
    virtual Bounds WorldBounds() const { return GetNode()->WorldMatrix().Box(LocalBounds()); }
    /// Whether it calls `BoxChanged` with every change of the box that isn't a move of its node. Others are
    /// asked for their box in every picture.
    virtual bool TellsOfItsBox() const { return false; }

    /// Never none. Changing it changes all who share it.
    const Shared<Material>& SharedMaterial() const { return m_material; }
    void SetSharedMaterial(Shared<Material> material);
    /// A copy of its own, made at the first call.
    const Shared<Material>& OwnMaterial();

    int Queue() const { return m_material->Queue(); }
    void SetQueue(int queue);  // of its own material
    int SortingLayer() const { return m_layer.id; }
    void SetSortingLayer(int id) { m_layer.id = id; }
    void SetSortingLayer(std::string_view name) { m_layer.id = SortingLayerId(name); }
    int Order() const { return m_order; }
    void SetOrder(int order) { m_order = order; }
    /// Inside: the nearest clipping panel above cuts it off.
    MaskInteraction Mask() const { return m_mask; }
    void SetMask(MaskInteraction mask) { m_mask = mask; }

    static void Describe(Fields<Renderer>& fields);

protected:
    void BoxChanged();
    /// A colour together with what the material does to it.
    Tint TintOf(Color color) const;
    /// The rectangle with a small depth, so that boxes side by side can touch.
    static Bounds FlatBox(Rect place);

private:
    friend class Stage;
    Shared<Material> m_material;
    bool m_ownsMaterial = false;
    MaskInteraction m_mask = MaskInteraction::None;
    DrawLayer m_layer;
    int m_order = 0;
    uint32_t m_age;
    int m_place = -1;  // among the renderers that are on
    // The sorting group above, as it was when the node had this version of its transform.
    Ref<SortingGroup> m_group;
    uint64_t m_groupVersion = 0;
};
