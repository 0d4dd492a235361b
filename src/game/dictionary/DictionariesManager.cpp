#include "game/dictionary/DictionariesManager.h"

#include "corelib/GameCookie.h"
#include "corelib/LaunchParams.h"
#include "corelib/Logger.h"
#include "corelib/console/Console.h"
#include "game/core/Core.h"
#include "game/core/GameErrorsProcessor.h"
#include "game/core/GameManagersController.h"
#include "game/core/ServerRequester.h"
#include "platform/Workers.h"
#include "platform/device/Device.h"
#include "platform/formats/NumberText.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/campaign.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/events.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/media.pb.h"
#include "proto/dictionary/offers.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "proto/main.pb.h"
#include "services/Configuration.h"
#include "services/SmartURLLoader.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace game::dictionary {

using core::Core;
using core::GameErrorsProcessor;
using corelib::Logger;
using proto::Dictionary;
using proto::DictionaryReading;
using proto::main::getDictionaries;
using services::Configuration;
using services::SmartURLLoader;
namespace records = proto::main::dictionaryData;

namespace {

/// Before the next try, the last one again and again: a broken file must not eat up what a player pays for his line.
constexpr std::array RETRY_SECONDS{0, 1, 3, 10, 30, 60};
/// Then what an earlier session has loaded must do.
constexpr int PATIENCE = 5'000;

} // namespace

DictionariesManager& DictionariesManager::getInstance() {
    static const auto instance = platform::create<DictionariesManager>();
    return *instance;
}

// --- Which file ---

void DictionariesManager::handleInit() {
    corelib::Console::registerCommand("lang", {this, &DictionariesManager::executeLangCommand});
    if (Core::isGameShown())
        _patience.start(PATIENCE, {this, &DictionariesManager::beginWithoutNewOne});
    Core::connection().sendAuthCommand(makeFilesQuestion({this, &DictionariesManager::loadChosen}));
}

void DictionariesManager::refresh() {
    const auto question = makeFilesQuestion({this, &DictionariesManager::loadNewer});
    question->isOptional = true;
    Core::connection().pushCommand(question);
}

void DictionariesManager::beginWithoutNewOne() {
    _isLate = true;
    completeInit();
}

void DictionariesManager::handleDeinit() {
    _patience.stop();
    _isLate = false;
    giveUpLoading();
    _waiting.end();
}

void DictionariesManager::reload(const std::vector<proto::main::DictionaryFile>& files) {
    rememberFiles(files); // If the one under way does not come, its successor is asked for.
    if (_isLoading)
        return;
    _isLate = true;
    _isFreshNeeded = true; // It may stand under a name that caches know.
    _failedTries = 0;
    loadChosen();
}

std::shared_ptr<ClientCommand> DictionariesManager::makeFilesQuestion(platform::Callback<void()> answered) {
    return ServerRequester::makeCommand<getDictionaries>(
        {}, whileAlive([this, answered = std::move(answered)](getDictionaries::Response& answer) {
            if (!answer.dicts().empty()) // A language may have been taken back; who offers nothing takes nothing back.
                _files.clear();
            rememberFiles({answer.dicts().begin(), answer.dicts().end()});
            answered();
        }));
}

void DictionariesManager::rememberFiles(const std::vector<proto::main::DictionaryFile>& files) {
    for (const auto& file : files)
        _files[file.lang_code()] = {file.lang_code(), file.file_name()};
}

void DictionariesManager::loadChosen() {
    if (const File* file = chooseFile())
        load(*file);
    else
        GameErrorsProcessor::getInstance().processErrorMessage(this, "No languages available!");
}

void DictionariesManager::loadNewer() {
    const File* file = chooseFile();
    if (!file || file->fileName == _fileName || _isLoading || _nextTry.isRunning())
        return;
    _isLate = true;
    load(*file);
}

const DictionariesManager::File* DictionariesManager::findFile(const std::string& langCode) const {
    const auto found = _files.find(langCode);
    return found == _files.end() ? nullptr : &found->second;
}

