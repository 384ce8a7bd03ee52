#pragma once
#include <string>

#include "engine/core/Node.h"

/// Looping effects by key, so that each exists once and the code that started it can end it.
struct ParticleManager {
    /// Places it beside the target. For a known id, returns the existing one (reported).
    static Ref<Node> AddLoopedParticlesTo(const std::string& prefabName, Ref<Node> target,
                                          const std::string& uniqueId);
    static Ref<Node> AddLoopedParticlesAt(const std::string& prefabName, Vector3 position,
                                          const std::string& key);
    static void RemoveLoopedParticlesFrom(const std::string& prefabName, const std::string& key,
                                          bool showErrors);
    static void RemoveLoopedParticlesFrom(const std::string& prefabName, Ref<Node> target,
                                          const std::string& uniqueId, bool showErrors);
    static std::string GetKey(const std::string& prefabName, const std::string& uniqueId) {
        return uniqueId + prefabName;
    }
};
