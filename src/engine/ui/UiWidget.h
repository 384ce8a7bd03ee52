#pragma once
#include "engine/drawing/Renderer.h"
#include "engine/motion/Animatable.h"

class UiPanel;

ENUM(UiAspect, Free, ByWidth, ByHeight)

/// A rectangle in the interface, in units of which the screen is 1440 high. A plain one draws nothing: it
/// contains others, fades them with its alpha, and gives anchors and touch boxes a place. Widgets are drawn
/// by their panel's depth, then by their own; their position in the tree doesn't matter.
class UiWidget : public Renderer, public Animatable {
public:
    UiWidget();
    void OnSight(bool isInSight) override;
    void Draw(Painter&) override {}
    Bounds LocalBounds() const override { return FlatBox(LocalRect()); }

    virtual Vector2 Size() const { return m_size; }
    virtual void SetSize(Vector2 size);
    Vector2 Pivot() const { return m_pivot; }  // 0..1 from the lower left corner; at the node
    void SetPivot(Vector2 pivot) { m_pivot = pivot; }
    Rect LocalRect() const;
    /// Its alpha also fades all widgets below.
    virtual Color GetColor() const { return m_color; }
    virtual void SetColor(Color color) { m_color = color; }
    void SetAlpha(float alpha) override { m_color.a = alpha; }
    /// Removes colours, for things that can't be used now.
    void SetGrey(bool isGrey) { m_isGrey = isGrey; }
    /// Shows only its shape, in this colour; none shows it normally.
    void SetFlat(std::optional<Color> color) { m_flat = color; }
    /// Including the widgets and panels above it.
    float FinalAlpha() const;
    /// The combined alpha of the widgets and panels on a node and above it.
    static float AlphaAt(Ref<Node> node);
    /// Makes one side follow the other; without a ratio (width to height), keeps the current one.
    void SetAspect(UiAspect aspect, float ratio = 0);
    int Depth() const { return m_depth; }
    void SetDepth(int depth) { m_depth = depth; }
    Ref<UiPanel> Panel() const;
    /// Since it came into sight. Until it is drawn, anchors and layouts may not have placed it.
    bool WasDrawn() const { return m_wasDrawn; }

    static void Describe(Fields<UiWidget>& fields);

protected:
    /// The colour to draw with.
    Tint FinalTint() const;

private:
    friend class UiOrder;
    Vector2 m_size{100, 100}, m_pivot{0.5f, 0.5f};
    Color m_color;
    bool m_isGrey = false;
    std::optional<Color> m_flat;
    int m_depth = 0;
    UiAspect m_aspect = UiAspect::Free;  // which side follows the other
    float m_ratio = 1;                   // width to height
    uint32_t m_age;
    int m_place = -1;
    bool m_wasDrawn = false;
    // The panel above, cached for this version of the node's transform.
    mutable Ref<UiPanel> m_panel;
    mutable uint64_t m_panelVersion = 0;
};

/// Ties everything below its node, such as a board object shown as an icon, to a widget: it is drawn just
/// behind or in front of that, whatever its depth.
class UiTied : public ScreenComponent {
public:
    void OnSight(bool isInSight) override;
    void Tie(Ref<UiWidget> widget, bool inFront = true);

    static void Describe(Fields<UiTied>& fields);

private:
    friend class UiOrder;
    Ref<UiWidget> m_widget;
    bool m_isInFront = true;
};

/// Assigns the draw order of all widgets, once per frame.
class UiOrder {
public:
    static UiOrder& Get();
    void Add(UiWidget& widget);
    void Remove(UiWidget& widget);
    /// Call it when panels come or go, so that widgets look for theirs again.
    void PanelsChanged() { ++m_panelVersion; }
    void Update();

private:
    friend class UiTied;
    friend class UiWidget;
    struct Key {
        int panelDepth;
        uint32_t panelAge;
        int depth;
        uint32_t age;
        friend auto operator<=>(const Key&, const Key&) = default;
    };
    struct Item {
        Key key;
        UiWidget* widget;
        UiPanel* panel;
    };
    std::vector<UiWidget*> m_widgets;
    std::vector<Item> m_items;
    std::vector<UiTied*> m_tied;
    uint32_t m_panelVersion = 1;
};
