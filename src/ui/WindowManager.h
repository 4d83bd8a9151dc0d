#pragma once

#include <vector>

// The numbers of the windows.
struct WindowType {
  enum : int {
    NONE = -1,
    Red = 0,
    Hero = 1,
    HeroEmploy = 2,
    Task = 3,
    AchievementTask = 4,
    Inventory = 5,
    Shop = 6,
    HeroShop = 7,
    Setting = 8,
    Factory = 9,
    Breed = 10,
    UnlockWindow = 11,
    HeadEdit = 12,
    BonusTip = 13,
    Express = 14,
    Train = 15,
    Port = 16,
    HeroWorkingSite = 17,
    Rank = 18,
    Help = 19,
    SkipUI = 20,
    SkipUIExpress = 20,
    MailBox = 21,
    NoticeBox = 22,
    ExchangeWnd = 23,
    ChargeWnd = 24,
    Welfare = 25,
    FriendWnd = 26,
    MiniGamesEntry = 27,
    steal = 28,
    Manure = 29,
    SnowseasonWnd = 31,
    RecommendTask = 32,
    Privilege = 33,
    ActiveTicket = 34,
    ItemMessage = 35,
    Market = 36,
    RedDotTips = 37,
    MasterStrokeManager = 38,
    BuildingFinish = 39,
    Share = 40,
    FishingWnd = 41,
    MiniGamesEntryNew = 42,
    MonthlyCardWnd = 43,
    GoodsNotEnoughPop = 44,
    bonusnode = 45,
    AnnualPassWnd = 46,
    MarketWnd = 47,
  };
};

// How each window is made and shown. A new window is a number above, a row in the table, a class that derives
// from BaseWindow, and its template. MainButtonUi::show(number) opens it, also from a template:
// click="MainButtonUi.show(25)".
struct WindowManager {
  enum Group { Windows = 4, FrontWindows = 5, Tips = 6, MarketScene = 8 };  // the main screen's containers
  enum Way : unsigned {
    plain = 0,
    effect = 1,    // it opens and closes with its effect player
    fromMain = 2,  // the main menu's buttons go away meanwhile
  };
  struct Row {
    int type;
    const char* prefab;  // below Prefab/UI/
    Group group;
    unsigned way;

    bool withEffect() const { return way & effect; }
    bool fromMainUI() const { return way & fromMain; }
  };
  static const std::vector<Row> Path;

  static const Row* row(int type);  // none for a number that no window has
};
