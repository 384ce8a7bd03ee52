#include "commerce/Register.h"

#include "commerce/Component_NGUI_ModalConfirmPurchase.h"

void RegisterCommerce() {
    RegisterComponent<Component_NGUI_ModalConfirmPurchase>();
}
