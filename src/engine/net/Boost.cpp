// The type-independent parts of Asio and Beast, compiled once for the engine and the server.
#include "engine/net/Boost.h"

#include <boost/asio/impl/src.hpp>
#include <boost/asio/ssl/impl/src.hpp>
#include <boost/beast/src.hpp>
