#include "game/screens/combat/PvpMatcherScreen.h"

#include "display/Tween.h"
#include "game/combat/model/Combat.h"
#include "game/combat/model/CombatScreenParams.h"
#include "game/combat/model/CombatUserData.h"
#include "game/combat/model/PVPManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/RatingManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/ui/buttons/SmallGreenButton.h"
#include "platform/Random.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/utils/TimeController.h"

#include <algorithm>

namespace game::screens {

using combat::Combat;
using combat::CombatState;
using combat::CombatUserData;
using combat::PVPManager;
using corelib::CountdownData;
using display::FrameClock;
using managers::RatingManager;
using managers::UserManager;
using navigation::ScreenManager;
using platform::Random;
using toolkit::Anchor;
using toolkit::SimpleGroup;
using toolkit::TimeController;
using ui::AutoFitTextField;
using ui::BitmapTextFormats;
using ui::GameImage;
using ui::GameTextField;

namespace {

constexpr double AVATAR_SCALE = 1.1;
constexpr double AVATAR_ASIDE = 60; // From the middle of his half of the screen.
constexpr double SHADE = 0.6;
constexpr double FOG_HEIGHT = 260;
constexpr double CENTER_Y = 390; // What stands between them, from the bottom.
constexpr double LINE_Y = -250;  // Where the player stands on the scale, from the middle of the screen.
constexpr double MARK_WIDTH = 780, MARK_HEIGHT = 200;
constexpr double OPPONENTS_RIBBON_SCALE = 0.72;         // It has one line of words.
constexpr double MARKER_OFFSET = 15, TEXT_OFFSET = 100; // From the middle of the screen.
constexpr double MARKER_DEPTH = 28;                     // So far it reaches below the line.
constexpr double TEXT_DISTANCE = 4;                     // From the line.
constexpr double MAX_NICK_WIDTH = 640;
constexpr double HINTS_OFFSET = 100;
constexpr double VERSUS_SCALE = 0.7;
constexpr double ARRIVAL_TIME = 0.35;
constexpr double MESSAGE_GAP = 14, MESSAGE_MARGIN = 18; // The unknown one's hood stands right below.

/// The face of a class; null when it has none.
toolkit::TexturePtr faceOf(int cultId) {
    const auto cult = dic().getCult(cultId);
    return cult ? ui::textureOfLink(cult->big_icon()) : nullptr;
}

/// Machines have no rating of their own: they stand somewhere near.
int shownRatingOf(const proto::common::UserInfo& opponent) {
    if (UserManager::isUserHuman(opponent.user_id()))
        return opponent.rating_pvp();
    if (const auto bot = dic().getBotUser(opponent.user_id())) {
        const int range = bot->upper_bound() - bot->lower_bound();
        return range > 0 ? bot->lower_bound() + int(range * (Random::real() - 0.5)) : bot->upper_bound();
    }
    const auto& ratings = RatingManager::getInstance();
    const int near = ratings.userRating() + int(20 * (Random::real() - 0.5));
    const auto league = ratings.getRankDataByRankId(ratings.userRankId());
    if (!league)
        return near;
    const int atLeast = std::max(near, league->lowerBound());
    return league->upperBound < 0 ? atLeast : std::min(atLeast, league->upperBound);
}

} // namespace

// --- What one sees ---

PvpMatcherScreen::PvpMatcherScreen() {
    setBackground("leagues.bg_image");
    setPlaylist("rating");
}

void PvpMatcherScreen::createChildren() {
    BaseScreen::createChildren();
    addAvatars();
    addOwnMarker();

    _search = add<FindOpponentAnimation>();
    _search->setSize(0, 0); // It opens to both sides of its place.
    _search->place(Anchor::CENTER, {.top = 2 * LINE_Y});
    addOpponentMarker();
    _hints = add<MatcherHintsView>();
    _hints->place(Anchor::CENTER, {.left = 2 * HINTS_OFFSET + MatcherHintsView::WIDTH, .top = 2 * LINE_Y});
    addNoOpponentMessage();

    Combat::getState().addEventListener(CombatState::CHANGE, {this, &PvpMatcherScreen::showState});
}

void PvpMatcherScreen::addAvatars() {
    const auto shade = add<GameImage>("matcher.shade");
    shade->setAlpha(SHADE);
    shade->fillWidth().place(Anchor::BOTTOM);

    const auto sides = add<toolkit::HorizontalGroup>();
    sides->fill();
    const auto addAvatar = [&sides](toolkit::TexturePtr picture, const toolkit::Gaps& aside) {
        const auto side = sides->add<SimpleGroup>();
        side->fill();
        const auto avatar = side->add<toolkit::SmartImage>(std::move(picture));
        avatar->setScale(AVATAR_SCALE);
        avatar->place(Anchor::BOTTOM, aside);
        return avatar;
    };
    addAvatar(PVPManager::getInstance().isInTournament() ? ui::textureOf("matcher.unknown_avatar")
                                                         : faceOf(UserManager::getInstance().cultId()),
        {.right = AVATAR_ASIDE});
    _opponentAvatar = addAvatar(nullptr, {.left = AVATAR_ASIDE});
    const auto fog = add<GameImage>("matcher.fog");
    fog->setHeight(FOG_HEIGHT);
    fog->fillWidth().place(Anchor::BOTTOM);

    add<GameImage>("leagues.progress_line")->fillWidth().place(Anchor::BOTTOM, {.bottom = 20});
    const auto middle = add<toolkit::Group>(); // It grows to all sides of its place.
    middle->setSize(0, 0);
    middle->place(Anchor::BOTTOM, {.bottom = CENTER_Y});
    _timerPlate = add<SimpleGroup>();
    const auto plate = _timerPlate->add<GameImage>("matcher.timer");
    _timerPlate->setSize(plate->width(), plate->height());
    _timerPlate->place(Anchor::BOTTOM, {.bottom = CENTER_Y - plate->height() / 2});
    _timer =
        _timerPlate->add<GameTextField>(ui::TextFormat{BitmapTextFormats::MYRIAD_PRO_REGULAR, 100, 0xFFFFFF, "center"});
    _timer->center();
    _clash = middle->add<animation::AnimationContainer>("matcher.clash");
    _versus = middle->add<GameImage>("matcher.vs");
    _versus->setPivotX(_versus->width() / 2);
    _versus->setPivotY(_versus->height() / 2);
}

/// A ribbon from the middle of the screen to one side, and who stands there.
std::shared_ptr<SimpleGroup> PvpMatcherScreen::addMark(bool isLeft) {
    const auto mark = add<SimpleGroup>();
    mark->setSize(MARK_WIDTH, MARK_HEIGHT);
    mark->place(Anchor::CENTER, {.left = isLeft ? 0 : MARK_WIDTH, .right = isLeft ? MARK_WIDTH : 0, .top = 2 * LINE_Y});
    const auto line = mark->add<GameImage>("leagues.delimiter");
    line->setFlipHorizontally(!isLeft);
    line->center();
    const auto ribbon = mark->add<GameImage>("matcher.ribbon");
    ribbon->setFlipHorizontally(isLeft);
    ribbon->setScale(isLeft ? 1 : OPPONENTS_RIBBON_SCALE);
    ribbon->place(isLeft ? Anchor::RIGHT : Anchor::LEFT);
    return mark;
}

void PvpMatcherScreen::addOwnMarker() {
    const auto mark = addMark(true);
    mark->add<GameImage>("leagues.player_marker")
        ->place(Anchor::BOTTOM_RIGHT, {.right = MARKER_OFFSET, .bottom = MARK_HEIGHT / 2 - MARKER_DEPTH});
    const auto nick = mark->add<AutoFitTextField>(MAX_NICK_WIDTH, BitmapTextFormats::MEDIUM_38_WHITE_LEFT);
    nick->setText(UserManager::getInstance().nick());
    nick->place(Anchor::BOTTOM_RIGHT, {.right = TEXT_OFFSET, .bottom = MARK_HEIGHT / 2 + TEXT_DISTANCE});
    const auto rating = mark->add<toolkit::HorizontalGroup>(8, toolkit::VerticalAlign::CENTER);
    rating->place(Anchor::TOP_RIGHT, {.right = TEXT_OFFSET, .top = MARK_HEIGHT / 2 + TEXT_DISTANCE});
    rating->add<GameImage>("rating_icon.medium");
    _rating = rating->add<GameTextField>(BitmapTextFormats::MEDIUM_40_GRADIENT);
}

void PvpMatcherScreen::addOpponentMarker() {
    _opponentMarker = addMark(false);
    _opponentMarkerIcon = _opponentMarker->add<toolkit::TintImage>(ui::textureOf("leagues.player_marker"));
    _opponentMarkerIcon->setTintColor(0xFF2244);
    _opponentMarkerIcon->place(Anchor::BOTTOM_LEFT, {.left = MARKER_OFFSET, .bottom = MARK_HEIGHT / 2 - MARKER_DEPTH});
    _opponentMarker->add<AutoFitTextField>(600, BitmapTextFormats::MEDIUM_38_WHITE_LEFT, "matcher.opponent")
        ->place(Anchor::LEFT, {.left = TEXT_OFFSET});
}

void PvpMatcherScreen::addNoOpponentMessage() {
    _noOpponent = add<SimpleGroup>();
    _noOpponent->setWidth(MatcherHintsView::WIDTH);
    _noOpponent->place(Anchor::CENTER, {.left = 2 * HINTS_OFFSET + MatcherHintsView::WIDTH, .top = 2 * LINE_Y});
    _noOpponent->add<toolkit::ScaleImage>(ui::textureOf("leagues.user_nick_bg"))->fill();
    const auto column = _noOpponent->add<toolkit::VerticalGroup>(MESSAGE_GAP, toolkit::HorizontalAlign::CENTER);
    column->place(Anchor::CENTER, {.top = MESSAGE_MARGIN, .bottom = MESSAGE_MARGIN});
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_GRADIENT, "matcher.no_opponent");
    const auto back = column->add<ui::SmallGreenTextButton>();
    back->setTextKey("pvp.back_btn.label");
    back->addEventListener(toolkit::ButtonComponent::TRIGGERED, {this, &Combat::destroyCurrent});
}