const DictionariesManager::File* DictionariesManager::chooseFile() const {
    using corelib::GameCookie;
    using corelib::LaunchParams;
    const std::pair<std::string, const char*> wishes[] = {
        {_chosenLangCode, "use chosen lang by user"},
        {LaunchParams::getAppParamValue(LaunchParams::LOCALE), "use locale from launch params"},
        {GameCookie::getString(LaunchParams::LOCALE, GameCookie::SCOPE_SETTINGS), "use locale from GameCookie"},
        {Configuration::getInstance().locale(), "use locale from client config"},
    };
    for (const auto& [langCode, source] : wishes) {
        if (const File* file = findFile(langCode)) {
            Logger::logInfo(this, source);
            return file;
        }
    }

    // Who speaks another language than ours reads English, or else Russian.
    const std::string& device = platform::Device::facts().language;
    const File* file = findFile(device);
    if (!file && device != "ru" && device != "en") {
        file = findFile("en");
        if (!file)
            file = findFile("ru");
    }
    if (file) {
        Logger::logInfo(this, "use locale from OS");
        return file;
    }
    if (_files.empty())
        return nullptr;
    Logger::logInfo(this, "use first locale from list");
    return &_files.begin()->second;
}

void DictionariesManager::chooseLocale(const std::string& langCode) {
    Logger::logInfo(this, "chooseLocale() " + langCode);
    const File* file = findFile(langCode);
    if (!file || langCode == _nextLangCode)
        return;
    _waiting.beginForFiles({}); // On a bad line he plays on, and reads the other language when it comes.
    _chosenLangCode = langCode;
    _failedTries = 0;
    load(*file);
}

bool DictionariesManager::executeLangCommand(const std::vector<std::string>& arguments) {
    if (_files.empty()) {
        Logger::logInfo(this, "There are no info about dictionary files, try again later");
        return true;
    }
    if (arguments.size() != 1 || arguments[0] == _nextLangCode || !findFile(arguments[0]))
        return false;
    chooseLocale(arguments[0]);
    return true;
}

// --- Loading it ---

void DictionariesManager::load(const File& file) {
    Logger::logInfo(this, "load dict for locale: " + file.langCode);
    giveUpLoading(); // The player may have changed the language meanwhile.
    _nextLangCode = file.langCode;
    _isLoading = true;
    _loader = platform::create<SmartURLLoader>(
        SmartURLLoader::CompleteCallback{
            this, [this](const std::string& fileName, std::string& bytes) { process(fileName, std::move(bytes)); }},
        SmartURLLoader::FailCallback(whileAlive([this] {
            Logger::logError(this, "Load dics IOError");
            fail();
        })));
    _loader->smartLoad(Configuration::getInstance().dictionariesPath(), file.fileName,
        {.useCache = !std::exchange(_isFreshNeeded, false)});
}

void DictionariesManager::giveUpLoading() {
    if (_loader)
        _loader->dispose();
    _processing = {};
    _nextTry.stop();
    _nextLangCode = _langCode;
    _isLoading = false;
}

void DictionariesManager::process(const std::string& fileName, std::string bytes) {
    const size_t size = bytes.size();
    const int64_t startedAt = platform::Loop::current().now();
    Logger::logInfo(this, "Started processing dictionaries, size: " + std::to_string(size));
    _processing = platform::Workers::run<DictionaryReading>(
        [file = std::move(bytes), previous = _dictionary] { return Dictionary::read(file, previous); },
        [this, fileName, size, startedAt](DictionaryReading reading) {
            if (!reading.dictionary) {
                Logger::logError(this, reading.error);
                fail();
                return;
            }
            Logger::logInfo(this, "processDictionaries() size " + std::to_string(size) + "->" +
                                      std::to_string(reading.inflatedSize) + " for " +
                                      std::to_string(platform::Loop::current().now() - startedAt) + " ms");
            _fileName = fileName;
            setDictionary(std::move(reading.dictionary), _nextLangCode);
            if (std::exchange(_isLate, false))
                core::GameManagersController::getInstance().refresh();
            loadNewer();
        });
}

