#include "engine/bundles/Bundle.h"

#include "engine/core/JsonCodec.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"
#include "engine/text/Hashes.h"

namespace {
constexpr double k_longestLoad = 100;  // seconds
constexpr std::string_view k_index = "index.json";

/// A file of a bundle, as listed in its index.
struct BundleFile {
    std::string name, sum;
    int64_t size = 0;
    static void Describe(Fields<BundleFile>& fields) {
        fields.Add<&BundleFile::name>().Add<&BundleFile::sum>().Add<&BundleFile::size>();
    }
};

bool IsPlainName(std::string_view name) {
    return !name.empty() && name != "." && name != ".." &&
           name.find_first_of(std::string_view("/\0", 2)) == name.npos;
}

/// On a worker, as files can be large.
void Keep(const std::string& folder, const BundleFile& file, const std::string& bytes) {
    if (int64_t(bytes.size()) != file.size || Sha256Text(bytes) != file.sum)
        throw FormatError(file.name + " is damaged");
    Files::Replace(Files::Join(folder, file.name), bytes);  // it isn't checked again later
}

Task<std::string> Fetch(std::string url, double until) {
    double left = until - Time::FrameClock();
    if (left <= 0) throw Error("the bundle took too long");
    HttpRequest request;
    request.url = url;
    request.timeout = left;
    HttpAnswer answer = co_await SendHttp(std::move(request));
    if (answer.error) throw Error(url + ": " + *answer.error);
    co_return std::move(answer.body);
}

Task<std::vector<BundleFile>> FetchIndex(std::string url, double until) {
    Json index = Json::Parse(co_await Fetch(url + "/" + std::string(k_index), until));
    std::vector<BundleFile> files;
    JsonReader reader;
    reader.Read(index, TypeOf<std::vector<BundleFile>>(), &files);
    if (!reader.problems.empty() || files.empty()) throw FormatError("its index is damaged");
    co_return files;
}
}  // namespace

bool Bundle::Has(std::string_view file) const {
    return !m_isUnloaded && IsPlainName(file) && Files::Exists(Files::Join(m_folder, file));
}

std::optional<std::string> Bundle::Text(std::string_view name) const {
    for (const char* ending : {".txt", ".json"})
        if (std::string file = std::string(name) + ending; Has(file))
            return Files::TryRead(Files::Join(m_folder, file));
    return {};
}

Shared<SpriteAtlas> Bundle::Atlas(std::string_view name) {
    if (!Has(std::string(name) + ".png") || !Has(std::string(name) + ".json")) return nullptr;
    for (const Shared<SpriteAtlas>& atlas : m_atlases)
        if (atlas->Name() == name) return atlas;
    return m_atlases.emplace_back(Make<SpriteAtlas>(m_folder, std::string(name)));
}

void Bundle::Unload(bool withObjects) {
    m_isUnloaded = true;
    if (withObjects)
        for (const Shared<SpriteAtlas>& atlas : m_atlases) atlas->Unbind();
    m_atlases.clear();
}

Shared<BundleLoad> BundleLoad::FromFolder(std::string folder) {
    auto load = Make<BundleLoad>();
    load->m_address = folder;
    if (Files::IsFolder(folder))
        load->m_bundle = Make<Bundle>(std::move(folder));
    else
        load->m_error = "there is no bundle in " + folder;
    load->m_progress = 1;
    load->m_done.Set();
    return load;
}

Task<> BundleLoad::Run(std::string folder, std::string url, std::string name, std::string version) {
    co_await NextFrame();  // so that the caller can await it first
    std::string target = folder + "/" + name + "/" + version, fresh = target + ".new";
    try {
        if (!Files::Exists(target)) {
            double until = Time::FrameClock() + k_longestLoad;
            std::vector<BundleFile> files = co_await FetchIndex(url, until);
            Files::Delete(fresh);
            Files::MakeFolder(fresh);
            for (size_t i = 0; i < files.size(); ++i) {
                const BundleFile& file = files[i];
                if (!IsPlainName(file.name))
                    throw FormatError("its index contains a file outside the bundle");
                std::string bytes = co_await Fetch(url + "/" + file.name, until);
                co_await RunOnWorker([fresh, file, bytes = std::move(bytes)] { Keep(fresh, file, bytes); });
                m_progress = float(i + 1) / float(files.size());
            }
            Files::Move(fresh, target);
        }
        m_bundle = Make<Bundle>(target);
        m_progress = 1;
    } catch (const ::Error& error) {
        m_error = "the bundle " + name + " can't be loaded: " + error.what();
    }
    if (!m_error.empty()) Files::Delete(fresh);
    m_done.Set();
}

Shared<BundleLoad> BundleCache::Open(std::string url, std::string name, int version) const {
    if (!IsPlainName(name)) throw FormatError("invalid name of a bundle: " + name);
    auto load = Make<BundleLoad>();
    load->m_address = url;
    load->Run(m_folder, std::move(url), std::move(name), std::to_string(version)).Forget();
    return load;
}

bool BundleCache::IsCached(std::string_view name, int version) const {
    return IsPlainName(name) &&
           Files::Exists(m_folder + "/" + std::string(name) + "/" + std::to_string(version));
}

bool BundleCache::RemoveAll(std::string_view name) const {
    std::string folder = m_folder + "/" + std::string(name);
    if (!IsPlainName(name) || !Files::Exists(folder)) return false;
    Files::Delete(folder);
    return true;
}

Task<int64_t> BundleCache::SizeOf(std::string url) {
    std::vector<BundleFile> files = co_await FetchIndex(std::move(url), Time::FrameClock() + k_longestLoad);
    int64_t size = 0;
    for (const BundleFile& file : files) size += std::max<int64_t>(file.size, 0);
    co_return size;
}
