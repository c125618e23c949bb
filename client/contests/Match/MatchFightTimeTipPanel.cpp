#include "Match/MatchFightTimeTipPanel.h"

#include <nlohmann/json.hpp>

#include "Util/TimeText.h"
#include "World/WorldMapManager.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(MatchFightTimeTipPanel, "Match.MatchFightTimeTipPanel");

void from_json(const nlohmann::json& json, MatchFightTimeTipPanel::Args& args) { args.time = json.value("time", 0); }

MatchFightTimeTipPanel::MatchFightTimeTipPanel(Args args) : m_time(args.time) {
    fileName = "MenuScene/NodeUI/timecue";
    maskOpacity = 0;
    addCloseCallback([this, callback = std::move(args.callback)](Dialog&) {
        if (need<CheckBox>("check").isSelected()) WorldMapManager::instance().saveShowNextFightTimeTipRecord(false);
        if (callback) callback();
    });
}

void MatchFightTimeTipPanel::initNode() { need<Label>("time").setString(formatDate("H:M:S", m_time)); }
