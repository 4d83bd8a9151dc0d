#include "protocol_cases.h"

static const ProtocolCases buildings{
    {"protocol.BuildingLocation", "08 03 10 05 18 01", R"({"x": 3, "y": 5, "direction": 1})"},
    {"protocol.BuildingCreateReq", "08 C9 01 12 06 08 03 10 05 18 01",
     R"({"modelId": 201, "location": {"x": 3, "y": 5, "direction": 1}})"},
    {"protocol.BuildingGetEndRewardReq", "08 07", R"({"id": 7})"},
    {"protocol.BuildingAccelerateReq", "08 0C 10 01",
     R"({"id": 12, "index": 1, "repayType": 0, "repayOption": 0})"},
    {"protocol.BuildingInfo", "08 07 10 01 1A 07 08 E8 07 10 C8 DC 03",
     R"({"id": 7, "state": 1, "buildingState": {"startTime": 1000, "endTime": 61000}})"},
    {"protocol.BuildingInfo", "08 07 3A 01 78", R"({"id": 7})", false},
    {"protocol.BuildingInitRes", "0A 06 0A 02 08 07 10 0B 12 02 08 07 1A 02 08 08",
     R"({"infos": {"datas": [{"id": 7}], "changeType": 11}, "husbandry": [{"buildingId": 7}],
         "factory": [{"buildingId": 8}]})"},
    {"protocol.SceneWay", "08 0C 10 28", R"({"x": 12, "y": 40, "way": 0})"},
    {"protocol.SceneWayReq", "0A 04 08 0C 10 28 0A 00", R"({"datas": [{"x": 12, "y": 40}, {}]})"},
    {"protocol.HelpBuildReq", "08 E8 8E 06 10 07 18 01",
     R"({"otherId": 100200, "buildId": 7, "buildIndex": 1})"},
    {"protocol.HotelMoveGuestToRoomRes", "12 00", R"({"guests": {}})"},
};

static const ProtocolCases production{
    {"protocol.BuildingFactoryRes", "08 05 1A 03 03 AC 02", R"({"buildingId": 5, "waitList": [3, 300]})"},
    {"protocol.BuildingFactoryRes", "08 05 18 03 18 AC 02", R"({"buildingId": 5, "waitList": [3, 300]})",
     false},
    {"protocol.BuildingFactoryItem", "18 02 25 00 00 C0 3F", R"({"itemId": 2, "num": 1.5})"},
    {"protocol.BuildingSynthesisCollectReq", "08 07 10 01", R"({"buildingId": 7, "index": 1})"},
};

static const ProtocolCases buffs{
    {"protocol.GlobalBuffsRes", "", R"({"buffs": []})"},
    {"protocol.GlobalBuffsRes", "08 01 12 05 08 01 18 E8 07",
     R"({"buffs": [{"buffId": 1, "endTime": 1000}]})", false},
    {"protocol.BuildingBuffsInfo", "08 01 18 E8 07", R"({"buffId": 1, "endTime": 1000})"},
    {"protocol.GlobalBuffsExpireReq", "0A 03 03 AC 02", R"({"buffIds": [3, 300]})"},
    {"protocol.GlobalBuffsExpireReq", "08 03 08 AC 02", R"({"buffIds": [3, 300]})", false},
    {"protocol.MonthlyCardInfoRes", "12 04 08 03 20 01 1A 01 07 20 E8 07",
     R"({"state": 0, "items": [{"itemId": 3, "state": 1}], "buffIds": [7], "expire": 1000})"},
};

static const ProtocolCases heroes{
    {"protocol.HeroInfo", "08 01 10 02 20 FF FF FF FF FF FF FF FF FF 01",
     R"({"id": 1, "modelId": 2, "buildingId": -1})"},
    {"protocol.HeroDeleteReq", "0A 03 01 AC 02", R"({"heroId": [1, 300]})"},
    {"protocol.HeroInfoDeleteRes", "08 01 08 AC 02", R"({"heroId": [1, 300]})", false},
    {"protocol.DrawRewardPoolInfo", "0A 03 E7 A8 80 12 04 31 32 2E 35 1A 02 01 02",
     R"({"rewardName": "稀", "probability": "12.5", "items": [1, 2]})"},
    {"protocol.HeroLevelUpgradeReq", "08 02 12 04 08 05 10 01 12 04 08 06 10 02",
     R"({"id": 2, "items": [{"itemId": 5, "num": 1}, {"itemId": 6, "num": 2}]})"},
    {"protocol.HeroRelationBuildingRes", "08 05 12 03 01 AC 02 1A 05 08 02 12 01 04",
     R"({"buildingId": 5, "heroId": [1, 300], "relations": [{"relationId": 2, "conditionId": [4]}]})"},
};

