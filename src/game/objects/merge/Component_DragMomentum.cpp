#include "objects/merge/Component_DragMomentum.h"

#include <algorithm>
#include <utility>

#include "board/grid/Board.h"
#include "core/app/Faults.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/platform/App.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

void Component_DragMomentum::Start() {
    m_drawnObject = GetComponent<DrawnObject>();
    if (!m_drawnObject) {
        ReportFault(
            "Component_DragMomentum must be added to an object that has a DrawnObject component. Can't find "
            "one on " +
            GetNode()->Name());
        return Destroy(Ref<Component>(this));
    }
    SetEnabled(false);
}

void Component_DragMomentum::OnDrag(Vector2 displacement) {
    SetEnabled(false);
    if (ForgetIfItWaited()) return;  // catching up with the finger isn't speed
    // A slow frame covers a longer way, but the finger was no faster.
    float usualFrames = Time::UnscaledDelta() * float(App::FrameRate());
    m_dragDisplacementHistory.push_back(displacement / std::max(usualFrames, 1.f));
    if (m_dragDisplacementHistory.size() > k_dragDisplacementHistorySize)
        m_dragDisplacementHistory.pop_front();
}

/// Forgets its earlier speed if the interface, a window or a second finger kept it from following.
bool Component_DragMomentum::ForgetIfItWaited() {
    int now = Time::FrameNumber(), before = std::exchange(m_lastFrame, now);
    if (!before || now - before <= 1) return false;
    m_dragDisplacementHistory.clear();
    return true;
}

void Component_DragMomentum::DragReleased() {
    ForgetIfItWaited();
    m_residualDragTime.Reset();
    m_residualVelocity = {};
    for (Vector2 way : m_dragDisplacementHistory)
        m_residualVelocity += way / float(m_dragDisplacementHistory.size());
    m_dragDisplacementHistory.clear();
    m_lastFrame = 0;
    SetEnabled(true);
}

void Component_DragMomentum::Update() {
    m_residualVelocity *= k_residualVelocityDieoff * std::max(m_residualDragTime.PercentLeft(), 0.f);
    Displace(m_residualVelocity);
    m_residualDragTime.Update(Time::Delta());
    if (m_residualVelocity.Length() <= k_residualVelocityMagnitudeTolerance) SetEnabled(false);
}

void Component_DragMomentum::Displace(Vector2 way) {
    Vector2 place = m_drawnObject->Position2D() + way;
    if (m_drawnObject->Definition->CanDropFarOutOfBounds ||
        Board::Instance()->InWideBounds_WorldSpace(place)) {
        m_drawnObject->SetRootPosition(place);
        return m_drawnObject->UpdateZ(true);  // it may be asleep
    }
    SetEnabled(false);
    m_dragDisplacementHistory.clear();
}
