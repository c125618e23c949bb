#include "Offices/OfficialManager.h"
#include "RedDot/RedDotManager.h"

namespace {

const RedDot home({.node = "sceneUI.huodong.huanggong", .events = {official_change}, .check = [] {
                       return OfficialManager::instance().isHaveRedDot();
                   }});
const RedDot salary({.node = "OfficialPanel.item2", .events = {official_change}, .check = [] {
                         return OfficialManager::instance().isCanSalary();
                     }});
const RedDot worship({.node = "OfficialPanel.item3", .events = {official_change}, .check = [] {
                          return OfficialManager::instance().isCanWork();
                      }});
const RedDot prison({.node = "OfficialPanel.item6", .events = {official_change}, .check = [] {
                         return OfficialManager::instance().isHitWaiting();
                     }});

}  // namespace
