#pragma once
#include <string>

#include "engine/drawing/TextLayout.h"
#include "engine/ui/UiWidget.h"

ENUM(TextOverflow, Shrink, Wrap, Resize)

/// A text of the interface. It shrinks into its widget as far as it can be read, wraps there and makes it as
/// high as needed ("Wrap"), or makes the widget as large as itself ("Resize"). The pivot says at what height.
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
    /// That of the letters; markup in the text stands over it.
    Color GetColor() const override;
    void SetColor(Color color) override;
    /// The text as it stands there now, its size known at once.
    const TextLayout& Layout() const;
    /// What the text covers, in the node's units; the layout's origin lies in its middle.
    Rect TextRect() const;
    /// The name of the link that the finger is on; empty without one.
    std::string LinkUnderFinger() const;

    Vector2 Size() const override;
    void Draw(Painter& painter) override;
    static void Describe(Fields<UiLabel>& fields);

private:
    std::string m_text;
    TextStyle m_style;
    TextOverflow m_overflow = TextOverflow::Shrink;
    // Made when somebody asks for it after a change.
    mutable TextLayout m_layout;
    mutable std::string m_laidOutText;
    mutable TextStyle m_laidOutStyle;
    mutable Vector2 m_laidOutSize;
    mutable bool m_isLaidOut = false;
};
