#include "worldmap/book/Register.h"

#include "core/game/SavedParts.h"
#include "engine/core/Scene.h"
#include "engine/script/Console.h"
#include "save/records/PlayerRecord.h"
#include "worldmap/book/BreedHeads.h"
#include "worldmap/book/DragonBookController.h"
#include "worldmap/book/DragonBookPip.h"
#include "worldmap/book/DragonBookView.h"

void RegisterDragonBook() {
    RegisterComponent<DragonBookPip>();
    RegisterComponent<DragonBookTabView>();
    RegisterComponent<DragonBookItemView>();
    RegisterComponent<DragonBookView>();
    RegisterComponent<BreedHead>();
    RegisterComponent<BreedHeads>();
    Console::AddCommand("PrintDragonItemInfo", [](const std::vector<std::string>&) {
        if (Ref<DragonBookView> book = FindComponent<DragonBookView>())
            book->Controller().PrintDragonItemInfo();
    });
    SavedParts<SaveData_PlayerData>::AddPairs([](auto& saved, auto copy) {
        copy(saved.m_ShowMerge3BtnWhenPrefer5, DragonBookView::S().ShowMerge3Btn);
    });
}
