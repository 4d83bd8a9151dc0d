#pragma once

#include <functional>
#include <string>

#include "engine/ref.h"
#include "engine/shared.h"
#include "game/heroMsg.names.h"

class UBuilding;

// Sending heroes to work and calling them back. The server decides; new lists show what has become of it.

// Both call `send` if the hero may go now. When he works elsewhere, the player is asked first.
void sendToWork(const HeroInfo& hero, const Ref<UBuilding>& building, std::function<void()> send);
void callBack(const HeroInfo& hero, std::function<void()> send);

void enterBuilding(int building, int hero);
void leaveBuilding(int building, int hero);
void requestHeroDismiss(Shared<const HeroInfo> info);  // from wherever he works

bool worksIn(const HeroInfo& hero, const Ref<UBuilding>& building);
std::string workplaceOf(const HeroInfo& hero);  // the building's name; empty for somebody who rests
