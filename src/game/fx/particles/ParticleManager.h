#pragma once
#include <string>

#include "engine/core/Node.h"

/// Looped effects by key, so that each is there once and whoever began it can end it.
struct ParticleManager {
    /// Beside the target, where it is. Answers the one that is there already, reported, for a known id.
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
