#include "engine/motion/Tweens.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/motion/TweenedNode.h"

namespace {
constexpr float k_rounding = 1e-5f;  // sums of frame times are slightly off
constexpr uint32_t k_noNode = ~0u;

TweenedNode::Property PropertyOf(TweenKind kind) {
    switch (kind) {
        case TweenKind::PunchScale:
        case TweenKind::ScaleTo:
        case TweenKind::ScaleBy: return TweenedNode::Scale;
        case TweenKind::RotateTo:
        case TweenKind::RotateBy: return TweenedNode::Angle;
        default: return TweenedNode::Position;
    }
}
bool IsSwing(TweenKind kind) {
    return kind != TweenKind::MoveTo && kind != TweenKind::ScaleTo && kind != TweenKind::RotateTo;
}
bool IsScale(TweenKind kind) {
    return PropertyOf(kind) == TweenedNode::Scale;
}

/// Exact at both ends.
float Between(float from, float to, float share) {
    return share == 1 ? to : from + (to - from) * share;
}

/// Not from `EngineRandom`: shakes look the same in every run, whether seeded or not.
float Random(float limit) {
    struct Generator {
        uint32_t state = 1;
    };
    uint32_t& state = Static<Generator>().state;
    state = state * 1664525 + 1013904223;
    return (float(state >> 8) / float(1 << 23) - 1) * limit;
}

/// A running tween of a node or a value.
struct Running {
    uint32_t id;
    uint32_t node = k_noNode;  // index among the tweened nodes; none for a value
    TweenKind kind = TweenKind::MoveTo;
    Ease ease;
    TweenLoop loop = TweenLoop::None;
    bool isLocal = true;
    bool hasBegun = false, isSwinging = false, isGoingBack = false, isPaused = false, isOver = false;
    float seconds;
    float elapsed;  // in this leg; negative during the delay
    float x, y;     // for a value, its ends
    uint64_t name = 0;
    Vector3 from;  // the initial rest value
    Vector3 part;  // its part of the node's swing
    Callback<void()> onComplete;
    Callback<void(float)> onStep;

    bool IsValue() const { return node == k_noNode; }
};
}  // namespace

/// All running tweens, in order of creation.
class TweenList {
public:
    static TweenList& Get() { return Static<TweenList>(); }

    TweenHandle Add(Running tween) {
        TweenHandle handle;
        handle.m_id = tween.id = ++m_lastId;
        if (!tween.IsValue()) m_nodes[tween.node].tweens.push_back(tween.id);
        m_running.push_back(std::move(tween));
        return handle;
    }

    Running* Find(const TweenHandle& handle) {
        auto found = FromId(handle.m_id);
        return found == m_running.end() || found->id != handle.m_id || found->isOver ? nullptr : &*found;
    }

    /// The node's index among the tweened ones, or none.
    uint32_t PlaceOf(const Ref<Node>& node) const {
        if (!node || node->HandleIndex() >= m_places.size()) return k_noNode;
        uint32_t place = m_places[node->HandleIndex()];
        return place != k_noNode && m_nodes[place].node == node ? place : k_noNode;
    }
    TweenedNode* FindNode(const Ref<Node>& node) {
        uint32_t place = PlaceOf(node);
        return place == k_noNode ? nullptr : &m_nodes[place];
    }

    uint32_t Enter(Ref<Node> node, TweenKind kind) {
        uint32_t handle = node->HandleIndex();  // throws if it is none
        uint32_t place = PlaceOf(node);
        if (place == k_noNode) {
            if (m_free.empty()) {
                place = uint32_t(m_nodes.size());
                m_nodes.emplace_back(node);
            } else {
                place = m_free.back();
                m_free.pop_back();
                m_nodes[place] = TweenedNode(node);
            }
            if (m_places.size() <= handle) m_places.resize(handle + 1, k_noNode);
            m_places[handle] = place;
        }
        m_nodes[place].scaling += IsScale(kind);
        return place;
    }

    /// Ends a tween without calling back. It stays in the list until the next step is done.
    void End(Running& tween) {
        if (tween.isOver) return;
        tween.isOver = m_hasEnded = true;
        if (tween.IsValue()) return;
        TweenedNode& node = m_nodes[tween.node];
        if (tween.isSwinging) node.Settle(PropertyOf(tween.kind), tween.part);
        node.scaling -= IsScale(tween.kind);
        std::erase(node.tweens, tween.id);
        if (!node.tweens.empty()) return;
        node.node = nullptr;
        m_free.push_back(tween.node);
        for (const Ref<Component>& each : std::exchange(node.resting, {}))
            if (each) each->SetUpdating(true);
    }
    template <class F>
    void EndOn(const Ref<Node>& node, F matches) {
        uint32_t place = PlaceOf(node);
        if (place == k_noNode) return;
        const std::vector<uint32_t>& ids = m_nodes[place].tweens;
        for (size_t i = 0; i < ids.size();) {
            Running& tween = *FromId(ids[i]);
            if (matches(tween))
                End(tween);  // this removes it from the ids
            else
                ++i;
        }
    }
    template <class F>
    bool AnyOn(const Ref<Node>& node, F matches) {
        uint32_t place = PlaceOf(node);
        return place != k_noNode &&
               std::ranges::any_of(m_nodes[place].tweens, [&](uint32_t id) { return matches(*FromId(id)); });
    }
    void EndAll() {
        for (Running& tween : m_running) End(tween);
    }

