#include "objects/merge/ISavedPart.h"

#include <vector>

#include "objects/merge/DrawnObject.h"

namespace {
std::vector<ISavedPart::Adder>& Adders() {
    static auto* adders = new std::vector<ISavedPart::Adder>;
    return *adders;
}
}  // namespace

void ISavedPart::AddWhenLoaded(Adder adder) {
    Adders().push_back(adder);
}

void ISavedPart::SaveAll(const DrawnObject& object, SaveData_DrawnObject& record) {
    for (const Ref<ISavedPart>& part : object.GetNode()->GetComponents<ISavedPart>()) part->SavePart(record);
}

void ISavedPart::LoadAll(Ref<DrawnObject> object, const SaveData_DrawnObject& record) {
    for (Adder add : Adders()) add(object, record);
    for (const Ref<ISavedPart>& part : object->GetNode()->GetComponents<ISavedPart>()) part->LoadPart(record);
}
