#include <algorithm>
#include <optional>

#include "Dialog.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Looks/PlayerPictures.h"
#include "Offices/Courtier.h"
#include "Offices/OfficeView.h"
#include "Offices/OfficialAwardItemView.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "UI/ViewUtil.h"
#include "Util/ServerDate.h"
#include "platform/Application.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

namespace {

constexpr int kGiftBox = 1011;  // row of ItemConfig, shown for records without an item

// A row for a gift that the emperor or a prince has given.
class OfficialGiftItemView : public NodeView {
public:
    explicit OfficialGiftItemView(bool isWide) {
        fileName = isWide ? "MenuScene/NodeUI/OfficialAwardInfoWide" : "MenuScene/NodeUI/OfficialAwardInfo";
    }
    void setModel(const msg::msgrewardrecord& record) {
        constexpr float kNarrow = 186, kGiver = 160, kReceiver = 146, kGiftName = 144;
        const auto office = GameOfficialPosition::getOfficialConfig(record.official_id());
        const int gift = record.gift_id() ? record.gift_id() : kGiftBox;
        need<Label>("date").setString(serverdate("%Y-%m-%d", record.time()));
        need<Label>("time").setString(serverdate("%H:%M:%S", record.time()));
        need<Label>("giver").setRichText("<New13>" + (office ? office->name : Serialize::text("Official_GiftItem_1")) +
                                         " <New9>" + Label::escape(record.emperor_name()));
        const std::string receiver =
            "<New13>" + Serialize::text("Official_GiftItem_2") + " <New7>" + Label::escape(record.role_name());
        Node* cell = find("gift");
        need<Label>("receiver").setRichText(cell ? receiver : receiver + " <New13>" + ItemUtil::getName(gift));
        ViewUtil::shrinkToWidth(need("giver"), cell ? kGiver : kNarrow);
        ViewUtil::shrinkToWidth(need("receiver"), cell ? kReceiver : kNarrow);
        if (!cell) return;
        creatItemNode(*cell, {gift, 0}).setCellSize(cell->getContentSize().width);
        showItemName(need<Label>("giftName"), gift);
        ViewUtil::shrinkToWidth(need("giftName"), kGiftName);
    }
};

}  // namespace

// The dialog in which the emperor confers an office (册封官职) or hands over the throne (禅让皇位), and in which he and
// the princes give gifts (赏赐群臣). It lists the members of the player's legion. The dialog for gifts also lists the
// gifts that were given. If neither the player nor a member of his legion is emperor or prince, it lists only these
// gifts.
class OfficialAwardPanel : public Dialog, public OfficialObserver {
public:
    struct Args {
        OfficialSearchType types = OfficialSearchType::kGift;  // kConfer: for an office or the throne
        int officialId = OfficialType::kEmperor;               // the office to confer
        FIELDS(types, officialId);
    };
    explicit OfficialAwardPanel(Args args) : m_args(args) {
        const OfficialManager& court = OfficialManager::instance();
        m_isAtCourt = court.myIsEmperor() || court.myIsQinWang() || !court.getAllPower(m_args.types).members.empty();
        fileName = !isGift()     ? "MenuScene/NodeUI/OfficialAward"
                   : m_isAtCourt ? "MenuScene/NodeUI/OfficialAwardGift"
                                 : "MenuScene/NodeUI/OfficialAwardRecords";
    }

protected:
    void initNode() override {
        observe(OfficialManager::instance());
        if (hasMembers()) {
            need("members.search").onTap([this] { search(); });
            need<TextInput>("members.input").setReturnHandler([this] { search(); });
        }
        refresh();
    }

private:
    using Row = OfficialAwardItemView::Model;

    bool isGift() const { return m_args.types == OfficialSearchType::kGift; }
    bool hasMembers() const { return !isGift() || m_isAtCourt; }
    void search() {
        OfficialManager::instance().onSearchRequest(m_args.types, need<TextInput>("members.input").getString());
    }

    void refresh() {
        if (m_found) {  // he may have got a gift since the search
            const auto& records = OfficialManager::instance().getRecordList();
            m_found->set_reward_times(std::ranges::find(records, m_found->role_id(), &msg::msgrewardrecord::role_id) !=
                                      records.end());
        }
        isGift() ? refreshGifts() : refreshOffice();
        if (hasMembers()) refreshMembers();
    }

    // The lord whom the player has found by name comes first.
    void refreshMembers() {
        std::vector<Row> rows;
        if (m_found) rows.push_back({*m_found, true});
        for (const msg::msgmember& member : OfficialManager::instance().getAllPower(m_args.types).members) {
            if (!m_found || member.role_id() != m_found->role_id()) rows.push_back({member, false});
        }
        std::ranges::stable_sort(
            rows, {}, [this](const Row& row) { return std::ranges::find(m_order, row.getId()) - m_order.begin(); });
        m_order.clear();
        for (const Row& row : rows) m_order.push_back(row.getId());
        need("members").setVisible(isGift() || OfficialManager::instance().myIsEmperor());
        showRows<OfficialAwardItemView>(
            need("members.list"), std::move(rows),
            OfficialAwardItemView::Info{.types = m_args.types,
                                        .officialId = m_args.officialId,
                                        .callFunc = isGift() ? std::function<void()>() : [this] { close(); },
                                        .btnCallBack = [this](const msg::msgmember& member) { give(member); }});
    }

