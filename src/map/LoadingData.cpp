#include "map/LoadingData.h"

#include "core/CommonVariable.h"
#include "core/LoadExcelData.h"
#include "engine/hotfix.h"
#include "game/General.pb.h"
#include "game/Weather.pb.h"
#include "net/send.h"

Ref<LoadingData> LoadingData::instance;

MEMBERS(LoadingData, Component, weathId)

bool LoadingData::mayTakeIn(int town) {
  return Tarn::CommonVariable::initOver() && town == shownTown;
}

void LoadingData::SendReadyToAccessMessage(int loginType) {
  HOTFIX(loginType);
  if (!LoadExcelData::AddLockMessageDic(MSG::LoginWorldReq)) return;
  LoginWorldReq request;
  request.set_logintype(loginType);
  Net::send(MSG::LoginWorldReq, request);
  Net::send(MSG::WeatherReq, WeatherReq());
}
