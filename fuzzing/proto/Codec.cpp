#include "proto/Codec.h"

#include "proto/dictionary.pb.h"

#include <cstdint>
#include <cstdlib>

/// Whatever is accepted must be written and read again as the same message.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    ::proto::main::DictionaryData message;
    if (!proto::Codec::decode({reinterpret_cast<const char*>(data), size}, message).empty())
        return 0;
    const std::string bytes = proto::Codec::encode(message);
    ::proto::main::DictionaryData again;
    if (!proto::Codec::decode(bytes, again).empty() || proto::Codec::encode(again) != bytes)
        std::abort();
    return 0;
}
