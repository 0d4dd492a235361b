#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace proto::main {
class DictionaryData;
}
namespace proto::main::dictionaryData {
class Spell;
}

namespace sandbox::dictionary {

/// Tells what spells do, with the numbers of their effects, which their descriptions name: README.md beside the records
/// lists them. Those of all levels follow by themselves. Effects, and things that cast a spell, have its words unless
/// they have their own, which may name the same numbers.
class SpellWords {
public:
    SpellWords(proto::main::DictionaryData& data, std::vector<std::string>& problems)
        : _data(data), _problems(problems) {}

    void write();

private:
    using Spell = proto::main::dictionaryData::Spell;

    /// What is written, with its numbers.
    std::string tell(const Spell& spell, const std::string& written);
    template <class Record>
    void lend(const Spell& spell, Record& record);
    /// One for each level of the spell; empty when it has no such number.
    std::vector<int> amounts(const Spell& spell, std::string_view name) const;
    std::optional<int> amountAt(const Spell& spell, std::string_view name, int level) const;
    std::string text(const std::string& key) const;
    void fail(const Spell& spell, const std::string& text);

    proto::main::DictionaryData& _data;
    std::vector<std::string>& _problems;
};

} // namespace sandbox::dictionary
