/*
 * Compares opening a bag of 1000 items with opening one of 50, so the ratio shows how much the
 * cost grows with the number of items. Each round sends the items as serialized bytes through the
 * socket's handler, so parsing them is measured too.
 */
#include "Bag/DepotMainUI.h"
#include "Bench.h"
#include "Net/Socket.h"
#include "platform/Application.h"
#include "proto/Bag.pb.h"

namespace {

// Opens a bag with this many items, waits until its first page is complete, and closes the bag.
void openBag(int kinds) {
    msg::msgs10600 push;
    for (int i = 1; i <= kinds; ++i) {
        msg::msgbagitem& item = *push.add_bag_item_list();
        item.set_id(i);
        item.set_type_id(i % 2 ? 1001 : 1002);
        item.set_num(i);
    }
    Socket::instance().handleCmd(10600, push.SerializeAsString());
    auto& bag = g_scene->openDialog<DepotMainUI>();
    for (int frame = 0; frame < 40; ++frame) Application::instance().frame(1 / 60.f);
    bag.close();
    for (int frame = 0; frame < 20; ++frame) Application::instance().frame(1 / 60.f);
}

}  // namespace

BENCH(openingTheBag) {
    // openBag() opens its dialog on g_scene, so there must be a scene before the first round.
    if (!g_scene) switchScene("GameScene");
    Application::instance().frame(0);
    return {.name = "opening a bag of 1000 items, against 50",
            .limit = 1.3,
            .ours = [] { openBag(1000); },
            .bare = [] { openBag(50); }};
}
