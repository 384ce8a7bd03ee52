#pragma once
#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture.h"
#include "engine/ui/UiWidget.h"

/// How a picture fills its widget. Sliced: the borders keep their size. Filled: only a part is shown. Fitted:
/// as large as possible with its own proportions, aligned at the pivot.
ENUM(UiSpriteType, Simple, Sliced, Filled, Fitted)
ENUM(UiFill, Right, Left, Up, Down, Clockwise, Counterclockwise)

/// A widget that shows a sprite.
class UiSprite : public UiWidget {
public:
    Ptr<Sprite> GetSprite() const { return m_sprite; }
    void SetSprite(Ptr<Sprite> sprite) override { m_sprite = sprite; }
    void SetFillAmount(float share) { m_fillAmount = Clamp01(share); }

    void Draw(Painter& painter) override;
    static void Describe(Fields<UiSprite>& fields);

private:
    void DrawSliced(Painter& painter) const;
    void DrawRadial(Painter& painter) const;

    Ptr<Sprite> m_sprite;
    UiSpriteType m_type = UiSpriteType::Simple;
    UiFill m_fill = UiFill::Right;
    float m_fillAmount = 1;
    bool m_mirrored = false;
};

/// Shows a part of a picture, which can move across it; beyond its edges the picture repeats. Uses the
/// template's sprite, or a picture from outside the atlases, such as a downloaded one.
class UiPicture : public UiWidget {
public:
    void SetSprite(Ptr<Sprite> sprite) override { m_sprite = sprite; }
    void SetTexture(Shared<Texture> texture) { m_texture = std::move(texture); }  // replaces the sprite
    Rect Area() const { return m_area; }
    void SetArea(Rect area) { m_area = area; }  // 0..1 from the upper left corner

    void Draw(Painter& painter) override;
    static void Describe(Fields<UiPicture>& fields);

private:
    Ptr<Sprite> m_sprite;
    Shared<Texture> m_texture;
    Rect m_area{0, 0, 1, 1};
};
