#pragma once
#include <string>
#include <vector>

#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/DeviceLayer.h"
#include "engine/platform/DeviceScroll.h"

/// The developer's panel at the right edge: a tap runs an action, turns a switch, takes the next choice, or
/// lets the value be typed.
class OptionsView : public DeviceView {
public:
    bool Update() override;
    bool Covers(Vector2 point) const override;
    void Follow(Vector2 start, Vector2 now, bool isOver) override;
    void Draw(DeviceCanvas& canvas) override;

private:
    struct Row {
        std::string text, value;
        int option = -1;  // -1 for a category
    };
    void Tap(const DeveloperOption& option);
    void Type();

    std::vector<DeveloperOption> m_options;
    std::vector<Row> m_rows;
    DeviceScroll m_scroll;
    std::string m_typedName, m_typed;  // the option whose value is being typed
};