void DictionariesManager::setDictionary(std::shared_ptr<const Dictionary> dictionary, std::string langCode) {
    _dictionary = std::move(dictionary);
    _langCode = _nextLangCode = std::move(langCode);
    _isLoading = false;
    _isCompleted = true;
    _patience.stop();
    _failedTries = 0;
    dispatchEventWith(PROCESSED); // What begins when we are complete finds all that is made of the new records.
    _waiting.end();
    completeInit();
}

void DictionariesManager::fail() {
    if (!Core::isGameShown() && _failedTries == 1) // Else there are texts and records.
        Core::showFatalError(Core::platformLoader().localeText("app_server_not_available"), true);
    _isLoading = false;
    _isFreshNeeded = true;
    _nextTry.start(RETRY_SECONDS[std::min(_failedTries++, RETRY_SECONDS.size() - 1)] * 1000,
        {this, &DictionariesManager::loadChosen});
}

// --- Looking things up ---

std::string DictionariesManager::getText(std::string_view key) const {
    const auto text = _dictionary->texts.find(key);
    return text && !text->text().empty() ? text->text() : std::string(key);
}

std::string DictionariesManager::getArt(std::string_view name) const {
    const auto art = _dictionary->arts.find(name);
    return art ? art->picture() : "";
}

std::string DictionariesManager::getAnimation(std::string_view name) const {
    const auto animation = _dictionary->animations.find(name);
    return animation ? animation->animation() : "";
}

int DictionariesManager::getParameterInt(std::string_view name, int defaultValue) const {
    const std::string value = getParameterString(name);
    if (std::isnan(platform::parseNumber(value, NAN))) {
        warnOfMissingParameter(name, defaultValue);
        return defaultValue;
    }
    return platform::parseInt(value, defaultValue);
}

double DictionariesManager::getParameterNumber(std::string_view name, double defaultValue) const {
    const double value = platform::parseNumber(getParameterString(name), NAN);
    if (!std::isnan(value))
        return value;
    warnOfMissingParameter(name, defaultValue);
    return defaultValue;
}

void DictionariesManager::warnOfMissingParameter(std::string_view name, double defaultValue) const {
    Logger::logWarning(this,
        "parameter " + std::string(name) + " not found, using default (" + platform::shortestText(defaultValue) + ")");
}

std::string DictionariesManager::getParameterString(std::string_view name) const {
    const auto parameter = _dictionary->parameters.find(name);
    return parameter ? parameter->pvalue() : "";
}

/// Cards may rise above the last level of their spell: that one holds for them too.
std::shared_ptr<const records::spell_Level> DictionariesManager::getSpellLevel(int spellId, int level) const {
    const auto spell = getSpell(spellId);
    if (!spell)
        return nullptr;
    const records::spell_Level* latest = nullptr;
    for (const auto& each : spell->levels())
        if (each.level() <= level && (!latest || each.level() > latest->level()))
            latest = &each;
    return latest ? std::shared_ptr<const records::spell_Level>(spell, latest) : nullptr;
}

proto::RecordList<records::Spell> DictionariesManager::getSpellsList(
    int cultId, std::initializer_list<int> typeIds) const {
    proto::RecordList<records::Spell> spells;
    for (const int typeId : typeIds) {
        const auto& ofType = _dictionary->spellsByTypeAndCult.find({typeId, cultId});
        spells.insert(spells.end(), ofType.begin(), ofType.end());
    }
    return spells;
}

std::vector<int> DictionariesManager::cultIdsWithAvatars() const {
    auto cultIds = _dictionary->avatarsByCult.keys();
    std::ranges::stable_sort(cultIds, {}, [this](int cultId) {
        const auto cult = getCult(cultId);
        return cult ? cult->sort_order() : 0;
    });
    return cultIds;
}

std::shared_ptr<const records::Avatar> DictionariesManager::getAvatarByCultAndGender(int cultId, int gender) const {
    return gender == 0 ? _dictionary->avatarsByCult.find(cultId)
                       : _dictionary->avatarsByCultAndGender.find({cultId, gender});
}

core::ResourcesData DictionariesManager::getServicePrice(int serviceId) const {
    const auto service = _dictionary->services.find(serviceId);
    return service ? core::ResourcesData(service->price()) : core::ResourcesData();
}

} // namespace game::dictionary
