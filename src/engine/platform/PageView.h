#pragma once
#include <string>

#include "engine/platform/DeviceLayer.h"

/// A sheet of paper with a long text on it, which fingers and the wheel move.
class PageView : public DeviceView {
public:
    explicit PageView(const std::string& text);

    bool Update() override;
    bool Covers(Vector2 point) const override;
    void Follow(Vector2 start, Vector2 now, bool isOver) override;
    void Draw(DeviceCanvas& canvas) override;

private:
    void ScrollTo(float position);

    TextLayout m_text;
    float m_scrolled = 0;               // from the top
    std::optional<float> m_heldScroll;  // where it was when the finger came down
};