// --- The state of the combat ---

void PvpMatcherScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    const auto* own = dynamic_cast<const combat::PvpMatcherScreenParams*>(params.get());
    if (own && own->test)
        FrameClock::game().delayCall({this, &PvpMatcherScreen::demonstrateSearch}, 2);
}

void PvpMatcherScreen::prepareForShow() {
    BaseScreen::prepareForShow();
    _rating->setText(std::to_string(RatingManager::getInstance().userRating()));
    showState();
}

void PvpMatcherScreen::showState() {
    TimeController::removeSecondsHandler({this, &PvpMatcherScreen::updateTimer});
    const auto state = Combat::getState().currentStateId();
    const bool isMatching = state == CombatState::MATCHING;
    const bool isSearching = isMatching || state == CombatState::REQUEST; // The server has yet to hear of it.
    const bool isPreparing = state == CombatState::PREPARING;
    _timerPlate->setVisible(isMatching);
    _search->setActive(isSearching);
    _hints->setVisible(isMatching);
    _versus->setVisible(isPreparing);
    _clash->setVisible(isPreparing);
    _opponentMarker->setVisible(isPreparing);
    _noOpponent->setVisible(state == CombatState::IDLE);

    if (isSearching) {
        _opponentAvatar->setTexture(ui::textureOf("matcher.unknown_avatar"));
        _opponentAvatar->setFlipHorizontally(false);
    }
    if (isMatching) {
        updateTimer();
        TimeController::addSecondsHandler({this, &PvpMatcherScreen::updateTimer});
        _hints->requestHints();
    } else if (isPreparing) {
        showOpponent(*Combat::getState().waiting()->opponent);
    }

    auto& screens = ScreenManager::getInstance();
    if (screens.currentScreenName() != screenName())
        return; // He is in the settings, and the header is theirs.
    if (isSearching || isPreparing)
        screens.setTitleText(getText(isSearching ? "matcher.matching" : "matcher.preparing"));
    if (isMatching || state == CombatState::IDLE || isPreparing)
        screens.setBackButtonVisible(!isPreparing);
}

