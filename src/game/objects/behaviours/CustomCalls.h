#pragma once
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "objects/merge/ObjectEnums.h"

class DrawnObject;

/// Why a named behaviour runs.
struct CallDetails {
    TapBehaviorInput input{};
    DeathReasonID deathReason{};
    std::vector<std::string> parameters{};  // given beside the name in the table
};

/// Named behaviours for the designers' tables: what an object does besides the usual when it is made, tapped,
/// worked on or removed. Folders register theirs, each name once; an unknown name does nothing.
struct CustomCalls {
    using Call = bool (*)(Ref<DrawnObject> object, CallDetails details);
    /// The term for why running it now would waste the object; null if it wouldn't.
    using Objection = const char* (*)(const Ref<DrawnObject>& object);

    static void Register(std::string_view name, Call call, Objection objection = nullptr);
    static bool Has(std::string_view name);
    static std::vector<std::string> All();
    /// The behaviour's result: whether it succeeded, or swallowed a tap. False for an unknown name.
    static bool Run(std::string_view name, Ref<DrawnObject> object, CallDetails details = {});
    static const char* ObjectionTo(std::string_view name, const Ref<DrawnObject>& object);
};
