#pragma once
#include <optional>
#include <string>

#include "engine/core/Task.h"
#include "features/eggstorage/EggStorageData.h"
#include "save/records/FeatureRecords.h"
#include "server/client/QuickEggOrder.h"

class DrawnObject;
class Level;

/// What the player chose on the storage's page of options.
class EggStorageSetting {
public:
    Observable<bool> MergeInBook = true;    // the dragon book merges what is in the storage, too
    Observable<bool> ExitConfirm = true;    // asks before something is taken out
    Observable<bool> LocateConfirm = true;  // asks before a family is looked for

    int Settings() const;  // bits of `EggStorageSettingEnum`
    void SetSettings(int bits);
    /// Whether all of these are on.
    bool GetConfig(EggStorageSettingEnum bits) const { return (Settings() & int(bits)) == int(bits); }
    void SetConfig(EggStorageSettingEnum bit, bool on) {
        SetSettings(on ? Settings() | int(bit) : Settings() & ~int(bit));
    }
};

/// The camp's egg storage, behind its boat: things go in and out, and more cells are bought. What leaves the
/// board for it, and back, is saved together with the board.
///
/// While the pool's quick eggs are at work, a tap sends an egg there. The server takes the magic's time for
/// it, so each is an order (`ServerOrderMgr`).
class EggStorageMgr : public Object {
public:
    static constexpr const char* k_ship = "EggStorage_Ship";
    static constexpr int UnlockPoint = 600;  // steam, for the storage

    static EggStorageMgr& GetInstance() { return Static<EggStorageMgr>(); }
    static void Register();

    EggStorageData StorageData;
    EggStorageSetting eggStorageSetting;
    Observable<bool> ContinuesEnter;  // a tap on an egg stores it
    float lastScrollViewY = 0;        // where the player left the list

    /// It is there, and paid for.
    bool IsOpen() const { return StorageData.HasShown && StorageData.IsUnlocked; }
    /// The player has chosen it: its boat comes.
    void ShowEggStorage(bool isShown = true);
    static void OnTap();
    void SaveSetting() const;

    // ---- In ----
    /// The cell, or -1 when it is full, which the player is told.
    int EnterEgg(Ptr<MatchObjectDefinition> egg);
    bool CheckHasEnoughSpace(int count) const;
    static int GetEggsCountOnGround();
    bool QuickEnterDrawnObject(Ref<DrawnObject> object);
    /// How many of them found a place.
    int QuickEnterEgg(int count);
    // The same, paid with the magic's time.
    Task<> QuickEnterDrawnObjectWithServer(Ref<DrawnObject> object);
    Task<> QuickEnterEggWithServer(int count);

    // ---- Out ----
    /// None when that isn't in the cell.
    Ref<DrawnObject> ExitEgg(int index, Ptr<MatchObjectDefinition> egg);
    /// The player tapped it: he may be asked first.
    Task<> RemoveEgg(int index, Ptr<MatchObjectDefinition> egg);
    static bool CouldSend2Board();
    /// Everything, as long as there is room.
    void QuickExitEgg();
    /// So many of a kind, or none; none either when the player keeps them out of the dragon book.
    List<Ref<DrawnObject>> TakeOutForMerge(Ptr<MatchObjectDefinition> egg, int count);

    // ---- The storage and its cells ----
    Task<bool> TryUnlockStorage();
    /// With storage points, up to that many cells. An order that pays for them is settled then.
    Task<> ConfirmUnlock(int count, std::optional<QuickEggOrder> order = {});
    /// How many the player can buy at once.
    int GetMaxCellUnlocked() const;
    /// The player tapped a locked cell: what it costs stands in the table. They are opened in their order.
    void TryUnlockCell(int index);

    /// Puts everything in order, and answers the family's first row; -1 when the player declined.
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
    EggStorageData::Names _additionalEggs;  // that found no cell: they wait for the camp
    bool _exitEggAtPopupMode = false;       // the camera shows what came out once the popup is closed
    Task<> m_film;                          // that opens a cell
};
