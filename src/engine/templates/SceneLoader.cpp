#include "engine/templates/SceneLoader.h"

#include <algorithm>

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Waits.h"
#include "engine/core/World.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Resources.h"
#include "engine/templates/TreeBuilder.h"

namespace {
struct ReadScene {
    std::vector<Json> nodes;
    std::vector<std::string> problems;
};

ReadScene Read(const std::string& name) {
    TreeBuilder builder("scene " + name, [](std::string_view each) {
        return Resources::LoadJson(each, Resources::k_template);
    });
    ReadScene scene;
    Json json = Resources::LoadJson(name, Resources::k_scene);
    if (!json.IsArray()) LogError("scene " + name + ": expected an array of nodes");
    for (const Json& node : json.Items()) scene.nodes.push_back(builder.Flatten(node));
    scene.problems = builder.Problems();
    return scene;
}

int IndexOf(const std::string& name) {
    int index = 0;
    for (const std::string& file : Files::List(Places::Package())) {
        if (!file.ends_with(Resources::k_scene)) continue;
        if (file == name + std::string(Resources::k_scene)) return index;
        ++index;
    }
    return -1;
}

std::vector<void (*)()>& BeforeFirstHooks() {
    static auto* hooks = new std::vector<void (*)()>;
    return *hooks;
}
}  // namespace

class SceneLoader {
public:
    Shared<SceneLoad> load;      // being loaded
    Shared<SceneLoad> finished;  // finished in this frame
    ReadScene scene;
    std::string active;
    Event<std::string> activeChanged;
    Event<std::string, int> loaded;

    static SceneLoader& Get() { return Static<SceneLoader>(); }

    Shared<SceneLoad> Begin(std::string_view name) {
        if (!Resources::Exists(name, Resources::k_scene)) return nullptr;
        load = Make<SceneLoad>();
        load->m_name = name;
        return load;
    }

    static Task<> ReadAhead(Shared<SceneLoad> load) {
        ReadScene scene = co_await RunOnWorker([name = load->m_name] { return Read(name); });
        if (Get().load != load) co_return;
        Get().scene = std::move(scene);
        load->m_isRead = true;
    }

    void Activate() {
        if (!load || !load->m_isRead || !load->m_isAllowed) return;
        finished = std::exchange(load, nullptr);
        ReadScene read = std::move(scene);
        World& world = World::Get();
        world.DestroyMarked();
        world.ClearScene();
        ResetSceneStatics();

        TreeBuilder builder("scene " + finished->m_name, nullptr);
        std::vector<Ref<Node>> tops = builder.Build(read.nodes, nullptr);
        for (const std::string& problem : read.problems) LogError(problem);
        for (const std::string& problem : builder.Problems()) LogError(problem);
        for (size_t i = 0; i < tops.size(); ++i) {
            if (tops[i] && read.nodes[i]["keep"].AsBool()) tops[i]->KeepAcrossScenes();
            if (tops[i] && read.nodes[i]["active"].AsBool(true)) tops[i]->SetActive(true);
        }
        active = finished->m_name;
        finished->m_isActive = true;
        activeChanged.CallEach("the notice of the active scene", active);
        loaded.CallEach("the notice of the loaded scene", active, IndexOf(active));
    }

    /// Waiting tasks resume in step "Tasks" of the same frame.
    void TellWhoWaits() {
        if (Shared<SceneLoad> done = std::exchange(finished, nullptr)) done->m_done.Set();
    }

    static bool BeginDirect(std::string_view name) {
        Shared<SceneLoad> load = Get().Begin(name);
        if (!load) return false;
        Get().scene = Read(load->m_name);
        load->m_isRead = true;
        return true;
    }
};

Shared<SceneLoad> Scenes::LoadAsync(std::string_view name) {
    Shared<SceneLoad> load = SceneLoader::Get().load ? nullptr : SceneLoader::Get().Begin(name);
    if (load) SceneLoader::ReadAhead(load).Forget();
    return load;
}
bool Scenes::Load(std::string_view name) {
    return SceneLoader::BeginDirect(name);
}
const std::string& Scenes::Active() {
    return SceneLoader::Get().active;
}
Event<std::string>& Scenes::ActiveChanged() {
    return SceneLoader::Get().activeChanged;
}
Event<std::string, int>& Scenes::Loaded() {
    return SceneLoader::Get().loaded;
}
void Scenes::BeforeFirst(void (*run)()) {
    BeforeFirstHooks().push_back(run);
}
void Scenes::RunBeforeFirst() {
    for (auto run : BeforeFirstHooks()) run();
}

void RegisterTemplates() {
    AddToFrame(FrameStep::Scenes, [] { SceneLoader::Get().Activate(); });
    AddToFrame(FrameStep::Tasks, [] { SceneLoader::Get().TellWhoWaits(); });
}
