#pragma once

#include "Net/Socket.h"
#include "WarMap/WarMap.h"

// Requests that the legion war and the rescue war share. Each of these wars has its own messages for them.

template <class Request>
void sendBianDui(int biandui, const std::vector<int64_t>& heroUids, const std::string& name) {
    Socket::instance().sendAndLock<Request>([&](auto& request) {
        request.set_index(biandui);
        request.mutable_card_list()->Assign(heroUids.begin(), heroUids.end());
        request.set_name(name);
    });
}

template <class Request>
void sendMarch(const MarchOrder& order) {
    Socket::instance().sendAndLock<Request>([&](auto& request) {
        request.set_index(order.biandui);
        request.set_res_type(static_cast<int>(order.transType));
        request.mutable_res_list()->Assign(order.resList.begin(), order.resList.end());
        request.set_from_city(order.fromCity);
        request.set_to_city(order.toCity);
    });
}
