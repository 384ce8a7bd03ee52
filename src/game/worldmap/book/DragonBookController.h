#pragma once
#include "worldmap/book/DragonBook.h"

class DragonBookView;
enum class GameActionTypeID : int;

/// The logic of the dragon book. Keeps the book up to date with the board from its first opening to the end
/// of the scene, even while it is closed.
class DragonBookController : public Object {
public:
    explicit DragonBookController(Ref<DragonBookView> view);

    /// Opens the book.
    void Show();
    void OnSwitchTab(const std::string& breedId);
    void ShowBook(bool isOtherPage);
    DragonBook& Book() { return m_book; }

    /// For developers: lists everything in the book.
    void PrintDragonItemInfo() const;

    // ---- Actions for a dragon or egg, by guid ----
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
    List<uint64_t> m_mergedGuid;  // leaders of merges after which the book reopens
};