    void Step(float delta) {
        // Tweens started by callbacks begin with the next step.
        size_t count = delta > 0 ? m_running.size() : 0;
        for (size_t i = 0; i < count; ++i)
            if (!m_running[i].isOver) Advance(i, delta);
        if (std::exchange(m_hasEnded, false))
            std::erase_if(m_running, [](const Running& tween) { return tween.isOver; });
    }

private:
    /// The first one that isn't older.
    std::vector<Running>::iterator FromId(uint32_t id) {
        return std::lower_bound(m_running.begin(), m_running.end(), id,
                                [](const Running& tween, uint32_t other) { return tween.id < other; });
    }

    // By index, as callbacks may start tweens, which moves the list in memory.
    void Advance(size_t index, float delta) {
        Running& tween = m_running[index];
        if (!tween.IsValue()) {
            const Node* node = m_nodes[tween.node].node.Get();
            if (!node) return End(tween);
            if (!node->IsActiveInTree()) return;
        }
        if (tween.isPaused) return;
        tween.elapsed += delta;
        if (tween.elapsed < -k_rounding) return;
        bool isLegDone = tween.elapsed >= tween.seconds - k_rounding;
        float time = isLegDone ? 1 : std::max(tween.elapsed, 0.f) / tween.seconds;
        if (tween.isGoingBack) time = 1 - time;
        if (!tween.IsValue())
            Move(tween, time, isLegDone && tween.loop == TweenLoop::None);
        else if (tween.onStep)
            Call([step = tween.onStep, value = Between(tween.x, tween.y, Eased(tween.ease, time))] {
                step(value);
            });
        if (isLegDone && !m_running[index].isOver) EndLeg(m_running[index]);
    }

    void EndLeg(Running& tween) {
        Callback<void()> onComplete = tween.onComplete;
        if (tween.loop == TweenLoop::None) {
            End(tween);
        } else {
            tween.elapsed = std::max(tween.elapsed - tween.seconds, 0.f);
            if (tween.elapsed >= tween.seconds) tween.elapsed = 0;  // at most one leg per frame
            if (tween.loop == TweenLoop::PingPong) {
                tween.isGoingBack = !tween.isGoingBack;
            } else if (tween.kind == TweenKind::RotateBy) {
                TweenedNode::Value& angle = m_nodes[tween.node].Read(TweenedNode::Angle);
                angle.rest.z = std::fmod(angle.rest.z + tween.part.z, 360.f);
                angle.swing = angle.swing - tween.part;
                tween.part = {};
            }
        }
        if (onComplete) Call(onComplete);
    }

    template <class F>
    static void Call(const F& call) {
        try {
            call();
        } catch (...) {
            ReportCaughtError("a tween's callback");
        }
    }

    void Move(Running& tween, float time, bool isLast) {
        TweenedNode& node = m_nodes[tween.node];
        TweenedNode::Property property = PropertyOf(tween.kind);
        TweenedNode::Value& value = node.Read(property);
        if (!std::exchange(tween.hasBegun, true)) Begin(tween, *node.node, value);
        if (IsSwing(tween.kind)) {
            Vector3 part = Swing(tween, time);
            if (!tween.isLocal && property == TweenedNode::Position)
                if (Ref<Node> parent = node.node->Parent())
                    part = parent->WorldMatrix().Inverse().Direction(part);
            value.swing += part - tween.part;
            tween.part = part;
            if (isLast) {
                node.Settle(property, part);
                tween.isSwinging = false;
            }
        } else {
            Approach(tween, Eased(tween.ease, time), *node.node, value);
        }
        node.Write(property);
    }

    static void Begin(Running& tween, const Node& node, TweenedNode::Value& value) {
        tween.isSwinging = IsSwing(tween.kind);
        value.swinging += tween.isSwinging;
        tween.from = value.rest;
        if (tween.kind == TweenKind::RotateTo)  // take the shorter way round
            tween.from.z = tween.x - std::remainder(tween.x - value.rest.z, 360.f);
        else if (tween.kind == TweenKind::MoveTo && !tween.isLocal && node.Parent())
            tween.from = node.Parent()->ToWorld(value.rest);
    }

