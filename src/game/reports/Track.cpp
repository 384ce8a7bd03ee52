#include "reports/Track.h"

#include "core/app/Faults.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

std::string Track::GetDrawnObjDisplayName(const MatchObjectDefinition& kind) {
    std::string name = kind.ChainName();
    if (name.empty()) name = kind.Name();
    return kind.HasVisibleLevel() ? name + "-" + std::to_string(kind.VisibleLevel) : name;
}

std::string Track::GetDrawnObjDisplayName(Ref<DrawnObject> object) {
    return GetDrawnObjDisplayName(*object->Definition);
}

void Track::ObjectCreated(const std::string& homeLevelId, Ref<DrawnObject> object, int countInLevel) {
    if (Enabled() && !object->Definition->TrackCreationInHomeLevels)
        return ReportFault(
            "Trying to track creation of an object that isn't marked as desired for tracking: " +
            object->Definition->EnglishName);
    Tell("ObjectCreated", homeLevelId, GetDrawnObjDisplayName(object), countInLevel);
}
