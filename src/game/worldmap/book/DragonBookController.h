#pragma once
#include "worldmap/book/DragonBook.h"

class DragonBookView;
enum class GameActionTypeID : int;

/// What the dragon book does. It keeps the book in step with the board from its first opening to the end of
/// the scene, also while the book is closed.
class DragonBookController : public Object {
public:
    explicit DragonBookController(Ref<DragonBookView> view);

    /// The book opens.
    void Show();
    void OnSwitchTab(const std::string& breedId);
    void ShowBook(bool isOtherPage);
    DragonBook& Book() { return m_book; }

    /// For developers: all that is in the book.
    void PrintDragonItemInfo() const;

    // ---- With a dragon or an egg in it, by guid ----
    void OnInfo(uint64_t guid);
    void OnRename(uint64_t guid);
    void OnMerge(uint64_t guid);

private:
    void PersistDragonBook();
    void OnObjSpawn(Ref<DrawnObject> object);
    void OnObjDestroy(Ref<DrawnObject> object) { m_book.RemoveObj(object); }
    void OnMayBeTakenChanged(Ref<DrawnObject> object);

    // ---- Merging (DragonBookController_Merging.cpp) ----
    void MergeConfirmed(uint64_t guid);
    void OnAction(GameActionTypeID action, Ref<DrawnObject> object, int count);

    Ref<DragonBookView> m_view;
    DragonBook m_book;
    std::string m_activeBreed;
    List<uint64_t> m_mergedGuid;  // who leads a merge after which the book opens again
};
