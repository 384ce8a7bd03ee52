#pragma once
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class Json;
struct TypeInfo;

/// What the parts of the packer share: where they read and write, and what they found wrong.
class Packer {
public:
    using Path = std::filesystem::path;

    Packer(Path content, Path package) : m_content(std::move(content)), m_package(std::move(package)) {}

    bool listsUnused = false;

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
    /// Removes what no part wrote or kept: of one kind, before anything asks what is there, or of all.
    void DeleteOthers(std::string_view kind = {}) const;

    struct Place {
        std::string file;
        int line, column;  // from 1
        auto operator<=>(const Place&) const = default;
    };
    /// Where the code, templates, scenes and settings have a text in quotes: it may name something.
    const std::multimap<std::string, Place>& Mentions();

    /// "content/templates/x.json:12:3: no such component".
    void Problem(const Path& file, int line, int column, std::string_view what);
    /// A JSON file, comments allowed; none, reported, for a damaged one.
    Json ReadJson(const Path& file);
    void ProblemAt(const Path& file, std::string_view text, size_t place, std::string_view what);
    /// At the first place where the words stand in this order.
    void ProblemAt(const Path& file, std::string_view text, const std::vector<std::string>& words,
                   std::string_view what);

    /// A text of a type that may name something, in a value that was read from a file.
    struct Name {
        const TypeInfo* type;
        std::string text, file;
        auto operator<=>(const Name&) const = default;
    };
    /// Remembers all names in a value, to be checked once everything is packed.
    void AddNames(const Path& file, const TypeInfo& type, const void* value);
    /// Reports what templates and settings name in vain, and what they and the code mention so.
    void CheckNames();

    /// File by file, each one once.
    const std::set<std::pair<Place, std::string>>& Problems() const { return m_problems; }

private:
    Path m_content, m_package;
    std::vector<Path> m_kept;
    std::multimap<std::string, Place> m_mentions;
    std::set<Name> m_names;
    std::set<std::pair<Place, std::string>> m_problems;
};

void PackPictures(Packer& packer);
void PackMaterials(Packer& packer);
void PackTemplates(Packer& packer);  // after the materials, which they name
void PackTerms(Packer& packer);
/// "Script/Button_Okay" and so on, once they are packed.
const std::set<std::string>& PackedTerms();
void PackSettings(Packer& packer);
void PackLevels(Packer& packer);  // after the templates, of which tiles are made
/// The groups of fog on a level's map, once that is packed.
std::set<std::string>& FogOn(const std::string& level);
void PackSounds(Packer& packer);
void PackPages(Packer& packer);
void PackTables(Packer& packer);  // after all that tables name

/// Whether a packed table has that text in a column.
bool HasCell(std::string_view table, std::string_view caption, const std::string& text);
/// "there is no object Flowr_1" for a text of a type that names something; empty when that is there. Asks
/// what was packed.
std::string MissingName(const TypeInfo& type, const std::string& name);
/// The same for a text that shows by its form what it names: "Script/Okay", "SFX_Tap", "ParticleRoot_Puff",
/// "icons/lock".
std::string MissingByForm(const std::string& text);
