#include "commerce/Register.h"

#include "save/engine/SaveFileKind.h"
#include "save/records/ShopRecords.h"

void RegisterCommerce() {
    SaveFileKind::Register<SaveData_PurchaseHistory>("PurchaseHistory");
}
