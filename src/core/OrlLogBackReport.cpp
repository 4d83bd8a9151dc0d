#include "core/OrlLogBackReport.h"

#include "core/OrlDebug.h"
#include "engine/hotfix.h"

void OrlLogBackReport::SendEvent(const std::string& eventId, const std::string& eventName, int type,
                                 const nlohmann::json& param) {
  HOTFIX(eventId, eventName, type, param);
  OrlDebug::Log(str("not reported yet: ", eventId, " ", eventName));
}
