/*
 * Prepares the reward dialog of the base class for a preview and adds the texts for an empty list
 * and for help. The constructor turns the two flags into one state, in which `receive` wins over
 * `isGray`, and initNode() then adjusts the children that the base class has set up.
 */
#include "Rewards/FamilyRatingWeeklyRewardPanel.h"

#include "Serialize.h"
#include "UI/HelpTips.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(FamilyRatingWeeklyRewardPanel, "FamilyRating.FamilyRatingWeeklyRewardPanel");

// The base class is initialized before m_preview, so it has to copy from `args`; only the last
// initializer may move it.
FamilyRatingWeeklyRewardPanel::FamilyRatingWeeklyRewardPanel(Args args)
    : RewardShowPanel({
          .title = args.title.empty() ? Serialize::text("family_weekReward") : args.title,
          .state = args.receive  ? RewardState::kHasReward
                   : args.isGray ? RewardState::kNotFinish
                                 : RewardState::kCanReward,
          .rewards = args.rewards,
          .handler =
              [claim = args.btnCallBack] {
                  if (claim) claim();
              },
          .quality = args.quality,
          .csFileName = "MenuScene/NodeUI/FamilyWeeklyReward",
      }),
      m_preview(std::move(args)) {}

void FamilyRatingWeeklyRewardPanel::initNode() {
    RewardShowPanel::initNode();
    auto& claim = need<Button>("lingqu");
    claim.setVisible(!m_preview.receive && !m_preview.rewards.empty());
    claim.setEnabledLook(!m_preview.isGray);
    need<Label>("empty").setString(m_preview.rewards.empty() ? m_preview.emptyRewardStr : "");
    Node& help = need("help");
    help.setVisible(!m_preview.wenhaoStr.empty());
    HelpTips::explainOnTap(help, m_preview.wenhaoStr);
}
