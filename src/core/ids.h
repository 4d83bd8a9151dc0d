#pragma once

#include "engine/enum.h"

// Numbers that the tables, the server and several features agree on. They read as ints.
namespace Tarn::Ids {

// The parts of the game.
NUMBERS(MODEL_ID, nul = 0, login = 1, taskDaily = 11, taskInitial = 12, taskLoop = 13, recommendTask = 15,
        taskLine = 16, building = 20, inventory = 21, shop = 22, factory = 23, plant = 24, heroShop = 25,
        market = 26, Fishing = 27, FishingDaily = 28, FishingAchievement = 29, exchange = 31, express = 32,
        train = 33, port = 34, hero = 41, employ = 42, realShop = 61, recharge = 62, Sgin = 81,
        hotelGuestArrival = 111, hotelGuestEnter = 112, hotelGuestLeave = 113, Activity = 201,
        MiniGame = 1001)

NUMBERS(RefreshID, shop = 1004, express = 32, port = 34)

// What a task counts.
NUMBERS(TASK_MODEL, level = 1, vip_level = 2, exp = 3, login_continue = 11, task_finishnum = 12,
        getitem_by_id = 101, getitem_by_type = 102, sold_item = 103, cost_item = 105,
        synthesis_item_by_id = 107, synthesis_item_by_type = 108, setbuildingnum_by_id = 121,
        setbuildingnum = 122)

NUMBERS(BUILDING_CODE, FACTORY = 1, BREEDING = 2, SHOP = 5, UNLOCK = 6, RED = 7, EXPRESS = 21, TRAIN = 22,
        PORT = 23, STAY = 90, DECORATION = 8)

// Guide groups.
NUMBERS(GUIDE_ENTRY, PLANT_GUIDE = 1, Harvest_GUIDE = 2, Express_GUIDE = 3, RecommendTASK_GUIDE = 5,
        DAILYTASK_GUIDE = 6, TRAIN_GUIDE = 7, HERO_GUIDE = 9, PORT_GUIDE = 15, MARKET_GUIDE = 16,
        SGIN_GUIDE = 80, EMPLOY_GUIDE = 100, NAMING_GUIDE = 400, SHOP_GUIDE = 800)

// Rows of t_time_accelerate.
NUMBERS(TIME_ACCELERATE, FACTORY = 1, PLANT_BREED = 2, BUILD = 6, EXPRESS = 21, TRAIN = 22)

NUMBERS(HELPTYPE, WORKING_SITE = 1, PORT = 2, PORT_RANK = 3, HelpFriend = 4, PlantInstitue = 5,
        MarketScore = 6, MarketGold = 7, WelfareSign = 8)

// Help texts in the tip table.
NUMBERS(TipType, helpMiniGameEntry = 10009001, helpExchange, helpBreedPlus, helpFactoryPlus,
        helpWelfareGroupD, helpWelfareGroupS, helpDailyTask, helpHeroShop, helpShop, helpHeroEmploy,
        helpFriend, helpExpress, helpTrain, helpHero, helpInventory, helpPort, helpPortRank, helpHeroWork,
        helpFriendVisit, helpMarketScore, helpMarketGold, helpWelfareSign, helpWelfareOnLine, helpPrivilege,
        helpMarketLogs = 70757, helpMarketJar = 70758, helpFishing = 100007)

}  // namespace Tarn::Ids

// Rows of t_sound_effect, by the names of their clips.
NUMBERS(Sound, starUp = 1, reward = 2, marketOpen = 4, unlockLand = 9, harvest = 13, plant = 14, levelUp = 25,
        taskDone = 26, buildingDown = 27, fieldClick = 28, drawResult = 29, dragStart = 30, buildDone = 31,
        express = 32, buildConfirm = 34, dragBuilding = 35, editMode = 36, panelOpen = 37, windowOpen = 38,
        itemBag = 40, collect = 41, toast = 42, feed = 43, buy = 44, payDone = 45, train = 47, coin = 48,
        expand = 49, exp = 50, bgmCauldron = 101, bgmMine = 102, bgmLogin = 104, stageLost = 121,
        explosion = 122)

// Things that mean something to the code.
NUMBERS(ItemId, jewel = 1, coin = 2, commemorative = 3, drawTicket = 4, recycling = 5, experience = 9,
        partner = 10, cloudCoin = 10002)

// What kind of thing an item is: F_type.
NUMBERS(ItemType, money = 9, marketScore = 15, heroHead = 21, heroPiece = 24, eventPiece = 1001)

NUMBERS(Activity, port = 1, portRanking = 2)
