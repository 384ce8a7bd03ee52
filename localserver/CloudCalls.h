#pragma once
#include <cstdint>
#include <string>

#include "localserver/Database.h"

namespace httplib {
struct Request;
struct Response;
}  // namespace httplib

namespace localserver {

/// Files of any size, by bucket and name. A player reaches those in his folder, in every bucket, with a key
/// that lasts an hour. The folder has his id on the sign-in platform, whatever that is made of: a file lies
/// in the folder that its name has up to the last "/", so none lies in two.
class CloudStorage {
public:
    static constexpr const char* k_route = "/storage/";

    CloudStorage(Database& database, int64_t now) : m_database(database), m_now(now) {}

    /// As JSON. Refuses with 402 while there is none that lasts.
    std::string FindKey(const std::string& player);
    std::string MakeKey(const std::string& player);

    /// Puts or gets an object, or tells of it. The "ETag" names what is stored now, and "Note" is what its
    /// writer said of it. With "If-Match", only that version is replaced; "none" stands for no object.
    std::string Answer(const httplib::Request& request, httplib::Response& response, const std::string& body);
    /// Bytes of all that lies in his folder.
    int64_t SizeOf(const std::string& player);
    void Forget(const std::string& player);

private:
    std::string FolderOf(const std::string& player);
    static bool IsIn(const std::string& folder, const std::string& name);

    Database& m_database;
    const int64_t m_now;
};

}  // namespace localserver
