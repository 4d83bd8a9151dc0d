#include "shop/offers.h"

#include "core/DataDicConventer.h"
#include "engine/log.h"
#include "game/Pay.pb.h"

Row<ChargeJsonData> readOffer(const protocol::PayOrderModelDTO& offer) {
  try {
    return DataDicConventer::convertData<ChargeJsonData>(offer.data());
  } catch (const std::exception& problem) {
    Log::error("an offer can't be read: ", problem.what(), ", in ", offer.data());
    return nullptr;
  }
}
