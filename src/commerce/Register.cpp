#include "commerce/Register.h"

#include "commerce/Component_NGUI_ModalConfirmPurchase.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/ShopRecords.h"

void RegisterCommerce() {
    RegisterComponent<Component_NGUI_ModalConfirmPurchase>();
    SaveFileKind::Register<SaveData_PurchaseHistory>("PurchaseHistory");
}
