#include "ui/WindowManager.h"

#include <algorithm>

using Type = WindowType;

const std::vector<WindowManager::Row> WindowManager::Path{
    {Type::Red, "Red/Red", FrontWindows, effect | fromMain},
    {Type::Hero, "Hero/Hero", Windows, effect | fromMain},
    {Type::HeroEmploy, "Hero/HeroEmploy", Windows, effect | fromMain},
    {Type::Task, "Task/DailyTask", Windows, effect | fromMain},
    {Type::AchievementTask, "Task/Task", Windows, effect | fromMain},
    {Type::Inventory, "Inventory/Inventory", Windows, effect | fromMain},
    {Type::Shop, "Shop/Shop", Windows, effect | fromMain},
    {Type::HeroShop, "Shop/HeroShop", Windows, effect | fromMain},
    {Type::Setting, "Setting/Setting", Windows, effect | fromMain},
    {Type::Factory, "Factory/FactoryPlus", Windows, effect | fromMain},
    {Type::Breed, "Factory/BreedPlus", Windows, effect | fromMain},
    {Type::UnlockWindow, "BuildingUI/UnlockWindow", FrontWindows, effect | fromMain},
    {Type::HeadEdit, "Setting/HeadEdit", FrontWindows, effect},
    {Type::BonusTip, "Inventory/BonusTip", Tips, fromMain},
    {Type::Express, "Express/Express", Windows, effect | fromMain},
    {Type::Train, "Train/Train", Windows, effect | fromMain},
    {Type::Port, "Port/Port", Windows, effect | fromMain},
    {Type::HeroWorkingSite, "HeroWorking/HeroWorkingSite", FrontWindows, effect},
    {Type::Rank, "Rank/Rank", FrontWindows, effect},
    {Type::Help, "Toast/helptip", Tips, effect},
    {Type::SkipUI, "Factory/SkipUI", Windows, effect},
    {Type::MailBox, "Mail/MailBox", Windows, effect | fromMain},
    {Type::NoticeBox, "Mail/EventNotice", Windows, effect | fromMain},
    {Type::ExchangeWnd, "Exchange/Exchange", Windows, effect | fromMain},
    {Type::ChargeWnd, "Charge/Charge", Windows, effect | fromMain},
    {Type::Welfare, "Welfare/WelfareGroup", Windows, effect | fromMain},
    {Type::FriendWnd, "Buddy/Friend", Windows, effect | fromMain},
    {Type::MiniGamesEntry, "minigames/MiniGameEntry", FrontWindows, effect | fromMain},
    {Type::steal, "Crop/Steal/steal", FrontWindows, effect | fromMain},
    {Type::Manure, "Crop/manure/PlantInstitute", FrontWindows, effect | fromMain},
    {Type::SnowseasonWnd, "Activity/SnowSeason/SnowSeasonManager", Windows, effect | fromMain},
    {Type::RecommendTask, "RecommendTask/RecommendTask", Windows, effect},
    {Type::Privilege, "Privilege/Privilege", Windows, effect | fromMain},
    {Type::ActiveTicket, "Activity/Tickets/ActiveTicket", Windows, fromMain},
    {Type::ItemMessage, "Factory/ItemMessage", Tips, effect},
    {Type::Market, "Market/Ver2/MarketScene", MarketScene, effect | fromMain},
    {Type::RedDotTips, "RedDotTips/RedDotTips", Windows, effect | fromMain},
    {Type::MasterStrokeManager, "MasterStroke/MasterStroke", Windows, effect | fromMain},
    {Type::BuildingFinish, "BuildingUI/BuildinFinish", Windows, effect | fromMain},
    {Type::Share, "Share/Share", Windows, effect | fromMain},
    {Type::FishingWnd, "Fishing/FishingWindow", Windows, effect | fromMain},
    {Type::MiniGamesEntryNew, "minigames/MiniGameEntryNew", FrontWindows, effect | fromMain},
    {Type::MonthlyCardWnd, "Activity/MonthlyCard/MonthlyCard", Windows, effect | fromMain},
    {Type::GoodsNotEnoughPop, "Toast/GoodsNotEnoughPop", Tips, effect},
    {Type::bonusnode, "Toast/bonusnode", Tips, plain},
    {Type::AnnualPassWnd, "Activity/AnnualPass/AnnualPass", Windows, effect | fromMain},
    {Type::MarketWnd, "Market/Ver2/MarketWnd", Windows, effect},
};

const WindowManager::Row* WindowManager::row(int type) {
  const auto found = std::ranges::find(Path, type, &Row::type);
  return found == Path.end() ? nullptr : &*found;
}
