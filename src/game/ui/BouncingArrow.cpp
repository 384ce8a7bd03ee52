#include "ui/BouncingArrow.h"

#include "core/app/Faults.h"
#include "engine/core/List.h"
#include "engine/core/Scene.h"
#include "engine/core/Static.h"
#include "engine/ui/Ui.h"

namespace {
struct InThisScene {
    List<Ref<BouncingArrow>> Arrows;  // in order of creation
};
}  // namespace

void BouncingArrow::Describe(Fields<BouncingArrow>& fields) {
    using T = BouncingArrow;
    fields.Add<&T::ArrowType>().Add<&T::ArrowObj>();
}

void BouncingArrow::Awake() {
    if (ArrowType != HelpArrowTypeID::NONE) return SceneStatic<InThisScene>().Arrows.Add(this);
    ReportFault(
        "Bouncing Arrow has a HelpArrowTypeID of NONE. This needs to be set to something meaningful in the "
        "editor. Arrow will be deleted.");
    Destroy(Ref<Component>(this));
}

void BouncingArrow::Enable(HelpArrowTypeID type) {
    if (type == HelpArrowTypeID::NONE) return;
    for (const Ref<BouncingArrow>& arrow : SceneStatic<InThisScene>().Arrows)
        if (arrow && arrow->ArrowType == type) return Show(arrow->ArrowObj, true);
}
void BouncingArrow::Disable(HelpArrowTypeID type) {
    if (type == HelpArrowTypeID::NONE) return ReportFault("Cannot request to disable arrows of type NONE.");
    for (const Ref<BouncingArrow>& arrow : SceneStatic<InThisScene>().Arrows)
        if (arrow && arrow->ArrowType == type) Show(arrow->ArrowObj, false);
}
std::string BouncingArrow::Shown() {
    for (const Ref<BouncingArrow>& arrow : SceneStatic<InThisScene>().Arrows)
        if (arrow && arrow->ArrowObj && arrow->ArrowObj->IsActiveInTree()) return EnumText(arrow->ArrowType);
    return "none";
}
