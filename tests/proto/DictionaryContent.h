#pragma once

#include "platform/formats/Archive.h"
#include "proto/Dictionary.h"
#include "proto/dictionary.pb.h"

namespace tests {

/// A dictionary under construction. Only what a test looks at is in it.
struct Content {
    proto::main::DictionaryData data;

    Content() {
        auto& nickRule = *data.add_parameters();
        nickRule.set_pname("auth.nick_regexp");
        nickRule.set_pvalue("^[a-z0-9_]{3,16}$");
    }
    void addText(const std::string& name, const std::string& text) {
        auto& added = *data.add_texts();
        added.set_name(name);
        added.set_text(text);
    }
    proto::main::DictionaryData* operator->() { return &data; }
    proto::DictionaryReading read(std::shared_ptr<const proto::Dictionary> previous = nullptr) const {
        return proto::Dictionary::read(platform::deflateZlib(data.SerializePartialAsString()), std::move(previous));
    }
};

} // namespace tests
