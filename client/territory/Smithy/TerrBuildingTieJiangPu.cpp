/*
 * Keeps the client's picture of the smithy: the fusion and inscription jobs, the fortune, the
 * masters' remaining helps, elixir purchases and help requests. The request methods send messages,
 * and the handlers registered in the constructor store the answers and notify observers. Fortune
 * and helps go through setFortune() and setHelps(), which notify only on a change. When a job's
 * time is over, onQueueUpdateEnd() asks the server for the result, and collecting that result
 * frees the job.
 */
#include "Smithy/TerrBuildingTieJiangPu.h"

#include <algorithm>

#include "Buildings/TerrBuildManager.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Player/SecondsUntil.h"
#include "Serialize.h"
#include "Smithy/LordEquipMakePanel.h"
#include "Util/FindIn.h"
#include "proto/Fuwen.pb.h"
#include "proto/Hero.pb.h"

static const bool isKnown = TerrBuildManager::addClass<TerrBuildingTieJiangPu>("TieJiangPu");

TerrBuildingTieJiangPu::TerrBuildingTieJiangPu(const TerrBuildTypeConfig& config, const TerrBuildManager& manager)
    : TerrBuild(config, manager) {
    // The building observes its own jobs so that it learns in onQueueUpdateEnd() when their time
    // is over.
    m_fusion.addObserver(*this);
    m_inscription.addObserver(*this);
    listen(day_passed, [this] { onGetPloyInfoRequest(); });

    listen(&TerrBuildingTieJiangPu::onGetPloyInfoReply);
    listenReply<msg::msgs10424>([this](const auto& reply) {
        setFortune(reply.fortune_value());
        m_fusion.updateInfo(reply.mix_data());
    });
    listenReply(&TerrBuildingTieJiangPu::onPickupResultReply);
    listenReply<msg::msgs10430>([this](const auto& reply) {
        // The pickup reply is nested in this message and can carry a refusal of its own. It is
        // tested first because onPickupResultReply() shows a reward and clears the fusion
        // unconditionally.
        if (!isRefused(reply.receive_data())) onPickupResultReply(reply.receive_data());
    });
    listenReply(&TerrBuildingTieJiangPu::onPloyAccerlateReply);
    listenReply<msg::msgs10436>([this](const auto& reply) { setHelps(m_fusionHelps, reply.hire_npc_times()); });
    listenReply<msg::msgs10425>([this](const auto& reply) {
        // A reply without an end time leaves the worker as he was.
        if (reply.end_time() > 0) m_worker.hireUntil(reply.end_time());
    });

    listen<msg::msgs10452>([this](const auto& reply) {
        setHelps(m_inscriptionHelps, reply.hire_npc_times());
        m_inscription.updateInfo(reply.mix_data());
    });
    listenReply<msg::msgs10453>([this](const auto& reply) { updateInscription(reply.mix_data()); });
    listenReply<msg::msgs10454>([this](const auto& reply) { setHelps(m_inscriptionHelps, reply.hire_npc_times()); });
    // This handler looks at the error code itself, because one of the errors has to stay silent.
    listen(&TerrBuildingTieJiangPu::onPickUpResultReplyForEquip);
    listenReply<msg::msgs10456>([this](const auto& reply) { showInscription(reply.reward_id()); });
    listenReply(&TerrBuildingTieJiangPu::onCheckHireInfoReply);

    listenReply<msg::msgs10434>([this](const auto& reply) { setFortune(reply.fortune_value()); });
    // The reply carries the total number of purchases, so it replaces the stored count instead of
    // being added to it.
    listenReply<msg::msgs10435>([this](const auto& reply) { m_boughtElixirs[reply.type_id()] = reply.buy_times(); });
    listenReply<msg::msgs10427>([this](const auto&) {
        // The reply's content isn't used: the count and the time are advanced locally until the
        // next onGetPloyInfoReply() overwrites them with the server's values.
        ++m_sentHelps;
        m_lastHelpSent = serverTime();
        m_forge.notifyObservers(&TerrBlackSmithObserver::onBegAccerlate);
    });
    listen(&TerrBuildingTieJiangPu::onGetHelpInfoReply);
    listen<msg::msgs10428>([this](const auto&) {
        // The entry to remove is identified by m_helped, which was stored when the request was
        // sent. Both timestamp and role must match, so other requests by the same player or from
        // the same second stay in the list.
        std::erase_if(m_needed, [this](const msg::helpinfo& asker) {
            return asker.timestamp() == m_helped.timestamp() && asker.role_id() == m_helped.role_id();
        });
        m_forge.notifyObservers(&TerrBlackSmithObserver::onPolyHelpOne);
        notifyObservers(&TerrUpgradeObserver::onInfoChanged, *this);
    });
    listenReply<msg::msgs10433>([this](const auto&) {
        m_needed.clear();
        m_forge.notifyObservers(&TerrBlackSmithObserver::onPolyHelpAll);
        notifyObservers(&TerrUpgradeObserver::onInfoChanged, *this);
    });
}

