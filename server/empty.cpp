// Features that the server doesn't have yet: their lists are empty.
#include "game.h"
#include "game/Exchange.pb.h"

using namespace protocol;

namespace {

template <class Request, class Answer>
bool answersEmpty() {
  return on<Request>([](Player&, const Request&, Reply& reply) { reply.send<Answer>(); });
}

const bool filed[] = {
    answersEmpty<TrainListReq, TrainListRes>(),
};

}  // namespace
