#include "objects/merge/LookCheck.h"

#include <fmt/format.h>

#include <cmath>
#include <map>
#include <numbers>

#include "board/fog/Component_FilledWithDeath.h"
#include "board/fog/DeadLevel.h"
#include "core/game/Game.h"
#include "creatures/Being.h"
#include "creatures/MonsterScale.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/motion/Tweens.h"
#include "engine/templates/Template.h"
#include "fx/motion/Component_BaseAnimTween.h"
#include "fx/motion/Component_BurstToTarget.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

namespace {
/// Signs and fog get their looks from what they belong to, creatures hop at work, life flies, and houses
/// shake briefly when a dragon goes to bed.
bool IsAtRest(const DrawnObject& object) {
    Ref<Being> being = object.AsBeing();
    bool isAtWork = being && being->ActionTarget(),
         flies = bool(object.GetComponent<Component_BurstToTarget>()),
         shakes = Tweens::IsAnyPassing(object.GetNode());
    return object.Idle() && !object.Selected() && !isAtWork && !flies && !shakes && object.Definition &&
           object.Definition->Saves && object.GetNode()->IsActiveInTree();
}

struct Look {
    const DrawnObject& object;
    std::string part;  // "/Leaf"; empty for the object itself
    std::string odd;

    void Expect(float now, float usual, const char* what, float play = 0.001f) {
        if (std::abs(now - usual) > play)
            odd +=
                fmt::format("{}{}: {} {:.3g} instead of {:.3g}\n", object.ToString(), part, what, now, usual);
    }

    void ComparePose() {
        constexpr float k_bob = 0.15f, k_sway = 3;  // no idle motion goes this far
        Ref<Node> body = object.GetNode(), moved = object.m_localPositionAnimTarget;
        Vector3 size = body->LocalScale(), place = moved->LocalPosition();
        Quaternion turn = object.m_originalRotation.Inverse() * body->LocalRotation();
        float tilt = 2 * std::acos(std::min(std::abs(turn.w), 1.f)) * 180 / std::numbers::pi_v<float>;
        Expect(size.x, object.m_restingScale.x, "width");
        Expect(size.y, object.m_restingScale.y, "height");
        Expect(place.x, object.m_originalPosition.x, "place across", k_bob);
        Expect(place.y, object.m_originalPosition.y, "place up", k_bob);
        Expect(tilt, 0, "angle", k_sway);
        Expect(object.Z(), object.GetProperZDepth(), "depth", k_bob);
        if (!object.GetComponent<MonsterScale>())
            Expect(object.m_root->LocalScale().y, 1, "scale of the root");
        for (const Ref<Node>& node : {body, moved})
            Expect(float(Tweens::Count(node)),
                   float(Tweens::IsRunning(node, Component_BaseAnimTween::k_name) +
                         Tweens::IsRunning(node, Component_BaseAnimTween::k_jitter)),
                   "motions");
    }

    /// Only compares parts of the template: the object may have signs of its own.
    void CompareParts(const Node& now, const Node& fresh) {
        auto drawn = now.GetComponent<SpriteRenderer>(), usual = fresh.GetComponent<SpriteRenderer>();
        if (drawn && usual) CompareSprite(*drawn, *usual);
        for (const Ref<Node>& child : fresh.Children())
            if (Ref<Node> own = now.Find(child->Name())) {
                part = "/" + child->Name();
                CompareParts(*own, *child);
            }
    }
    void CompareSprite(const SpriteRenderer& now, const SpriteRenderer& fresh) {
        const Material& colors = *now.SharedMaterial();
        Shared<Material> usual = fresh.SharedMaterial();
        if (const DeadLevel* death =
                object.Dead() ? DeadLevel::Find(object.DeathComponent->Level()) : nullptr)
            if (death->GroundMaterial) usual = death->GetSharedMaterialForSpriteAtDeadLevel(*usual);
        Expect(colors.Hue(), usual->Hue(), "hue");
        Expect(colors.Saturation(), usual->Saturation(), "saturation");
        Expect(colors.Value(), usual->Value(), "brightness");
        Color color = now.GetColor(), usualColor = fresh.GetColor();
        Expect(color.r, usualColor.r, "red");
        Expect(color.g, usualColor.g, "green");
        Expect(color.b, usualColor.b, "blue");
        Expect(color.a, usualColor.a, "opacity");
        Expect(float(now.Queue()), float(fresh.Queue()), "queue");
        Expect(float(now.SortingLayer()), float(fresh.SortingLayer()), "layer");
        Expect(float(now.Order()), float(fresh.Order()), "order");
    }
};

struct OddOnes {
    std::map<uint64_t, int> times;  // how often in a row, by guid
};
}  // namespace

std::string OddLook(const DrawnObject& object) {
    if (!IsAtRest(object)) return "";
    Look look{.object = object};
    look.ComparePose();
    Ptr<Template> made = FindTemplate(object.Definition->PrefabName);
    Ref<Node> prototype = made ? made->Prototype() : nullptr;
    if (auto fresh = prototype ? prototype->GetComponentInChildren<DrawnObject>(true) : nullptr)
        look.CompareParts(*object.GetNode(), *fresh->GetNode());
    return look.odd;
}

std::string OddLooksAtRest() {
    constexpr int k_framesBetween = 30, k_times = 8;  // 4 seconds
    if (Time::FrameNumber() % k_framesBetween != 0 || Game::IsSimulationPaused()) return "";
    auto& times = SceneStatic<OddOnes>().times;
    std::string odd;
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects()) {
        std::string look = OddLook(*object);
        if (look.empty())
            times.erase(object->Guid());
        else if (++times[object->Guid()] == k_times)
            odd += look;
    }
    return odd;
}