TerrBuildingTieJiangPu& TerrBuildingTieJiangPu::get() {
    // The reference cast throws if the building has another class, and mustExist() covers a
    // missing building, so callers get a reference without checking.
    return dynamic_cast<TerrBuildingTieJiangPu&>(
        mustExist(TerrBuildManager::instance().getBuildByType(TerrBuildType::kTieJiangPu)));
}

// ---------------------------------------------------------------- fortune and help

void TerrBuildingTieJiangPu::setFortune(int fortune) {
    // The last LuckyConfig row sets the upper limit, which requires the table to be sorted and not
    // empty.
    fortune = std::clamp(fortune, 0, LuckyConfig::rows().back().max_num);
    const int old = getFortune();
    // The first value from the server isn't a change, so it causes no tip.
    const bool isNews = std::exchange(m_fortune, fortune).has_value();
    if (old == fortune) return;
    if (isNews)
        g_scene->showTips(
            Serialize::format(fortune > old ? "Smith_fortuneUp" : "Smith_fortuneDown", std::abs(fortune - old)));
    m_forge.notifyObservers(&TerrBlackSmithObserver::onPloyFortuneChange, old, fortune);
}

// Returns how often the elixir has been bought and the price of the next purchase, or a price of 0
// once the limit is reached.
TerrBuildingTieJiangPu::Elixir TerrBuildingTieJiangPu::getFortuneItemInfo(const LuckyItemConfig& elixir) const {
    const int bought = valueIn(m_boughtElixirs, elixir.item_id);
    if (bought >= elixir.buy_num) return {bought, 0};
    // The price belongs to the next purchase: after two purchases, row 3 applies. Beyond the end
    // of the table the last row stays in force. Elixir ids count from 1, hence the index id - 1.
    const auto row = DrugPriceConfig::find(bought + 1);
    return {bought, (row ? *row : DrugPriceConfig::rows().back()).price.at(elixir.id - 1)};
}

int64_t TerrBuildingTieJiangPu::getLeftSendCDTime() const { return secondsUntil(m_lastHelpSent + TerrSendHelpCDTime); }

void TerrBuildingTieJiangPu::setHelps(int& helps, int count) {
    // Both masters share this notification, so observers must read for themselves which number has
    // changed. An unchanged count causes none, which spares the pages a redraw.
    if (std::exchange(helps, count) == count) return;
    m_forge.notifyObservers(&TerrBlackSmithObserver::onHirePolymerization);
}

// ---------------------------------------------------------------- bubble on the map

std::shared_ptr<TerrBuildView> TerrBuildingTieJiangPu::createView() const {
    // Requests fresh data whenever a view is made, since the bubble depends on the state of the
    // jobs.
    onGetPloyInfoRequest();
    return TerrBuild::createView();
}

