#pragma once

#include "engine/enum.h"

// What the player is told, rows of t_tip by their f_key.
NUMBERS(Tip, notSaved = 7, levelLow = 206, buildingMissing = 301, buildingBusy = 302, placeTaken = 303,
        limitReached = 304, videosWatched = 305, workplacesTaken = 306, sameHeroWorks = 307,
        noFreeCounter = 308, notSold = 309, lacks = 310, skillsUnused = 311, timeLeft = 313,
        notEnoughForSpeedUp = 352, notEnough = 50205, unlocking = 70701, queueFull = 70703,
        noEmptyField = 70704, madeHere = 70706, drawLimit = 70707, materialsMissing = 70708,
        drawTenLimit = 70709, heroLevelFull = 70710, itemsMissing = 70711, notForSale = 70712, copied = 70713,
        noneHeld = 70714, used = 70715, codeRefused = 70716, restocked = 70717, takenBack = 70718,
        goodsLocked = 70719, putOn = 70720, needBuilding = 70722, noEnergy = 70723, connectionLost = 70724,
        nameEmpty = 70727, renamed = 70728, currencyMissing = 70729, noShop = 70730, slotsFull = 70731,
        slotCostMissing = 70732, soldOut = 70733, messageEmpty = 70734, notOpen = 70737, requesting = 70738,
        saved = 70741, bagFull = 70742, agreeFirst = 70743, noAnswer = 70744, passwordReset = 70746,
        failed = 70745, badAnswer = 70747, checkFailed = 70748, agreeRealName = 70749, levelOpens = 70752,
        levelUnlocks = 70753, noWelfare = 70755, marketClosed = 70756, exchanged = 70760, plantHere = 70764,
        noDeliveries = 70766, friendUnknown = 70790, friendSelf = 70791, friendAlready = 70792,
        friendsFull = 70793, chatNoFriend = 70794, chatTooLong = 70795, plant = 80800, build = 80801,
        paintTerrain = 80803, paintRoad = 80804, paintPavement = 80805, placeBuilding = 80806,
        placeDecoration = 80807, delivering = 90900, helpPortRank = 10009017, paid = 10009025,
        choosePartner = 10009101)
