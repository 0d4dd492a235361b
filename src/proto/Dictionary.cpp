/*
 * Turns the compressed bytes of a dictionary file into lookup tables. `Dictionary::read` inflates
 * them, decodes them into one message on an arena and has an `Indexer` fill a fresh `Dictionary`
 * from it; a failure at any of these steps leaves an error and no dictionary. The tables point
 * into that arena instead of holding copies, and share its ownership. What is taken over from the
 * previous dictionary is copied into the same arena first, so the new one doesn't keep the old one
 * alive. Parameters, cults and artikul groups must be indexed before the closing steps of `index`,
 * which look them up in the finished tables.
 */
#include "proto/Dictionary.h"

#include "platform/formats/Archive.h"
#include "platform/formats/NumberText.h"
#include "proto/Codec.h"
#include "proto/dictionary.pb.h"

#include <google/protobuf/arena.h>

#include <functional>
#include <limits>

namespace proto {

using namespace main::dictionaryData;
using google::protobuf::Arena;
using google::protobuf::RepeatedPtrField;

namespace {

// All records of one dictionary lie here and go together.
struct Memory {
    Memory() : arena(options()) {}

    // Blocks may grow to 1 << 20 bytes, 1 MiB, so that a large dictionary takes fewer and bigger
    // allocations than with the library's smaller default. The arena takes its options only when
    // it is constructed, hence this helper for the initializer.
    static google::protobuf::ArenaOptions options() {
        google::protobuf::ArenaOptions options;
        options.max_block_size = 1 << 20;
        return options;
    }

    Arena arena;
};

// A record on its way into a table. Without its type, so that all tables share the code.
template <class Key>
struct Entry {
    Key key;
    // Not owned. `set` casts it back to the record type of the table without a check, so it must
    // point to exactly that type.
    const void* record;
    bool isOld = false; // Lies in the memory of the dictionary before.
};
template <class Key>
using Entries = std::vector<Entry<Key>>;

// Of several entries with one key the first counts.
template <class Key>
void sortByKey(Entries<Key>& entries) {
    // The sort has to be stable: equal keys stay in the order they were added, and `unique` keeps
    // the first of each run. Keys 7, 3, 7 become 3, 7, and the 7 that stays is the one added
    // first. Callers decide who wins by what they add first.
    std::stable_sort(entries.begin(), entries.end(), [](const auto& a, const auto& b) { return a.key < b.key; });
    const auto isSame = [](const auto& a, const auto& b) { return a.key == b.key; };
    entries.erase(std::unique(entries.begin(), entries.end(), isSame), entries.end());
}

class Indexer {
public:
    // `previous` may be null, and is only borrowed: the caller keeps it alive until `index`
    // returns.
    Indexer(Dictionary& dictionary, std::shared_ptr<Memory> memory, const Dictionary* previous)
        : _dictionary(dictionary), _memory(std::move(memory)), _previous(previous) {}

    /// Empty, or why the dictionary can't be used.
    std::string index(const main::DictionaryData& data) {
        indexMedia(data);
        indexDuel(data);
        indexAvatars(data);
        indexItems(data);
        indexCampaign(data);
        indexProgress(data);
        indexOffers(data);
        // Checked on the message, not on the tables. The tables are filled by then, but an error
        // makes `read` drop the whole dictionary.
        if (!haveOffersTheirBillingOptions(data))
            return "An offer has no billing option";
        if (!readNickRule())
            return "There is no parameter auth.nick_regexp";
        return mapArtikulsToCults();
    }

private:
    template <class Record>
    std::shared_ptr<const Record> share(const Record& record) const {
        // The pointer aims at the record but counts as an owner of the whole memory. This needs no
        // allocation per record, and a single record still held somewhere keeps all the others
        // alive. The record must therefore lie in this very arena.
        return {_memory, &record};
    }

    // Records of the file before this one move into our memory, so that it can go.
    template <class Record>
    const Record* copy(const void* record) const {
        // The arena owns the copy, so nobody deletes it. `CopyFrom` copies nested messages too,
        // which leaves no pointer into the old memory.
        auto* copied = Arena::CreateMessage<Record>(&_memory->arena);
        copied->CopyFrom(*static_cast<const Record*>(record));
        return copied;
    }

