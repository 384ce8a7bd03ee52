#pragma once
#include <algorithm>
#include <boost/asio/buffer.hpp>
#include <boost/beast/core/buffers_range.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/optional.hpp>
#include <utility>

#include "localserver/Spool.h"

namespace localserver {

/// Lets the HTTP library read bodies into a spool, and write them from there.
struct SpoolBody {
    using value_type = Spool;
    static uint64_t size(const Spool& spool) { return spool.Size(); }

    class reader {
    public:
        template <bool isRequest, class Fields>
        reader(boost::beast::http::header<isRequest, Fields>&, Spool& spool) : m_spool(spool) {}
        void init(const boost::optional<uint64_t>&, boost::beast::error_code& error) { error = {}; }
        template <class Buffers>
        size_t put(const Buffers& buffers, boost::beast::error_code& error) {
            error = {};
            for (boost::asio::const_buffer buffer : boost::beast::buffers_range_ref(buffers))
                m_spool.Append(static_cast<const char*>(buffer.data()), buffer.size());
            return boost::beast::buffer_bytes(buffers);
        }
        void finish(boost::beast::error_code& error) { error = {}; }

    private:
        Spool& m_spool;
    };

    class writer {
    public:
        using const_buffers_type = boost::asio::const_buffer;
        template <bool isRequest, class Fields>
        writer(const boost::beast::http::header<isRequest, Fields>&, const Spool& spool) : m_spool(spool) {}
        void init(boost::beast::error_code& error) { error = {}; }
        boost::optional<std::pair<const_buffers_type, bool>> get(boost::beast::error_code& error) {
            m_piece = m_spool.Read(m_next, std::min(m_spool.Size() - m_next, Spool::k_short));
            m_next += m_piece.size();
            bool isMore = m_next < m_spool.Size();
            error = {};
            if (isMore && m_piece.empty()) error = make_error_code(boost::system::errc::io_error);
            return {{boost::asio::buffer(m_piece), isMore}};
        }

    private:
        const Spool& m_spool;
        std::string m_piece;
        size_t m_next = 0;
    };
};

}  // namespace localserver
