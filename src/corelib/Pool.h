#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <vector>

namespace corelib {

/// Keeps objects that are free for the next who needs one. `T` is the holder: a pointer of any kind.
template <class T>
class Pool {
public:
    struct Sizes {
        uint32_t most = UINT32_MAX; ///< Free objects kept; further ones are given to `destroy`.
        uint32_t first = 0;         ///< Made at once.
    };

    explicit Pool(std::function<T()> factory, std::function<void(T)> destroy = {}, Sizes sizes = {})
        : _factory(std::move(factory)), _destroy(std::move(destroy)), _maxSize(sizes.most) {
        for (uint32_t count = std::min(sizes.most, sizes.first); count > 0; --count)
            _free.push_back(_factory());
    }

    /// The one that came back last, or a new one.
    T getObject() {
        if (_free.empty())
            return _factory();
        T object = std::move(_free.back());
        _free.pop_back();
        return object;
    }

    void releaseObject(T object) {
        if (_free.size() < _maxSize)
            _free.push_back(std::move(object));
        else if (_destroy)
            _destroy(std::move(object));
    }

    uint32_t maxSize() const { return _maxSize; }
    /// Objects that are free already stay.
    void setMaxSize(uint32_t maxSize) { _maxSize = maxSize; }
    size_t freeObjectsLength() const { return _free.size(); }

private:
    std::function<T()> _factory;
    std::function<void(T)> _destroy;
    uint32_t _maxSize;
    std::vector<T> _free;
};

} // namespace corelib
