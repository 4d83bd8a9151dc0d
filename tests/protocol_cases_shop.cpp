#include "protocol_cases.h"

static const ProtocolCases payment{
    {"protocol.PayOrdersListReq", "10 EB 07 1A 01 37", R"({"moduleId": 1003, "hash": "7"})"},
    {"protocol.PayOrdersListRes", "10 07", "{}", false},
    {"protocol.PayOrderModelDTO", "0A 02 7B 7D 18 80 80 80 80 80 20",
     R"({"data": "{}", "limitRefreshTime": 1099511627776})"},
    {"protocol.PayOrderStateReq", "0A 02 41 31 0A 02 42 32 12 01 37",
     R"({"orderId": ["A1", "B2"], "hash": "7"})"},
    {"protocol.PayOrderState", "08 FF FF FF FF FF FF FF FF FF 01", R"({"code": -1})"},
    {"protocol.PayOrderTryTolvanRes", "08 05 48 01 22 01 61", R"({"payOrderModelId": 5, "attachInfo": "a"})",
     false},
};

static const ProtocolCases stores{
    {"protocol.PayOrderTryWxReq", "08 96 01", R"({"payOrderModelId": 150})"},
    {"protocol.PayOrderTryWxRes", "22 01 61 2A 00 32 01 62",
     R"({"attachInfo": "a", "prepaymentInfo": {}, "extraParam": "b"})"},
    {"protocol.PayOrderTryWxRes", "2A 03 0A 01 61 2A 03 3A 01 62",
     R"({"prepaymentInfo": {"appid": "a", "sign": "b"}})", false},
    {"protocol.PayOrderTryAppleRes", "22 01 61", R"({"extraParam": "a"})"},
    {"protocol.PayOrderAppleComReq", "0A 02 41 31", R"({"orderPlayerId": "A1"})"},
    {"protocol.PayOrderTryVivoRes", "2A 01 61 3A 01 62 50 05 6A 01 63",
     R"({"vivoSignature": "a", "callbackUr": "b", "orderAmount": 5, "extraParam": "c"})"},
    {"protocol.PayOrderTryVivoRes", "2A 01 61 32 01 78 3A 01 62",
     R"({"vivoSignature": "a", "callbackUr": "b"})", false},
};

static const ProtocolCases realGoods{
    {"protocol.RealShopReq", "10 E7 07", R"({"startPoint": 0, "needNum": 999})"},
    {"protocol.RealShopBuyReq", "08 05 10 01 1A 00", R"({"goodsId": 5, "buyNum": 1, "address": {}})"},
    {"protocol.RealShopBuyRes", "0A 03 5A 01 61 12 03 4A 01 62",
     R"({"realGoods": {"gooddPhoto": "a"}, "order": {"goodsPhoto": "b"}})"},
    {"protocol.RealGoodsInfo", "62 02 08 01 6A 01 75 62 02 08 02",
     R"({"goodsCost": [{"itemId": 1}, {"itemId": 2}], "goodsUrl": "u"})", false},
    {"protocol.RealOrderInfo", "08 80 80 80 80 10 62 00", R"({"orderId": 4294967296, "address": {}})"},
    {"protocol.RealOrderInfo", "62 03 12 01 61 62 03 1A 01 31", R"({"address": {"name": "a", "phone": "1"}})",
     false},
};

static const ProtocolCases privileges{
    {"protocol.BuyPrivilegeReq", "08 03", R"({"privilegeId": 3})"},
    {"protocol.PrivilegeBuyInfo", "08 01 10 AC 02", R"({"privilegeId": 1, "endTime": 300})"},
    {"protocol.PrivilegesInfoRes", "0A 02 08 02 12 02 08 05",
     R"({"buyInfos": [{"privilegeId": 2}], "functionInfos": [{"functionId": 5}]})"},
    {"protocol.PrivilegesInfoRes", "12 02 08 05 0A 02 08 02",
     R"({"buyInfos": [{"privilegeId": 2}], "functionInfos": [{"functionId": 5}]})", false},
    {"protocol.RechargeGiftInfo", "08 03 12 04 08 07 10 01",
     R"({"giftGroupId": 3, "giftItems": [{"itemId": 7, "num": 1}], "exprie": 0})"},
};

static const ProtocolCases videos{
    {"protocol.RewardAdNumReq", "0A 04 08 64 10 1A", R"({"adId": [{"moduleId": 100, "groupId": 26}]})"},
    {"protocol.RewardAdNumReq", "0A 00", R"({"adId": [{}]})"},
    {"protocol.RewardAdNumRes", "0A 04 08 64 10 1A 12 01 03 1A 01 00",
     R"({"adId": [{"moduleId": 100, "groupId": 26}], "num": [3], "cd": [0]})"},
    {"protocol.RewardAdNumRes", "10 03 18 00", R"({"num": [3], "cd": [0]})", false},
    {"protocol.RewardAdStartReq", "0A 04 08 21 10 21 10 05 1A 02 07 02",
     R"({"adId": {"moduleId": 33, "groupId": 33}, "checkCode": 5, "optionId": [7, 2]})"},
    {"protocol.RewardAdEndReq", "0A 04 08 14 10 14 10 FF FF FF FF FF FF FF FF FF 01",
     R"({"adId": {"moduleId": 20, "groupId": 20}, "checkCode": -1, "state": 0})"},
    {"protocol.RewardAdEndReq", "22 01 07", R"({"optionId": [7]})"},
};