static const ProtocolCases orders{
    {"protocol.ExchangeInfo", "08 01 10 01 18 02 20 03",
     R"({"index": 1, "inCd": true, "exchangeModelId": 2, "time": 3})"},
    {"protocol.ExchangeInfo", "08 01 32 01 78", R"({"index": 1})", false},
    {"protocol.ExchangeListRes", "0A 02 08 01 0A 02 08 02", R"({"infos": [{"index": 1}, {"index": 2}]})"},
    {"protocol.ExpressListRes", "12 00 20 FF FF FF FF FF FF FF FF FF 01",
     R"({"destination": {}, "vipRemainTimes": -1})"},
    {"protocol.ExpressInfo", "08 01 22 04 08 01 10 02 22 04 08 02 10 03 2A 04 08 09 10 05",
     R"({"id": 1, "cost": [{"itemId": 1, "num": 2}, {"itemId": 2, "num": 3}],
         "reward": [{"itemId": 9, "num": 5}]})"},
    {"protocol.TrainGetReq", "08 05 10 01 18 02",
     R"({"buildingId": 5, "trainId": 1, "index": 2, "repayOption": 0})"},
    {"protocol.TrainInfo", "08 02 10 03 20 E8 07", R"({"id": 2, "state": 3, "cd": 1000})"},
    {"protocol.TrainItem", "20 01", R"({"isFull": true})"},
    {"protocol.PortGetReq", "08 05 10 03 18 01 20 B3 09",
     R"({"buildingId": 5, "portId": 3, "index": 1, "repayOption": 1203})"},
    {"protocol.PortItem", "08 B1 09 10 0A 20 01", R"({"itemId": 1201, "num": 10, "isFull": true})"},
    {"protocol.PortResetRes", "10 02", R"({"refreshNum": 2})"},
};

static const ProtocolCases market{
    {"protocol.MarketGroupLineReq", "08 FF FF FF FF FF FF FF FF FF 01", R"({"groupId": -1})"},
    {"protocol.MarketGroup", "1A 02 01 02 22 08 00 00 00 00 00 00 E0 3F",
     R"({"itemId": [1, 2], "priceChange": [0.5]})"},
    {"protocol.MarketGroup", "18 01 21 00 00 00 00 00 00 E0 3F 18 02",
     R"({"itemId": [1, 2], "priceChange": [0.5]})", false},
    {"protocol.MarketMainShowRes", "1A 02 08 01 1A 02 20 05",
     R"({"scoreRes": {"scoreId": 1, "scoreLimitMax": 5}})", false},
    {"protocol.MarketScoreRes", "32 0B 08 01 11 00 00 00 00 00 00 F8 3F 38 64",
     R"({"reward": [{"itemId": 1, "num": 1.5}], "scoreStorageLimitMax": 100})"},
    {"protocol.MarketGoodsChangeReq", "10 05 18 02", R"({"containerId": 5, "itemId": 2, "itemNum": 0})"},
    {"protocol.MarketGoodsChangeReq", "0A 01 61 10 05", R"({"extraParam": "a", "containerId": 5})"},
    {"protocol.MarketItemPanelRes", "11 00 00 00 00 00 00 E0 3F 52 01 61 58 02",
     R"({"priceBase": 0.5, "extraParam": "a", "containerItemId": 2})"},
    {"protocol.MarketItemPanelRes", "58 02 52 01 61", R"({"extraParam": "a", "containerItemId": 2})", false},
    {"protocol.MallScoreBaseShowRes", "38 80 88 E6 DE 97 31", R"({"scoreRefreshTime": 1690000000000})"},
    {"protocol.MarketSellRecordRes",
     "0A 0F 19 00 00 00 00 00 00 F8 3F 20 80 B5 ED A5 06 10 01 19 00 00 00 00 00 00 F8 3F",
     R"({"marketSellItem": [{"SellItemScore": 1.5, "SellDate": 1690000000}], "Count": 1, "Sum": 1.5})"},
};

static const ProtocolCases furniture{
    {"protocol.MarketSceneInfo", "08 02 10 03 18 04",
     R"({"sceneLevel": 2, "floor_skin": 3, "wall_skin": 4})"},
    {"protocol.MarketSceneAllRes", "0A 00 12 02 08 01 12 00",
     R"({"scene": {}, "furnitures": [{"furnitureId": 1}, {}]})"},
    {"protocol.MarketSceneUpRes", "08 02", R"({"sceneLevel": 2})"},
    {"protocol.MarketFurnitureOneReq", "10 D1 0F", R"({"furnitureId": 2001})"},
    {"protocol.MarketFurnitureOneReq", "0A 01 61 10 01", R"({"extraParam": "a", "furnitureId": 1})"},
    {"protocol.MarketFurnitureCreateReq", "10 02 18 03 20 04 28 05",
     R"({"furnitureType": 2, "containerGroup": 3, "x": 4, "y": 5})"},
    {"protocol.MarketFurnitureCreateReq", "32 01 61", R"({"extraParam": "a"})"},
    {"protocol.MarketFurnitureCreateReq", "08 09 10 02", R"({"furnitureType": 2})", false},
    {"protocol.MarketFurnitureMoveReq", "08 01 10 02 18 03", R"({"furnitureId": 1, "x": 2, "y": 3})"},
    {"protocol.MarketFurnitureInfo", "20 FF FF FF FF FF FF FF FF FF 01 40 80 80 80 80 08",
     R"({"x": -1, "nextSellTime": 2147483648})"},
    {"protocol.MarketFurnitureOneRes", "0A 02 08 01", R"({"info": {"furnitureId": 1}})"},
    {"protocol.MarketFurnitureListRes", "0A 00 0A 00", R"({"infos": [{}, {}]})"},
};