    // Keeps the order of the file and all duplicates; `sortByKey` sorts them out later. `id` may
    // be a getter of the record or a lambda, since `std::invoke` takes both.
    template <class Record, class Id>
    static Entries<int> entries(const RepeatedPtrField<Record>& records, Id id) {
        Entries<int> all;
        all.reserve(size_t(records.size()));
        for (const auto& record : records)
            all.push_back({int(std::invoke(id, record)), &record});
        return all;
    }

    template <class Record, class Key>
    void set(Table<Record, Key> Dictionary::*table, Entries<Key> entries) {
        // Duplicates go before anything is copied, so an old record that a newer one replaces
        // costs no memory in the arena.
        sortByKey(entries);
        std::vector<Key> keys;
        RecordList<Record> records;
        keys.reserve(entries.size());
        records.reserve(entries.size());
        for (const auto& entry : entries) {
            // Keys and records grow in step: the record at index i belongs to the key at index i.
            // `renew` and `mapArtikulsToCults` rely on this when they walk an older table.
            keys.push_back(entry.key);
            records.emplace_back(
                _memory, entry.isOld ? copy<Record>(entry.record) : static_cast<const Record*>(entry.record));
        }
        _dictionary.*table = Table<Record, Key>(std::move(keys), std::move(records));
    }

    /// With what the dictionary before had besides.
    template <class Record>
    void renew(Table<Record> Dictionary::*table, Entries<int> entries) {
        // The old entries are added last, so for equal keys the file wins. With 5 and 9 in the
        // file and 5 and 7 before, the table gets 5 and 9 from the file and a copy of 7. Tables
        // filled by `set` alone skip this step and hold nothing from before.
        if (_previous) {
            const auto& old = _previous->*table;
            for (size_t i = 0; i < old.keys().size(); ++i)
                entries.push_back({old.keys()[i], old.all()[i].get(), true});
        }
        set(table, std::move(entries));
    }

    /// The first of the lists has the last word.
    template <class Record>
    void renew(NamedTable<Record> Dictionary::*table, const std::string& (Record::*name)() const,
        std::initializer_list<const RepeatedPtrField<Record>*> lists) {
        RecordsByName found;
        size_t size = 0;
        for (const auto* records : lists)
            size += size_t(records->size());
        found.reserve(size);
        for (const auto* records : lists) {
            for (const auto& record : *records) {
                // Records without a name can't be looked up and are left out. `emplace` doesn't
                // replace a name that is already there, which gives the earlier list, and within a
                // list the earlier record, precedence.
                if (!(record.*name)().empty())
                    found.emplace((record.*name)(), &record);
            }
        }
        if (_previous) {
            for (const auto& [key, record] : (_previous->*table).records()) {
                // Asked before copying, so that only records the file lacks take up space in the
                // arena.
                if (!found.contains(key)) {
                    const auto* kept = copy<Record>(record);
                    // The name is read from the copy, not taken from the old key, so that the new
                    // table doesn't depend on text in the old memory.
                    found.emplace((kept->*name)(), kept);
                }
            }
        }
        _dictionary.*table = NamedTable<Record>(_memory, std::move(found));
    }

    /// In the order of the file.
    template <class Record, class Key, class KeyOf>
    void group(Groups<Record, Key> Dictionary::*groups, const RepeatedPtrField<Record>& records, KeyOf keyOf) {
        // Appends, and drops no duplicates: a record that comes twice in the file is twice in its
        // list. Nothing is taken over from the previous dictionary, so groups know the records of
        // this file only.
        for (const auto& record : records)
            (_dictionary.*groups).lists()[Key(std::invoke(keyOf, record))].push_back(share(record));
    }

    template <class Record, class Key, class KeyOf>
    void groupFromTheEnd(
        Groups<Record, Key> Dictionary::*groups, const RepeatedPtrField<Record>& records, KeyOf keyOf) {
        group(groups, records, keyOf);
        // Reverses every list of the group, not just what was added now, so call it once per
        // group: a second call would turn the earlier records round again.
        for (auto& [key, list] : (_dictionary.*groups).lists())
            std::reverse(list.begin(), list.end());
    }

    template <class Record, class Key, class KeyOf>
    void groupSorted(Groups<Record, Key> Dictionary::*groups, const RepeatedPtrField<Record>& records, KeyOf keyOf) {
        group(groups, records, keyOf);
        // Records with equal `sort_order` stay in the order of the file, as `sort` is stable.
        for (auto& [key, list] : (_dictionary.*groups).lists())
            sort(list, &Record::sort_order);
    }

