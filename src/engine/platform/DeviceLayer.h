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

/// Simple shapes for what the device shows. Lengths are pixels of a screen 720 high, from its middle, y
/// upwards.
class DeviceCanvas {
public:
    DeviceCanvas(Painter& painter, const Texture& disc, const Matrix& place)
        : m_painter(painter), m_disc(disc), m_place(place) {}

    /// A box with round corners; as round as can be, it is a disc.
    void Box(Rect box, float radius, Color color);
    /// The whole screen, in one colour above and one below.
    void Fill(Color top, Color bottom);
    void Text(const TextLayout& text, Vector2 middle, float alpha = 1);
    /// Until the next call only what lies inside is seen.
    void Clip(const std::optional<Rect>& box);

private:
    Painter& m_painter;
    const Texture& m_disc;
    const Matrix& m_place;
};

/// One thing that the device shows above the game: a question, a note, a page.
class DeviceView : public Object {
public:
    virtual void Draw(DeviceCanvas& canvas) = 0;
    /// Called once a frame; it is gone once this answers false.
    virtual bool Update() { return true; }
    /// The game doesn't see fingers that began here.
    virtual bool Covers(Vector2) const { return false; }
    /// Of a finger, or the mouse's button, that went down where the view covers, until and when it goes up.
    virtual void Follow(Vector2 /*start*/, Vector2 /*now*/, bool /*isOver*/) {}
    /// The game gets no input at all while it is shown.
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
    static constexpr float k_halfHeight = 360;

    static void Show(Shared<DeviceView> view);
    static void Hide(const Shared<DeviceView>& view);
    /// Looks at what the player does before anybody else.
    static void ReadInput();

    void Draw(Painter& painter) override;
    Bounds LocalBounds() const override;

private:
    static DeviceLayer& Get();  // made when it is first needed
    void UpdateViews();
    /// In pixels. Whether a view covers its start.
    bool Follow(Vector2 start, Vector2 now, bool isOver) const;

    Ref<Camera> m_camera;
    Shared<Texture> m_disc;
    std::vector<Shared<DeviceView>> m_views;
    Vector2 m_mouseStart;
};
