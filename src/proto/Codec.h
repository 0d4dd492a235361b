#pragma once

#include <string>
#include <string_view>

namespace google::protobuf {
class Message;
}

namespace proto {

/// Writes and reads the messages of the protocol and of the content dictionary. The library does the work; this adds
/// what the protocol asks beyond it.
class Codec {
public:
    /// Required fields are written whether they were set or not.
    static std::string encode(google::protobuf::Message& message);

    /// Reads into a new message. The answer is empty, or says why the bytes are refused: a single field that comes
    /// twice, a broken length, an unknown kind of value. Missing required fields are no failure: they read as zero.
    static std::string decode(std::string_view bytes, google::protobuf::Message& message);

    enum class Credentials { SHOWN, MASKED };
    /// One line that tells all values; equal messages give equal texts. Logs take the masked form.
    static std::string toText(const google::protobuf::Message& message, Credentials credentials = Credentials::MASKED);
};

} // namespace proto
