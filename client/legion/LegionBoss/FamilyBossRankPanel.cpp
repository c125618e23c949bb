#include "Elements/Rows.h"
#include "LegionBoss/FamilyBossManager.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Standings/WarStandingsPanel.h"
#include "UI/ShowRows.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "proto/Group.pb.h"

namespace {

using Type = FamilyBossRankType;

int64_t ownId(Type type) {
    return type == Type::kMember ? GamePlayer::instance().getPlayerID() : FamilyManager::instance().getMyFamilyId();
}

// A row of the ranking: a member with his damage, or a legion with the time that it needed.
class FamilyBossRankItemView : public NodeView {
public:
    explicit FamilyBossRankItemView(const Type& type) : m_type(type) { fileName = "MenuScene/NodeUI/FamilyRanking"; }
    void setModel(const msg::msgbossrank& row, int rank) {
        show(row, rank, false);
        if (m_type == Type::kMember) return showLordOnTap(need("bg"), row.id());
        need("bg").removeTouch();  // rows are reused, and this one may have shown a member
    }
    // Shows the place of the player or of his legion below the list. Rank 0: not in the ranking.
    void showOwn(const msg::msgbossrank& row, int rank) { show(row, rank, true); }

private:
    void show(const msg::msgbossrank& row, int rank, bool isOwn) {
        const bool isMember = m_type == Type::kMember;
        need<RankRow>("bg").setPlace(rank, isOwn);
        need<Label>("name").setString(row.name());
        need<Label>("name").setColorId(isOwn || row.id() == ownId(m_type) ? "G2" : "A0");
        need("damage").setVisible(isMember);
        need("time").setVisible(!isMember && row.seconds() > 0);
        need("uncleared").setVisible(!isMember && row.seconds() <= 0);
        need<Label>("damage").setString(std::to_string(row.damage()));
        need<Label>("time").setString(formatTime("H:M:S", row.seconds()));
    }

    const Type& m_type;
};

// The rankings for a chapter of the legion boss: legions by time, and members of the player's legion by damage.
class FamilyBossRankPanel : public Dialog, public FamilyBossObserver {
public:
    struct Args {
        int chapterId = 1;
        FIELDS(chapterId);
    };
    explicit FamilyBossRankPanel(Args args) : m_chapterId(args.chapterId) {
        fileName = "MenuScene/NodeUI/FamilyRankingList";
    }
    void onGetBossRankList(const msg::msgs12116& reply) override {
        if (reply.chapter_id() != m_chapterId) return;
        const auto type = static_cast<Type>(reply.type());
        m_lists[type] = {reply.rank_list().begin(), reply.rank_list().end()};
        if (type == m_type) refresh();
    }
    // Called after each fight, which changes the rankings. The other ranking is requested when the player selects it.
    void onRefreshBossChapter(int chapterId) override {
        if (chapterId != m_chapterId) return;
        std::erase_if(m_lists, [this](const auto& list) { return list.first != m_type; });
        FamilyBossManager::instance().onGetFamilyBossRankRequest(m_type, m_chapterId);
    }

protected:
    void initNode() override {
        observe(FamilyBossManager::instance());
        m_own = create<FamilyBossRankItemView>(m_type);
        need("own").addChild(m_own);
        m_own->setName("");
        m_own->setPlacement({});
        for (const auto& [name, type] : {std::pair("tep1", Type::kFamily), std::pair("tep2", Type::kMember)}) {
            addTabButton(name, need(name), [this, type] {
                need<ScrollView>("tray.list").scrollToTop();
                choose(type);
                return true;
            });
        }
        selectTabButton("tep1");
    }

private:
    // Shows the ranking that is already loaded. If it is empty and the chapter has begun today, requests the ranking,
    // because there may be entries now.
    void choose(Type type) {
        m_type = type;
        const FamilyBossChapter* chapter = FamilyBossManager::instance().getChapter(m_chapterId);
        const BossTimeState time = chapter ? chapter->getTimeState() : BossTimeState::kNoHave;
        const bool isToCome = time == BossTimeState::kNoOpen || time == BossTimeState::kNoHave;
        const bool isMember = type == Type::kMember;
        need("tray.head.time").setVisible(!isMember);
        need("tray.head.damage").setVisible(isMember);
        need<Label>("none.text").setString(Serialize::text("FamilyBoss_noRanks"));
        need<Label>("none.note")
            .setString(Serialize::text(isToCome   ? "FamilyBoss_ranksToCome"
                                       : isMember ? "FamilyBoss_noMembers"
                                                  : "FamilyBoss_noLegions"));
        refresh();
        if (!isToCome && m_lists[type].empty())
            FamilyBossManager::instance().onGetFamilyBossRankRequest(type, m_chapterId);
    }

    void refresh() {
        const auto& rows = m_lists[m_type];
        showRows<FamilyBossRankItemView>(need("tray.list"), rows, std::cref(m_type));
        need("tray.head").setVisible(!rows.empty());
        m_own->setVisible(!rows.empty());
        const auto found = std::ranges::find(rows, ownId(m_type), &msg::msgbossrank::id);
        if (found != rows.end()) return m_own->showOwn(*found, static_cast<int>(found - rows.begin()) + 1);
        msg::msgbossrank nowhere;
        nowhere.set_name(m_type == Type::kMember ? GamePlayer::instance().getRoleName()
                                                 : FamilyManager::instance().getMyFamilyName());
        m_own->showOwn(nowhere, 0);
    }

    const int m_chapterId;
    Type m_type = Type::kFamily;
    std::map<Type, std::vector<msg::msgbossrank>> m_lists;
    std::shared_ptr<FamilyBossRankItemView> m_own;
};
REGISTER_DIALOG(FamilyBossRankPanel, "Family.FamilyBossRankPanel");

}  // namespace