std::optional<TerrBuild::FuncItem> TerrBuildingTieJiangPu::getFuncQueueItem() const {
    const TerrBlackSmithJob *const jobs[] = {&m_fusion, &m_inscription}, *next = nullptr;
    for (const TerrBlackSmithJob* job : jobs) {
        // Chooses the job that ends first. An ended job has 0 seconds left and so wins over a
        // running one; on a tie the fusion stays, because it comes first in the array.
        if (!job->isFree() && (!next || job->getLeftTime() < next->getLeftTime())) next = job;
    }
    if (!next) return std::nullopt;
    FuncItem item{.queueId = next->getId(), .image = "MenuScene/ronghename.png", .endTime = next->getEndTime()};
    // The item is filled in only when the job has ended and its result is known. Between the end
    // of a fusion and the server's answer the bubble has no item.
    if (const RewardList made = next->getReslut(); next->isEnded() && !made.empty()) {
        item.itemId = made.front().id;
        item.count = made.front().count;
    }
    return item;
}

void TerrBuildingTieJiangPu::onFunctionEvent(int queueId) {
    const bool isFusion = queueId == m_fusion.getId();
    // The cast gives both branches the common base type; without it the conditional operator
    // couldn't combine two sibling classes.
    const TerrBlackSmithJob& job = isFusion ? static_cast<TerrBlackSmithJob&>(m_fusion) : m_inscription;
    // A running job opens its tab, for which the queue id doubles as the tab number. Otherwise the
    // result is requested directly, without a dialog.
    if (job.isRunning())
        g_scene->openDialog<LordEquipMakePanel>({.tab = queueId});
    else if (isFusion)
        onPickupResultRequest();
    else
        onPickUpResultRequestForEquip();
}

bool TerrBuildingTieJiangPu::hasEmptyFuncQueue() const {
    return GamePlayer::instance().getLevel() >= kSmithOpenLevel && (m_fusion.isFree() || m_inscription.isFree());
}

void TerrBuildingTieJiangPu::onHelpFuncionEvent() { g_scene->openDialog("Territory.TerrBlackSmithHelpPanel"); }

Dialog* TerrBuildingTieJiangPu::request(TerrBuildRequestMode mode) {
    // Upgrading is possible below the opening level; other requests are answered with a tip and no
    // dialog.
    if (mode == TerrBuildRequestMode::kUpgrade || GamePlayer::instance().getLevel() >= kSmithOpenLevel)
        return TerrBuild::request(mode);
    g_scene->showTips(Serialize::format("Smith_openLevel", kSmithOpenLevel));
    return nullptr;
}

// ---------------------------------------------------------------- jobs

void TerrBuildingTieJiangPu::onQueueInfoChanged(int) { notifyObservers(&TerrUpgradeObserver::onInfoChanged, *this); }

void TerrBuildingTieJiangPu::onQueueUpdateEnd(int queueId) {
    // The inscription is collected here only if updateInscription() has marked it as very short.
    // The pickup request goes out before the request for new information.
    if (queueId == m_inscription.getId()) collectInscription();
    onGetPloyInfoRequest();  // only the server knows the result
}

// Asks for both jobs and the help lists. The answers arrive as separate messages, so no handler
// may assume that the others have already run.
void TerrBuildingTieJiangPu::onGetPloyInfoRequest() const {
    Socket::instance().send(msg::msgc10429());
    Socket::instance().send(msg::msgc10452());
    onGetHelpInfoRequest();
}
void TerrBuildingTieJiangPu::onGetPloyInfoReply(const msg::msgs10429& reply) {
    // The end of the hire is taken over only if the reply speaks of the worker kept here.
    if (reply.hire_npc_id() == m_worker.getId()) m_worker.hireUntil(reply.hire_end_time());
    m_sentHelps = reply.send_help_times();
    m_lastHelpSent = reply.last_send_help_time();
    // The reply lists all purchases, so old counts are dropped first; otherwise elixirs absent
    // from it would keep yesterday's numbers after a day change.
    m_boughtElixirs.clear();
    for (const auto& elixir : reply.buy_fortune_data())
        m_boughtElixirs[static_cast<int>(elixir.type_id())] = static_cast<int>(elixir.buy_times());
    // The job is stored before setHelps() and setFortune(), whose observers redraw the page and
    // read the job while doing so.
    m_fusion.updateInfo(reply.mix_data());
    setHelps(m_fusionHelps, reply.hire_npc_times());
    setFortune(reply.fortune_value());
}