    // Ascending by `value`, a getter or a lambda. For a descending order pass a negated value, as
    // the rating ranks do.
    template <class Record, class Value>
    static void sort(RecordList<Record>& list, Value value) {
        std::stable_sort(list.begin(), list.end(),
            [&](const auto& a, const auto& b) { return std::invoke(value, *a) < std::invoke(value, *b); });
    }

    // Unlike a table, this keeps duplicates and takes nothing from the previous dictionary.
    template <class Record>
    RecordList<Record> list(const RepeatedPtrField<Record>& records) const {
        RecordList<Record> all;
        all.reserve(size_t(records.size()));
        for (const auto& record : records)
            all.push_back(share(record));
        return all;
    }

    template <class Record>
    RecordList<Record> listFromTheEnd(const RepeatedPtrField<Record>& records) const {
        auto all = list(records);
        std::reverse(all.begin(), all.end());
        return all;
    }

    void indexMedia(const main::DictionaryData& data) {
        renew(&Dictionary::texts, &Text::name, {&data.texts()});
        renew(&Dictionary::parameters, &Parameter::pname, {&data.parameters()});
        // The order of the lists matters: a name in both the unlocalized and the localized list
        // gets the unlocalized record. The same holds for the animations below.
        renew(&Dictionary::arts, &Art::name, {&data.arts_unlocalized(), &data.arts()});
        renew(&Dictionary::animations, &Animation::name, {&data.animations_unlocalized(), &data.animations()});
        renew(&Dictionary::atlases, entries(data.atlases(), &Atlas::atlas_id));
        renew(&Dictionary::sounds, &Sound::title, {&data.sounds()});
        renew(&Dictionary::musicTracks, entries(data.music_tracks(), &MusicTrack::track_id));
        renew(&Dictionary::musicPlaylists, &MusicPlaylist::title, {&data.music_playlists()});
        renew(&Dictionary::musicPlaylistTypes, entries(data.music_playlist_types(), &MusicPlaylistType::type));
    }

    void indexDuel(const main::DictionaryData& data) {
        renew(&Dictionary::cells, entries(data.cells(), &Cell::cell_id));
        renew(&Dictionary::userSkills, entries(data.user_skills(), &Skill::skill_id));
        renew(&Dictionary::spellSkills, entries(data.spell_skills(), &Skill::skill_id));
        renew(&Dictionary::effectSkills, entries(data.effect_skills(), &Skill::skill_id));

        // Of spells, unlike all else, the last with an id counts.
        auto spells = entries(data.spells(), &Spell::spell_id);
        // Reversed before `renew` adds the old spells behind them. If id 4 comes twice in the
        // file, the later one now stands first and wins, and both still win over an old spell 4.
        std::reverse(spells.begin(), spells.end());
        renew(&Dictionary::spells, std::move(spells));
        // Built from the raw list, so it has the file's order and also holds spells that lost
        // their place in the table to another with the same id.
        group(&Dictionary::spellsByTypeAndCult, data.spells(),
            [](const Spell& spell) { return Dictionary::Pair(int(spell.type_id()), int(spell.cult_id())); });

        renew(&Dictionary::spellTypes, entries(data.spell_types(), &SpellType::type_id));
        renew(&Dictionary::modifyingEffects, entries(data.modifying_effects(), &ModifyingEffect::effect_id));
        renew(&Dictionary::fieldEffects, entries(data.field_effects(), &FieldEffect::effect_id));
        renew(&Dictionary::projectileSystems, &ProjectileSystem::type, {&data.projectile_systems()});
        _dictionary.powerFormulas = listFromTheEnd(data.power_formulas());
        set(&Dictionary::emotions, entries(data.emotions(), &Emotion::emotion_id));
        renew(&Dictionary::monsters, entries(data.monsters(), &Monster::monster_id));
        set(&Dictionary::botUsers, entries(data.bot_users(), &BotUser::user_id));
    }

