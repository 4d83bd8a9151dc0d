#include "protocol_cases.h"

static const ProtocolCases connection{
    {"protocol.KeepAlive", "", "{}"},
    {"protocol.KeepAliveClientRes", "08 E7 07", R"({"serverTime": 999})"},
    {"protocol.AckRes", "08 80 88 E6 DE 97 31 10 01", R"({"serverTime": 1690000000000, "reconnectKey": 1})"},
    {"protocol.OfflineRes", "08 FF FF FF FF FF FF FF FF FF 01 12 01 61 12 00",
     R"({"tipId": -1, "parameters": ["a", ""]})"},
    {"protocol.LoginRes", "0A 00", R"({"player": {}})"},
    {"protocol.LoginRes", "0A 0A 08 07 12 06 E4 BA 91 E4 B8 8A 10 05",
     R"({"player": {"playerId": 7, "name": "云上"}, "state": 5})"},
    {"protocol.LoginWorldReq", "", R"({"loginType": 0})"},
    {"protocol.LoginWorldReq", "08 01", R"({"loginType": 1})"},
    {"protocol.FunctionRes", "0A 04 08 0B 10 03 0A 04 08 0C 10 05",
     R"({"infos": [{"id": 11, "level": 3}, {"id": 12, "level": 5}]})"},
    {"protocol.RedPointRes", "0A 06 08 03 10 0B 18 01",
     R"({"infos": [{"type": 3, "id": 11, "show": true}]})"},
    // a profile that comes in two pieces is one, and of a number that comes twice the last counts
    {"protocol.LoginRes", "10 05 0A 02 08 07 10 00 0A 02 18 02", R"({"player": {"playerId": 7, "level": 2}})",
     false},
};

static const ProtocolCases player{
    {"protocol.ItemFloat", "08 01 15 00 00 C0 3F", R"({"itemId": 1, "num": 1.5})"},
    {"protocol.LevelRes", "08 02 10 03 18 04 22 01 78",
     R"({"level": 2, "exp": 3, "expGet": 4, "extraParam": "x"})"},
    {"protocol.HeadChangeReq", "", R"({"head": 0})"},
    {"protocol.WeatherRes", "08 64 12 03 E5 86 AC", R"({"id": 100, "des": "冬"})"},
    {"protocol.WeatherRes", "4A 01 78 12 03 E5 86 AC", R"({"des": "冬"})", false},
};

static const ProtocolCases items{
    {"protocol.ItemChangeRes", "0A 0B 08 01 11 00 00 00 00 00 00 F8 3F",
     R"({"items": [{"itemId": 1, "num": 1.5}]})"},
    {"protocol.ItemUseReq", "08 01 10 02 1A 03 05 AC 02",
     R"({"itemId": 1, "itemNum": 2, "options": [5, 300]})"},
    {"protocol.ItemUseReq", "18 05 18 AC 02", R"({"options": [5, 300]})", false},
    {"protocol.ItemFlyShowRes", "0A 0A 0A 04 08 09 10 02 10 03 18 01",
     R"({"items": [{"items": [{"itemId": 9, "num": 2}], "buildingId": 3, "synIndex": 1}]})"},
    {"protocol.ShopGoodsRes", "08 07 12 04 08 01 10 01 18 CF 0F 38 02 50 01 5A 01 78",
     R"({"buildingId": 7, "infos": [{"goodsId": 1, "state": 1}], "nextRefreshTime": 1999, "redioCost": 2,
         "vipMaxRefreshNum": 1, "extraParam": "x"})"},
    {"protocol.ShopSwapMountBuyReq", "08 3E 18 05 20 01", R"({"moduleId1": 62, "mount": 5, "num": 1})"},
    {"protocol.UseNumBugReq", "08 EC 07 18 02", R"({"moduleId": 1004, "buildingId": 2})"},
    {"protocol.BuyItemsReq", "0A 04 08 01 10 03 0A 04 08 02 10 02",
     R"({"items": [{"itemId": 1, "num": 3}, {"itemId": 2, "num": 2}]})"},
};
