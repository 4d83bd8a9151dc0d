// The panel of the market's windows that tells what the chosen good is worth, and its curve.
#include "market/MarketWnd.h"

#include <algorithm>
#include <cmath>

#include "core/AssetsManager.h"
#include "core/ids.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/lineRenderer.h"
#include "engine/text.h"
#include "game/Market.pb.h"
#include "market/MarketGood.h"
#include "market/MarketScene.h"
#include "market/amounts.h"
#include "net/messageValue.h"
#include "ui/itemCell.h"

namespace {

// From -1, the lowest price, over 0, the usual one, to 1.
float heightOf(double price, const MarketItemPanelRes& res) {
  const auto base = float(res.pricebase()), most = float(res.pricemax()), least = float(res.pricemin());
  const float now = std::clamp(float(price), std::min(least, most), most);
  const float range = now >= base ? most - base : base - least;
  return range > 0 ? (now - base) / range : 0;
}

std::string change(double now, double base) {
  const float ratio = base > 0 ? float(now) / float(base) : 1;
  return str(int(std::floor(ratio * 100)) - 100, "%");
}

}  // namespace

// Until it comes, the numbers would be those of another good.
void MarketWnd::awaitPanel() {
  if (currentItemId == currentGood->GetItemID()) return;
  for (const auto& text : {standPriceText, nowPriceText, rackText, totalText}) text->setText("");
  ChangeNode->setActive(false);
  drawCurve({}, 0, 0);
  showActions(nullptr);
}

void MarketWnd::UpdateCurveNode(Shared<const MarketItemPanelRes> res) {
  HOTFIX(this, res);
  if (!currentGood || currentGood->GetItemID() != res->itemid()) return;  // the player has gone on
  const double base = res->pricebase(), now = res->pricenow();
  const auto currency = ItemJsonData::getItemData(res->pricecurrency());
  for (const auto& icon : {standPriceIcon, nowPriceIcon, totalIcon})
    icon->sprite = AssetsManager::LoadItemIcon(res->pricecurrency());
  currencyType = currency ? currency->F_type : 0;
  scoreNode->setActive(currencyType != ItemType::money);

  standPriceText->setText(plainNumber(base));
  nowPriceText->setText(plainNumber(now));
  ChangeNode->setActive(base != now);
  changeTxt->setText(change(now, base));
  changeUp->sprite = fluctuationSpr.at(now >= base ? 0 : 1);

  currentItemId = res->itemid();
  currentChgItemId = res->containeritemid();
  rackNum = res->nummax();
  numNow = res->numnow();
  rackText->setText(str(numNow, "/", rackNum));
  totalText->setText(plainNumber(now * numNow));

  const double most = base > 0 ? res->pricemax() / base : 1, least = base > 0 ? res->pricemin() / base : 1;
  maxFold->setText(plainNumber(most) + "x");
  bigFold->setText(plainNumber(most * 0.5 + 0.5) + "x");
  smallFold->setText(plainNumber(least * 0.5 + 0.5) + "x");
  minFold->setText(plainNumber(least) + "x");
  UpdateCurve(res);
  // Another one may have made way.
  for (MarketGood* good : goodsContent->inChildren<MarketGood>()) good->UpDateGoodNum();
  updatebuttonNode();
}

void MarketWnd::UpdateCurve(Shared<const MarketItemPanelRes> res) {
  HOTFIX(this, res);
  const int points = res->itemmoney_size();
  drawCurve(*res, points, float(spacingx) / float(std::max(points, 1)));
}

// The latest so many prices.
void MarketWnd::drawCurve(const MarketItemPanelRes& res, int points, float step) {
  line->points.clear();
  for (const Ref<SceneObject>& marks : {LinePointParent, marketTimeParent})
    if (marks)
      for (const Ref<SceneObject>& mark : marks->children()) mark->setActive(false);
  for (int i = 0; i < points; ++i) {
    const double price = res.itemmoney(res.itemmoney_size() - points + i).price();
    line->points.push_back(
        {defaultPosition.x + step * float(i), defaultPosition.y + heightOf(price, res) * float(halfHight)});
  }
}

void MarketWnd::markPoint(int index, Vec2 at, int hour) {
  constexpr float below = -112;
  const auto mark = [index](const Ref<SceneObject>& parent, const Ref<SceneObject>& like, Vec2 place) {
    if (!parent || !like) return Ref<SceneObject>();
    SceneObject& made = cellAt(*parent, index, *like);
    made.setActive(true);
    made.setPosition({place.x, place.y, 0});
    return Ref<SceneObject>(made);
  };
  mark(LinePointParent, linePoint, at);
  if (const Ref<SceneObject> time = mark(marketTimeParent, marketTimeCell, {at.x, below}))
    time->child(0).get<Text>()->setText(str(hour, "h"));
}

// A curve to look at without a server.
void MarketWnd::UpdateCurvetest() {
  HOTFIX(this);
  constexpr std::pair<int, float> values[] = {{2, 50}, {4, 63}, {6, 54}, {8, 42}, {10, 37}, {12, 54}};
  drawCurve({}, 0, 0);
  for (const auto& [hour, value] : values) {
    const auto i = int(line->points.size());
    line->points.push_back(
        {defaultPosition.x + float(spacingx * i), defaultPosition.y + (value - 50) / 50 * float(halfHight)});
    markPoint(i, line->points.back(), hour);
  }
}

// --- What can be done with it ---

void MarketWnd::showActions(SceneObject* shown) {
  for (const auto& node : {hasNode, aboveNode, nullNode}) node->setActive(&*node == shown);
}

void MarketWnd::updatebuttonNode() {
  HOTFIX(this);
  const auto* counter = MarketScene::Furnitures().get(currentFurnitureId);
  if (!counter || !currentGood) return showActions(nullptr);
  const bool lies = currentChgItemId == currentGood->GetItemID() && numNow >= 1;
  showActions(lies ? &*hasNode : currentGood->GetItemNum() >= 1 ? &*aboveNode : &*nullNode);
}
