#pragma once

#include "proto/Names.h"
#include "proto/common.pb.h"

#include <utility>

// Both sides name a command by the message that holds its `Request`, `Response` and `Errors`: the client asks
// `ask<items::openContainer>`, the server answers `on<items::openContainer>`.
namespace proto {

namespace detail {

// What that message lacks is the usual.
template <class Command>
typename Command::Request requestOf(const Command&);
common::EmptyResponse requestOf(...);
template <class Command>
typename Command::Response answerTo(const Command&);
common::DefaultResponse answerTo(...);

} // namespace detail

template <class Command>
using RequestOf = decltype(detail::requestOf(std::declval<const Command&>()));
template <class Command>
using AnswerTo = decltype(detail::answerTo(std::declval<const Command&>()));

template <class Command>
int moduleOf() {
    return Names::moduleOf(Command::descriptor());
}
template <class Command>
int commandOf() {
    return Names::commandOf(Command::descriptor());
}

} // namespace proto
