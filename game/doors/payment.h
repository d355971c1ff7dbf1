#pragma once
#include "engine/core/signal.h"
#include "game/records/reasons.h"

namespace shop {
using namespace engine;
using player_data::Reason;

ENUM(Currency, Cash = 0, Crystal, Soul, VideoPoint)  // cash is paid in the store, never here

// Takes a price from the current hero and then delivers; when he is short it only tells him so.
//     pay->Dispatch(Currency::Soul, price, {this, &Smithy::Enhance}, Reason::EnhanceEquipment);
// Crystal, soul and video tickets are paid inside the dispatch. Video points deliver later, when their video has ended.
class CheckAndConsumeResourcesToPurchaseSignal : public Signal<Currency, int, Callback<>, Reason> {};

}