// --- fusions

void TerrBuildingTieJiangPu::onPolymerizeRequest(const std::vector<int64_t>& uids) {
    Socket::instance().sendAndLock<msg::msgc10424>(
        [&](auto& request) { request.mutable_need_item_list()->Add(uids.begin(), uids.end()); });
}

void TerrBuildingTieJiangPu::onPickupResultRequest() {
    Socket::instance().sendAndLock<msg::msgc10426>(
        [this](auto& request) { request.set_timestamp(m_fusion.getTimestamp()); });
}
void TerrBuildingTieJiangPu::onFinishPolyRequest() {
    Socket::instance().sendAndLock<msg::msgc10430>(
        [this](auto& request) { request.set_timestamp(m_fusion.getTimestamp()); });
}
void TerrBuildingTieJiangPu::onPickupResultReply(const msg::msgs10426& reply) {
    RewardList made{{reply.new_skill_id(), reply.reward_count()}};
    // A second item is optional and is added only with a positive count, so the reward shows one
    // or two entries.
    if (reply.item_num() > 0) made.emplace_back(reply.item_id(), reply.item_num());
    g_scene->showReward(made);
    // Frees the fusion at once instead of waiting for a new record from the server.
    m_fusion.removeAllObjects();
}

void TerrBuildingTieJiangPu::onPloyAccerlateRequest() {
    Socket::instance().sendAndLock<msg::msgc10431>([this](auto& request) {
        request.set_timestamp(m_fusion.getTimestamp());
        request.set_hire_npc_id(m_worker.getId());
    });
}
void TerrBuildingTieJiangPu::onPloyAccerlateReply(const msg::msgs10431& reply) {
    // The remaining time must be read before updateInfo() replaces the end time; observers need
    // the old value for their animation.
    const int64_t before = m_fusion.getLeftTime();
    m_fusion.updateInfo(reply.mix_data());
    m_forge.notifyObservers(&TerrBlackSmithObserver::onPloyAccerlate, m_fusion.getId(), before);
    setHelps(m_fusionHelps, reply.hire_npc_times());
}

void TerrBuildingTieJiangPu::onBuyHireTimesRequest(int offer) {
    Socket::instance().sendAndLock<msg::msgc10436>([=](auto& request) { request.set_type_id(offer); });
}
void TerrBuildingTieJiangPu::onHirePolymerizationRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc10425>([=](auto& request) { request.set_id(id); });
}

// --- inscriptions

void TerrBuildingTieJiangPu::onToMakeEquip(const std::vector<int64_t>& uids, int64_t drawing) {
    Socket::instance().sendAndLock<msg::msgc10453>([&](auto& request) {
        request.mutable_material_list()->Add(uids.begin(), uids.end());
        request.set_scroll_id(drawing);
    });
}

void TerrBuildingTieJiangPu::onPickUpResultRequestForEquip() { Socket::instance().sendAndLock(msg::msgc10455()); }
void TerrBuildingTieJiangPu::onPickUpResultReplyForEquip(const msg::msgs10455& reply) {
    constexpr int kNotReady = 1;  // the inscription isn't finished yet; this error isn't shown
    // The silent error is tested first, so isRefused() isn't called for it. In both cases the job
    // stays as it is and can be collected later.
    if (reply.err_code() != kNotReady && !isRefused(reply)) showInscription(reply.reward_id());
}
void TerrBuildingTieJiangPu::onQuickGetMWen() { Socket::instance().sendAndLock(msg::msgc10456()); }
void TerrBuildingTieJiangPu::showInscription(int itemId) {
    g_scene->showReward({{itemId, 1}});
    // Both ways of getting an inscription, normal pickup and immediate completion, end here and
    // free the job.
    m_inscription.removeAllObjects();
}

