#include "sandbox/dictionary/maker/RecordReader.h"

#include "proto/dictionary.pb.h"
#include "sandbox/dictionary/maker/Constants.h"
#include "sandbox/dictionary/maker/Links.h"

#include <charconv>

namespace sandbox::dictionary {

using google::protobuf::FieldDescriptor;

namespace {

constexpr std::string_view BLANKS = " \t\r";

std::string_view trim(std::string_view text) {
    const size_t begin = text.find_first_not_of(BLANKS);
    return begin == std::string_view::npos ? std::string_view()
                                           : text.substr(begin, text.find_last_not_of(BLANKS) - begin + 1);
}

// Takes the first word away from the text.
std::string_view takeWord(std::string_view& text) {
    text = trim(text);
    const auto word = text.substr(0, text.find_first_of(BLANKS));
    text = trim(text.substr(word.size()));
    return word;
}

bool isMessage(const FieldDescriptor& field) {
    return field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
}

std::optional<int64_t> parseWhole(std::string_view word) {
    const bool isHexadecimal = word.starts_with("0x");
    if (isHexadecimal)
        word.remove_prefix(2);
    int64_t value = 0;
    const auto end = std::from_chars(word.data(), word.data() + word.size(), value, isHexadecimal ? 16 : 10);
    return end.ec == std::errc() && end.ptr == word.data() + word.size() ? std::optional(value) : std::nullopt;
}

// Fields that name a record of a table.
const std::string* tableNamedBy(const FieldDescriptor& field) {
    static const std::map<std::string, std::string> tables{
        {"Cell.cell_group", "cells"},
        {"Spell.type_id", "spell_types"},
        {"Spell.cult_id", "cults"},
        {"Spell.mod_effects", "modifying_effects"},
        {"Spell.field_effects", "field_effects"},
        {"FieldEffect.end_cell_id", "cells"},
        {"ItemArtikul.mod_groups", "item_modifier_groups"},
        {"ItemArtikul.spell_id", "spells"},
        {"ItemArtikul.type_id", "item_types"},
        {"ItemModifierGroup.mod_id", "item_modifiers"},
        {"ArtikulGroup.artikul_ids", "item_artikuls"},
        {"RuneCultSlot.cult_id", "cults"},
        {"Cult.artikul_group_id", "artikul_groups"},
        {"Cult.segment_id", "pve_segments"},
        {"Avatar.cult_id", "cults"},
        {"Avatar.option_id", "payment_options"},
        {"Resource.option_id", "payment_options"},
        {"PaymentOption.group_id", "payment_options_groups"},
        {"IntervalRewardOption.item_id", "interval_rewards"},
        {"EventType.default_template_id", "event_templates"},
        {"EventTemplate.button_action_id", "event_button_actions"},
        {"MusicPlaylist.tracks", "music_tracks"},
        {"MusicPlaylist.type", "music_playlist_types"},
        {"PveCombat.segment_id", "pve_segments"},
        {"PveCombat.point_id", "pve_points"},
        {"PveCombat.prev_combat_id", "pve_combats"},
        {"PveCombat.next_combat_id", "pve_combats"},
        {"PveSegment.last_combat_id", "pve_combats"},
        {"PveDialogue.combat_id", "pve_combats"},
        {"PveHint.combat_id", "pve_combats"},
        {"RatingRank.cult_ids", "cults"},
        {"RatingRank.artikul_ids", "item_artikuls"},
        {"SlotMachineCombinationsHint.slot1_item_id", "slot_machine_items"},
        {"SlotMachineCombinationsHint.slot2_item_id", "slot_machine_items"},
        {"SlotMachineCombinationsHint.slot3_item_id", "slot_machine_items"},
        {"Restriction.trigger_id", "triggers"},
        {"SkillPrice.skill_id", "user_skills"},
        {"SkillBound.skill_id", "user_skills"},
    };
    const auto found = tables.find(field.containing_type()->name() + "." + field.name());
    return found == tables.end() ? nullptr : &found->second;
}

// Their first field says what they belong to, and is shared. Playlists of one number go on in each other.
bool isGrouped(const std::string& table) {
    return table == "rune_levels" || table == "rune_cult_slots" || table == "music_playlists";
}

} // namespace

std::vector<RecordReader::Line> RecordReader::split(const std::string& text) {
    std::vector<Line> lines;
    int number = 0;
    for (size_t begin = 0; begin < text.size();) {
        const size_t end = std::min(text.find('\n', begin), text.size());
        const std::string_view line(text.data() + begin, end - begin);
        begin = end + 1;
        ++number;
        const auto content = trim(line);
        if (!content.empty() && content.front() != '#')
            lines.push_back({number, size_t(content.data() - line.data()), std::string(content)});
    }
    return lines;
}

std::string RecordReader::place() const {
    return _file + ":" + std::to_string(line().number) + ": ";
}

void RecordReader::fail(const std::string& text) {
    _problems.push_back(place() + text);
}

void RecordReader::read(const Source& source) {
    _file = source.name;
    _lines = split(source.text);
    _next = 0;
    while (_next < _lines.size())
        readRecord();
}

// "cells 1", with its fields on the lines below.
void RecordReader::readRecord() {
    const Line& head = _lines[_next++];
    std::string_view rest = head.text;
    const std::string table(takeWord(rest));
    if (head.indent > 0) {
        fail("This line belongs to no record");
        return;
    }
    if (table == "text") {
        readNamed(*_data.add_texts(), "name", "text", std::string(rest));
        return;
    }
    if (table == "parameter") {
        readNamed(*_data.add_parameters(), "pname", "pvalue", std::string(rest));
        return;
    }

    const auto* field = _data.GetDescriptor()->FindFieldByName(table);
    if (!field) {
        fail("There is no table " + table);
        while (_next < _lines.size() && _lines[_next].indent > 0)
            ++_next;
        return;
    }
    auto* record = _data.GetReflection()->AddMessage(&_data, field);
    // Its first field is the id; that of an offer lies in the part that all offers have.
    auto* owner = record;
    const auto* id = owner->GetDescriptor()->field(0);
    while (isMessage(*id)) {
        owner = owner->GetReflection()->MutableMessage(owner, id);
        id = owner->GetDescriptor()->field(0);
    }
    const auto word = takeWord(rest);
    const auto value = Constants::valueOf(*id, word);
    const auto number = value ? std::optional<int64_t>(*value) : parseWhole(word);
    if (!number || !rest.empty()) {
        fail("A record begins with its table and its id: " + table + " 1");
    } else {
        setNumber(*owner, *id, word);
        if (!_ids[table].insert(*number).second && !isGrouped(table))
            fail("There are two " + table + " " + std::string(word));
    }
    readFields(*record, head.indent);
}

// "text button.back = Back | Назад"
void RecordReader::readNamed(
    Message& record, const std::string& nameField, const std::string& valueField, const std::string& rest) {
    const size_t equals = rest.find('=');
    const std::string name(trim(std::string_view(rest).substr(0, equals)));
    if (equals == std::string::npos || name.empty()) {
        fail("A name, = and a value belong here");
        return;
    }
    if (!_names.insert(nameField + name).second)
        fail("There are two " + name);
    const auto* type = record.GetDescriptor();
    record.GetReflection()->SetString(&record, type->FindFieldByName(nameField), name);
    setText(record, *type->FindFieldByName(valueField), trim(std::string_view(rest).substr(equals + 1)));
}

void RecordReader::readFields(Message& message, size_t indent) {
    while (_next < _lines.size() && _lines[_next].indent > indent) {
        const Line& present = _lines[_next++];
        std::string_view value = present.text;
        const std::string name(takeWord(value));
        const auto* field = message.GetDescriptor()->FindFieldByName(name);
        if (!field) {
            fail(message.GetDescriptor()->name() + " has no field " + name);
            continue;
        }
        if (!field->is_repeated() && message.GetReflection()->HasField(message, field) && !isMessage(*field))
            fail(name + " is set twice");
        setField(message, *field, value);
    }
}

void RecordReader::setField(Message& message, const Field& field, std::string_view value) {
    const auto* access = message.GetReflection();
    if (isMessage(field)) {
        auto* inner =
            field.is_repeated() ? access->AddMessage(&message, &field) : access->MutableMessage(&message, &field);
        const size_t indent = line().indent;
        if (!value.empty())
            setInOrder(*inner, value);
        readFields(*inner, indent);
    } else if (field.cpp_type() == FieldDescriptor::CPPTYPE_STRING) {
        setText(message, field, value);
    } else if (field.is_repeated()) {
        setAmounts(message, field, value);
    } else {
        setNumber(message, field, value);
    }
}

// "rewards RESOURCES COINS:100": one value a field, the last field takes what is left.
void RecordReader::setInOrder(Message& message, std::string_view values) {
    const auto* type = message.GetDescriptor();
    for (int i = 0; i < type->field_count() && !values.empty(); ++i) {
        const auto* field = type->field(i);
        if (isMessage(*field)) {
            fail(field->name() + " needs a line of its own");
            return;
        }
        const bool takesAll = field->is_repeated() || field->cpp_type() == FieldDescriptor::CPPTYPE_STRING;
        setField(message, *field, takesAll ? std::exchange(values, {}) : takeWord(values));
    }
    if (!values.empty())
        fail("There is no field for " + std::string(values));
}

void RecordReader::setNumber(Message& message, const Field& field, std::string_view word) {
    const auto* access = message.GetReflection();
    const auto wrong = [&] { fail(field.name() + " can't be \"" + std::string(word) + "\""); };
    if (field.cpp_type() == FieldDescriptor::CPPTYPE_BOOL) {
        if (word != "yes" && word != "no")
            wrong();
        access->SetBool(&message, &field, word == "yes");
        return;
    }
    if (field.cpp_type() == FieldDescriptor::CPPTYPE_FLOAT) {
        float value = 0;
        const auto end = std::from_chars(word.data(), word.data() + word.size(), value);
        if (end.ec != std::errc() || end.ptr != word.data() + word.size())
            wrong();
        access->SetFloat(&message, &field, value);
        return;
    }

    // "FLAG_A+FLAG_B" is the sum.
    int64_t sum = 0;
    for (std::string_view rest = word;;) {
        const auto part = rest.substr(0, rest.find('+'));
        const auto constant = Constants::valueOf(field, part);
        const auto value = constant ? std::optional<int64_t>(*constant) : parseWhole(part);
        if (!value) {
            wrong();
            return;
        }
        sum += *value;
        if (part.size() == rest.size())
            break;
        rest.remove_prefix(part.size() + 1);
    }
    const bool isUnsigned = field.cpp_type() == FieldDescriptor::CPPTYPE_UINT32;
    if (isUnsigned && field.is_repeated())
        access->AddUInt32(&message, &field, uint32_t(sum));
    else if (isUnsigned)
        access->SetUInt32(&message, &field, uint32_t(sum));
    else if (field.is_repeated())
        access->AddInt32(&message, &field, int32_t(sum));
    else
        access->SetInt32(&message, &field, int32_t(sum));
    if (const auto* table = tableNamedBy(field))
        _references.push_back({place(), *table, sum});
}

// "1 2 3", or by their places: "US_ATTACK:5 US_WILL:2".
void RecordReader::setAmounts(Message& message, const Field& field, std::string_view words) {
    const auto* access = message.GetReflection();
    while (!words.empty()) {
        const auto word = takeWord(words);
        const size_t colon = word.find(':');
        if (colon == std::string_view::npos) {
            setNumber(message, field, word);
            continue;
        }
        const auto place = Constants::placeOf(word.substr(0, colon));
        const auto amount = parseWhole(word.substr(colon + 1));
        if (!place || !amount || field.cpp_type() != FieldDescriptor::CPPTYPE_INT32) {
            fail(field.name() + " can't hold \"" + std::string(word) + "\"");
            continue;
        }
        while (access->FieldSize(message, &field) < *place)
            access->AddInt32(&message, &field, 0);
        access->SetRepeatedInt32(&message, &field, *place - 1, int32_t(*amount));
    }
}

// "English | Russian", or one for both; "@name" is a link; "\n" begins a line.
void RecordReader::setText(Message& message, const Field& field, std::string_view value) {
    std::string text;
    if (value.starts_with('@')) {
        const auto* link = _links.find(std::string(value.substr(1)));
        if (!link)
            fail("There is no picture " + std::string(value.substr(1)));
        else
            text = *link;
    } else {
        const size_t bar = value.find(" | ");
        if (bar != std::string_view::npos)
            value = trim(_language == "ru" ? value.substr(bar + 3) : value.substr(0, bar));
        text = value;
        for (size_t at = text.find("\\n"); at != std::string::npos; at = text.find("\\n", at + 1))
            text.replace(at, 2, "\n");
    }
    if (field.is_repeated())
        message.GetReflection()->AddString(&message, &field, text);
    else
        message.GetReflection()->SetString(&message, &field, text);
}

void RecordReader::checkReferences() {
    for (const auto& [place, table, id] : _references) {
        if (id != 0 && !_ids[table].contains(id))
            _problems.push_back(place + "There is no " + table + " " + std::to_string(id));
    }
}

} // namespace sandbox::dictionary
