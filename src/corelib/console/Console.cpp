#include "corelib/console/Console.h"

#include "corelib/LogKeeper.h"
#include "corelib/StringUtil.h"
#include "platform/Application.h"
#include "platform/Guard.h"

#include <algorithm>
#include <map>

namespace corelib {

namespace {

constexpr std::string_view CMD_NOT_EXIST = "command not exist!";
constexpr std::string_view SUCCESS = "success";
constexpr std::string_view ARGUMENT_ERROR = "argument error";

struct State {
    bool isShown = false;
    std::shared_ptr<IConsoleView> view;
    std::map<std::string, Console::Command> commands;
    std::map<std::string, uint32_t> tagColors;
    std::vector<std::string> history;
    int cursor = 0; ///< In the history; one past its end after each new line.
};

State& state() {
    static State instance;
    return instance;
}

LogSource source() {
    return LogSource::ofClass<Console>();
}

bool filter(const Console::Arguments& arguments) {
    const auto& view = state().view;
    if (arguments.empty() || !view)
        return false;
    std::vector<std::string> items;
    for (size_t i = 1; i < arguments.size(); ++i)
        for (auto& item : StringUtil::split(arguments[i], ','))
            if (!item.empty())
                items.push_back(std::move(item));
    const auto& mode = arguments[0];
    if (mode == "status")
        view->filterByStatus(items);
    else if (mode == "tag")
        view->filterByTag(items);
    else if (mode == "body")
        view->filterBody(items);
    else if (mode == "clear")
        view->clearFilters();
    else
        return false;
    return true;
}

const std::map<std::string, Console::Command>& defaultCommands() {
    static const std::map<std::string, Console::Command> commands = {
        {"clear",
            [](const auto&) {
                if (state().view)
                    state().view->clear();
                return true;
            }},
        {"gc", [](const auto&) { return true; }}, // Nothing waits to be collected here.
        {"filter", Console::Command(&filter)},
    };
    return commands;
}

// Parts of the client hide the console's own commands by registering the same name.
const Console::Command* findCommand(const std::string& name) {
    for (const auto* commands : {&std::as_const(state().commands), &defaultCommands()})
        if (const auto found = commands->find(name); found != commands->end() && found->second.isAlive())
            return &found->second;
    return nullptr;
}

std::string run(const std::string& line) {
    auto words = StringUtil::split(line, ' ');
    std::erase(words, "");
    const auto* found = findCommand(words.front());
    if (!found)
        return std::string(CMD_NOT_EXIST);
    const auto command = *found; // It may replace itself.
    words.erase(words.begin());
    try {
        return std::string(command(words) ? SUCCESS : ARGUMENT_ERROR);
    } catch (...) {
        const auto error = platform::Guard::describe(std::current_exception());
        return error.name + ": " + error.message + "\n" + error.stack;
    }
}

} // namespace

void Console::registerCommand(const std::string& name, Command command) {
    state().commands[name] = std::move(command);
}

void Console::executeCommand(const std::string& typed) {
    const std::string line(StringUtil::trim(typed));
    if (line.empty())
        return;
    auto& history = state().history;
    if (history.empty() || history.back() != line) {
        history.push_back(line);
        state().cursor = int(history.size());
    }
    if (state().view)
        state().view->setAutoScroll(true);
    Logger::log(source(), "execute command \"" + line + "\"", LoggerMessageStatus::CONSOLE);
    const std::string result = run(line);
    Logger::log(source(), "command \"" + line + "\" executed with result: " + result, LoggerMessageStatus::CONSOLE);
}

std::string Console::getPrevCommand(int delta) {
    const auto& history = state().history;
    if (history.empty())
        return "";
    state().cursor = std::clamp(state().cursor + delta, 0, int(history.size()) - 1);
    return history[size_t(state().cursor)];
}

void Console::setView(std::shared_ptr<IConsoleView> view) {
    hide();
    state().view = std::move(view);
}

bool Console::isShown() {
    return state().isShown;
}

void Console::show() {
    if (state().isShown || !state().view)
        return;
    state().isShown = true;
    Logger::log(source(), "show", LoggerMessageStatus::CONSOLE);
    platform::Application::getInstance().setClipboardText(LogKeeper::getInstance().currentSessionLog());
    state().cursor = int(state().history.size());
    state().view->show();
}

void Console::hide() {
    if (!state().isShown)
        return;
    state().isShown = false;
    Logger::log(source(), "hide", LoggerMessageStatus::CONSOLE);
    state().view->hide();
}

void Console::switchView() {
    isShown() ? hide() : show();
}

void Console::setTagColor(const std::string& tag, uint32_t color) {
    state().tagColors[tag] = color;
}

std::optional<uint32_t> Console::getTagColor(const std::string& tag) {
    const auto found = state().tagColors.find(tag);
    return found == state().tagColors.end() ? std::nullopt : std::optional(found->second);
}

} // namespace corelib
