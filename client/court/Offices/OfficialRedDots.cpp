/*
 * Declares four red dots, one on a node of sceneUI and three on items of OfficialPanel. Each asks
 * OfficialManager for its state and names official_change as its event, so changes of that state
 * need this event.
 */
#include "Offices/OfficialManager.h"
#include "RedDot/RedDotManager.h"

namespace {

const RedDot homeDot({
    .node = "sceneUI.huodong.huanggong",
    .events = {official_change},
    .check = [] { return OfficialManager::instance().isHaveRedDot(); },
});
const RedDot salaryDot({
    .node = "OfficialPanel.item2",
    .events = {official_change},
    .check = [] { return OfficialManager::instance().isCanSalary(); },
});
const RedDot worshipDot({
    .node = "OfficialPanel.item3",
    .events = {official_change},
    .check = [] { return OfficialManager::instance().isCanWork(); },
});
const RedDot prisonDot({
    .node = "OfficialPanel.item6",
    .events = {official_change},
    .check = [] { return OfficialManager::instance().isHitWaiting(); },
});

}  // namespace
