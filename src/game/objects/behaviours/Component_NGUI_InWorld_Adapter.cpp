#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"

#include <deque>

#include "engine/core/Map.h"
#include "engine/core/Scene.h"
#include "engine/core/Static.h"
#include "engine/drawing/Camera.h"
#include "engine/ui/UiButton.h"
#include "fx/RoomOverBoard.h"
#include "objects/PrefabDB.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/merge/DrawnObject.h"

using Adapter = Component_NGUI_InWorld_Adapter;

struct Adapter::ObjStruct {
    bool Active = false;
    Ref<Node> Obj;  // the panel
    Ref<Adapter> adapter;
    Ref<Node> Owner;
};
struct Adapter::Pool {
    Map<std::string, std::deque<ObjStruct>> storageDictionary;  // by template name
    static Pool& Here() { return SceneStatic<Pool>(); }
};

Adapter::ObjStruct& Adapter::GetOrCreateObjStruct(const std::string& prefabName, bool single,
                                                  const Callback<bool(const ObjStruct&)>& filter) {
    std::deque<ObjStruct>& entries = Pool::Here().storageDictionary.GetOrAdd(prefabName);
    std::erase_if(entries, [](const ObjStruct& entry) { return !entry.Obj; });
    for (ObjStruct& entry : entries)
        if (single || filter(entry)) return entry;
    ObjStruct& entry = entries.emplace_back();
    if (Ptr<Template> prefab = PrefabDB::GetPrefab(prefabName)) entry.Obj = prefab->CreateInactive();
    if (!entry.Obj) return entry;
    entry.adapter = entry.Obj->GetComponentInChildren<Adapter>(true);
    if (!entry.adapter) entry.adapter = entry.Obj->AddComponent<Adapter>();
    entry.adapter->originDiffY = entry.adapter->diffY;
    entry.adapter->m_progressMeter = entry.Obj->AddComponent<Component_ProgressMeter>();
    return entry;
}

Ref<Node> Adapter::Toggle(const std::string& prefabName, Ref<Node> owner, const Options& options) {
    ObjStruct& entry = GetOrCreateObjStruct(
        prefabName, options.single, {owner, [=](const ObjStruct& each) { return each.Owner == owner; }});
    if (!entry.Obj) return nullptr;
    if (entry.Active && entry.Owner == owner) {
        entry.Obj->SetActive(false);
        entry.Active = false;
    } else {
        ShowFor(entry, owner, options);
    }
    return entry.Obj;
}

Ref<Node> Adapter::ShowSingle(const std::string& prefabName, Ref<Node> owner, const Options& options) {
    ObjStruct& entry = GetOrCreateObjStruct(prefabName, true, {});
    if (entry.Obj) ShowFor(entry, owner, options);
    return entry.Obj;
}

void Adapter::ShowFor(ObjStruct& entry, Ref<Node> owner, const Options& options) {
    Ref<Adapter> adapter = entry.adapter;
    Ref<Component_ProgressMeter> meter = adapter->m_progressMeter;
    if (entry.Owner != owner) {
        adapter->diffY = adapter->originDiffY;
        if (auto settings = owner->GetComponentInChildren<Component_NGUI_InWorld_Settings>(true))
            adapter->diffY = settings->offsetY;
        meter->AlwaysShowSpeedUpBtn = options.alwaysShowSpeedUpBtn;
        adapter->SetRoot(owner);
        if (options.speedUp)
            meter->TryInitSpeedUpButton({adapter, [=, run = options.speedUp] { run(owner); }});
        if (options.callback)
            meter->CallOnUpdate(
                {adapter, [=, fill = options.callback, panel = entry.Obj](
                              Ref<UiProgressBar> bar, Ref<UiLabel>) { fill(bar, panel, false); }});
    }
    if (options.callback) options.callback(meter->ProgressBarSlider, entry.Obj, true);
    entry.Owner = owner;
    meter->ForceUpdate();
    entry.Obj->SetActive(true);
    entry.Active = true;
}

