/*
 * Takes one rewarded video from the request to its reward, with everything about it in static
 * fields. The server's approval shows the video, onAdCallback marks the reward as earned and
 * claims it, the answer to the claim runs the stored callback, and the counts that follow close
 * the round. The state thus goes from None to Earned to Claimed and back to None. initListener has
 * to run first, since the server's answers arrive through onDataRes.
 */
#include "startup/AdManager.h"

#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "game/Vedio.pb.h"
#include "market/MarketSceneUI.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/news.h"
#include "net/send.h"
#include "startup/channel.h"
#include "startup/serviceReply.h"
#include "toast/ToastManager.h"

MEMBERS(AdManager, void, adNum, initListener, clearListener,
        (requestRewardAD, void(int, int64_t, std::vector<int>, std::function<void(int64_t)>),
         void(int64_t, std::vector<int>)),
        ShowReward, onAdCallback, requestRewardADEnd, requestRewardADNum, updateAdNum, onDataRes, currentHash,
        currentModuleId, adCompleteCallback)

namespace {

constexpr MSG::Id heard[] = {MSG::RewardAdStartRes, MSG::RewardAdEndRes, MSG::RewardAdNumRes};

void name(AdId& id, int module) {
  id.set_moduleid(module);
  id.set_groupid(module);
}

}  // namespace

void AdManager::initListener() {
  HOTFIX();
  // Removes the handler before adding it, so that repeated calls don't stack it up. The claim goes
  // out last, when its answer can be heard.
  clearListener();
  Tarn::MsgManager::listen(heard, &onDataRes);
  sendAgain();
}

void AdManager::clearListener() {
  HOTFIX();
  adNum.clear();
  Tarn::MsgManager::unlisten(heard, &onDataRes);
}

void AdManager::requestRewardAD(int moduleId, int64_t hashcode, std::vector<int> options,
                                std::function<void(int64_t)> callback) {
  HOTFIX(moduleId, hashcode, options, callback);
  // What the last one has earned comes first.
  if (asked.waits()) return ToastManager::tip(Tip::requesting);
  if (!Net::mayBegin()) return;
  // Overwritten only after both checks: while a request is pending, its answer still needs the old
  // hash and callback.
  reward = Reward::None;
  watcher = Tarn::UserData::userId;
  currentHash = hashcode;
  adCompleteCallback = std::move(callback);
  currentModuleId = moduleId;
  requestRewardAD(hashcode, std::move(options));
}

// Sends the request alone; module, watcher and callback stay those of the last full call.
void AdManager::requestRewardAD(int64_t hashcode, std::vector<int> options) {
  HOTFIX(hashcode, options);
  RewardAdStartReq request;
  request.set_checkcode(hashcode);
  name(*request.mutable_adid(), currentModuleId);
  for (const int option : options) request.add_optionid(option);
  asked.send(request, {MSG::RewardAdStartRes});
}

void AdManager::ShowReward() {
  HOTFIX();
  callChannel("showNGAD");
  OrlDebug::Log("========> show reward:");
}

// Only a video that was watched to its end has earned its reward.
void AdManager::onAdCallback(std::string resp) {
  HOTFIX(resp);
  try {
    if (ServiceReply(resp).number("state") != 0) return;
    reward = Reward::Earned;
    sendAgain();
  } catch (const ServiceReply::Unreadable& problem) {
    OrlDebug::LogWarning(str("the video's result: ", problem.what()));
  }
}

void AdManager::requestRewardADEnd(int64_t hashcode) {
  HOTFIX(hashcode);
  RewardAdEndReq request;
  request.set_checkcode(hashcode);
  name(*request.mutable_adid(), currentModuleId);
  asked.send(request, {MSG::RewardAdEndRes});
}

void AdManager::sendAgain() {
  // The watcher is compared because another player may have logged in since; the reward isn't
  // claimed for that one.
  if (reward == Reward::None || watcher != Tarn::UserData::userId) return;
  // Claimed goes back to Earned, so counts that arrive before the new answer don't close the
  // round.
  reward = Reward::Earned;
  requestRewardADEnd(currentHash);
}

void AdManager::requestRewardADNum() {
  HOTFIX();
  RewardAdNumReq request;
  name(*request.add_adid(), currentModuleId);
  Net::send(request);
}

void AdManager::updateAdNum(const RewardAdNumRes& res) {
  HOTFIX(res);
  adNum.clear();
  // Ids and counts are parallel lists; with three ids and two counts, two entries are taken.
  // Modules the reply leaves out vanish from adNum.
  const int told = std::min(res.adid_size(), res.num_size());
  for (int i = 0; i < told; ++i) adNum[res.adid(i).moduleid()] = res.num(i);
  if (told && res.adid(0).moduleid() == AdModule::MarketJarEndScoreUp && MarketSceneUI::instance)
    MarketSceneUI::instance->UpdateGetVideoButton(res.num(0));
}

void AdManager::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  switch (msg) {
    case MSG::RewardAdStartRes:
      asked.answered();  // the video may tell of its end at once
      ShowReward();
      break;
    case MSG::RewardAdEndRes: {
      const auto reply = messageEvent.as<RewardAdEndRes>();
      reward = Reward::Claimed;
      // Runs a copy, because the callback may ask for another video and thereby replace
      // adCompleteCallback while it is still running.
      if (const auto complete = adCompleteCallback) guarded([&] { complete(reply->checkcode()); });
      requestRewardADNum();
      break;
    }
    case MSG::RewardAdNumRes:
      // Only counts that come after the claim's answer end the round; in state Earned they leave
      // the claim open for sendAgain.
      if (reward == Reward::Claimed) reward = Reward::None;
      updateAdNum(*messageEvent.as<RewardAdNumRes>());
      break;
  }
}
