#include "objects/merge/DrawnObject.h"

#include "core/game/Game.h"
#include "creatures/Being.h"
#include "engine/drawing/Renderer.h"
#include "level/Level.h"
#include "loot/LootBundle.h"
#include "objects/merge/MatchObjectDefinition.h"

DrawnObject::DrawnObject() = default;
DrawnObject::~DrawnObject() = default;
DrawnObject::Statics& DrawnObject::S() {
    return Static<Statics>();
}

// What follows with empty bodies is the work of other source files to come.
void DrawnObject::Awake() {}
void DrawnObject::Start() {
    MainInitialization();
}
void DrawnObject::Update() {}
void DrawnObject::LateUpdate() {}
void DrawnObject::OnDestroy() {}
void DrawnObject::MainInitialization() {}
void DrawnObject::WakeUp() {}
void DrawnObject::Sleep() {}
void DrawnObject::DestroyDrawnObject(DeathReasonID) {}
void DrawnObject::DieFromNoHP() {}
bool DrawnObject::ShouldSave() const {
    return false;
}
bool DrawnObject::CanBringHome() const {
    return false;
}
bool DrawnObject::IsInASelectableState() const {
    return false;
}
std::string DrawnObject::GetDescriptionForInfoBar() const {
    return {};
}
bool DrawnObject::IsMergeableFromDragonBookUI() const {
    return false;
}
bool DrawnObject::IsInADraggableState() const {
    return false;
}
void DrawnObject::Tapped() {}
void DrawnObject::DoubleTapped() {}
void DrawnObject::Select() {}
void DrawnObject::Deselect() {}
bool DrawnObject::TryClaimForMatch(Ref<DrawnObject>) {
    return false;
}
bool DrawnObject::IsValidInputCategoryMatch(Ref<DrawnObject>) const {
    return false;
}
bool DrawnObject::UpdateDragTargetFeedback(Ref<DrawnObject>) {
    return false;
}
void DrawnObject::DroppedOnPotentialActionObject(Ref<DrawnObject>, bool) {}
void DrawnObject::TryAddDeathComponents() {}
void DrawnObject::TryRemoveDeathComponents() {}
void DrawnObject::NeighborCellJustRevived(Ref<Cell>) {}
void DrawnObject::SetOffsetToCancelOverlap(Rect) {}

std::string DrawnObject::ToString() const {
    return (Definition ? Definition->PrefabName : PrefabName) + "_" + std::to_string(m_guid);
}
int DrawnObject::CompareTo(const DrawnObject& other) const {
    int own = Definition->CollectionBookSortOrder, others = other.Definition->CollectionBookSortOrder;
    return own < others ? -1 : own > others;
}
bool DrawnObject::RequiresCellPlacement() const {
    return OriginalDefinition ? OriginalDefinition->RequiresCellPlacement : _requiresCellPlacement;
}
bool DrawnObject::HasCategory(CategoryID category) const {
    return Definition && Definition->Categories.Contains(category);
}
Ref<Being> DrawnObject::AsBeing() const {
    return dynamic_cast<Being*>(const_cast<DrawnObject*>(this));
}
Ref<Monster> DrawnObject::AsMonster() const {
    return dynamic_cast<Monster*>(const_cast<DrawnObject*>(this));
}
Ref<Enemy> DrawnObject::AsEnemy() const {
    return dynamic_cast<Enemy*>(const_cast<DrawnObject*>(this));
}
Ref<Level> DrawnObject::CurrentLevel() {
    return Game::S().CurrentLevel;
}

Vector3 DrawnObject::RootPosition() const {
    return m_root ? m_root->Position() : Vector3();
}
void DrawnObject::SetRootPosition(Vector2 position) {
    m_root->SetPosition({position, Z()});
}
Vector3 DrawnObject::DrawnObjectPosition() const {
    Vector3 offset = m_localPositionAnimTarget ? m_localPositionAnimTarget->LocalPosition() : Vector3();
    return {X() + offset.x, Y() + offset.y, Z()};
}
Ref<Renderer> DrawnObject::Renderer() const {
    if (!m_renderer) m_renderer = GetComponentInChildren<::Renderer>();
    return m_renderer;
}
Bounds DrawnObject::DrawnBounds() const {
    if (Ref<::Renderer> renderer = Renderer()) return renderer->WorldBounds();
    Vector3 place = GetNode()->Position();
    return {place, place};
}
