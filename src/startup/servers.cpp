/*
 * Sets the static addresses and identifiers for updates, log, login, shop and payment. Each
 * address comes from servers.json, or is the one given for all, and passes through checked before
 * its path is appended. If something throws midway, the values set before it remain.
 */
#include "startup/servers.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "core/CommonVariable.h"
#include "core/OrlLogBackReport.h"
#include "engine/assets.h"
#include "startup/AAConfig.h"
#include "startup/UpdateCheck.h"

using Tarn::CommonVariable;

std::string Servers::checked(const std::string& address) {
  if (address.find("://") == address.npos) return "https://" + address;
  constexpr std::string_view plain = "http://";
  if (!address.starts_with(plain)) return address;
  const std::string host =
      address.substr(plain.size(), address.find_first_of(":/", plain.size()) - plain.size());
  const bool own = host == "127.0.0.1" || host == "localhost";
  // What stands before an @ is a user name, so a text that begins with localhost could still lead
  // to another host.
  if (own && address.find('@') == address.npos) return address;
  throw std::invalid_argument(address + " must begin with https://");
}

void Servers::use(const std::string& one) {
  // Needed even when one address is given, since the identifiers below come from it.
  const auto packaged = Assets::load<nlohmann::json>("servers.json");
  if (!packaged) throw std::runtime_error("the package names no servers");
  auto of = [&](const char* service) {
    return checked(one.empty() ? packaged->at(service).get<std::string>() : one);
  };
  AAConfig::setServers(of("update"), of("content"));
  UpdateCheck::tolvanUrl = of("download") + "/download";
  OrlLogBackReport::setServer(of("log"));
  CommonVariable::sdkHttpBase = of("account") + "/orlith/account";
  CommonVariable::gameHttpBase = of("route") + "/velmora/route";
  CommonVariable::shopHttpBase = of("shop") + "/orlith/game/shop/facade/productlist";
  CommonVariable::payBackUrl = of("shop") + "/orlith/game/pay/tolvan/pay";

  CommonVariable::wxAppId = packaged->at("wxAppId");
  CommonVariable::shop_miniId = packaged->at("shop_miniId");
  CommonVariable::umengAppKey = packaged->at("umengAppKey");
  CommonVariable::CSPhoneNum = packaged->at("CSPhoneNum");
  CommonVariable::QQGroupNum = packaged->at("QQGroupNum");
}
