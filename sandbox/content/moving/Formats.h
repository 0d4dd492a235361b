#pragma once

#include "sandbox/content/Atlas.h"
#include "sandbox/content/moving/Puppet.h"

#include <map>
#include <string>

namespace sandbox::content {

/// What an archive holds: file name to content, in the order of names.
using Files = std::map<std::string, std::string>;

/// A puppet as the two editors export theirs; the game reads both.
Files boneFormat(const Puppet& puppet, const Atlas& atlas);
Files armatureFormat(const Puppet& puppet, const Atlas& atlas);

/// Zipped: the same bytes for the same files.
std::string archive(const Files& files);

} // namespace sandbox::content
