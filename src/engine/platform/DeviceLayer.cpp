#include "engine/platform/DeviceLayer.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Event.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Texture.h"
#include "engine/input/Input.h"
#include "engine/ui/UiIntent.h"

namespace {
constexpr int k_layer = 31;
constexpr Vector3 k_place{50000, 50000};  // where no other camera is looking
constexpr float k_everywhere = 5000;

struct Place {
    Ref<DeviceLayer> layer;
};

Shared<Texture> MakeDisc() {
    constexpr int k_size = 128;
    Image image(k_size, k_size);
    for (int y = 0; y < k_size; ++y)
        for (int x = 0; x < k_size; ++x) {
            float half = k_size / 2.f, distance = std::hypot(x + 0.5f - half, y + 0.5f - half);
            uint8_t* pixel = image.Row(y) + x * 4;
            pixel[0] = pixel[1] = pixel[2] = 255;
            pixel[3] = uint8_t(Clamp01((half - distance) / 2) * 255);
        }
    return Make<Texture>(std::move(image));
}
}  // namespace

void DeviceCanvas::Box(Rect box, float radius, Color color) {
    // The disc's quarters form the corners; its middle row and column are stretched to form the rest.
    radius = std::min({radius, box.width / 2, box.height / 2});
    float xs[] = {box.x, box.x + radius, box.x + box.width - radius, box.x + box.width};
    float ys[] = {box.y + box.height, box.y + box.height - radius, box.y + radius, box.y};
    constexpr float k_areas[] = {0, 0.5f, 0.5f, 1};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            Rect area{k_areas[column], k_areas[row], k_areas[column + 1] - k_areas[column],
                      k_areas[row + 1] - k_areas[row]};
            Rect place{xs[column], ys[row + 1], xs[column + 1] - xs[column], ys[row] - ys[row + 1]};
            m_painter.Picture(m_disc, area, place, m_place, {color});
        }
}

void DeviceCanvas::Fill(Color top, Color bottom) {
    const float x = k_everywhere, y = DeviceLayer::HalfHeight();
    Painter::Corner corners[] = {
        {{-x, -y}, {}, bottom}, {{x, -y}, {}, bottom}, {{x, y}, {}, top}, {{-x, y}, {}, top}};
    for (Painter::Corner& corner : corners) corner.world += Vector2(m_place.origin);
    m_painter.Corners(m_painter.White(), corners, {});
}

void DeviceCanvas::Text(const TextLayout& text, Vector2 middle, float alpha) {
    m_painter.Text(text, m_place * Matrix::From(middle, {}, {1, 1, 1}), {Color().WithAlpha(alpha)});
}

void DeviceCanvas::Clip(const std::optional<Rect>& box) {
    if (!box) return m_painter.Clip({});
    m_painter.Clip(Rect{box->x + m_place.origin.x, box->y + m_place.origin.y, box->width, box->height});
}

double DeviceView::Age() const {
    return m_since < 0 ? 0 : Time::FrameClock() - m_since;
}

float DeviceLayer::HalfHeight() {
    constexpr float k_least = 360, k_leastHalfWidth = 320;
    return std::max(k_least, k_leastHalfWidth / Screen::Aspect());
}

DeviceLayer& DeviceLayer::Get() {
    Ref<DeviceLayer>& layer = Static<Place>().layer;
    if (!layer) {
        Ref<Node> node = Node::Create("Device");
        node->KeepAcrossScenes();
        node->SetLayer(k_layer);
        node->SetPosition(k_place);
        layer = node->AddComponent<DeviceLayer>();
        layer->m_camera = node->AddComponent<Camera>();
        layer->m_camera->SetSize(HalfHeight());
        layer->m_camera->SetMask(1u << k_layer);
        layer->m_camera->SetDepth(1000);
    }
    return *layer;
}

void DeviceLayer::Show(Shared<DeviceView> view) {
    Get().m_views.push_back(std::move(view));
}
void DeviceLayer::Hide(const Shared<DeviceView>& view) {
    if (Ref<DeviceLayer> layer = Static<Place>().layer) std::erase(layer->m_views, view);
}

void DeviceLayer::UpdateViews() {
    std::vector<Shared<DeviceView>> views = m_views;  // a view may show or hide others
    for (const Shared<DeviceView>& view : views) {
        if (view->m_since < 0) view->m_since = Time::FrameClock();
        try {
            if (!view->Update()) Hide(view);
        } catch (...) {
            ReportCaughtError("a view of the device");
        }
    }
}

bool DeviceLayer::Follow(Vector2 start, Vector2 now, bool isOver) const {
    auto place = [&](Vector2 pixels) { return Vector2(m_camera->ScreenToWorld(pixels) - k_place); };
    for (size_t i = m_views.size(); i-- > 0;)
        if (Shared<DeviceView> view = m_views[i]; view->Covers(place(start))) {
            if (isOver) UiIntent::NoteClickOnDevice(now);
            try {
                view->Follow(place(start), place(now), isOver);
            } catch (...) {
                ReportCaughtError("a touch of the device's view");
            }
            return true;
        }
    return false;
}

void DeviceLayer::ReadInput() {
    Input::SetHidden(false);
    Ref<DeviceLayer> layer = Static<Place>().layer;
    if (!layer) return;
    layer->m_camera->SetSize(HalfHeight());
    // Input for a view isn't for the game, even if the view has gone by then.
    bool isTaken = std::ranges::any_of(layer->m_views, [](const auto& view) { return view->IsModal(); });
    layer->UpdateViews();
    std::vector<Touch> touches = Input::Touches();
    for (const Touch& touch : touches)
        if (touch.phase != TouchPhase::Cancelled)
            isTaken |= layer->Follow(touch.start, touch.position, touch.phase == TouchPhase::Ended);
    bool isUp = Input::WentUp("MainAction");
    if (Input::WentDown("MainAction")) layer->m_mouseStart = Input::MousePosition();
    if (isUp || Input::IsHeld("MainAction"))
        isTaken |= layer->Follow(layer->m_mouseStart, Input::MousePosition(), isUp);
    Input::SetHidden(isTaken);
}

void DeviceLayer::Draw(Painter& painter) {
    if (!m_disc) m_disc = MakeDisc();
    DeviceCanvas canvas(painter, *m_disc, GetNode()->WorldMatrix());
    for (const Shared<DeviceView>& view : m_views) view->Draw(canvas);
}

Bounds DeviceLayer::LocalBounds() const {
    return FlatBox({-k_everywhere, -k_everywhere, 2 * k_everywhere, 2 * k_everywhere});
}