    void indexAvatars(const main::DictionaryData& data) {
        renew(&Dictionary::cults, entries(data.cults(), &Cult::cult_id));
        set(&Dictionary::avatars, entries(data.avatars(), &Avatar::avatar_id));

        Entries<int> usual;
        Entries<Dictionary::Pair> looks;
        for (const auto& avatar : data.avatars()) {
            // Without a cult there is no key for the tables by cult; such an avatar is found by
            // its own id only.
            if (!avatar.has_cult_id())
                continue;
            // Asks for the value, not for presence: an avatar that leaves the gender unset also
            // qualifies if the field reads as 0. The tables by gender below demand that it is set.
            // Of several candidates for one cult the first in the file is taken.
            if (avatar.gender() == 0)
                usual.push_back({avatar.cult_id(), &avatar});
            if (avatar.has_gender()) {
                looks.push_back({{avatar.cult_id(), avatar.gender()}, &avatar});
                _dictionary.skinsByCult.lists()[avatar.cult_id()].push_back(share(avatar));
            }
        }
        renew(&Dictionary::avatarsByCult, std::move(usual));
        set(&Dictionary::avatarsByCultAndGender, std::move(looks));
        // Sorted once all avatars are in. Skins of the same gender keep the order of the file.
        for (auto& [cult, skins] : _dictionary.skinsByCult.lists())
            sort(skins, &Avatar::gender);
    }

    void indexItems(const main::DictionaryData& data) {
        renew(&Dictionary::resources, entries(data.resources(), &Resource::resource_id));
        renew(&Dictionary::itemArtikuls, entries(data.item_artikuls(), &ItemArtikul::artikul_id));
        renew(&Dictionary::itemTypes, entries(data.item_types(), &ItemType::type_id));
        renew(&Dictionary::artikulGroups, entries(data.artikul_groups(), &ArtikulGroup::artikul_group_id));
        renew(&Dictionary::itemModifiers, entries(data.item_modifiers(), &ItemModifier::mod_id));
        renew(&Dictionary::itemModifierGroups, entries(data.item_modifier_groups(), &ItemModifierGroup::group_id));

        // The start values are the opposite ends of the range, so that the first quality replaces
        // both: ids 2, 5, 3 give 2 and 5. If the file lists no qualities, the minimum stays above
        // the maximum.
        _dictionary.itemQualityMinValue = std::numeric_limits<int>::max();
        _dictionary.itemQualityMaxValue = std::numeric_limits<int>::min();
        for (const auto& quality : data.item_qualities()) {
            _dictionary.itemQualityMinValue = std::min(_dictionary.itemQualityMinValue, quality.quality_id());
            _dictionary.itemQualityMaxValue = std::max(_dictionary.itemQualityMaxValue, quality.quality_id());
        }
        renew(&Dictionary::itemQualities, entries(data.item_qualities(), &ItemQuality::quality_id));

        groupFromTheEnd(&Dictionary::runeLevelsByRule, data.rune_levels(), &RuneLevel::rule_id);
        groupFromTheEnd(&Dictionary::runeSlotsByCult, data.rune_cult_slots(), &RuneCultSlot::cult_id);
    }

    void indexCampaign(const main::DictionaryData& data) {
        set(&Dictionary::pvePoints, entries(data.pve_points(), &PvePoint::point_id));
        set(&Dictionary::pveSegments, entries(data.pve_segments(), &PveSegment::segment_id));
        set(&Dictionary::pveCombats, entries(data.pve_combats(), &PveCombat::combat_id));
        // Goes through the finished table instead of the file, so it must follow the line that
        // fills it. Each combat thus comes once, and the group shares the table's pointers.
        for (const auto& combat : _dictionary.pveCombats.all())
            _dictionary.pveCombatsBySegment.lists()[combat->segment_id()].push_back(combat);
        groupSorted(&Dictionary::pveDialoguesByCombat, data.pve_dialogues(), &PveDialogue::combat_id);
        // The key is combat and turn together, so a lookup gives the hints of one turn, already in
        // their `sort_order`.
        groupSorted(&Dictionary::pveHintsByCombatAndTurn, data.pve_hints(),
            [](const PveHint& hint) { return Dictionary::Pair(hint.combat_id(), hint.turn_number()); });
    }

