#pragma once
#include <utility>
#include <vector>

#include "creatures/MonsterInfo.h"
#include "save/records/ProgressRecords.h"
#include "worldmap/DragonBreedLoader.h"

class DrawnObject;

/// A dragon that the player has, or an egg.
struct DragonBookItem {
    enum class MergeInfo { None, Merge3, Merge5 };

    uint64_t guid = 0;  // of an egg in the storage, the complement of its cell
    Ptr<MatchObjectDefinition> kind;
    MergeInfo merge = MergeInfo::None;  // for how many there are of its kind

    bool IsDragon() const;
    /// The dragon as it is now, with its name. One from the board, or in a home.
    MonsterInfo Dragon() const;
    bool IsStored() const { return int64_t(guid) < 0; }
    int StoredCell() const { return int(~guid); }
    /// It is at work on a farm.
    bool IsFarming() const;
    /// Whether it could take part in a merge now.
    bool IsAvailable() const;
    /// The same, with enough of its kind for the merges that the player wants.
    bool CanMerge() const;
    int GroupSize() const { return merge == MergeInfo::Merge5 ? 5 : 3; }
};

/// A breed in the book.
struct DragonBookTab {
    DragonBreed breed;
    bool isDiscovered = false;     // the player had one of it once
    bool isSeen = false;           // and looked at its page
    List<DragonBookItem> items{};  // what he has of it, in the order of its chain

    std::string breedName() const;
    int DragonPower() const;
    /// Whether the tab says that something can be merged.
    bool CanMerge() const;
    /// How many there are of each tier, eggs first.
    std::vector<int> GetCountPerLevel() const;
};

/// All dragons and eggs that the player has in this place, on the board and in homes, by breed. Only what was
/// discovered and seen is saved.
class DragonBook {
public:
    explicit DragonBook(SaveData_DragonBook saved);

    /// The discovered ones first.
    const List<DragonBookTab>& GetBreeds() const { return m_breeds; }
    Ptr<DragonBookTab> GetBreed(std::string_view breedId);
    Ptr<DragonBookItem> GetItem(uint64_t guid);

    /// False for what isn't of a breed, or is in the book already.
    bool AddObj(Ref<DrawnObject> object);
    /// One that goes into a home stays in the book.
    void RemoveObj(Ref<DrawnObject> object);
    /// Takes over what lies in the egg storage now.
    void UpdateStored();
    void SetSeen(DragonBookTab& tab);
    /// Counts anew for how large a merge there is enough of each kind.
    void UpdateMerges();
    const SaveData_DragonBook& GetSaveObj() const { return m_saved; }
    /// Whether there was more to save since it was asked last.
    bool TakeIsChanged() { return std::exchange(m_isChanged, false); }

    /// The first of the breed's chain; empty without one.
    static std::string GetEggPrefab(std::string_view breedId);
    /// What a player has who opens the book for the first time: who was hatched before counts as seen.
    static SaveData_DragonBook FirstRecord();

private:
    static List<MonsterInfo> GetAllObjsInfo(bool skipDead);
    static List<MonsterInfo> GetStored();
    void Add(const MonsterInfo& info);
    void SortBreeds();

    List<DragonBookTab> m_breeds;
    SaveData_DragonBook m_saved;  // also names breeds that the game hasn't now
    bool m_isChanged = false;
};
