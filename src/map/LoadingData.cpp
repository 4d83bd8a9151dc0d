#include "map/LoadingData.h"

#include "core/CommonVariable.h"
#include "core/LoadExcelData.h"
#include "core/UserData.h"
#include "engine/hotfix.h"
#include "game/General.pb.h"
#include "game/Weather.pb.h"
#include "net/send.h"
#include "protocol/game/Player.pb.h"

Ref<LoadingData> LoadingData::instance;

MEMBERS(LoadingData, Component, weathId)

int LoadingData::shownTown() {
  const auto& visited = Tarn::UserData::TargetFriend;
  return Tarn::UserData::IsVisitor && visited ? visited->playerid() : Tarn::UserData::UserId();
}

bool LoadingData::mayTakeIn(int town) {
  return Tarn::CommonVariable::initOver() && town == shownTown();
}

void LoadingData::SendReadyToAccessMessage(int loginType) {
  HOTFIX(loginType);
  if (!LoadExcelData::AddLockMessageDic(MSG::LoginWorldReq)) return;
  LoginWorldReq request;
  request.set_logintype(loginType);
  Net::send(MSG::LoginWorldReq, request);
  Net::send(MSG::WeatherReq, WeatherReq());
}
