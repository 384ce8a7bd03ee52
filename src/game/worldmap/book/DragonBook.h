#pragma once
#include <utility>
#include <vector>

#include "creatures/MonsterInfo.h"
#include "save/records/ProgressRecords.h"
#include "worldmap/DragonBreedLoader.h"

class DrawnObject;

/// A dragon or egg that the player owns.
struct DragonBookItem {
    enum class MergeInfo { None, Merge3, Merge5 };

    uint64_t guid = 0;  // for a stored egg, the complement of its cell
    Ptr<MatchObjectDefinition> kind;
    MergeInfo merge = MergeInfo::None;  // the merge for which there are enough of its kind

    bool IsDragon() const;
    /// The dragon's current state, with its name. It may be on the board, or in a home.
    MonsterInfo Dragon() const;
    bool IsStored() const { return int64_t(guid) < 0; }
    int StoredCell() const { return int(~guid); }
    /// Whether it is working on a farm.
    bool IsFarming() const;
    /// Whether it could take part in a merge now.
    bool IsAvailable() const;
    /// The same, but there must also be enough of its kind for the merges that the player prefers.
    bool CanMerge() const;
    int GroupSize() const { return merge == MergeInfo::Merge5 ? 5 : 3; }
};

/// A breed in the book.
struct DragonBookTab {
    DragonBreed breed;
    bool isDiscovered = false;     // the player has had one
    bool isSeen = false;           // and has looked at its page
    List<DragonBookItem> items{};  // those that the player has, in chain order

    std::string breedName() const;
    int DragonPower() const;
    /// Whether the tab shows that something can be merged.
    bool CanMerge() const;
    /// The number of each tier, eggs first.
    std::vector<int> GetCountPerLevel() const;
};

/// All dragons and eggs that the player has here, on the board and in homes, by breed. Only what was
/// discovered and seen is saved.
class DragonBook {
public:
    explicit DragonBook(SaveData_DragonBook saved);

    /// Discovered ones first.
    const List<DragonBookTab>& GetBreeds() const { return m_breeds; }
    Ptr<DragonBookTab> GetBreed(std::string_view breedId);
    Ptr<DragonBookItem> GetItem(uint64_t guid);

    /// False if it doesn't belong to a breed, or is already in the book.
    bool AddObj(Ref<DrawnObject> object);
    /// Dragons that go into a home stay in the book.
    void RemoveObj(Ref<DrawnObject> object);
    /// Updates it from the egg storage.
    void UpdateStored();
    void SetSeen(DragonBookTab& tab);
    /// Recalculates the largest possible merge for each kind.
    void UpdateMerges();
    const SaveData_DragonBook& GetSaveObj() const { return m_saved; }
    /// Whether there were changes to save since the last call.
    bool TakeIsChanged() { return std::exchange(m_isChanged, false); }

    /// The first thing in the breed's chain; empty if it has none.
    static std::string GetEggPrefab(std::string_view breedId);
    /// For players who open the book for the first time: dragons that have already hatched count as seen.
    static SaveData_DragonBook FirstRecord();

private:
    static List<MonsterInfo> GetAllObjsInfo(bool skipDead);
    static List<MonsterInfo> GetStored();
    void Add(const MonsterInfo& info);
    void SortBreeds();

    List<DragonBookTab> m_breeds;
    SaveData_DragonBook m_saved;  // may include breeds that no longer exist
    bool m_isChanged = false;
};
