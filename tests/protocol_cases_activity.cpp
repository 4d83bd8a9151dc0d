#include "protocol_cases.h"

static const ProtocolCases activities{
    {"protocol.ActivityInfosReq", "0A 02 01 02", R"({"activityId": [1, 2]})"},
    {"protocol.ActivityInfosReq", "08 01 08 02 0A 02 01 02", R"({"activityId": [1, 2, 1, 2]})", false},
    {"protocol.ActivityInfo", "08 FF FF FF FF FF FF FF FF FF 01", R"({"activityId": -1})"},
    {"protocol.ActivityInfo", "10 05 28 03", R"({"activityState": 3})", false},
    {"protocol.ActivityItemExchangeReq", "10 07 18 02", R"({"acitiveId": 0, "imteId": 7, "num": 2})"},
    {"protocol.ActivityItemInfoRes", "08 07 10 05 18 03",
     R"({"imteId": 7, "dailyTotal": 5, "dailyRemaining": 3})"},
};

static const ProtocolCases scores{
    {"protocol.ScoreInfoRes", "08 05 10 0A 1A 08 08 0A 10 01 1A 02 08 03 22 02 2D 37",
     R"({"activityId": 5, "scoreHas": 10, "rewards": [{"score": 10, "state": 1, "rewards": [{"itemId": 3}]}],
         "msghash": "-7"})"},
    {"protocol.ScoreRankReq", "08 02", R"({"activityId": 2})"},
    {"protocol.ScoreRankRes", "08 02 12 04 0A 00 10 01 18 03 20 04 28 05 32 01 61 3A 04 08 04 10 0A 42 01 62",
     R"({"activityId": 2, "infos": [{"player": {}, "rank": 1}], "rankMaxNum": 3, "rankNeedMinScore": 4,
         "ownScore": 5, "msghash": "a", "rewards": [{"rankMin": 4, "rankMax": 10}], "extraParam": "b"})"},
};

static const ProtocolCases nodes{
    {"protocol.ActivityNodeRes", "0A 00", R"({"activity": {}})"},
    {"protocol.ActivityNodeRes", "0A 0B 08 01 12 07 08 02 2A 03 01 AC 02",
     R"({"activity": {"id": 1, "childActivitys": [{"id": 2, "actions": [1, 300]}]}})"},
    {"protocol.ActivityNodeInfo", "28 01 28 AC 02", R"({"actions": [1, 300]})", false},
    {"protocol.ActivityNodeFunctionInfo", "08 01 12 07 12 02 01 02 22 01 03 1A 02 08 0F 22 00 32 02 10 04",
     R"({"activityNodeId": 1, "shop": {"shopCategoryIds": [1, 2], "ext": [3]}, "taskList": {"moduleId": 15},
         "scoreRank": {}, "smallgameBase": {"stage": 4}})"},
    {"protocol.ActivityNodeGroupInfo", "10 02 1A 04 08 05 10 01",
     R"({"group": 2, "activityNodeIds": [{"activityNodeId": 5, "index": 1}]})"},
};

static const ProtocolCases levelPass{
    {"protocol.ActiveBaseShowRes", "10 03 18 02 30 01 3A 06 0A 02 7B 7D 10 01 40 05 48 0A",
     R"({"acitiveId": 3, "level": 2, "isVip": true, "rewards": [{"levelData": "{}", "getReward": true}],
         "preExp": 5, "moneyLevel": 10})"},
    {"protocol.ActiveGetRewardReq", "08 03 18 05", R"({"acitiveId": 3, "rewardType": 0, "rewardLevel": 5})"},
};

static const ProtocolCases welfare{
    {"protocol.SginGroupListReq", "08 0C", R"({"signGroup": 12})"},
    {"protocol.SginGroupListRes", "08 0C 32 02 10 01 42 04 35 E6 9C 88 4A 01 61",
     R"({"signGroup": 12, "repairSign": {"numUse": 1}, "title": "5月", "extraParam": "a"})"},
    {"protocol.SginGroupListRes", "08 0C 38 01", R"({"signGroup": 12})", false},
    {"protocol.SginBaseRewardReq", "08 0C 10 03", R"({"signGroup": 12, "signNum": 3, "repayType": 0})"},
    {"protocol.SginBaseRewardReq", "08 0C 10 03 18 02", R"({"signGroup": 12, "signNum": 3, "repayType": 2})"},
    {"protocol.SginSourceRewardReq", "08 0C 10 05", R"({"signGroup": 12, "signNum": 5})"},
    {"protocol.OnlineRewardReceiveReq", "08 C9 01 10 02", R"({"activityId": 201, "index": 2})"},
};

static const ProtocolCases games{
    {"protocol.RecoverListReq", "0A 02 03 04", R"({"activityIds": [3, 4]})"},
    {"protocol.RecoverListReq", "0A 02 03 04 08 05", R"({"activityIds": [3, 4, 5]})", false},
    {"protocol.RecoverCostRes", "0A 00", R"({"recover": {}})"},
    {"protocol.RecoverCostRes", "0A 04 18 01 20 05 0A 02 18 02", R"({"recover": {"numNow": 2, "numMax": 5}})",
     false},
    {"protocol.SmallgamesReq", "12 03 31 32 33", R"({"activityId": [], "msghash": "123"})"},
    {"protocol.SmallgameBaseRes", "08 06 1A 00 22 04 08 02 10 01",
     R"({"activityId": 6, "recoverInfo": {}, "feeItem": [{"itemId": 2, "num": 1}]})"},
    {"protocol.SmallgameStartReq", "08 06", R"({"activityId": 6, "notCostFee": false})"},
    {"protocol.SmallgameStartReq", "08 06 10 01", R"({"activityId": 6, "notCostFee": true})"},
    {"protocol.SmallgameActionReq", "08 03 10 9C 03 1A 01 07 20 03",
     R"({"activityId": 3, "taskType": 412, "limit": [7], "num": 3})"},
    {"protocol.SmallgameActionReq", "08 03 10 9C 03 18 07 20 03",
     R"({"activityId": 3, "taskType": 412, "limit": [7], "num": 3})", false},
    {"protocol.SmallgameEndReq", "08 04 12 0E 7B 22 6F 70 65 6E 4E 75 6D 22 3A 31 30 7D 18 01",
     R"({"activityId": 4, "gameEndData": "{\"openNum\":10}", "isWin": true})"},
    {"protocol.SmallGameTicketTaskInfoRes", "0A 0E 08 01 1A 04 08 02 10 03 22 04 08 04 10 05",
     R"({"tasks": [{"taskId": 1, "counts": [{"itemId": 2, "need": 3}], "rewards": [{"itemId": 4, "num": 5}]}]})"},
};

static const ProtocolCases fishing{
    {"protocol.FishingBaseShowRes", "10 09 18 05 22 00",
     R"({"bait_now": 9, "rod_now": 5, "collection": {}})"},
    {"protocol.FishingCollectRes", "0A 01 01 12 02 01 02", R"({"items": [1], "itmes_all": [1, 2]})"},
    {"protocol.FishingReadyReq", "08 05 10 09", R"({"rodId": 5, "baitId": 9})"},
    {"protocol.FishingReadyRes", "10 05 18 09", R"({"rod_now": 5, "bait_now": 9})"},
    {"protocol.FishingResultReq", "", R"({"result": 0})"},
    {"protocol.FishingResultRes", "0A 04 AC 02 AD 02", R"({"item": [300, 301]})"},
    {"protocol.FishingResultRes", "08 AC 02 08 AD 02", R"({"item": [300, 301]})", false},
};