    static Vector3 Swing(const Running& tween, float time) {
        switch (tween.kind) {
            case TweenKind::PunchScale:
            case TweenKind::PunchPosition: return Vector3(tween.x, tween.y) * Eased(Ease::Punch, time);
            case TweenKind::ShakePosition: return Vector3(Random(tween.x), Random(tween.y)) * (1 - time);
            case TweenKind::ScaleBy:
                return Vector3(tween.from.x * (tween.x - 1), tween.from.y * (tween.y - 1)) *
                       Eased(tween.ease, time);
            case TweenKind::RotateBy: return {0, 0, tween.x * Eased(tween.ease, time)};
            default: return Vector3(tween.x, tween.y) * Eased(tween.ease, time);
        }
    }

    static void Approach(const Running& tween, float share, const Node& node, TweenedNode::Value& value) {
        if (tween.kind == TweenKind::RotateTo) {
            value.rest.z = Between(tween.from.z, tween.x, share);
            return;
        }
        Ref<Node> parent = tween.isLocal || tween.kind != TweenKind::MoveTo ? nullptr : node.Parent();
        Vector3 place = parent ? parent->ToWorld(value.rest) : value.rest;
        place.x = Between(tween.from.x, tween.x, share);
        place.y = Between(tween.from.y, tween.y, share);
        value.rest = parent ? parent->ToLocal(place) : place;
    }

    std::vector<Running> m_running;
    bool m_hasEnded = false;  // some have ended
    uint32_t m_lastId = 0;
    std::vector<TweenedNode> m_nodes;
    std::vector<uint32_t> m_free;    // unused indexes among the nodes
    std::vector<uint32_t> m_places;  // indexed by the node's handle
};

bool TweenHandle::IsRunning() const {
    return TweenList::Get().Find(*this);
}
void TweenHandle::Stop() const {
    if (Running* tween = TweenList::Get().Find(*this)) TweenList::Get().End(*tween);
}
void TweenHandle::Pause() const {
    if (Running* tween = TweenList::Get().Find(*this)) tween->isPaused = true;
}
void TweenHandle::Resume() const {
    if (Running* tween = TweenList::Get().Find(*this)) tween->isPaused = false;
}
void TweenHandle::SetOnComplete(Callback<void()> onComplete) const {
    if (Running* tween = TweenList::Get().Find(*this)) tween->onComplete = std::move(onComplete);
}

TweenHandle Tweens::Start(Ref<Node> node, const TweenRequest& request) {
    return TweenList::Get().Add({.node = TweenList::Get().Enter(node, request.kind),
                                 .kind = request.kind,
                                 .ease = request.ease,
                                 .loop = request.loop,
                                 .isLocal = request.isLocal,
                                 .seconds = std::max(request.seconds, 0.f),
                                 .elapsed = -std::max(request.delay, 0.f),
                                 .x = request.x,
                                 .y = request.y,
                                 .name = HashOf(request.name),
                                 .onComplete = request.onComplete});
}

TweenHandle Tweens::Start(const ValueTween& value) {
    return TweenList::Get().Add({.ease = value.ease,
                                 .seconds = std::max(value.seconds, 0.f),
                                 .elapsed = -std::max(value.delay, 0.f),
                                 .x = value.from,
                                 .y = value.to,
                                 .onComplete = value.onComplete,
                                 .onStep = value.onStep});
}

void Tweens::Stop(Ref<Node> node, std::string_view name) {
    TweenList::Get().EndOn(node, [name = HashOf(name)](const Running& tween) { return tween.name == name; });
}
void Tweens::StopKind(Ref<Node> node, std::string_view kind) {
    TweenList::Get().EndOn(node, [start = LowerCase(kind)](const Running& tween) {
        return LowerCase(EnumText(tween.kind)).starts_with(start);
    });
}
void Tweens::StopAll(Ref<Node> node) {
    TweenList::Get().EndOn(node, [](const Running&) { return true; });
}
void Tweens::StopAll() {
    TweenList::Get().EndAll();
}

int Tweens::Count(Ref<Node> node) {
    const TweenedNode* found = TweenList::Get().FindNode(node);
    return found ? int(found->tweens.size()) : 0;
}
bool Tweens::IsScaling(Ref<Node> node) {
    const TweenedNode* found = TweenList::Get().FindNode(node);
    return found && found->scaling > 0;
}
bool Tweens::IsRunning(Ref<Node> node, std::string_view name) {
    return TweenList::Get().AnyOn(node,
                                  [name = HashOf(name)](const Running& tween) { return tween.name == name; });
}
bool Tweens::IsAnyPassing(Ref<Node> node) {
    return TweenList::Get().AnyOn(node, [](const Running& tween) { return tween.loop == TweenLoop::None; });
}

bool Tweens::RestWhileMoving(Ref<Node> node, Component& component) {
    TweenedNode* moved = TweenList::Get().FindNode(node);
    if (!moved) return false;
    if (!std::ranges::count(moved->resting, &component)) moved->resting.push_back(&component);
    component.SetUpdating(false);
    return true;
}

void tweens::StepAll() {
    TweenList::Get().Step(Time::Delta());
}
