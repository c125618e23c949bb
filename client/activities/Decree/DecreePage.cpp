/*
 * Fills the header shared by the decree pages: entering the page asks for fresh pass data, and a
 * refresh redraws level, points and bar.
 */
#include "Decree/DecreePage.h"

#include "Serialize.h"
#include "UI/HelpTips.h"
#include "platform/Widgets.h"

void DecreePage::initNode() {
    HelpTips::explainOnTap(need("head.help"), Serialize::text("Decree_help"));
    need("head.info").onTap([] { g_scene->openDialog("NewActivity.ActivityDecreeTaskLvPanel"); });
}

void DecreePage::onEnter() {
    ActivityPage::onEnter();
    if (pass()) pass()->updateInfo();
}

void DecreePage::show(const ActivitykDecreeTask& pass) {
    const int points = pass.getDecreeNum(), next = pass.getLostNum();
    need<Label>("head.level").setString(std::to_string(pass.getDecreeStage()));
    need<Label>("head.points").setRichText(Serialize::format("Decree_points", points, next));
    // With 150 of 200 points the bar stands at 75 percent; max() prevents a division by zero.
    need<ProgressBar>("head.bar")
        .setPercent(100.f * static_cast<float>(points) / static_cast<float>(std::max(next, 1)));
}
