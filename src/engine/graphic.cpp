/*
 * Lists the colour that Graphic adds to the members of Visual.
 */
#include "engine/graphic.h"

MEMBERS(Graphic, Visual, color)
