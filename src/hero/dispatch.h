#pragma once

#include "engine/ref.h"
#include "protocol/messages.h"

class UBuilding;

// Sending heroes to work and calling them back. The server decides; new lists show what has become of it.

// If the hero works elsewhere, the player is asked first.
void requestEnterBuilding(const HeroInfo& hero, const Ref<UBuilding>& building);
void requestLeaveBuilding(const HeroInfo& hero);

bool worksIn(const HeroInfo& hero, const Ref<UBuilding>& building);
std::string workplaceOf(const HeroInfo& hero);  // the building's name; empty for somebody who rests