    void indexProgress(const main::DictionaryData& data) {
        renew(&Dictionary::userLevels, entries(data.user_levels(), &UserLevel::level_id));
        renew(&Dictionary::medals, entries(data.medals(), &Medal::medal_id));
        renew(&Dictionary::triggers, entries(data.triggers(), &Trigger::trigger_id));
        renew(&Dictionary::contentLocks, entries(data.content_locks(), &ContentLock::content_id));
        renew(&Dictionary::dailyQuests, entries(data.daily_quests(), &DailyQuests::quest_id));

        renew(&Dictionary::ratingRanks, entries(data.rating_ranks(), &RatingRank::rank));
        _dictionary.ratingRanksList = list(data.rating_ranks());
        // Negated to put the highest first: 100, 2500, 800 sort as -2500, -800, -100. Widening to
        // 64 bits comes before the minus, so that no 32-bit threshold overflows or wraps.
        sort(_dictionary.ratingRanksList, [](const RatingRank& rank) { return -int64_t(rank.threshold()); });
        set(&Dictionary::ratingAchievements, entries(data.rating_achievements(), &RatingAchievement::achievement_id));
        _dictionary.ratingAchievementsList = list(data.rating_achievements());
        sort(_dictionary.ratingAchievementsList, &RatingAchievement::rating);
        _dictionary.ratingRewards = listFromTheEnd(data.rating_rewards());
        _dictionary.ratingTopRewards = listFromTheEnd(data.rating_top_rewards());

        set(&Dictionary::miniRatings, entries(data.mini_ratings(), &MiniRating::tier_id));
        renew(&Dictionary::tournaments, entries(data.tournaments(), &Tournament::tournament_id));
    }

    void indexOffers(const main::DictionaryData& data) {
        renew(&Dictionary::services, entries(data.services(), &Service::service_id));
        renew(&Dictionary::socials, entries(data.socials(), &Social::social_id));
        renew(
            &Dictionary::socialCurrencyTitles, entries(data.social_currency_title(), &SocialCurrencyTitle::social_id));

        // The id sits in the nested billing option. If that is missing, the getter yields the
        // default instance and the key is its default id; `haveOffersTheirBillingOptions` later
        // refuses such a file, so these entries never reach a caller.
        const auto idOf = [](const auto& option) { return option.billing_option().option_id(); };
        renew(&Dictionary::paymentOptions, entries(data.payment_options(), idOf));
        renew(&Dictionary::paymentOptionGroups, entries(data.payment_options_groups(), &PaymentOptionsGroup::group_id));
        renew(&Dictionary::intervalRewards, entries(data.interval_rewards(), &IntervalReward::item_id));
        renew(&Dictionary::intervalRewardOptions, entries(data.interval_reward_options(), idOf));

        // Both kinds share their numbers; where they clash, the interval reward counts.
        Entries<int> billingOptions;
        // Added first, so that they win in `sortByKey`: if both kinds have an option 12, the table
        // gets the one of the interval reward. The pointers lead to messages nested in the offers,
        // which live in the same arena and are covered by the same ownership.
        for (const auto& option : data.interval_reward_options())
            billingOptions.push_back({idOf(option), &option.billing_option()});
        for (const auto& option : data.payment_options())
            billingOptions.push_back({idOf(option), &option.billing_option()});
        renew(&Dictionary::billingOptions, std::move(billingOptions));

        renew(&Dictionary::continuousRewards, entries(data.continuous_rewards(), &ContinuousReward::time_number));
        renew(&Dictionary::slotMachineItems, entries(data.slot_machine_items(), &SlotMachineItem::item_id));
        renew(&Dictionary::slotMachineCombinationsHint,
            entries(data.slot_machine_combinations_hint(), &SlotMachineCombinationsHint::combination_id));
        renew(&Dictionary::eventTypes, entries(data.event_types(), &EventType::event_id));
        renew(&Dictionary::eventTemplates, entries(data.event_templates(), &EventTemplate::template_id));
        renew(&Dictionary::eventButtonActions,
            entries(data.event_button_actions(), &EventButtonAction::button_action_id));
    }

    // Looks at the offers of this file only; those taken over passed the check when their own file
    // was read. Empty lists pass.
    static bool haveOffersTheirBillingOptions(const main::DictionaryData& data) {
        const auto hasOne = [](const auto& option) { return option.has_billing_option(); };
        return std::ranges::all_of(data.payment_options(), hasOne) &&
               std::ranges::all_of(data.interval_reward_options(), hasOne);
    }

