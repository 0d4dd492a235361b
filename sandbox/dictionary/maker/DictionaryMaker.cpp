#include "sandbox/dictionary/maker/DictionaryMaker.h"

#include "platform/formats/Archive.h"
#include "proto/Codec.h"
#include "proto/Dictionary.h"
#include "proto/dictionary.pb.h"
#include "sandbox/dictionary/maker/Links.h"
#include "sandbox/dictionary/maker/RecordReader.h"
#include "sandbox/dictionary/maker/SpellWords.h"

namespace sandbox::dictionary {

namespace {

// The client looks these up without asking whether they are there.
template <class Record>
void checkIds(const proto::Table<Record>& table, const char* name, int most, std::vector<std::string>& problems) {
    for (int id = 1; id <= most; ++id) {
        if (!table.find(id))
            problems.push_back("There is no " + std::string(name) + " " + std::to_string(id));
    }
}

void checkWhole(const proto::Dictionary& dictionary, std::vector<std::string>& problems) {
    checkIds(dictionary.userSkills, "user_skills", 51, problems);
    checkIds(dictionary.spellSkills, "spell_skills", 5, problems);
    checkIds(dictionary.effectSkills, "effect_skills", 7, problems);
    checkIds(dictionary.resources, "resources", 11, problems);
    checkIds(dictionary.services, "services", 2, problems);
    for (const auto& cult : dictionary.cults.all()) {
        if (!dictionary.avatarsByCultAndGender.find({cult->cult_id(), 0}))
            problems.push_back("Cult " + std::to_string(cult->cult_id()) + " has no avatar of gender 0");
    }
    for (const auto& spell : dictionary.spells.all()) {
        for (int i = 0; i < spell->levels_size(); ++i) {
            if (spell->levels(i).level() != i + 1)
                problems.push_back("The levels of spell " + std::to_string(spell->spell_id()) + " have a gap");
        }
    }
}

} // namespace

std::string DictionaryMaker::make(const std::vector<Source>& sources) {
    _problems.clear();
    const Links links(_art, _language);
    proto::main::DictionaryData data;
    RecordReader reader(data, links, _language, _problems);
    for (const auto& source : sources)
        reader.read(source);
    reader.checkReferences();
    SpellWords(data, _problems).write();
    links.addRecords(data);
    if (!_problems.empty())
        return "";

    const std::string file = platform::deflateZlib(proto::Codec::encode(data));
    const auto reading = proto::Dictionary::read(file);
    if (reading.dictionary)
        checkWhole(*reading.dictionary, _problems);
    else
        _problems.push_back(reading.error);
    return _problems.empty() ? file : "";
}

} // namespace sandbox::dictionary
