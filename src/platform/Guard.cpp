#include "platform/Guard.h"

#include "platform/Error.h"
#include "platform/ThrownFrom.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdio>
#include <memory>
#include <typeinfo>
#include <utility>

namespace platform {

namespace {

Guard::Reporter& reporter() {
    static Guard::Reporter instance;
    return instance;
}

void printError(const char* prefix, const EscapedError& error) noexcept {
    std::fprintf(stderr, "%s%s: %s\n%s", prefix, error.name.c_str(), error.message.c_str(), error.stack.c_str());
}

std::string readableName(const std::type_info& type) {
    int status = 0;
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    return status == 0 ? name.get() : type.name();
}

// "void game::Shop::open(int) [with ...]" becomes "at game::Shop::open()": reports are told apart by it.
std::string frameOf(const std::source_location& place) {
    std::string name = place.function_name();
    name.erase(std::min(name.find('('), name.size()));
    name.erase(0, name.rfind(' ') + 1);
    return "at " + name + "()\n";
}

} // namespace

void Guard::setReporter(Reporter newReporter) {
    reporter() = std::move(newReporter);
}

EscapedError Guard::describe(std::exception_ptr error) {
    try {
        std::rethrow_exception(std::move(error));
    } catch (const Error& known) {
        return {known.name(), known.what(), frameOf(known.place())};
    } catch (const std::exception& foreign) {
        return {readableName(typeid(foreign)), foreign.what(), thrownFrom(dynamic_cast<const void*>(&foreign))};
    } catch (const std::string& text) {
        return {"Error", text, ""};
    } catch (const char* text) {
        return {"Error", text, ""};
    } catch (...) {
        return {"Error", "unknown", ""};
    }
}

void Guard::report(std::exception_ptr error) noexcept {
    try {
        report(describe(std::move(error)));
    } catch (...) {
        std::fputs("An error could not be described\n", stderr);
    }
}

void Guard::report(const EscapedError& error) noexcept {
    // An error while reporting is printed and goes no further, or reporting would call itself without end.
    static thread_local bool isReporting = false;
    if (isReporting || !reporter()) {
        printError(isReporting ? "While reporting an error: " : "", error);
        return;
    }
    isReporting = true;
    try {
        const auto current = reporter();
        current(error);
    } catch (...) {
        printError("Could not report: ", error);
    }
    isReporting = false;
}

} // namespace platform