    // "^[a-z0-9_]{3,16}$" gives the characters and their number.
    bool readNickRule() {
        // The parameter may also come from the previous dictionary, as `indexMedia` has merged the
        // two. `pattern` is a view into its value, and `parameter` keeps that alive to the end of
        // the method.
        const auto parameter = _dictionary.parameters.find("auth.nick_regexp");
        if (!parameter)
            return false;
        const std::string_view pattern = parameter->pvalue();
        _dictionary.enterNickRestrict = between(pattern, '[', ']');
        const auto lengths = between(pattern, '{', '}');
        // For "3,16" the comma is at 1, which leaves "3" before it and "16" behind it. Without a
        // comma, as in "5", `find` gives npos; capped to the size 1 it makes "5" the first part
        // and leaves the second empty. Uncapped, npos + 1 would wrap to 0 and the second part
        // would be the whole text.
        const size_t comma = std::min(lengths.find(','), lengths.size());
        const auto most = lengths.substr(std::min(comma + 1, lengths.size()));
        // Negative numbers become 0 before the cast, which would otherwise turn them into huge
        // unsigned ones.
        _dictionary.enterNickMinChars = unsigned(std::max(0, platform::parseInt(lengths.substr(0, comma))));
        _dictionary.enterNickMaxChars = unsigned(std::max(0, platform::parseInt(most)));
        return true;
    }

    // Goes from the first `opening` to the first `closing` after it. Without an `opening` the
    // result is empty; without a `closing` it runs to the end of the text. It is a view, valid as
    // long as the text is.
    static std::string_view between(std::string_view text, char opening, char closing) {
        const size_t begin = text.find(opening);
        if (begin == std::string_view::npos)
            return {};
        const auto rest = text.substr(begin + 1);
        return rest.substr(0, rest.find(closing));
    }

    std::string mapArtikulsToCults() {
        Entries<int> artikuls;
        // These are the merged cults and groups, so a cult from the file may refer to a group that
        // only the previous dictionary had, and the other way round. A group id that leads nowhere
        // even so refuses the dictionary.
        for (const auto& cult : _dictionary.cults.all()) {
            if (!cult->has_artikul_group_id())
                continue;
            const auto group = _dictionary.artikulGroups.find(cult->artikul_group_id());
            if (!group)
                return "Cult " + std::to_string(cult->cult_id()) + " has no artikul group";
            for (const int artikulId : group->artikul_ids())
                artikuls.push_back({artikulId, cult.get()});
        }
        // Adds the old pairs behind the new ones, but looks each cult up again by its id. If
        // artikul 501 belonged to cult 3 and the file brings a new cult 3, 501 leads to the new
        // record. The lookup succeeds because `renew` has kept all older cult ids. The result
        // already lies in our memory, so `isOld` stays false and nothing is copied twice.
        if (_previous) {
            const auto& old = _previous->cultsByArtikul;
            for (size_t i = 0; i < old.keys().size(); ++i)
                artikuls.push_back({old.keys()[i], _dictionary.cults.find(old.all()[i]->cult_id()).get()});
        }
        set(&Dictionary::cultsByArtikul, std::move(artikuls));
        return "";
    }

    Dictionary& _dictionary;
    std::shared_ptr<Memory> _memory;
    const Dictionary* _previous;
};

} // namespace

DictionaryReading Dictionary::read(std::string_view file, std::shared_ptr<const Dictionary> previous) {
    DictionaryReading reading;
    const auto bytes = platform::inflateZlib(file);
    if (!bytes) {
        reading.error = "Not a zlib stream, or too large";
        return reading;
    }
    // Set before decoding, so the size is also known for a file that is refused after this point.
    reading.inflatedSize = bytes->size();

    const auto memory = std::make_shared<Memory>();
    // The arena owns the message, and with it the records the tables point to. Nothing deletes it
    // by hand; it goes when the last owner of `memory` does.
    auto* data = Arena::CreateMessage<main::DictionaryData>(&memory->arena);
    reading.error = Codec::decode(*bytes, *data);
    if (!reading.error.empty())
        return reading;

    const auto dictionary = std::make_shared<Dictionary>();
    reading.error = Indexer(*dictionary, memory, previous.get()).index(*data);
    // Handed over only when complete. After an error the half-filled dictionary is dropped here,
    // and the previous one is untouched, as the indexer only reads it.
    if (reading.error.empty())
        reading.dictionary = dictionary;
    return reading;
}

} // namespace proto
