#pragma once
#include <cstdint>
#include <string>

#include "localserver/Database.h"
#include "localserver/Request.h"

namespace localserver {

/// Files of any size, by bucket and name. Players can access the files in their own folder, in every bucket,
/// with a key that is valid for an hour. The folder's name is their id on the sign-in platform, whatever it
/// contains: a file's folder is its name up to the last "/", so no file is in two.
class CloudStorage {
public:
    static constexpr const char* k_route = "/storage/";

    CloudStorage(Database& database, int64_t now) : m_database(database), m_now(now) {}

    /// As JSON. Refuses with 402 if no key is valid.
    std::string FindKey(const std::string& player);
    std::string MakeKey(const std::string& player);

    /// Stores or returns an object, or describes it. The "ETag" identifies the stored version, and "Note" is
    /// the writer's description. With "If-Match", only that version is replaced; "none" means no object.
    std::string Answer(const Request& request, Response& response, const std::string& body);
    /// Returns the total bytes in the player's folder, and `share::k_leastFile` more for each object.
    int64_t SizeOf(const std::string& player);
    void Forget(const std::string& player);

private:
    std::string FolderOf(const std::string& player);
    static bool IsIn(const std::string& folder, const std::string& name);

    Database& m_database;
    const int64_t m_now;
};

}  // namespace localserver
