/*
 * Sends the requests about the legion's sciences. The general one goes out only for a player with
 * a legion; research and raising name one science by its id and use sendAndLock.
 */
#include "FamilyRating/FamilyRatingManager.h"
#include "Net/Socket.h"
#include "proto/Group1.pb.h"

void FamilyRatingManager::listenToScience() {}
void FamilyRatingManager::updateAllHeroScienceAttr() {}

void FamilyRatingManager::onScienceRequest() {
    if (FamilyManager::instance().hasFamily()) Socket::instance().send(msg::msgc12154());
}
void FamilyRatingManager::onScienceResearchRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc12155>([&](auto& request) { request.set_id(id); });
}
void FamilyRatingManager::onScienceUpRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc12156>([&](auto& request) { request.set_id(id); });
}