void TerrBuildingTieJiangPu::onCheckHireInfo() { Socket::instance().sendAndLock(msg::msgc10457()); }
void TerrBuildingTieJiangPu::onCheckHireInfoReply(const msg::msgs10457& reply) {
    // As with fusions, the old remaining time is saved before the record overwrites it.
    const int64_t before = m_inscription.getLeftTime();
    updateInscription(reply.mix_data());
    m_forge.notifyObservers(&TerrBlackSmithObserver::onPloyAccerlate, m_inscription.getId(), before);
    setHelps(m_inscriptionHelps, reply.hire_npc_times());
}

// Called when the work on an inscription has begun or a master has shortened it. If this work ends within two seconds,
// the client collects the inscription automatically.
void TerrBuildingTieJiangPu::updateInscription(const msg::alabaster_mix_msg& record) {
    constexpr int64_t kNothing = 2;
    // An end time one second ahead sets the flag, while one ten seconds ahead clears it. It is set
    // before updateInfo() so that it already fits the new record if the job ends at once.
    m_collectsInscription = secondsUntil(record.end_time()) <= kNothing;
    m_inscription.updateInfo(record);
    // Covers a job whose end has already passed when the record arrives; one that still has a
    // second or two is collected by onQueueUpdateEnd().
    if (m_inscription.isEnded()) collectInscription();
}
void TerrBuildingTieJiangPu::collectInscription() {
    // Taking the flag and clearing it in one step means that a job marked once is requested once,
    // even if both callers get here.
    if (std::exchange(m_collectsInscription, false)) Socket::instance().send(msg::msgc10455());
}

void TerrBuildingTieJiangPu::onBuyHireTimesRequestForEquip(int offer) {
    Socket::instance().sendAndLock<msg::msgc10454>([=](auto& request) { request.set_id(offer); });
}

// ---------------------------------------------------------------- requests for fortune and help

void TerrBuildingTieJiangPu::onUseFortuneItemRequest(int64_t uid, int count, int itemId) {
    Socket::instance().sendAndLock<msg::msgc10434>([=](auto& request) {
        request.set_id(uid);
        request.set_num(count);
        request.set_type_id(itemId);
    });
}
void TerrBuildingTieJiangPu::onBuyFortuneItemRequest(int itemId, int count) {
    Socket::instance().sendAndLock<msg::msgc10435>([=](auto& request) {
        request.set_type_id(itemId);
        request.set_buy_count(count);
    });
}

void TerrBuildingTieJiangPu::onBegAccerlateRequest(SmithHelp from) {
    Socket::instance().sendAndLock<msg::msgc10427>([=](auto& request) { request.set_type(static_cast<int>(from)); });
}

void TerrBuildingTieJiangPu::onGetHelpInfoRequest() const { Socket::instance().send(msg::msgc10432()); }
void TerrBuildingTieJiangPu::onGetHelpInfoReply(const msg::msgs10432& reply) {
    // Both lists are replaced as a whole, so references into the old ones must not be kept across
    // this reply.
    m_received.assign(reply.receive_help_list().begin(), reply.receive_help_list().end());
    m_needed.assign(reply.need_help_list().begin(), reply.need_help_list().end());
    // The latest requests for help come first.
    std::ranges::stable_sort(m_needed, std::greater(), &msg::helpinfo::timestamp);
    m_forge.notifyObservers(&TerrBlackSmithObserver::onGetBuildHelpInfo);
    notifyObservers(&TerrUpgradeObserver::onInfoChanged, *this);
}

void TerrBuildingTieJiangPu::onHelpForAccerlationRequest(const msg::helpinfo& asker) {
    // Remembers a copy, because the reply's handler uses it to find the entry to remove. It holds
    // one request, so a second call before the reply would replace the first.
    m_helped = asker;
    Socket::instance().sendAndLock<msg::msgc10428>([&](auto& request) {
        request.set_timestamp(asker.timestamp());
        request.set_type(static_cast<int>(asker.type()));
        request.set_roleid(asker.role_id());
    });
}
void TerrBuildingTieJiangPu::onPolyHelpAllRequest() { Socket::instance().sendAndLock(msg::msgc10433()); }