void PvpMatcherScreen::updateTimer() {
    if (const auto* waiting = Combat::getState().waiting())
        _timer->setText(std::to_string(waiting->countdown.countdown()));
}

void PvpMatcherScreen::showOpponent(const CombatUserData& opponent) {
    _opponentAvatar->setTexture(faceOf(opponent.userInfo.cult_id()));
    _opponentAvatar->setFlipHorizontally(true);

    const int difference = shownRatingOf(opponent.userInfo) - RatingManager::getInstance().userRating();
    const double distance = difference == 0 ? 0 : 40 + int(Random::real() * 80);
    _opponentMarker->place(
        Anchor::CENTER, {.left = MARK_WIDTH, .top = 2 * (LINE_Y + (difference > 0 ? -distance : distance))});
    auto& clock = FrameClock::game();
    _opponentMarker->setAlpha(0.01);
    clock.tween(_opponentMarker, 0.1).fadeTo(1);
    _opponentAvatar->setAlpha(0);
    clock.tween(_opponentAvatar, ARRIVAL_TIME).fadeTo(1);
    _clash->play(
        {.state = "begin", .completeCallback = {this, [this] { _clash->play({.state = "loop", .isLooped = true}); }}});
    _versus->setScale(3 * VERSUS_SCALE);
    clock.tween(_versus, ARRIVAL_TIME, display::TransitionFunctions::backOut).scaleTo(VERSUS_SCALE);
    clock.removeTweens(_opponentMarkerIcon.get());
    clock.tween(_opponentMarkerIcon, 0.2)
        .animate(
            [] { return 0.0; }, [icon = _opponentMarkerIcon.get()](double amount) { icon->setTintAmount(amount); }, 1)
        .repeat(0)
        .reverse();
}

