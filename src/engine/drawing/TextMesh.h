#pragma once
#include "engine/drawing/Renderer.h"
#include "engine/drawing/TextLayout.h"
#include "engine/motion/Animatable.h"

/// A text in the world, centred on its node; its style uses world units.
class TextMesh : public Renderer, public Animatable {
public:
    const std::string& Text() const { return m_text; }
    void SetText(std::string_view text) { m_text = text; }
    const TextStyle& Style() const { return m_style; }
    void SetStyle(const TextStyle& style) { m_style = style; }
    void SetColor(Color color) { m_style.color = color; }
    void SetAlpha(float alpha) override { m_style.color.a = alpha; }
    const TextLayout& Layout() const;

    void Draw(Painter& painter) override;
    Bounds LocalBounds() const override;

    static void Describe(Fields<TextMesh>& fields);

private:
    static TextStyle WorldStyle();

    std::string m_text;
    TextStyle m_style = WorldStyle();
    // Created when first needed after a change.
    mutable TextLayout m_layout;
    mutable std::string m_laidOutText;
};
