#pragma once

#include <algorithm>
#include <charconv>
#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

namespace proto {

/// Lists of amounts by id, as skills and resources travel: entry i belongs to id i + 1, and what lies beyond the end is
/// 0. They take the lists of messages as well as vectors.
class Amounts {
public:
    template <class List>
    static int at(const List& list, int id) {
        return id > 0 && id <= int(list.size()) ? *(list.begin() + (id - 1)) : 0;
    }

    /// Adds each amount to that of the same id.
    template <class List, class More>
    static void add(List& list, const More& more) {
        for (int id = 1; id <= int(more.size()); ++id)
            add(list, id, at(more, id));
    }
    template <class List>
    static void add(List& list, int id, int amount) {
        if (id < 1)
            return;
        if (int(list.size()) < id)
            lengthen(list, id);
        auto& sum = *(list.begin() + (id - 1));
        sum = int(uint32_t(sum) + uint32_t(amount)); // What is too much wraps around, as on the server.
    }

    /// "0,30", as parameters of the dictionary hold them.
    static std::vector<int> parse(std::string_view text) {
        std::vector<int> amounts;
        while (!text.empty()) {
            const size_t end = std::min(text.find(','), text.size());
            amounts.push_back(0);
            std::from_chars(text.data(), text.data() + end, amounts.back());
            text.remove_prefix(std::min(end + 1, text.size()));
        }
        return amounts;
    }

private:
    template <class List>
    static void lengthen(List& list, int size) {
        if constexpr (requires { list.Resize(size, 0); })
            list.Resize(size, 0);
        else
            list.resize(size_t(size));
    }
};

} // namespace proto
