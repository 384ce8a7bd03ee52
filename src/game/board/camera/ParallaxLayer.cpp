#include "board/camera/ParallaxLayer.h"

#include <algorithm>

#include "core/app/Faults.h"
#include "engine/core/Scene.h"
#include "engine/drawing/Camera.h"

namespace {
constexpr float k_margin = 6;

/// How far a piece must move to wrap around, in whole widths of the region.
float WayRound(float place, float min, float max, bool isLimited, float limitMin, float limitMax) {
    auto appearsAt = [&](float edge) { return !isLimited || (limitMin <= edge && edge <= limitMax); };
    float width = max - min;
    if (place < min && appearsAt(max)) return float(ToInt((min - place) / width) + 1) * width;
    if (place > max && appearsAt(min)) return -float(ToInt((place - max) / width) + 1) * width;
    return 0;
}
}  // namespace

void ParallaxLayer::Describe(Fields<ParallaxLayer>& fields) {
    using T = ParallaxLayer;
    fields.Add<&T::m_cameraOriginPoint>().Add<&T::m_parallaxType>();
    fields.Add<&T::m_movementFactor>().Add<&T::m_lockX>().Add<&T::m_lockY>();
    fields.Add<&T::m_wrapX>().Add<&T::m_limitWrappingToRegionX>();
    fields.Add<&T::m_wrapLimitLeft>().Add<&T::m_wrapLimitRight>();
    fields.Add<&T::m_wrapY>().Add<&T::m_limitWrappingToRegionY>();
    fields.Add<&T::m_wrapLimitBottom>().Add<&T::m_wrapLimitTop>();
}

void ParallaxLayer::Start() {
    if (!m_cameraOriginPoint) {
        ReportFault("Parallax Layer's Origin Point is not set. (" + GetNode()->Name() + ")");
        return Destroy(GetNode());
    }
    m_startingLocalPosition = GetNode()->LocalPosition();
    List<Ref<Node>> pieces = GetNode()->Children();
    if (pieces.IsEmpty()) m_wrapX = m_wrapY = false;
    if (!m_wrapX && !m_wrapY) return;
    Vector3 first = pieces[0]->Position();
    Bounds all{first, first};
    for (const Ref<Node>& piece : pieces) all.Include(piece->Position());
    m_bounds = {all.min.x - k_margin, all.max.x + k_margin, all.min.y - k_margin, all.max.y + k_margin};
}

void ParallaxLayer::LateUpdate() {
    Ref<Camera> camera = Camera::Main();
    if (!camera || !m_cameraOriginPoint) return;
    Vector2 eye = camera->GetNode()->Position(), origin = m_cameraOriginPoint->Position(), way = eye - origin;
    way *= m_parallaxType == ParallaxTypeID::Foreground ? -m_movementFactor : m_movementFactor;
    GetNode()->SetLocalPosition(m_startingLocalPosition + Vector3(m_lockX ? 0 : way.x, m_lockY ? 0 : way.y));
    if (!m_wrapX && !m_wrapY) return;
    m_bounds.CenterOn(eye.x, eye.y);
    for (const Ref<Node>& piece : GetNode()->Children()) Wrap(piece);
}

void ParallaxLayer::Wrap(const Ref<Node>& piece) const {
    Vector3 place = piece->Position(), way;
    if (m_wrapX)
        way.x = WayRound(place.x, m_bounds.Left, m_bounds.Right, m_limitWrappingToRegionX, m_wrapLimitLeft,
                         m_wrapLimitRight);
    if (m_wrapY)
        way.y = WayRound(place.y, m_bounds.Bottom, m_bounds.Top, m_limitWrappingToRegionY, m_wrapLimitBottom,
                         m_wrapLimitTop);
    if (way.x != 0 || way.y != 0) piece->SetLocalPosition(piece->LocalPosition() + way);
}
