#include "commerce/Register.h"

#include "core/game/SavedParts.h"
#include "save/records/ShopRecords.h"

void RegisterCommerce() {
    SavedParts<SaveData_PurchaseHistory>::Register(LoadScriptID::LoadPurchaseHistory,
                                                   ZoSaveLoad::PURCHASE_HISTORY);
}
