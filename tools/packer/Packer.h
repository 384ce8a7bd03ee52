#pragma once
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class Json;
struct CsvRow;
struct TypeInfo;

/// Shared by the parts of the packer: where they read and write, and the problems that they found.
class Packer {
public:
    using Path = std::filesystem::path;

    Packer(Path content, Path package) : m_content(std::move(content)), m_package(std::move(package)) {}

    bool listsUnused = false;
    int untranslated = 0;  // texts that a language lacks; the game shows the English ones

    const Path& Content() const { return m_content; }
    const Path& Package() const { return m_package; }
    /// All files below a folder of the content with one of these endings, sorted. None if it is missing.
    std::vector<Path> Files(std::string_view folder, std::initializer_list<std::string_view> endings) const;

    /// Writes a file of the package unless it hasn't changed, and remembers that it belongs there.
    void Write(const Path& inPackage, std::string_view bytes);
    /// Replaces it even if it hasn't changed, so that its time shows when packing began. If it isn't whole,
    /// it is out of date at once, so that the next run reports what is missing again.
    void Replace(const Path& inPackage, std::string_view bytes, bool isWhole = true);
    /// Keeps a file of the package as it is.
    void Keep(const Path& inPackage);
    /// Whether the package's file is newer than all its sources, which are in one folder, and this program.
    bool IsFresh(const Path& inPackage, const std::vector<Path>& sources) const;
    /// Removes everything that no part wrote or kept: of one kind, before anything looks for it, or of all.
    void DeleteOthers(std::string_view kind = {}) const;

    struct Place {
        std::string file;
        int line, column;  // counted from 1
        auto operator<=>(const Place&) const = default;
    };
    /// The places of quoted texts in the code, templates, scenes and settings, as each may be a name.
    const std::multimap<std::string, Place>& Mentions();

    /// "content/templates/x.json:12:3: no such component".
    void Problem(const Path& file, int line, int column, std::string_view what);
    /// Reads a JSON file, which may have comments; if it is damaged, reports that and returns none.
    Json ReadJson(const Path& file);
    /// Reads a table. If a spreadsheet saved it with other separators or not in UTF-8, reports that and
    /// throws, because the problems that follow from it would hide it. Also reports captions that aren't
    /// there exactly once, and names with blanks that nobody sees, because the game would look for these.
    /// Below the captions, a row has that many names before its texts.
    std::vector<CsvRow> ReadCsv(const Path& file, size_t names = SIZE_MAX);
    void ProblemAt(const Path& file, std::string_view text, size_t place, std::string_view what);
    /// Reports it at the first place where the words appear in this order.
    void ProblemAt(const Path& file, std::string_view text, const std::vector<std::string>& words,
                   std::string_view what);

    /// A text from a file whose type may refer to something.
    struct Name {
        const TypeInfo* type;
        std::string text, file;
        auto operator<=>(const Name&) const = default;
    };
    /// Remembers all names in a value, to be checked once everything is packed.
    void AddNames(const Path& file, const TypeInfo& type, const void* value);
    /// Reports references to missing things: in templates and settings, and in quoted texts that look like
    /// names.
    void CheckNames();

    /// Sorted by file, without duplicates.
    const std::set<std::pair<Place, std::string>>& Problems() const { return m_problems; }

private:
    Path m_content, m_package;
    std::filesystem::file_time_type m_start = std::filesystem::file_time_type::clock::now();
    std::vector<Path> m_kept;
    std::multimap<std::string, Place> m_mentions;
    std::set<Name> m_names;
    std::set<std::pair<Place, std::string>> m_problems;
};

/// Ends the report of a number that a spreadsheet may have mistaken for another.
inline constexpr const char* k_ifChanged =
    "; if a spreadsheet changed it, restore the table and open it with all columns as text";

void PackPictures(Packer& packer);
void PackMaterials(Packer& packer);
void PackTemplates(Packer& packer);  // after the materials, which they refer to
void PackTerms(Packer& packer);
/// "Script/Button_Okay" and so on, available once they are packed.
const std::set<std::string>& PackedTerms();
void PackSettings(Packer& packer);
void PackLevels(Packer& packer);  // after the templates, which tiles are made of
/// The groups of fog on a level's map, available once it is packed.
std::set<std::string>& FogOn(const std::string& level);
void PackSounds(Packer& packer);
void PackPages(Packer& packer);
void PackTables(Packer& packer);  // after everything that tables refer to

/// Whether a column of a packed table contains the text.
bool HasCell(std::string_view table, std::string_view caption, const std::string& text);
/// Returns "there is no object Flowr_1" if a text's type refers to something that wasn't
/// packed; empty if it exists.
std::string MissingName(const TypeInfo& type, const std::string& name);
/// The same for a text whose form shows what it refers to: "Script/Okay", "SFX_Tap",
/// "ParticleRoot_Puff", "icons/lock".
std::string MissingByForm(const std::string& text);
