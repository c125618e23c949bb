#include "Net/Protocal.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <algorithm>
#include <iterator>
#include <string>

namespace {
// Each module contains the numbers from its first one up to the beginning of the next module.
constexpr struct {
    int begin;
    std::string_view module;
} kModules[] = {
    {10000, "Login_pb"},
    {10100, "Scene_pb"},
    {10200, "Player_pb"},
    {10300, "Fight_pb"},
    {10400, "Hero_pb"},
    {10439, "Fabao_pb"},
    {10442, "hero2_pb"},
    {10446, "Fuwen_pb"},
    {10461, "runestone_pb"},
    {10500, "Quest_pb"},
    {10600, "Bag_pb"},
    {10700, "Copy_pb"},
    {10800, "Chat_pb"},
    {10900, "Friend_pb"},
    {11000, "Mail_pb"},
    {11100, "Map_pb"},
    {11133, "Map1_pb"},
    {11200, "Match_pb"},
    {11300, "Shop_pb"},
    {11400, "Guide_pb"},
    {11500, "Building_pb"},
    {11600, "Rank_pb"},
    {11700, "Vip_pb"},
    {11800, "Recruit_pb"},
    {11900, "Achievement_pb"},
    {12000, "Activity_pb"},
    {12030, "Activity1_pb"},
    {12064, "Activity2_pb"},
    {12100, "Group_pb"},
    {12134, "Group1_pb"},
    {12200, "Competitive_pb"},
    {12300, "Awake_pb"},
    {12400, "wroldboss_pb"},
    {12500, "DailyCopy_pb"},
    {12600, "Challenge_pb"},
    {12700, "Kingly_pb"},
    {12800, "Wash_pb"},
    {12900, "SingleDailyCopy_pb"},
    {13000, "LegionMap_pb"},
    {13060, "LegionMap1_pb"},
    {13100, "Fatalism_pb"},
    {13200, "SuperCompete_pb"},
    {13300, "OfficialPosition_pb"},
    {13400, ""},
    {13500, "KingWarSignUp_pb"},
    {13600, "CampsHalo_pb"},
    {13700, "TeamFight_pb"},
    {13800, "Towermaster_pb"},
    {13900, "Tower_pb"},
    {14000, "RescueMap_pb"},
    {14100, "Nobilitytitle_pb"},
    {14200, "Refinemen_pb"},
    {14300, "Monster_pb"},
    {14400, "Armytactical_pb"},
    {14500, "BetsHonor_pb"},
    {14600, "CrossServerBattle_pb"},
    {14700, "Drum_pb"},
    {14800, "Tactics_pb"},
    {14900, "expedition_pb"},
    {15000, ""},
};
}  // namespace

std::string_view Protocal::getModuleName(int command) {
    const auto* after = std::ranges::upper_bound(kModules, command, {}, [](const auto& entry) { return entry.begin; });
    return after == std::begin(kModules) ? "" : std::prev(after)->module;
}

namespace {
std::unique_ptr<google::protobuf::Message> newMessage(const char* prefix, int command) {
    using namespace google::protobuf;
    const Descriptor* type = DescriptorPool::generated_pool()->FindMessageTypeByName(prefix + std::to_string(command));
    if (!type) return nullptr;
    return std::unique_ptr<Message>(MessageFactory::generated_factory()->GetPrototype(type)->New());
}
}  // namespace

std::unique_ptr<google::protobuf::Message> Protocal::newServerMessage(int command) {
    return newMessage("msg.msgs", command);
}
std::unique_ptr<google::protobuf::Message> Protocal::newClientMessage(int command) {
    return newMessage("msg.msgc", command);
}
