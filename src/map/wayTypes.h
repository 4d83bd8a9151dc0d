#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/sprite.h"

// Roads and pavement are kinds of ways: rows of t_scene_way, told apart by their road_type.
enum WayKind { noWay = 0, pavementWay = 1, roadWay = 2 };
int wayKind(int type);  // of a row's number; none for an unknown one

// The sprites of an atlas whose names contain the F_icon of a way type, with that type.
void eachWaySprite(const std::string& atlas,
                   const std::function<void(int type, const std::string& name, const Sprite&)>& visit);

// The numbers in "1,2,5", up to the first piece that is none.
std::vector<int> surfacesIn(std::string_view text);
