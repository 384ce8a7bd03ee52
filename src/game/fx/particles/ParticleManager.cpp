#include "fx/particles/ParticleManager.h"

#include "core/app/Faults.h"
#include "engine/core/Map.h"
#include "engine/core/Scene.h"
#include "engine/core/Static.h"
#include "objects/PrefabDB.h"

namespace {
struct Looped {
    Map<std::string, Ref<Node>> effects;
};

Ref<Node> Add(const std::string& prefabName, Ref<Node> parent, Vector3 position, const std::string& key,
              const std::string& where) {
    Ref<Node>& effect = SceneStatic<Looped>().effects.GetOrAdd(key);
    if (effect) {
        ReportFault("Trying to add duplicate particle system " + prefabName + where);
        return effect;
    }
    if (Ptr<Template> prefab = PrefabDB::GetPrefab(prefabName)) {
        effect = prefab->Create(parent);
        if (effect) effect->SetPosition(position);
    }
    return effect;
}

void Remove(const std::string& prefabName, const std::string& key, const std::string& where,
            bool showErrors) {
    Map<std::string, Ref<Node>>& effects = SceneStatic<Looped>().effects;
    if (!effects.Contains(key)) {
        if (showErrors)
            ReportFault("Trying to remove particle system " + prefabName + where + ", but none was found.");
        return;
    }
    Destroy(effects.At(key));
    effects.Remove(key);
}
}  // namespace

Ref<Node> ParticleManager::AddLoopedParticlesTo(const std::string& prefabName, Ref<Node> target,
                                                const std::string& uniqueId) {
    return Add(prefabName, target->Parent(), target->Position(), GetKey(prefabName, uniqueId),
               " to " + target->Name());
}

Ref<Node> ParticleManager::AddLoopedParticlesAt(const std::string& prefabName, Vector3 position,
                                                const std::string& key) {
    return Add(prefabName, nullptr, position, key, " with key " + key);
}

void ParticleManager::RemoveLoopedParticlesFrom(const std::string& prefabName, const std::string& key,
                                                bool showErrors) {
    Remove(prefabName, key, " with key: " + key, showErrors);
}
void ParticleManager::RemoveLoopedParticlesFrom(const std::string& prefabName, Ref<Node> target,
                                                const std::string& uniqueId, bool showErrors) {
    Remove(prefabName, GetKey(prefabName, uniqueId), " from " + target->Name(), showErrors);
}
