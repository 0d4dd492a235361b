#include "platform/ThrownFrom.h"

#if defined(__GLIBC__) && defined(HAS_BACKTRACE)

#include <backtrace.h>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <array>
#include <memory>
#include <mutex>
#include <string_view>

namespace {

struct Throw {
    const void* exception = nullptr;
    std::array<void*, 32> frames{};
    int count = 0;
};

// The latest ones, of all threads: what fails on a worker is reported on the loop.
struct Throws {
    std::mutex mutex;
    std::array<Throw, 8> latest;
    size_t next = 0;
};

Throws& throws() {
    static auto* instance = new Throws; // Exceptions are thrown until the very end of the program.
    return *instance;
}

backtrace_state* symbols() {
    static auto* state = backtrace_create_state(
        nullptr, 1, [](void*, const char*, int) {}, nullptr);
    return state;
}

void takeName(void* name, uintptr_t, const char* symbol, uintptr_t, uintptr_t) {
    if (symbol)
        *static_cast<std::string*>(name) = symbol;
}

// "game::Shop::open(int)" and "void game::Shop::open<int>(int)" become "game::Shop::open".
std::string functionName(void* frame) {
    std::string symbol;
    backtrace_syminfo(
        symbols(), reinterpret_cast<uintptr_t>(frame) - 1, takeName, [](void*, const char*, int) {}, &symbol);
    const std::unique_ptr<char, void (*)(void*)> readable(
        abi::__cxa_demangle(symbol.c_str(), nullptr, nullptr, nullptr), std::free);
    std::string name = readable ? readable.get() : symbol;
    for (const std::string_view hidden : {"(anonymous namespace)::", "[abi:cxx11]"})
        for (size_t at; (at = name.find(hidden)) != std::string::npos;)
            name.erase(at, hidden.size());
    int depth = 0;
    std::string plain;
    for (const char letter : name) {
        if (letter == '(' && depth == 0)
            break;
        depth += letter == '<' ? 1 : letter == '>' ? -1 : 0;
        if (depth == 0 && letter != '>')
            plain += letter;
    }
    return plain.substr(plain.rfind(' ') + 1);
}

} // namespace

/// Stands before the runtime's function of this name, which it calls.
extern "C" [[noreturn]] void __cxa_throw(void* exception, void* type, void (*destroy)(void*)) {
    {
        auto& known = throws();
        const std::scoped_lock lock(known.mutex);
        auto& latest = known.latest[known.next++ % known.latest.size()];
        latest.exception = exception;
        latest.count = backtrace(latest.frames.data(), int(latest.frames.size()));
    }
    using Function = void (*)(void*, void*, void (*)(void*));
    static const auto original = reinterpret_cast<Function>(dlsym(RTLD_NEXT, "__cxa_throw"));
    original(exception, type, destroy);
    __builtin_unreachable();
}

std::string platform::thrownFrom(const void* exception) {
    Throw found;
    {
        auto& known = throws();
        const std::scoped_lock lock(known.mutex);
        for (size_t back = 1; back <= known.latest.size() && !found.exception; ++back)
            if (const auto& each = known.latest[(known.next - back) % known.latest.size()]; each.exception == exception)
                found = each;
    }
    std::string stack;
    for (int i = 0; i < found.count; ++i) {
        const std::string name = functionName(found.frames[size_t(i)]);
        // The library's own functions say what went wrong; the message says it too.
        if (!name.empty() && !name.starts_with("std::") && !name.starts_with("__"))
            stack += "at " + name + "()\n";
    }
    return stack;
}

#else

std::string platform::thrownFrom(const void*) {
    return {};
}

#endif
