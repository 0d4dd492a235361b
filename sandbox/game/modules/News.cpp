#include "proto/Dictionary.h"
#include "proto/dictionary/media.pb.h"
#include "proto/events.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace sandbox::game {

namespace {

namespace events = proto::events;
using Json = nlohmann::json;
using Kind = proto::common::reward::Id;

constexpr int READ = 1;
constexpr int REWARDS_TAKEN = 2;
constexpr int DAY = 86'400;
constexpr int GONE = -1;

struct Words {
    const char* english;
    const char* russian;
};

struct Story {
    int id;
    Words title;
    Words text;
    const char* picture; ///< By its name in the dictionary. In the list the title stands for it.
    bool isImportant = false;
    int coins = 0;
    int lasts = 5 * DAY;          ///< Seconds, from the beginning of each period.
    int period = 5 * DAY;         ///< 0: only once, from the player's first visit on.
    bool hasPlainPicture = false; ///< Told by its path alone.
    Words buttonLabel{};
    Json buttonTarget{}; ///< "screen" or "url" and what belongs to it.
};

const std::vector<Story>& stories() {
    static const std::vector<Story> STORIES{
        {.id = 1,
            .title = {"The islands are open", "Острова открыты"},
            .text = {"Welcome! Here is something for the road. Take it, and good luck in your first duels.",
                "Добро пожаловать! Вот кое-что в дорогу. Забирайте, и удачи в первых поединках."},
            .picture = "news.islands",
            .isImportant = true,
            .coins = 200,
            .period = 0},
        {.id = 2,
            .title = {"Your own sound", "Звук по вкусу"},
            .text = {"Music and sounds can be turned off separately now.",
                "Музыку и звуки теперь можно выключать отдельно."},
            .picture = "news.evening",
            .buttonLabel = {"To the settings", "К настройкам"},
            .buttonTarget = {{"screen", {{"name", "settings"}}}}},
        {.id = 3,
            .title = {"A word for a gift", "Подарок за слово"},
            .text = {"The word is STARS. Whoever enters it gets a gift.",
                "Слово — STARS. Кто введёт его, получит подарок."},
            .picture = "news.word",
            .buttonLabel = {"Enter it", "Ввести"},
            .buttonTarget = {{"screen", {{"name", "settings"}, {"tab", "promo"}}}}},
        {.id = 4,
            .title = {"Songs of the islands", "Песни островов"},
            .text = {"Those who make the game tell how its music came to be.",
                "Создатели игры рассказывают, как появилась её музыка."},
            .picture = "news.lanterns",
            .hasPlainPicture = true,
            .buttonLabel = {"Read", "Читать"},
            .buttonTarget = {{"url", {{"11", "https://example.com/songs"}}}}},
        {.id = 5,
            .title = {"Last chance", "Последний шанс"},
            .text = {"For ten minutes of each hour there is something here.",
                "Десять минут каждого часа здесь что-то есть."},
            .picture = "news.chance",
            .coins = 50,
            .lasts = 600,
            .period = 3'600},
    };
    return STORIES;
}

std::string pictureOf(GameServer& server, const Story& story) {
    const auto art = story.picture ? server.dictionary()->arts.find(story.picture) : nullptr;
    if (!art)
        return "";
    return story.hasPlainPicture ? Json::parse(art->picture()).at("u").get<std::string>() : art->picture();
}

std::string contentOf(GameServer& server, const Story& story) {
    Json content;
    for (const auto& [language, text] : {std::pair("en", &Words::english), std::pair("ru", &Words::russian)}) {
        auto& words = content[language];
        words = {{"title", story.title.*text}, {"text", story.text.*text},
            {"time", std::string(language) == "en" ? "Time left: $(time)$" : "Осталось: $(time)$"}};
        if (const auto picture = pictureOf(server, story); !picture.empty())
            words["big_picture"] = picture;
        if (story.buttonTarget.is_null())
            continue;
        words["button"] = story.buttonTarget;
        words["button"]["label"] = story.buttonLabel.*text;
    }
    return content.dump();
}

/// 0 or less: it is not there now.
int secondsLeft(const GameServer& server, const Player& player, const Story& story) {
    const int64_t now = server.wallMilliseconds() / 1'000;
    return story.lasts - int(story.period == 0 ? now - player.cameAt / 1'000 : now % story.period);
}

int flagsOf(const Player& player, const Story& story) {
    const auto flags = player.newsFlags.find(story.id);
    return flags == player.newsFlags.end() ? 0 : flags->second;
}

/// One that comes again and again for a moment has nothing to tell any more when its gift was taken.
bool isOver(const Player& player, const Story& story) {
    return story.lasts < story.period && flagsOf(player, story) & REWARDS_TAKEN;
}

void fill(GameServer& server, const Player& player, const Story& story, events::UserNews& news) {
    news.set_news_id(unsigned(story.id));
    news.set_sort_order(unsigned(story.id));
    news.set_expires(unsigned(secondsLeft(server, player, story)));
    news.set_is_show_forcibly(story.isImportant && !server.options().isQuiet);
    if (story.coins > 0) {
        auto& reward = *news.add_rewards();
        reward.set_reward_id(Kind::RESOURCES);
        reward.add_params(story.coins);
    }
    news.set_content(contentOf(server, story));
    news.set_flags(unsigned(flagsOf(player, story)));
}

/// Null when it is gone.
const Story* find(const GameServer& server, const Player& player, unsigned newsId) {
    const auto found = std::ranges::find(stories(), int(newsId), &Story::id);
    return found == stories().end() || secondsLeft(server, player, *found) <= 0 ? nullptr : &*found;
}

} // namespace

void registerNews(GameServer& server) {
    server.on<events::getUserNews>([](Call& call, const auto&, auto& answer) {
        call.isAsking = true;
        for (const auto& story : stories())
            if (secondsLeft(call.server, call.player, story) > 0 && !isOver(call.player, story))
                fill(call.server, call.player, story, *answer.add_news());
    });
    server.on<events::readNews>([](Call& call, const auto& request, auto& answer) {
        const Story* story = find(call.server, call.player, request.news_id());
        answer.set_error_code(story ? 0 : GONE);
        if (story)
            call.player.newsFlags[story->id] |= READ;
    });
    server.on<events::getNewsRewards>([](Call& call, const auto& request, auto& answer) {
        const Story* story = find(call.server, call.player, request.news_id());
        const bool canTake = story && !(flagsOf(call.player, *story) & REWARDS_TAKEN);
        answer.set_error_code(canTake ? 0 : GONE);
        if (!canTake)
            return;
        call.player.newsFlags[story->id] |= REWARDS_TAKEN;
        Ledger(call.server, call.player).give({Kind::RESOURCES, {story->coins}});
    });
    server.onOrder(
        "news", "NUMBER: this news is new again for all who play, and important", [&server](const std::string& wish) {
            for (auto& [id, player] : server.players()) {
                const Story* story = find(server, player, unsigned(std::atoi(wish.c_str())));
                if (!story)
                    continue;
                player.newsFlags.erase(story->id);
                events::NewNewsEvent event;
                fill(server, player, *story, *event.mutable_news());
                event.mutable_news()->set_is_show_forcibly(true);
                server.tell(id, event);
            }
        });
}

} // namespace sandbox::game
