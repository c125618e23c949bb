/*
 * Joins the tables of looks with what the player owns. looksOf() picks the table for a kind,
 * addRows() turns its rows into LordLook values with price, end time and wear state, and the list
 * is then sorted for display. Each LordLook keeps a pointer to its table row, so the row must
 * outlive it. Ownership, worn looks and requests all go through GamePlayer.
 */
#include "Looks/LordLook.h"

#include <algorithm>
#include <tuple>

#include "Player/SecondsUntil.h"
#include "Serialize.h"
#include "Util/TimeText.h"
#include "shared/lord/PlayerAttr.h"

namespace {

// The tables differ in their fields. The `requires` tests drop the parts for `valid` and `price`
// at compile time where a row type lacks them.
template <class Row>
void addRows(std::vector<LordLook>& looks, PlayerEffectType kind) {
    const auto& owned = GamePlayer::instance().getPlayerEffectListWithType(kind);
    for (const Row& row : Row::rows()) {
        if constexpr (requires { row.valid; }) {
            if (row.valid == 0) continue;
        }
        // This reference holds only until the next emplace_back(), which can move the elements.
        LordLook& look = looks.emplace_back(LordLook{.kind = kind, .id = row.id, .row = &row});
        if constexpr (requires { row.price; }) {
            look.price = row.price;
            look.lasts = row.text2;
        }
        if (const auto his = owned.find(row.id); his != owned.end()) look.endTime = his->second;
        if (look.isOver()) look.endTime.reset();
        // Comes last, so that the default skin counts as owned forever even if the player's list
        // lacks it or its entry has expired.
        if (isSkin(kind) && row.id == kDefaultSkin) look.endTime = GamePlayer::kPermanent;
        look.isWorn = row.id == wornLook(kind);
    }
}

}  // namespace

int wornLook(PlayerEffectType kind) {
    return static_cast<int>(
        GamePlayer::instance().getPlayerAttrWithType(attrOfLook(kind), isSkin(kind) ? kDefaultSkin : 0));
}

std::vector<LordLook> looksOf(PlayerEffectType kind) {
    std::vector<LordLook> looks;
    switch (kind) {
        case PlayerEffectType::icon: addRows<ImageConfig>(looks, kind); break;
        case PlayerEffectType::title: addRows<TitleConfig>(looks, kind); break;
        case PlayerEffectType::effect: addRows<ImageEffectConfig>(looks, kind); break;
        case PlayerEffectType::cityicon: addRows<CityAppearanceConfig>(looks, kind); break;
        case PlayerEffectType::mounticon: addRows<MarchAppearanceConfig>(looks, kind); break;
    }
    std::ranges::stable_sort(looks, {}, [](const LordLook& look) {
        // False sorts before true, hence the negations, and the negated quality puts 5 before 3.
        // The stable sort keeps the table's order among equals.
        return std::tuple(!look.isWorn, !look.endTime.has_value(), -look.row->quality);
    });
    return looks;
}

// kPermanent is a mark and not a time, so it is excluded before the seconds are computed.
bool LordLook::isOver() const { return endTime && *endTime != GamePlayer::kPermanent && secondsUntil(*endTime) == 0; }

std::string LordLook::getTimeText() const {
    if (!endTime) return "";
    if (*endTime == GamePlayer::kPermanent) return Serialize::text("Look_forEver");
    const DayTime left = getFormatDtime(secondsUntil(*endTime));
    // Shows the largest unit that isn't zero and the one below it: 1 day, 5 hours and 20 minutes
    // gives only days and hours. With no time left the text is empty.
    if (left.days > 0) return Serialize::format("Look_days", left.days, left.hours);
    if (left.hours > 0) return Serialize::format("Look_hours", left.hours, left.minutes);
    if (left.minutes > 0) return Serialize::format("Look_minutes", left.minutes, left.seconds);
    return left.seconds > 0 ? Serialize::format("Look_seconds", left.seconds) : "";
}

void LordLook::wear() const { GamePlayer::instance().onRefreshGamePlayerEffectRequest(kind, id); }
