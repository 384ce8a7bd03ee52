#pragma once
#include <string>

#include "engine/platform/DeviceLayer.h"
#include "engine/platform/DeviceScroll.h"

/// A sheet of paper with a long text on it, which fingers and the wheel move.
class PageView : public DeviceView {
public:
    explicit PageView(const std::string& text);

    bool Update() override;
    bool Covers(Vector2 point) const override;
    void Follow(Vector2 start, Vector2 now, bool isOver) override { m_scroll.Follow(start, now, isOver); }
    void Draw(DeviceCanvas& canvas) override;

private:
    TextLayout m_text;
    DeviceScroll m_scroll;
};