void Adapter::Hide(const std::string& prefabName, Ref<Node> panel) {
    auto* entries = Pool::Here().storageDictionary.Find(prefabName);
    if (!entries) return;
    for (ObjStruct& entry : *entries)
        if (entry.Obj && (!panel || entry.Obj == panel)) {
            entry.Obj->SetActive(false);
            entry.Active = false;
            return;
        }
}

/// Hangs it over this owner, and removes it with the owner.
void Adapter::SetRoot(Ref<Node> owner) {
    Ref<Node> place = owner;
    auto object = owner->GetComponentInChildren<DrawnObject>();
    if (object != crtDrawn) {
        if (crtDrawn) Listen(false);
        crtDrawn = object;
        if (crtDrawn) Listen(true);
    }
    if (object) {
        place = object->m_root;
        if (auto marker = GetNode()->GetComponentInChildren<Component_NGUI_InWorld_Diff_DrawnTop>(true)) {
            marker->DiffTop = bool(object->m_top);
            if (object->m_top) diffY += object->m_top->Position().y - place->Position().y - 0.3f;
        }
    }
    m_progressMeter->Init(place, m_progressMeter->GetNode(), diffY, false);
}

void Adapter::Listen(bool isOn) {
    for (auto* event : {&crtDrawn->OnDrawnObjDestroyed, &crtDrawn->OnDrawnObjProgressInactivation})
        isOn ? event->Add({this, &Adapter::Release}) : event->Remove({this, &Adapter::Release});
    auto& progress = crtDrawn->OnDrawnObjProgressTrigger;
    isOn ? progress.Add({this, &Adapter::Refresh}) : progress.Remove({this, &Adapter::Refresh});
}

void Adapter::Release(Ref<DrawnObject>) {
    for (auto& [name, entries] : Pool::Here().storageDictionary)
        for (ObjStruct& entry : entries)
            if (entry.adapter == this) {
                entry.Active = false;
                entry.Owner = nullptr;
                entry.Obj->SetActive(false);
            }
    if (crtDrawn) Listen(false);
    crtDrawn = nullptr;
}
void Adapter::Refresh(Ref<DrawnObject>) {
    m_progressMeter->ForceUpdate();
}

void Adapter::Describe(Fields<Adapter>& fields) {
    fields.Add<&Adapter::diffY>();
}
void Component_NGUI_InWorld_Settings::Describe(Fields<Component_NGUI_InWorld_Settings>& fields) {
    fields.Add<&Component_NGUI_InWorld_Settings::offsetY>();
}

void Component_NGUI_InWorld_SyncDrawnObject::SetDrawnObject(Ref<DrawnObject> object, Vector2 offset,
                                                            const Callback<void()>& clicked) {
    m_object = object;
    m_offset = offset;
    if (auto button = clicked ? GetNode()->GetComponentInChildren<UiButton>(true) : nullptr)
        button->Clicked.Add(clicked);
    LateUpdate();  // after a tap, it is drawn once before its own update
}
void Component_NGUI_InWorld_SyncDrawnObject::LateUpdate() {
    if (!m_object) return Destroy(GetNode());
    GetNode()->SetPosition(m_object->Position2D() + m_offset);
    Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    RoomOverBoard::Frame frame =
        RoomOverBoard::WithWhatRuns(RoomOverBoard::k_tagsAndTabs, *camera, GetNode()->Position().x);
    Vector2 way =
        RoomOverBoard::WayInto(RoomOverBoard::PlaceOf(GetNode()), RoomOverBoard::ViewWithin(*camera, frame));
    // Don't move it away from its object, which may be out of sight.
    const float across = 1, down = m_offset.y + 0.5f;
    way = {Clamp(way.x, -across, across), Clamp(way.y, -down, 0.f)};
    GetNode()->SetPosition(GetNode()->Position() + Vector3(way));
}
