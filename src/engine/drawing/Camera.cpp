#include "engine/drawing/Camera.h"

#include <algorithm>

#include "engine/core/Json.h"
#include "engine/core/Static.h"
#include "engine/drawing/Screen.h"

namespace {
struct Cameras {
    std::vector<Ref<Camera>> on;

    void Sort() {
        std::stable_sort(on.begin(), on.end(),
                         [](const Ref<Camera>& a, const Ref<Camera>& b) { return a->Depth() < b->Depth(); });
    }
};
}  // namespace

void Camera::OnEnable() {
    Static<Cameras>().on.push_back(this);
    Static<Cameras>().Sort();
}
void Camera::OnDisable() {
    std::erase(Static<Cameras>().on, this);
}

void Camera::SetDepth(float depth) {
    m_depth = depth;
    Static<Cameras>().Sort();
}

float Camera::Aspect() const {
    return Screen::Aspect();
}

Rect Camera::View() const {
    Vector3 center = GetNode()->Position();
    float width = m_size * Aspect();
    return {center.x - width, center.y - m_size, 2 * width, 2 * m_size};
}

Vector3 Camera::ScreenToWorld(Vector3 point) const {
    Rect view = View();
    float unitsPerPixel = view.height / float(Screen::Height());
    return {view.x + point.x * unitsPerPixel, view.y + point.y * unitsPerPixel,
            GetNode()->Position().z + point.z};
}

Vector3 Camera::WorldToScreen(Vector3 world) const {
    Rect view = View();
    float pixelsPerUnit = view.height == 0 ? 0 : float(Screen::Height()) / view.height;
    return {(world.x - view.x) * pixelsPerUnit, (world.y - view.y) * pixelsPerUnit,
            world.z - GetNode()->Position().z};
}

Ref<Camera> Camera::Main() {
    for (const Ref<Camera>& camera : All())
        if (camera->m_isMain) return camera;
    return nullptr;
}
const std::vector<Ref<Camera>>& Camera::All() {
    return Static<Cameras>().on;
}

void Camera::Describe(Fields<Camera>& fields) {
    fields.Add("size", &Camera::m_size)
        .Add("mask", &Camera::m_mask)
        .Add("depth", &Camera::m_depth)
        .Add("main", &Camera::m_isMain);
}

std::string ValueJson<LayerMask>::Read(const Json& json, LayerMask& mask) {
    if (!json.IsArray()) return "expected a list of layers, each 0 to 31";
    mask.bits = 0;
    for (const Json& layer : json.Items()) {
        if (!layer.IsNumber() || layer.AsInt() < 0 || layer.AsInt() > 31)
            return "expected layers from 0 to 31";
        mask.bits |= 1u << layer.AsInt();
    }
    return {};
}
Json ValueJson<LayerMask>::Write(const LayerMask& mask) {
    Json layers = Json::MakeArray();
    for (int layer = 0; layer < 32; ++layer)
        if (mask.bits >> layer & 1) layers.Add(layer);
    return layers;
}
