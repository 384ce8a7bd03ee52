#pragma once
#include <optional>
#include <string>

#include "engine/core/Task.h"
#include "features/eggstorage/EggStorageData.h"
#include "save/records/FeatureRecords.h"
#include "server/client/QuickEggOrder.h"

class DrawnObject;
class Level;

/// The player's choices on the storage's options page.
class EggStorageSetting {
public:
    Observable<bool> MergeInBook = true;    // the dragon book can also merge the storage's contents
    Observable<bool> ExitConfirm = true;    // asks before taking something out
    Observable<bool> LocateConfirm = true;  // asks before locating a family

    int Settings() const;  // bits of `EggStorageSettingEnum`
    void SetSettings(int bits);
    /// Whether all of these are on.
    bool GetConfig(EggStorageSettingEnum bits) const { return (Settings() & int(bits)) == int(bits); }
    void SetConfig(EggStorageSettingEnum bit, bool on) {
        SetSettings(on ? Settings() | int(bit) : Settings() & ~int(bit));
    }
};

/// The camp's egg storage, behind its boat: things go in and out, and more cells can be bought. Things that
/// move between board and storage are saved together with the board.
///
/// While the pool's quick eggs are active, a tap sends an egg there. The server takes the magic's time for
/// it, so each is an order (`ServerOrderMgr`).
class EggStorageMgr : public Object {
public:
    static constexpr const char* k_ship = "EggStorage_Ship";
    static constexpr int UnlockPoint = 600;  // steam, to unlock the storage

    static EggStorageMgr& GetInstance() { return Static<EggStorageMgr>(); }
    static void Register();

    EggStorageData StorageData;
    EggStorageSetting eggStorageSetting;
    Observable<bool> ContinuesEnter;  // a tap on an egg stores it
    float lastScrollViewY = 0;        // where the player left the list

    /// Whether the storage exists and is paid for.
    bool IsOpen() const { return StorageData.HasShown && StorageData.IsUnlocked; }
    /// Shows its boat, once the player has chosen the storage.
    void ShowEggStorage(bool isShown = true);
    static void OnTap();
    void SaveSetting() const;

    // ---- In ----
    /// Returns the cell, or -1 if the storage is full, which the player is told.
    int EnterEgg(Ptr<MatchObjectDefinition> egg);
    bool CheckHasEnoughSpace(int count) const;
    static int GetEggsCountOnGround();
    bool QuickEnterDrawnObject(Ref<DrawnObject> object);
    /// Returns how many of them found a place.
    int QuickEnterEgg(int count);
    // The same, paid for with the magic's time.
    Task<> QuickEnterDrawnObjectWithServer(Ref<DrawnObject> object);
    Task<> QuickEnterEggWithServer(int count);

    // ---- Out ----
    /// None if that isn't in the cell.
    Ref<DrawnObject> ExitEgg(int index, Ptr<MatchObjectDefinition> egg);
    /// For a tap on it: may ask the player first.
    Task<> RemoveEgg(int index, Ptr<MatchObjectDefinition> egg);
    static bool CouldSend2Board();
    /// Takes everything out, as long as there is room.
    void QuickExitEgg();
    /// Takes out that many of a kind, or none; also none if the player keeps them out of the dragon book.
    List<Ref<DrawnObject>> TakeOutForMerge(Ptr<MatchObjectDefinition> egg, int count);

    // ---- The storage and its cells ----
    Task<bool> TryUnlockStorage();
    /// Unlocks up to that many cells with storage points, and settles the order that pays for them.
    Task<> ConfirmUnlock(int count, std::optional<QuickEggOrder> order = {});
    /// How many cells the player can buy at once.
    int GetMaxCellUnlocked() const;
    /// For a tap on a locked cell, whose price is in the table. Cells must be unlocked in order.
    void TryUnlockCell(int index);

    /// Sorts the storage, and returns the family's first row; -1 if the player declined.
    Task<int> LocateChainId(std::string chain);

private:
    friend struct EggStorageDataLazySave;
    void Init(const SaveData_EggStorageData& data, const SaveData_EggStorage& setting);
    SaveData_EggStorageData GetSaveData() const;
    static void FollowGame();
    void EnterHome();
    void ResetCamera();
    Task<> UnlockByGold(int index);
    Task<> UnlockByFilm(int index);

    enum class Purchase { Done, Refused, Unknown };
    static QuickEggOrder CreateOrders(int eggs);
    static Task<Purchase> BuyQuickEgg(QuickEggOrder order);

    Ref<DrawnObject> _drawnShip;
    EggStorageData::Names _additionalEggs;  // eggs without a cell, which wait for the camp
    bool _exitEggAtPopupMode = false;       // after the popup closes, the camera shows what came out
    Task<> m_film;                          // the film that opens a cell
};
