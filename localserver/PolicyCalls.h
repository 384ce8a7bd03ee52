#pragma once
#include <map>
#include <string>

#include "localserver/Database.h"

namespace localserver {

/// What players agree to, as web pages by path: the terms, the privacy policy, and for whom the game is.
const std::map<std::string, std::string>& PolicyPages();

/// Deletes everything that the server has of a player, his session included: what his game still sends is
/// refused. Should he come back, he is a new player.
void ForgetPlayer(Database& database, const std::string& player);

}  // namespace localserver
