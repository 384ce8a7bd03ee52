#pragma once
#include <string>
#include <vector>

#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/DeviceLayer.h"
#include "engine/platform/DeviceScroll.h"

/// The developer panel at the right edge. Tapping a category unfolds it; tapping an option runs an action,
/// toggles a switch, selects the next choice, or lets the value be typed: Up and Down change a number by one
/// step. Tapping its star pins it to the top; tapping outside the panel closes it.
class OptionsView : public DeviceView {
public:
    bool Update() override;
    bool Covers(Vector2) const override { return true; }
    bool IsModal() const override { return true; }
    void Follow(Vector2 start, Vector2 now, bool isOver) override;
    void Draw(DeviceCanvas& canvas) override;

private:
    struct Row {
        std::string text, value;
        const DeveloperOption* option = nullptr;  // none for a category
    };
    void AddRow(const DeveloperOption& option);
    void Tap(const DeveloperOption& option);
    void Type();
    void Step(bool isUp);
    void EndTyping(bool isAccepted);

    std::vector<Row> m_rows;
    DeviceScroll m_scroll;
    std::string m_typedName, m_typed;  // the option being typed, and its text
};
