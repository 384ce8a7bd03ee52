#include "save/store/SaveOwner.h"

#include "engine/files/Places.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "save/store/StorageCard.h"
#include "tests/base/save/SaveTesting.h"

namespace {
struct Save {
    const char *folder, *account, *server;
};
/// Each save says in a record where it came from.
void Put(const Save& save, const std::string& root = Places::Data()) {
    std::string folder = Files::Join(root, save.folder);
    Files::MakeFolder(folder);
    RowChanges rows{{"from", [=] { return save.folder; }}};
    if (*save.account) SaveOwner{save.account, save.server}.AddTo(rows);
    SQLiteHelper(folder + "/fc_db.db", true).Write(rows);
}
/// "7:anna's 8:ben's"
std::string Found(const std::string& root = Places::Data()) {
    std::string found;
    for (const std::string& folder : Files::List(root)) {
        std::string database = Files::Join(root, folder) + "/fc_db.db";
        if (Files::Exists(database)) found += folder + ":" + RowsOf(database)["from"] + " ";
    }
    return found;
}
}  // namespace

TEST(SaveFolders, PlayersFindTheirOwnSaveAndNobodyElses) {
    struct Case {
        std::vector<Save> saves;
        const char *arranged, *elsewhere;
    };
    for (const Case& each : std::initializer_list<Case>{
             {{}, "", ""},
             {{{"7", "anna", "here"}, {"8", "ben", "here"}}, "7:7 8:8 ", ""},
             {{{"7", "ben", "here"}, {"8", "anna", "here"}}, "7:8 7-2:7 ", ""},
             {{{"7", "ben", "here"}, {"7-2", "cleo", "here"}}, "7-2:7-2 7-3:7 ", ""},
             {{{"x", "anna", "here"}}, "7:x ", ""},
             {{{"7", "anna", "there"}, {"8", "anna", "here"}}, "7:8 7-2:7 ", "7-2"},
             {{{"7", "anna", "there"}}, "7-2:7 ", "7-2"},
             // Older versions noted only the account, or nothing.
             {{{"7", "anna", ""}}, "7:7 ", ""},
             {{{"7", "ben", ""}, {"8", "anna", ""}}, "7-2:7 8:8 ", "8"},
             {{{"7", "", ""}, {"8", "", ""}}, "7:7 8:8 ", ""},
         }) {
        for (const std::string& name : Files::List(Places::Data()))
            Files::Delete(Files::Join(Places::Data(), name));
        for (const Save& save : each.saves) Put(save);
        SCOPED_TRACE(Found());
        const SaveOwner anna{"anna", "here"};
        SaveFolders(anna, "7").Arrange();
        EXPECT_EQ(Found(), each.arranged);
        std::string elsewhere = SaveFolders(anna, "7").FromElsewhere();
        EXPECT_EQ(Files::NameOf(Files::FolderOf(elsewhere)), each.elsewhere);
        // The player may want to delete everything.
        SaveFolders(anna, "7").DeleteElsewhere();
        EXPECT_EQ(SaveFolders(anna, "7").FromElsewhere(), "");
    }
}

/// A server that lost its file gives a player the number of another one, whose copy is on the card.
TEST(SaveFolders, EachSaveFindsItsOwnCopyOnTheCard) {
    struct Case {
        std::vector<Save> saves, copies;
        const char *arranged, *left;
    };
    const std::string card = Places::Data() + "-card";
    Places::SetCard(card);
    for (const Case& each : std::initializer_list<Case>{
             {{{"7", "anna", "here"}}, {{"7", "anna", "here"}}, "7:7 ", ""},
             {{{"7", "anna", "here"}, {"7-2", "ben", "here"}},
              {{"7", "ben", "here"}, {"8", "anna", "here"}},
              "7:8 7-2:7 ",
              "7-2:7 "},
             {{{"7-2", "ben", "there"}}, {{"7", "ben", "there"}}, "7-2:7 ", "7-2:7 "},
             {{{"7-2", "anna", "there"}}, {{"7", "anna", "there"}}, "7-2:7 ", ""},
             // Copies of another data folder, or of a lost one: the player is asked.
             {{{"7", "anna", "here"}}, {{"7", "ben", "here"}}, "7:7 ", "7:7 "},
             {{}, {{"7", "ben", "there"}, {"8", "cleo", "there"}}, "7:7 8:8 ", "7:7 8:8 "},
             {{}, {{"7", "anna", "there"}}, "7:7 ", ""},
         }) {
        for (const std::string& name : Files::List(Places::Data()))
            Files::Delete(Files::Join(Places::Data(), name));
        Files::Delete(card);
        for (const Save& save : each.saves) Put(save);
        for (const Save& copy : each.copies) Put(copy, card);
        SCOPED_TRACE(Found() + "and " + Found(card));
        StorageCard::Arrange("7", {"anna", "here"});
        EXPECT_EQ(Found(card), each.arranged);
        StorageCard::Delete("7", {"anna", "here"});
        EXPECT_EQ(Found(card), each.left) << "players can only delete their own saves";
    }
    Places::SetCard("");
    Files::Delete(card);
}

TEST(SaveFolders, AnUnownedSaveIsClaimedOnceAndCopyingItKeepsTheOriginal) {
    const SaveOwner anna{"anna", "here"}, ben{"ben", "here"}, annaThere{"anna", "there"};
    std::string database = Files::Join(Places::Data(), "7/fc_db.db");
    EXPECT_TRUE(anna.Claim(database)) << "there is no save yet";
    Put({"7", "", ""});
    // The copy names the same owner.
    EXPECT_TRUE(anna.Claim(database));
    SQLiteHelper(database, false).CopyTo(database + ".ok");
    for (const char* damage : {"", "damaged"}) {
        if (*damage) Files::Write(database, damage);
        EXPECT_FALSE(ben.Claim(database));
        EXPECT_FALSE(annaThere.Claim(database));
        EXPECT_TRUE(anna.Claim(database));
    }
    Files::Copy(database + ".ok", database);
    SaveFolders(annaThere, "9").Copy(database);
    EXPECT_EQ(Found(), "7:7 9:7 ");
    EXPECT_TRUE(anna.Claim(database));
    EXPECT_TRUE(annaThere.Claim(Files::Join(Places::Data(), "9/fc_db.db")));
}

/// A new camp would be replaced by the old one, whose backup is newer.
TEST(SaveFolders, BackupsOfAnotherServerAreNotTakenOver) {
    auto hasBackup = [](const SaveOwner& owner) {
        return LocalBinaryDBMgr::ReadDataFromBin(owner.BackupName()).has_value();
    };
    const SaveOwner here{"anna", "here"}, there{"anna", "there"};
    for (bool isFromElsewhere : {false, true}) {
        Files::Delete(Files::Join(Places::Data(), "BinarySaveData"));
        std::string folder = Files::Join(Places::Data(), "BinarySaveData/anna");  // of an older version
        Files::MakeFolder(folder);
        Files::Write(folder + "/saveData.bin", "backup");
        if (isFromElsewhere) Put({"8", "anna", ""});
        SaveFolders(here, "7").Arrange();
        EXPECT_EQ(hasBackup(here), !isFromElsewhere);
        EXPECT_FALSE(hasBackup(there));
    }
}
