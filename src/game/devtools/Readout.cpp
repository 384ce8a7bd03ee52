#include "devtools/Readout.h"

#include <fmt/format.h>

#include "board/camera/CameraManager.h"
#include "core/app/DEBUG.h"
#include "core/app/ZoUtils.h"
#include "devtools/LowFramerateSimulator.h"
#include "engine/drawing/Screen.h"
#include "engine/platform/DeviceLayer.h"

namespace {
std::string Lines() {
    const DEBUG& debug = DEBUG::S();
    std::string text;
    if (CameraManager::Instance()) {
        const CameraManager& camera = *CameraManager::Instance();
        if (debug.CameraDebugCoordsEnabled)
            text += fmt::format("({:.2f}, {:.2f}) Zoom: {:.2f}\n", camera.Position().x, camera.Position().y,
                                camera.Zoom());
        if (debug.CameraDebugStateEnabled) text += EnumText(camera.State) + "\n";
    }
    if (Static<ReadoutOptions>().showsFrameRate) text += ZoUtils::GetFramesPerSecond() + " fps\n";
    return text + LowFramerateSimulator::Text();
}

class Readout : public DeviceView {
public:
    bool Update() override {
        std::string text = Lines();
        if (text == m_shown) return true;
        TextStyle style;
        style.size = 18;
        style.align = TextAlign::Left;
        style.markup = false;
        style.effect = TextEffect::Outline;
        m_text = TextLayout(text, style);
        m_shown = std::move(text);
        return true;
    }
    void Draw(DeviceCanvas& canvas) override {
        constexpr float k_margin = 12;
        if (m_shown.empty()) return;
        float bottom = -DeviceLayer::HalfHeight();
        Vector2 corner{bottom * Screen::Aspect(), bottom};
        canvas.Text(m_text, corner + m_text.Size() / 2 + Vector2{k_margin, k_margin});
    }

private:
    std::string m_shown;
    TextLayout m_text;
};
}  // namespace

void ShowReadout() {
    DeviceLayer::Show(Make<Readout>());
}
