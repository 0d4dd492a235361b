#include "game/data/EventsUtils.h"

#include "corelib/StringUtil.h"
#include "game/data/EventsConsts.h"
#include "game/data/TimeUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/events.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/offers.pb.h"
#include "proto/dictionary/progress.pb.h"

namespace game::data {

using corelib::StringUtil;

namespace {

/// The text of one tag; nothing for tags that are no text.
class TagTexts {
public:
    explicit TagTexts(const EventData& event) : _event(event), _values(EventsUtils::parseMeta(event)) {}

    std::optional<std::string> get(const std::string& tag) const {
        using Consts = EventsConsts;
        static const std::map<std::string, int> NUMBERS{{"int", Consts::META_INT},
            {"chest_count", Consts::META_CHEST_COUNT}, {"tournament_score", Consts::META_TOURNAMENT_SCORE},
            {"tournament_place", Consts::META_TOURNAMENT_PLACE}};
        if (const auto number = NUMBERS.find(tag); number != NUMBERS.end())
            return write(number->second, [](int value) { return std::to_string(value); });
        if (tag == "spell_level")
            return ""; // Events name the spell alone.
        if (tag == "medal_level")
            return write(
                Consts::META_MEDAL, [](int value) { return std::to_string(value); }, 1);
        if (tag == "timestamp")
            return write(
                Consts::META_TIMESTAMP, [](int time) { return TimeUtils::getTimeDescription(uint32_t(time)); });
        if (tag == "date")
            return write(
                Consts::META_DATE, [](int time) { return TimeUtils::getTimeDescription(uint32_t(time), false); });
        if (tag == "interval")
            return write(Consts::META_INTERVAL, [](int seconds) { return StringUtil::secondsToTimeString(seconds); });
        if (tag == "backtimer")
            return write(
                Consts::META_BACKTIMER, [](int seconds) { return TimeUtils::intervalToString(unsigned(seconds)); });
        return title(tag);
    }

    std::string str(size_t place) const {
        const auto& strings = _event.userEvent().str_params();
        return place >= 1 && place <= size_t(strings.size()) ? strings[int(place) - 1] : "";
    }

private:
    /// Nothing for a value that the event does not have.
    template <class Format>
    std::string write(int meta, Format format, size_t place = 0) const {
        const auto found = _values.find(meta);
        return found == _values.end() || found->second.size() <= place ? "" : format(found->second[place]);
    }
    int id(int meta) const {
        const auto found = _values.find(meta);
        return found == _values.end() || found->second.empty() ? 0 : found->second.front();
    }

    std::optional<std::string> title(const std::string& tag) const {
        using Consts = EventsConsts;
        const auto titleOf = [](const auto& record) { return record ? record->title() : std::string(); };
        if (tag == "spell_title")
            return titleOf(dic().getSpell(id(Consts::META_SPELL)));
        if (tag == "artikul_title")
            return titleOf(dic().getItemArtikul(id(Consts::META_ARTIKUL)));
        if (tag == "medal_title")
            return titleOf(dic().getMedal(id(Consts::META_MEDAL)));
        if (tag == "rank_title")
            return titleOf(dic().getMedal(id(Consts::META_RANK)));
        if (tag == "cult_title")
            return titleOf(dic().getCult(id(Consts::META_CULT)));
        if (tag == "avatar")
            return titleOf(dic().getAvatar(id(Consts::META_AVATAR)));
        if (tag == "tournament")
            return titleOf(dic().getTournament(id(Consts::META_TOURNAMENT)));
        if (tag == "interval_reward_title")
            return titleOf(dic().getIntervalReward(id(Consts::META_SUBSCRIPTION)));
        if (tag == "interval_reward_description") {
            const auto reward = dic().getIntervalReward(id(Consts::META_SUBSCRIPTION));
            return reward ? reward->description() : "";
        }
        if (tag == "payment_option_title") {
            return titleOf(dic().getBillingOption(id(Consts::META_PAYMENT_OPTION)));
        }
        return std::nullopt;
    }

    const EventData& _event;
    EventsUtils::Values _values;
};

} // namespace

EventsUtils::Values EventsUtils::parseMeta(const EventData& event) {
    return event.typeDic() ? data::EventTags::read(event.typeDic()->tag_sequence(), event.userEvent().int_params())
                           : Values();
}

std::string EventsUtils::parseText(const std::string& raw, const EventData& event, const CreateElement& createElement) {
    const TagTexts texts(event);
    std::string result;
    for (const std::string& piece : StringUtil::split(raw, '$')) {
        if (piece.size() < 2 || piece.front() != '(' || piece.back() != ')') {
            result += piece;
            continue;
        }
        const auto words = StringUtil::split(piece.substr(1, piece.size() - 2), '-');
        const std::string tag = words.empty() ? "" : words[0];
        if (tag == "str")
            result += texts.str(words.size() > 1 ? std::strtoul(words[1].c_str(), nullptr, 10) : 0);
        else if (const auto text = texts.get(tag))
            result += *text;
        else if (createElement)
            result += createElement(tag);
    }
    return result;
}

} // namespace game::data
