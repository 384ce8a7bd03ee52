#pragma once
#include <string>

#include "engine/drawing/TextLayout.h"
#include "engine/ui/UiWidget.h"

ENUM(TextOverflow, Shrink, Wrap, Resize)

/// A text in the interface. It shrinks to fit its widget while it stays readable, wraps there and sets the
/// height ("Wrap"), or sets the widget's whole size ("Resize"). The pivot aligns it vertically.
class UiLabel : public UiWidget {
public:
    const std::string& Text() const { return m_text; }
    void SetText(std::string_view text) { m_text = text; }
    const TextStyle& Style() const { return m_style; }
    void SetStyle(const TextStyle& style) { m_style = style; }
    TextOverflow Overflow() const { return m_overflow; }
    void SetOverflow(TextOverflow overflow) {
        m_overflow = overflow;
        m_isLaidOut = false;
    }
    /// The colour of the letters; markup in the text overrides it.
    Color GetColor() const override;
    void SetColor(Color color) override;
    /// The text as currently laid out; its size is available at once.
    const TextLayout& Layout() const;
    /// What the text covers, in the node's units; the layout's origin is in its middle.
    Rect TextRect() const;
    /// The name of the link under the finger; empty if there is none.
    std::string LinkUnderFinger() const;

    Vector2 Size() const override;
    void Draw(Painter& painter) override;
    static void Describe(Fields<UiLabel>& fields);

private:
    std::string m_text;
    TextStyle m_style;
    TextOverflow m_overflow = TextOverflow::Shrink;
    // Created when first needed after a change.
    mutable TextLayout m_layout;
    mutable std::string m_laidOutText;
    mutable TextStyle m_laidOutStyle;
    mutable Vector2 m_laidOutSize;
    mutable bool m_isLaidOut = false;
};