    void refreshOffice() {
        const int office = m_args.officialId;
        const bool isThrone = office == OfficialType::kEmperor;
        const OfficialManager& court = OfficialManager::instance();
        const msg::msgmember* holder = court.getHolder(office);
        const auto row = GameOfficialPosition::getOfficialConfig(office);
        need<Label>("title").setString(Serialize::text(isThrone ? "Official_AwardPane_3" : "Official_AwardPane_1"));
        auto& figure = need<Sprite>("icon");
        setPlayerFeltNodeResource(figure, holder ? holder->icon() : 0,
                                  officialPicture(holder ? holder->name() : "", office, figure.getContentSize()));
        auto& name = need<Label>("name");
        name.setColorId(holder ? "A0" : "New11");
        name.setString(holder ? holder->name() : Serialize::text("Official_AwardPane_4_c"));
        const msg::msgmember* known = court.getPowerWithOfficialId(office);
        need<Label>("times").setRichText(Serialize::text(isThrone ? "Official_AwardPane_9" : "Official_AwardPane_5") +
                                         "<A2>" + std::to_string(known ? known->times() : 0) + "/" +
                                         std::to_string(row ? row->appointment_times : 0));
        showOffice(*this, office);
    }

    void refreshGifts() {
        const OfficialManager& court = OfficialManager::instance();
        std::vector<msg::msgrewardrecord> records = court.getRecordList();
        std::ranges::stable_sort(records, std::greater(), &msg::msgrewardrecord::time);
        showRows<OfficialGiftItemView>(need("records.list"), std::move(records), !m_isAtCourt);
        if (!m_isAtCourt) {
            const msg::msgemperor& emperor = court.getCountryInfor();
            auto& figure = need<Sprite>("emperor");
            figure.setTexture(officialPicture(emperor.name(), OfficialType::kEmperor, figure.getContentSize()));
            return;
        }
        const bool hasStock = !court.getGiftList().empty() && court.getGiftList().front().num() > 0;
        need("stock").setVisible(hasStock);
        need("nostock").setVisible(!hasStock);
        if (hasStock) {
            const msg::msgitemreward& gift = court.getGiftList().front();
            creatItemNode(need("stock.item"), {gift.id(), 0});
            showItemName(need<Label>("stock.name"), gift.id());
            constexpr float kStockName = 184;
            ViewUtil::shrinkToWidth(need("stock.name"), kStockName);
            need<Label>("stock.num")
                .setRichText(Serialize::text("Official_AwardPane_7") + "<A2>" + std::to_string(gift.num()));
            return;
        }
        // If no gifts are left, shows in grey which items the emperor and the prince of letters give as gifts.
        for (const auto& [slot, office] :
             {std::pair("nostock.item1", OfficialType::kEmperor), std::pair("nostock.item2", OfficialType::kWenWang)}) {
            const auto row = GameOfficialPosition::getOfficialConfig(office);
            need(slot).setVisible(row && !row->emperor_award.empty());
            if (need(slot).isVisible()) creatItemNode(need(slot), {row->emperor_award.front().first, 0});
        }
    }

    void give(const msg::msgmember& member) {
        OfficialManager& court = OfficialManager::instance();
        if (const char* why = court.getGiftRefusal()) return g_scene->showTipByKey(why);
        court.onGetGiftRequest(court.getGiftList().front().id(), member.role_id(), member.name());
    }

    void onSearchPlayer(const msg::msgmember* found, OfficialSearchType) override {
        if (!hasMembers()) return;
        m_found = found ? std::optional(*found) : std::nullopt;
        m_order.clear();
        refreshMembers();
        if (found) need<ScrollView>("members.list").scrollToTop();
    }
    void onGetGift() override {
        m_order.clear();
        // A second click must not give a gift to the next lord, who has moved up.
        Application::instance().input().clicks().renewButtons();
        refresh();
    }
    void onGetOfficialInfo() override { refresh(); }

    const Args m_args;
    bool m_isAtCourt = false;  // the player or a member of his legion is emperor or prince
    std::optional<msg::msgmember> m_found;
    // The ids of the lords in the order of their rows. Only the player's own gifts and searches change it: while others
    // give gifts, he may be about to click on a row.
    std::vector<int64_t> m_order;
};

REGISTER_DIALOG(OfficialAwardPanel, "Official.OfficialAwardPanel");
