#pragma once

#include <string_view>

namespace game::connection {

/// Log tags and times that the classes of the connection share.
struct ConnectionConsts {
    static constexpr std::string_view TAG_REQUEST = ">>> ServerRequest";
    static constexpr std::string_view TAG_RESPONSE = "<<< ServerResponse";
    static constexpr std::string_view TAG_EVENT = "<<< ServerEvent";

    /// After the last command, when nobody waits for the server: so long a silence is ended by a keep-alive command.
    static constexpr int PING_REPEAT_DELAY = 30'000;
    /// After the last frame that came in, while somebody waits for the server.
    static constexpr int PING_DELAY_WHILE_WAITING = 5'000;
    /// A line on which nothing at all comes for so long after a keep-alive command is broken.
    static constexpr int PING_PATIENCE = 10'000;
    /// The same for who comes back to the game: his radio may need a second or two to wake up as well.
    static constexpr int PING_PATIENCE_ON_RETURN = 3'000;
    /// On a line that brings everything else, an answer that has not come by then is taken for one that never will.
    static constexpr int ANSWER_PATIENCE = 15'000;
    /// An answer that nobody has asked for by then is not waited with any longer.
    static constexpr int AHEAD_PATIENCE = 2'000;
    /// So many lines in a row that end before all that was asked is answered are no accident.
    static constexpr int MOST_LINES_CUT_SHORT = 5;
};

/// How a connection ended, if not by our own wish.
enum class ConnectionError {
    PARSING_ERROR,        ///< A frame over the size limit.
    SOCKET_CLOSED,        ///< The server closed it.
    SOCKET_SILENT,        ///< Nobody did, but nothing comes any more.
    SOCKET_CONNECT_ERROR, ///< The connect call itself failed.
    SOCKET_IOERROR,       ///< Also an attempt that failed or ran past its time.
    SOCKET_SECURITY_ERROR,
    SOCKET_INVALID, ///< A frame could not be written.
};

constexpr std::string_view toText(ConnectionError error) {
    switch (error) {
    case ConnectionError::PARSING_ERROR:
        return "PARSING_ERROR";
    case ConnectionError::SOCKET_CLOSED:
        return "SOCKET_CLOSED";
    case ConnectionError::SOCKET_SILENT:
        return "SOCKET_SILENT";
    case ConnectionError::SOCKET_CONNECT_ERROR:
        return "SOCKET_CONNECT_ERROR";
    case ConnectionError::SOCKET_IOERROR:
        return "SOCKET_IOERROR";
    case ConnectionError::SOCKET_SECURITY_ERROR:
        return "SOCKET_SECURITY_ERROR";
    case ConnectionError::SOCKET_INVALID:
        return "SOCKET_INVALID";
    }
    return "";
}

} // namespace game::connection
