// The makers' shop: what it sells for money and for the points that the market earns. The products stand in
// mall.json.
#include <algorithm>
#include <nlohmann/json.hpp>

#include "accounts.h"
#include "engine/files.h"
#include "engine/log.h"
#include "game/ActivityMsg.pb.h"
#include "game/Market.pb.h"
#include "game/RealShop.pb.h"
#include "items.h"
#include "lasting.h"
#include "market.h"
#include "nodes.h"
#include "orders.h"
#include "tables.h"
#include "tasks.h"

using namespace protocol;
using nlohmann::json;

namespace {

constexpr int points = 10001;                 // an item
constexpr int newcomers = 61, exchange = 62;  // activities; the first is also a list of tasks
enum Category { ForMoney = 31, ForPoints = 32, ForNewcomers = 33 };

// Purchases stand in the order they were made, repeats included. showOrders reads the newest from
// the end, and refusal looks here for what may be had once.
struct Customer {
  std::vector<std::string> bought;  // products
};
LASTS(Customer, bought)
struct Order {
  int player;
  // A reference into the list that products() keeps, so an order must be made from a row of that
  // list and never from a copy.
  const json& product;
  json answer = nullptr;  // once it has been placed
};
// Sales are counted for all players together.
struct Stock {
  std::map<std::string, int> sold;  // by product
  std::map<std::string, Order> orders;
};
// Orders aren't named, so they are gone after a restart and their numbers count as expired. What
// was sold stays.
LASTS(Stock, sold)

const json& products() {
  // The file is read at the first call and kept until the program ends, which keeps pointers and
  // references to its rows valid.
  static const json rows = Tables::file("server/mall.json");
  return rows;
}
const json* productWith(const std::string& id) {
  for (const json& row : products())
    if (row["id"] == id) return &row;
  return nullptr;
}
// This falls below zero when the file's stock is set lower than what was sold: 5 in stock and 7
// sold give -2. describe shows that as 0, and the other callers ask for less than 1.
int left(Server& server, const json& product) {
  return product["stock"].get<int>() - server.of<Stock>().sold[product["id"]];
}

// --- What the exchange shows ---

const bool offered = showsOn("231030", newcomers,
                             [](Player& player, ActivityNodeFunctionInfo& out, Reply& reply) {
                               out.mutable_shop()->add_shopcategoryids(ForNewcomers);
                               // The tasks are listed beside the products because refusal wants
                               // them all done before a newcomer's product is sold.
                               listTasks(player, newcomers, *out.mutable_tasklist(), reply);
                             }) &&
                     showsOn("duihuan", exchange, [](Player&, ActivityNodeFunctionInfo& out, Reply&) {
                       for (const int category : {ForPoints, ForMoney})
                         out.mutable_shop()->add_shopcategoryids(category);
                     });

// Prices stay text, as they stand in the file. Without a usual price, highPrice repeats the price
// and linePrice is "0".
json describe(Server& server, const json& product) {
  const std::string id = product["id"], price = product["price"];
  json record{{"productId", id},
              {"pointProductId", id},
              {"productNo", id},
              {"productName", product["name"]},
              {"productPrice", price},
              {"highPrice", product.value("usual", price)},
              {"linePrice", product.value("usual", "0")},
              {"productStock", std::max(0, left(server, product))},
              {"appId", "velmora"},
              {"imagePath", server.address() + "/mall/picture?product=" + id}};
  if (product.contains("points")) record["pointSku"] = {{{"pointNum", product["points"]}, {"pointMoney", 0}}};
  return record;
}

const bool lists = Server::web("/orlith/game/shop/facade/productlist",
                               [](Server& server, const WebRequest& request) -> WebAnswer {
                                 const json body = json::parse(request.body, nullptr, false);
                                 // A body that can't be parsed comes back as a discarded value,
                                 // which is no object, so it ends here as well.
                                 if (!body.is_object() || !body.contains("categoryIds")) return {"{}", 400};
                                 json records = json::array();
                                 // Records follow the order of the categories asked for, then that
                                 // of the file. The comparison is between JSON values, so 31
                                 // matches and "31" doesn't.
                                 for (const json& category : body["categoryIds"])
                                   for (const json& product : products())
                                     if (product["category"] == category)
                                       records.push_back(describe(server, product));
                                 return {json{{"tag", 0}, {"image_url", ""}, {"records", records}}.dump()};
                               });

const bool pictures = Server::web("/mall/picture", [](Server&, const WebRequest& request) -> WebAnswer {
  const auto id = request.query.find("product");
  const json* product = id == request.query.end() ? nullptr : productWith(id->second);
  // The path is built from the picture's name in the product's row, not from the request. A
  // missing parameter, an unknown product and an unreadable picture all end in 404.
  const auto bytes =
      product ? readFile("server/mall/" + (*product)["picture"].get<std::string>() + ".png") : std::nullopt;
  if (!bytes) return {"", 404};
  return {.body = *bytes, .type = "image/png"};
});

// What the game itself gives for jade.
const bool rewards = on<RealShopReq>([](Player&, const RealShopReq& request, Reply& reply) {
  auto& answer = reply.send<RealShopRes>();
  answer.set_startpoint(request.startpoint());
  answer.set_neednum(request.neednum());
  const json& rows = Tables::rows("t_goods_exchange");
  // From 20 with 10 wanted, a table of 25 rows gives rows 20 to 24. A negative start begins at row
  // 0, but the end is still counted from the start asked for. The sum is made in 64 bits so that
  // it can't overflow.
  for (int64_t i = std::max(0, request.startpoint());
       i < std::min<int64_t>(int64_t(rows.size()), int64_t(request.startpoint()) + request.neednum()); ++i) {
    const json& row = rows[size_t(i)];
    RealGoodsInfo& goods = *answer.add_goods();
    goods.set_goodsid(row["id"]);
    goods.set_goodstype(row["F_type"]);
    goods.set_goodsname(row["F_title"]);
    goods.set_goodsicon(row["F_goods_icon"]);
    goods.set_gooddphoto(row["F_goods_photo"]);
    // Both numbers come from the same column, so the goods appear with their full stock each time.
    goods.set_goodsnummax(row["F_goods_num"]);
    goods.set_goodsnumnow(row["F_goods_num"]);
    listItems(costOf(row["F_purchase"]), *goods.mutable_goodscost());
  }
});

// --- The shop's own pages, in WeChat ---

std::string parameter(const std::string& page, const std::string& name) {
  // The name is searched as plain text with its case, so productId isn't found inside
  // pointProductId. In "order?number=abc" the name stands at 6 and the value begins at 13. For the
  // last parameter no & is found, the length becomes huge, and substr stops at the end of the
  // text.
  const size_t at = page.find(name + "=");
  return at == page.npos ? "" : page.substr(at + name.size() + 1, page.find('&', at) - at - name.size() - 1);
}

// A product that has points is priced in them, even though it has a price in money too.
std::string priceOf(const json& product) {
  return product.contains("points") ? str(product["points"].get<int>(), "云积分")
                                    : "￥" + product["price"].get<std::string>();
}

// Each look at a product in stock makes a new order with its own number. Nothing is reserved or
// paid by that, so buy checks everything again.
json showProduct(Server& server, Player& player, const json& product) {
  const std::string name = product["name"], order = Accounts::newToken();
  const int stock = left(server, product);
  if (stock < 1) return {{"text", name + "\n已售罄"}};
  server.of<Stock>().orders.insert({order, {player.id, product}});
  return {{"text", str(name, "\n", priceOf(product), "，库存", stock)},
          {"choices",
           {{{"text", product.contains("points") ? "兑换" : "购买"}, {"page", "order?number=" + order}}}}};
}

// Why the player can't have it; empty when he can.
std::string refusal(Server& server, Player& player, const json& product) {
  const Customer& known = player.of<Customer>();
  const std::string id = product["id"];
  if (left(server, product) < 1) return "来晚了一步，已经售罄。";
  if (product["category"] == ForNewcomers && !allDone(player, newcomers)) return "请先在游戏里完成新人任务。";
  // Only products marked once are limited; others may be bought again and again.
  if (product.value("once", false) && std::ranges::count(known.bought, id)) return "每位镇长只能领取一次。";
  // A product without points asks for 0 here, so this line doesn't hold up what is sold for money.
  if (player.of<Bag>().count(points) < product.value("points", 0)) return "云积分不足。";
  return "";
}

json buy(Server& server, Player& player, const json& product) {
  // All reasons to refuse are asked before anything changes, so a refused purchase leaves stock,
  // purchases and points alone.
  if (const std::string why = refusal(server, player, product); !why.empty()) return {{"text", why}};
  player.of<Customer>().bought.push_back(product["id"]);
  ++server.of<Stock>().sold[product["id"]];
  // Without points the purchase is only recorded; no payment is taken here.
  if (const int price = product.value("points", 0)) {
    // The purchase comes by a web request, which has no reply in the game. This one gathers the
    // news, and the loop below pushes it to the player there.
    Reply news(server);
    charge(player, {{points, price}}, news);
    describePoints(player, news.push<MallScoreBaseShowRes>(), server.millis());
    for (const auto& message : news.pushes) server.game().push(player, *message);
  }
  return {{"text", "下单成功！“" + product["name"].get<std::string>() + "”将尽快寄出。"}};
}

// An order counts once. Who places it again, as the answer was lost, hears the same.
json placeOrder(Server& server, Player& player, const std::string& number) {
  auto& orders = server.of<Stock>().orders;
  const auto order = orders.find(number);
  // Somebody else's order number is answered just like an unknown one.
  if (order == orders.end() || order->second.player != player.id) return {{"text", "订单已失效。"}};
  json& answer = order->second.answer;
  // A refusal is kept as the answer too. Who lacked points and has earned them since must open the
  // product again to get a new order.
  if (answer.is_null()) answer = buy(server, player, order->second.product);
  return answer;
}

json showOrders(const std::vector<std::string>& bought) {
  std::string text = bought.empty() ? "还没有订单。" : str("共", bought.size(), "个订单");
  // Shows the last three, newest first: of 5 purchases the indexes 4, 3 and 2. Adding 3 to i,
  // instead of taking it from the unsigned size, keeps this right for fewer than three.
  for (size_t i = bought.size(); i > 0 && i + 3 > bought.size(); --i) {
    const json* product = productWith(bought[i - 1]);  // none once it isn't sold any more
    text += "\n" + (product ? (*product)["name"].get<std::string>() : "已下架的商品") + "　待收货";
  }
  return {{"text", text}};
}

// The body is the page's path with its parameters, and the token in the header says who is
// looking. Placing an order and listing orders are told apart by how the path begins; otherwise a
// product is looked for, and a greeting is the answer when there is none.
const bool browses = Server::web("/mall/page", [](Server& server, const WebRequest& request) -> WebAnswer {
  const auto token = request.headers.find("authorization");
  const Account* account =
      token == request.headers.end() ? nullptr : server.of<Accounts>().with(&Account::token, token->second);
  if (!account) return {"{}", 401};
  Player& player = server.player(account->id);
  const std::string& page = request.body;
  if (page.starts_with("order?")) return {placeOrder(server, player, parameter(page, "number")).dump()};
  if (page.starts_with("pages/order/")) return {showOrders(player.of<Customer>().bought).dump()};
  // The id for points goes first when both are given.
  const std::string forPoints = parameter(page, "pointProductId"), id = parameter(page, "productId");
  if (const json* product = productWith(forPoints.empty() ? id : forPoints))
    return {showProduct(server, player, *product).dump()};
  return {json{{"text", "这里是栖禾云商。"}}.dump()};
});

}  // namespace
