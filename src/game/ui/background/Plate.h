#pragma once

#include "toolkit/component/groups/Group.h"

namespace game::ui {

/// Puts a framed plate behind all that the group will hold. Its rim and shadow lie outside, so that frames that stand
/// side by side keep the same distance as what is in them.
void addPlate(toolkit::Group& group);
/// One as high as the group, for a row along the bottom: it keeps the same distance from the edge of the screen as the
/// buttons beside it.
void addBar(toolkit::Group& group);

/// Dusk over the whole group: what stands before it is to be read in front of any sky. Screens are `setShaded`.
void addShade(toolkit::Group& group);

/// Dusk that hangs from the upper edge: a title without a band is to be read in front of a bright sky.
void addDusk(toolkit::Group& group);

/// Slow golden rays around the place of what is worth looking at. Add it before that.
toolkit::SmartDisplayObjectContainer& addLight(toolkit::Group& group, double strength = 1);

} // namespace game::ui
