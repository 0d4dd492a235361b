#include "proto/Dictionary.h"

#include "platform/formats/Archive.h"
#include "proto/dictionary.pb.h"

#include <cstdint>

namespace {

/// Without a nick rule every file would be refused.
std::string nickRule() {
    proto::main::DictionaryData data;
    auto* parameter = data.add_parameters();
    parameter->set_pname("auth.nick_regexp");
    parameter->set_pvalue("[a-z]{3,16}");
    return data.SerializeAsString();
}

} // namespace

/// Whatever a file says, it is refused or can be used, also over the one before it.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const std::string rule = nickRule();
    const auto file = platform::deflateZlib(rule + std::string(reinterpret_cast<const char*>(data), size));
    if (const auto first = proto::Dictionary::read(file).dictionary)
        proto::Dictionary::read(file, first);
    return 0;
}
