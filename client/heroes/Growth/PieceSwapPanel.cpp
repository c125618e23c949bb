/*
 * Runs the counter of an exchange dialog, keeping the wanted count between zero and what the bag
 * can pay for. A derived class calls start() once it knows its rate; that connects the buttons,
 * draws the first state and begins to observe the bag. Changes of the count and of the bag then
 * both go through refresh(), and the confirm button passes the count to exchange() of the derived
 * class.
 */
#include "Growth/PieceSwapPanel.h"

#include <algorithm>

#include "Item/ItemNode.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

PieceSwapPanel::PieceSwapPanel(std::string texts) : m_texts(std::move(texts)) {
    fileName = "GameScene/NodeUI/HeroExchange";
}

void PieceSwapPanel::tell(const char* what) const { g_scene->showTipByKey(m_texts + what); }

void PieceSwapPanel::start(const Rate& rate) {
    // The rate must be stored before refresh() and observe(), because both lead to max(), which
    // would divide by the default price of 0.
    m_rate = rate;
    need("reduce").onTap([this] {
        m_count = std::max<int64_t>(0, m_count - 1);
        refresh();
    });
    need("increase").onTap([this] { add(1); });
    need("jia10").onTap([this] { add(10); });
    need("Max").onTap([this] { add(max()); });
    refresh();
    observe(DepotManager::instance());
}

// The division drops the remainder: 23 items at a price of 5 allow 4.
int64_t PieceSwapPanel::max() const { return DepotManager::instance().getItemCount(m_rate.from) / m_rate.price; }

void PieceSwapPanel::add(int64_t count) {
    if (max() <= 0) return tell("_noneLeft");
    if (m_count >= max()) return tell("_isMost");
    // A step beyond the limit ends on it: from 0, adding 10 with a limit of 4 gives 4.
    m_count = std::min(m_count + count, max());
    refresh();
}

void PieceSwapPanel::refresh() {
    // The bag may have shrunk since the count was chosen: at a price of 5, a count of 4 falls to 2
    // when 12 items are left.
    m_count = std::min(m_count, std::max<int64_t>(0, max()));
    auto& paid = need<ItemNode>("wannengbg.icon");
    paid.initItem(m_rate.from);
    paid.setCustomCount(std::to_string(m_count * m_rate.price) + "/" +
                        std::to_string(DepotManager::instance().getItemCount(m_rate.from)));
    auto& gained = need<ItemNode>("wujiangbg.icon");
    gained.initItem(m_rate.to);
    gained.setCustomCount(std::to_string(m_count));
    need<Label>("changecount").setString(std::to_string(m_count));
    const auto getRefusal = [this] {
        // The lack of items is tested first, because the count is then zero too and the player
        // would be told to choose.
        const char* lack = max() <= 0 ? "_tooFew" : m_count <= 0 || m_count > max() ? "_choose" : nullptr;
        return lack ? Serialize::text(m_texts + lack) : "";
    };
    onTapIf(need<Button>("exchange"), getRefusal, [this] { exchange(m_count); });
}