bool PvpMatcherScreen::handleBackButton() {
    switch (Combat::getState().currentStateId()) {
    case CombatState::IDLE:
        Combat::destroyCurrent(); // Which closes this screen.
        return false;
    case CombatState::REQUEST: // It goes out after the search that it ends.
    case CombatState::MATCHING:
        PVPManager::getInstance().requestDiscardPvpRequest();
        return true;
    case CombatState::OUT:
        return true;
    case CombatState::PREPARING:
    case CombatState::GAME:
    case CombatState::RESULT:
        return false;
    }
    return true;
}

// --- By itself ---

void PvpMatcherScreen::demonstrateSearch() {
    Combat::getCurrent()->moveToMatchingState(CountdownData(30));
    FrameClock::game().delayCall({this, &PvpMatcherScreen::demonstrateOpponent}, 5);
}

void PvpMatcherScreen::demonstrateOpponent() {
    std::vector<int> cults;
    for (const auto& cult : dic().cults())
        if (!cult->big_icon().empty())
            cults.push_back(cult->cult_id());
    proto::combat::UserInfo opponent;
    auto& user = *opponent.mutable_user_info();
    user.set_nick("Opponent nick");
    user.set_rating_pvp(RatingManager::getInstance().userRating() + int(40 * (Random::real() - 0.5)));
    if (!cults.empty())
        user.set_cult_id(cults[size_t(Random::below(int(cults.size())))]);
    Combat::getCurrent()->moveToPreparingState(CountdownData(3), CombatUserData(opponent));
    FrameClock::game().delayCall({this, &PvpMatcherScreen::demonstrateSearch}, 3);
}

} // namespace game::screens
