#include "save/records/ProgressRecords.h"

#include "core/app/Faults.h"
#include "engine/core/Text.h"

void SaveData_DragonBook::TakeOverOldNames() {
    for (std::vector<std::string>* breeds : {&seenBreeds, &discoveredBreeds})
        for (std::string& breed : *breeds)
            if (breed.starts_with("Obj/") && breed.compare(4, 5, "Chain") == 0)
                breed = Replaced(breed, "Obj/", "");
}

SaveData_TimeStamp SaveData_InnerMetrics::MostRecentSpend() const {
    if (TimeStamp_MostRecentSpend) return *TimeStamp_MostRecentSpend;
    ReportFault("NumPurchasesMade is " + std::to_string(NumPurchasesMade) +
                ", but TimeStamp_MostRecentSpend is null. Setting to default value of now.");
    return TimeStamp().GetSaveDataObject();
}
