#pragma once
#include <filesystem>
#include <set>
#include <string>
#include <string_view>
#include <vector>

struct TypeInfo;

/// What the parts of the packer share: where they read and write, and what they found wrong.
class Packer {
public:
    using Path = std::filesystem::path;

    Packer(Path content, Path package) : m_content(std::move(content)), m_package(std::move(package)) {}

    const Path& Content() const { return m_content; }
    const Path& Package() const { return m_package; }
    /// All files below a folder of the content with one of these endings, sorted. None for a missing folder.
    std::vector<Path> Files(std::string_view folder, std::initializer_list<std::string_view> endings) const;

    /// Writes a file of the package unless it is the same already, and remembers that it belongs there.
    void Write(const Path& inPackage, std::string_view bytes);
    /// Takes a file of the package as it is.
    void Keep(const Path& inPackage);
    /// Whether the package's file is newer than all its sources and this program.
    bool IsFresh(const Path& inPackage, const std::vector<Path>& sources) const;
    /// Removes what no part wrote or kept.
    void DeleteOthers() const;

    /// A text in quotes, in the game's code or its templates, scenes and settings: it may name something.
    struct Mention {
        Path file;
        int line, column;
        std::string text;
    };
    std::vector<Mention> Mentions() const;

    /// "content/templates/x.json:12:3: no such component". Line and column count from 1.
    void Problem(const Path& file, int line, int column, std::string_view what);
    /// At the first place where the words stand in this order.
    void ProblemAt(const Path& file, std::string_view text, const std::vector<std::string>& words,
                   std::string_view what);
    int ProblemCount() const { return m_problems; }

private:
    Path m_content, m_package;
    std::vector<Path> m_kept;
    int m_problems = 0;
};

void PackPictures(Packer& packer);
void PackMaterials(Packer& packer);
void PackTemplates(Packer& packer);  // after the materials, which they name
void PackTerms(Packer& packer);
/// "Script/Button_Okay" and so on, once they are packed.
const std::set<std::string>& PackedTerms();
void PackSettings(Packer& packer);
void PackLevels(Packer& packer);  // after the templates, of which tiles are made
void PackSounds(Packer& packer);
void PackTables(Packer& packer);  // after all that tables name
/// "there is no object Flowr_1" for a table's text of a type that names something; empty when that is there.
/// Asks the packed tables.
std::string MissingName(const TypeInfo& type, const std::string& name);
