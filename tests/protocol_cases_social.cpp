#include "protocol_cases.h"

static const ProtocolCases chat{
    {"protocol.ChatNewRes", "08 01 12 00", R"({"channel": 1, "player": {}})"},
    {"protocol.ChatSendReq", "08 01", R"({"channel": 1, "playerId": 0, "chat": ""})"},
    {"protocol.ChatSendReq", "08 02 10 FF FF FF FF FF FF FF FF FF 01 1A 03 E4 BD A0",
     R"({"channel": 2, "playerId": -1, "chat": "你"})"},
    {"protocol.ChatPersonTalkRes", "08 07 12 0A 0A 01 61 18 80 88 E6 DE 97 31 12 03 0A 01 62",
     R"({"playerId": 7, "chats": [{"chat": "a", "sendTime": 1690000000000}, {"chat": "b"}]})"},
};

static const ProtocolCases friends{
    {"protocol.FriendRespondReq", "0A 01 05 10 01", R"({"playerId": [5], "agree": true})"},
    {"protocol.FriendRespondReq", "0A 01 05", R"({"playerId": [5], "agree": false})"},
    {"protocol.FriendRespondRes", "08 05 08 06 10 01", R"({"playerId": [5, 6], "agree": true})", false},
    {"protocol.VisitPlayerRes", "0A 02 08 07", R"({"player": {"playerId": 7}})"},
};

static const ProtocolCases thief{
    {"protocol.FarmRandomStealBaseRes",
     "08 01 12 04 08 02 10 03 20 80 80 80 80 08 28 80 88 E6 DE 97 31 30 07",
     R"({"state": 1, "reward": [{"itemId": 2, "num": 3}], "nextStealTime": 2147483648,
         "runTime": 1690000000000, "buildingId": 7})"},
    {"protocol.FarmRandomStealDriveRes", "12 04 08 02 10 03", R"({"reward": {"itemId": 2, "num": 3}})"},
};

static const ProtocolCases mail{
    {"protocol.MailHandleReq", "0A 03 01 02 03 10 03", R"({"mailId": [1, 2, 3], "state": 3})"},
    {"protocol.MailHandleReq", "08 01 08 02 08 03 10 03", R"({"mailId": [1, 2, 3], "state": 3})", false},
    {"protocol.MailInfo", "1A 02 08 02 22 04 08 01 10 02 38 01 42 02 7B 7D",
     R"({"rewards": [{"itemId": 2}], "state": {"mailId": 1, "state": 2}, "annexType": 1, "annexInfo": "{}"})"},
    {"protocol.MailInfo", "22 02 08 01 22 02 10 02", R"({"state": {"mailId": 1, "state": 2}})", false},
};

static const ProtocolCases notices{
    {"protocol.NoticeHandleReq", "08 05 10 03", R"({"id": 5, "state": 3})"},
    {"protocol.NoticeInfo", "22 01 61 2A 02 08 01 2A 02 08 02 30 01 48 67",
     R"({"text": "a", "rewards": [{"itemId": 1}, {"itemId": 2}], "state": 1, "acitityId": 103})"},
    {"protocol.MarqueeInfo", "0A 01 61 10 FF FF FF FF FF FF FF FF FF 01", R"({"context": "a", "level": -1})"},
};

static const ProtocolCases tasks{
    {"protocol.TaskListReq", "08 10", R"({"moduleId": 16})"},
    {"protocol.TaskListRes", "08 0F 12 02 08 02 12 02 08 01 1A 00",
     R"({"moduleId": 15, "tasks": [{"taskId": 2}, {"taskId": 1}], "recommend": {}})"},
    {"protocol.TaskInfo", "08 01 10 03 1A 02 08 04 1A 02 08 05 22 04 08 06 10 07",
     R"({"taskId": 1, "state": 3, "counts": [{"countId": 4}, {"countId": 5}],
         "rewards": [{"itemId": 6, "num": 7}]})"},
    {"protocol.TaskGetRewardReq", "08 E9 07 10 01", R"({"taskId": 1001, "repayType": 1})"},
    {"protocol.TaskSingleRes", "12 06 10 02 1A 02 08 04 12 06 10 03 1A 02 08 05",
     R"({"tasks": {"state": 3, "counts": [{"countId": 4}, {"countId": 5}]}})", false},
};

static const ProtocolCases guide{
    {"protocol.FinishGuideReq", "10 01 18 01", R"({"guideId": 0, "step": 1, "flag": 1})"},
    {"protocol.GuideListRes", "0A 02 08 64 0A 05 08 A0 06 10 02",
     R"({"guides": [{"guideId": 100, "step": 0}, {"guideId": 800, "step": 2}]})"},
};
