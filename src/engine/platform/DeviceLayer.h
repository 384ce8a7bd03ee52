#pragma once
#include <string>
#include <vector>

#include "engine/core/Shared.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/TextLayout.h"

class Texture;

constexpr Color HexColor(uint32_t rgb, float alpha = 1) {
    return Color::FromBytes(rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255).WithAlpha(alpha);
}

/// Simple shapes for the device's own views. Lengths are in pixels of a screen 720 high (more if
/// it is narrow), from its middle, y upwards.
class DeviceCanvas {
public:
    DeviceCanvas(Painter& painter, const Texture& disc, const Matrix& place)
        : m_painter(painter), m_disc(disc), m_place(place) {}

    /// A box with round corners; with the largest radius, a disc.
    void Box(Rect box, float radius, Color color);
    /// Fills the whole screen with a gradient from top to bottom.
    void Fill(Color top, Color bottom);
    void Text(const TextLayout& text, Vector2 middle, float alpha = 1);
    /// Until the next call, only what is inside is visible.
    void Clip(const std::optional<Rect>& box);

private:
    Painter& m_painter;
    const Texture& m_disc;
    const Matrix& m_place;
};

/// Something that the device shows above the game: a question, a note, a page.
class DeviceView : public Object {
public:
    virtual void Draw(DeviceCanvas& canvas) = 0;
    /// Called once per frame; returning false removes it.
    virtual bool Update() { return true; }
    /// The game doesn't see touches that start here.
    virtual bool Covers(Vector2) const { return false; }
    /// For touches and the mouse button, if they started where the view covers the screen, until they end.
    virtual void Follow(Vector2 /*start*/, Vector2 /*now*/, bool /*isOver*/) {}
    /// While it is shown, the game gets no input at all.
    virtual bool IsModal() const { return false; }

    double Age() const;  // seconds since it was first shown

private:
    friend class DeviceLayer;
    double m_since = -1;
};

/// Shows the device's views, the last one on top, with a camera above all others. It needs no pictures, so it
/// works before the game has loaded any.
class DeviceLayer : public Renderer {
public:
    /// Half the height of the screen: 360, and more in windows narrower than the widest view.
    static float HalfHeight();

    static void Show(Shared<DeviceView> view);
    static void Hide(const Shared<DeviceView>& view);
    /// Sees the player's input before anything else.
    static void ReadInput();

    void Draw(Painter& painter) override;
    Bounds LocalBounds() const override;

private:
    static DeviceLayer& Get();  // created when first needed
    void UpdateViews();
    /// In pixels. Returns whether a view covers the start.
    bool Follow(Vector2 start, Vector2 now, bool isOver) const;

    Ref<Camera> m_camera;
    Shared<Texture> m_disc;
    std::vector<Shared<DeviceView>> m_views;
    Vector2 m_mouseStart;
};
