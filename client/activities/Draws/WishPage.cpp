/*
 * Fills in what the pages of the wishing wheels share, reading it from the page's WishActivity.
 * The purse is set up once when the page is built, while the prizes and the list of winners are
 * shown again on a refresh. Texts that differ between wheels are looked up by keys ending in the
 * activity's id, so a new wheel needs its own entries.
 */
#include "Draws/WishPage.h"

#include "Draws/PrizeWheel.h"
#include "Item/Balance.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "shared/items/ItemIds.h"

namespace {

class RecordView : public NodeView {
public:
    explicit RecordView(std::string text) : m_text(std::move(text)) {
        fileName = "MenuScene/NodeUI/AnimalsTurnTableInfo";
    }
    void setModel(const WishRecord& record) {
        need<Label>("text").setRichText(
            Serialize::format(m_text, Label::escape(record.name), record.item, record.count));
    }

private:
    const std::string m_text;
};

}  // namespace

void WishPage::initNode() {
    ActivityPrizeDrawUI::initNode();
    if (const auto* model = activity<WishActivity>())
        need<Purse>("tickets").show({model->getTickets(ActPrizeDrawType::kOnce).ticket, 0});
}

// The new state already contains the result of the last draw, so the wheel and the list of winners are only updated
// after the wheel has stopped.
void WishPage::refreshFacts() {
    if (!isResting()) return;
    const auto& model = *activity<WishActivity>();
    need<PrizeWheel>("wheel").show(model.getPrizes());
    showRows<RecordView>(need("records"), model.getRewardStringList(), "Wish_record_" + std::to_string(model.getId()));
}

CostConfirmPanel::Args WishPage::getQuestion(bool isMulti) const {
    const auto& model = *activity<WishActivity>();
    const TicketCost cost = model.getTickets(typeOf(isMulti));
    const std::string id = std::to_string(model.getId());
    CostConfirmPanel::Args question = cost.question("Draw_buy_" + id);
    // The key joins the activity's id and the number of draws, so one draw and ten draws have
    // separate keys. With id 19 and draws 10 it is "Activity19shuaxin10".
    question.notips = "Activity" + id + "shuaxin" + std::to_string(cost.draws);
    return question;
}

std::string WishPage::buttonText(int draws, bool) const {
    return Serialize::format("Wish_draw_" + std::to_string(activity<WishActivity>()->getId()), draws);
}
std::string WishPage::againText(int draws) const { return Serialize::format("Draw_again", draws); }
int WishPage::getMoney() const { return ItemId::kDiamond; }
