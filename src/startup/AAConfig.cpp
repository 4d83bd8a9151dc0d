/*
 * Builds the update addresses from two server roots and puts result codes into words.
 */
#include "startup/AAConfig.h"

void AAConfig::setServers(const std::string& versionService, const std::string& assetServer) {
  // The roots come without a slash at the end, since each path brings its own.
  updateRouteServer = versionService + "/orlith/game/update/appVersion/version";
  baseUpdateServer = versionService + "/down/pack/";
  updateServer = assetServer + "/ServerData/";
}

std::string AAConfig::CODE(CODETYPE code) {
  switch (code) {
    case CODETYPE::SUCCESS:
      return "操作成功";
    case CODETYPE::CONNECT_ERROR:
      return "网络连接失败";
    case CODETYPE::CONNECT_INTERRUPTED:
      return "下载中断";
    // Takes UNKNOWN and any number without a case.
    default:
      return "未知错误";
  }
}
