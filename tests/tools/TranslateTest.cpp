#include <gtest/gtest.h>

#include <filesystem>

#include "engine/files/Files.h"
#include "engine/files/Places.h"

namespace {
/// A copy of tools/translate with one table of terms.
struct Translating : testing::Test {
    std::string folder = Places::Data(), terms = folder + "/content/terms/Script.csv";

    void SetUp() override {
        for (const char* each : {"/tools", "/content/terms"}) Files::MakeFolder(folder + each);
        std::filesystem::copy_file("tools/translate", folder + "/tools/translate");
        Files::Write(terms, "Term,en,de\nA,Lamp,Lampe\nB,Oil,\n,,\n");
    }
    std::string Run(const std::string& arguments, const std::string& before = "true") {
        std::string out = folder + "/out";
        std::string start = "cd \"" + folder + "\" && " + before + " && python3 tools/translate ";
        status = std::system((start + arguments + " >out 2>&1").c_str());
        return Files::Read(out);
    }
    int status = 0;
};
}  // namespace

TEST_F(Translating, ListsWhatIsMissingButNoEmptyRows) {
    EXPECT_EQ(Run("missing de"), "Term,en,de,de\nScript/B,Oil,,\n");
    EXPECT_EQ(Run("missing fr"), "Term,en,de,fr\nScript/A,Lamp,Lampe,\nScript/B,Oil,,\n");
}

TEST_F(Translating, TakesInTheLanguagesColumnOnly) {
    // As spreadsheets save it, with remarks next to some texts.
    for (const char* saved :
         {"Term,en,de,fr,Remarks\nScript/A,Lamp,Lampe,Lampion,too long?\nScript/B,Oil,,Huile\n",
          "\xef\xbb\xbfTerm;en;de;fr\r\nScript/A;Lamp;Lampe;Lampion\r\nScript/B;Oil;;Huile;thick\r\n",
          "\n\"Term\"\t\"fr\"\t\"\"\nScript/A\tLampion\t\nScript/B\tHuile\t\n"}) {
        Files::Write(terms, "Term,en,de,,\nA,Lamp,Lampe,,\nB,Oil,,,\n,,,,\n");
        Files::Write(folder + "/fr.csv", saved);
        EXPECT_EQ(Run("add fr fr.csv"), "Script.csv: 2\n") << saved;
        EXPECT_EQ(Files::Read(terms), "Term,en,de,fr\nA,Lamp,Lampe,Lampion\nB,Oil,,Huile\n") << saved;
    }
    Files::Write(folder + "/de.csv", "Term,en,de,de\nScript/A,Lamp,Lampe\nScript/B,Oil,,Öl,thick\n");
    Run("add de de.csv");
    EXPECT_EQ(Files::Read(terms), "Term,en,de,fr\nA,Lamp,Lampe,Lampion\nB,Oil,Öl,Huile\n");
}

TEST_F(Translating, KeepsLinesOfATextTogether) {
    Files::Write(folder + "/fr.csv", "Term,fr\rScript/A,\"Une\rlampe\"\r\nScript/B,\"De\r\nl'huile\"\n");
    Run("add fr fr.csv");
    EXPECT_EQ(Files::Read(terms), "Term,en,de,fr\nA,Lamp,Lampe,\"Une\nlampe\"\nB,Oil,,\"De\nl'huile\"\n");
}

/// Otherwise, texts would be lost, or become part of another one.
TEST_F(Translating, RefusesDamagedTables) {
    struct Case {
        std::string table, saved, answer;
    };
    for (const Case& each :
         {Case{"Term,en,de\nA,Lamp,Lampe\nB,Oil,,,thick\nC,Sea,See\n", "Term,fr\nScript/A,Lampion\n",
               "Script.csv: B has more cells than there are captions"},
          Case{"Term,en,de,de\nA,Lamp,Lampe,\n", "Term,fr\nScript/A,Lampion\n",
               "Script.csv: two columns have the same caption"},
          Case{"Term,en,de\nA,\"Lamp,Lampe\nB,Oil,\n", "Term,fr\nScript/A,Lampion\n",
               "Script.csv: check the quotes in row 2"},
          Case{"Term,en,de\nA,Lamp,Lampe\nB,Oil,\n", "Term,fr\nScript/A,\"Lampion\nScript/B,Huile\n",
               "fr.csv: check the quotes in row 2"}}) {
        Files::Write(terms, each.table);
        Files::Write(folder + "/fr.csv", each.saved);
        EXPECT_TRUE(Run("add fr fr.csv").starts_with(each.answer)) << each.answer;
        EXPECT_EQ(Files::Read(terms), each.table);
    }
}

TEST_F(Translating, LeavesATableAsItWasIfTheDiskIsFull) {
    std::string table = "Term,en\nA," + std::string(5000, 'a') + "\n";
    Files::Write(terms, table);
    Files::Write(folder + "/fr.csv", "Term,fr\nScript/A,Lampion\n");
    Run("add fr fr.csv", "ulimit -f 2");  // like a full disk, it fails while the table is being written
    EXPECT_NE(status, 0);
    EXPECT_EQ(Files::Read(terms), table);
    EXPECT_EQ(Files::List(folder + "/content/terms"), std::vector<std::string>{"Script.csv"});
}

/// Otherwise, remarks or another language's texts would get into the table.
TEST_F(Translating, RefusesATableWithoutTheLanguagesColumn) {
    std::string before = Files::Read(terms);
    for (const char* saved :
         {"Term,en,de,FR,Remarks\nScript/A,Lamp,Lampe,Lampion,too long?\n",
          "Term,en,de,es\nScript/A,Lamp,Lampe,Farol\n", "Script/A,Lamp,Lampe,Lampion,too long?\n", ""}) {
        Files::Write(folder + "/fr.csv", saved);
        EXPECT_EQ(Run("add fr fr.csv"), "fr.csv: the column fr is missing\n") << saved;
        EXPECT_NE(status, 0) << saved;
        EXPECT_EQ(Files::Read(terms), before) << saved;
    }
}
