#pragma once

#include "engine/enum.h"

// What the player does, as features tell it to the guide: Guide::did(Act::Sowed). The column F_Act of t_guide
// says which act ends a step, so features needn't know the steps by their numbers. Only PrivilegeManager
// does, whose button stays hidden until the guide has come to it.
//
// Opened and Closed come with the number of a window; Placed to Collected with the type of a building, which
// is Completed when its building time is over, and Ready when it has made something. Sowed and Harvested mean
// all fields, and sown ones count when they are ripe.
ENUM(Act, Opened, Closed, Placed, Completed, Inaugurated, Repaired, Started, Ready, Collected,
     BuildMenuOpened, ChoseField, ChoseCrops, Sowed, Harvested, HurryOffered, Named, ClaimedTask,
     ClaimedScore, SignedIn, Bought, Refreshed, Expanded, OrdersShown, Delivered, WagonOpened, WagonFilled,
     TrainLeaves, TrainLeft, TrainAway, TrainArrived, TrainBack, TrainReplaced, ShelfFilled, FurnitureOffered,
     FurnitureBuilt, LogsOpened, LogsClosed, CashOpened, CashClosed, ScoreOpened, ScoreClosed, ScoreUsed,
     ItemChosen, Sold, Recruited, Welcomed, TookCards)

// Whether the town shows that it has been done, however long ago, and whatever was heard of it.
bool isSeen(Act act, int what);
// Whether it happens by itself, unless he pays for the time.
bool isDoneByTime(Act act);
// Whether only time is missing: it is under way, and nobody has to do anything.
bool comesByItself(Act act, int what);
