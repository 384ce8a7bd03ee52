#include "save/slots/Register.h"

#include "save/slots/SlotScreen.h"

void RegisterSaveSlots() {
    AddSlotOptions();
    RegisterComponent<Component_SaveDataItem>();
    RegisterComponent<Component_AutoSaveData>();
    RegisterComponent<Component_SaveDataConfirm>();
}
