/*
 * Draws the looks of a lord into a node that the caller supplies. showLookSmall() and showLook()
 * empty this node and then pick a helper by the kind of look, while the helpers only add children,
 * so several of them can share one node. Small pictures take their measures from the width of the
 * node; the large preview uses mostly fixed sizes around the middle of the stage. getCityPicture()
 * adds nothing: it describes a town, and addCitySkin() or another caller places it.
 */
#include "Looks/LookPictures.h"

#include <algorithm>
#include <vector>

#include "Looks/PlayerPictures.h"
#include "Pictures/ThemePeople.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Skeleton.h"
#include "platform/Sprite.h"
#include "platform/ThemePictures.h"
#include "platform/Utf8.h"
#include "shared/lord/AppearanceTables.h"
#include "shared/lord/PlayerAttr.h"

namespace {

constexpr float kFigure = 200;  // height of the drawn lords
constexpr int kSparrowTower = 2, kGoldenSkin = 3, kHighestTown = 5;

Art& put(Node& place, Vec at, Art::Picture picture) {
    Art& art = place.add(std::make_shared<Art>(std::move(picture)));
    art.setPosition(at);
    return art;
}

// Builds the name of a set of tones: quality 4 gives "quality4".
std::string qualityTones(int quality) { return "quality" + std::to_string(quality); }

// Shows the head and shoulders of a lord.
void addPlayerHead(Node& place, int portraitId) {
    // The name can stay empty, since only the face of the person is used here.
    const Theme::Face face = getPlayerPerson(portraitId, "").face;
    const float side = place.getContentSize().width, scale = side / face.side;
    // The lambda captures by value, so it doesn't depend on the local variables of this call.
    const auto draw = [=](Canvas& canvas) {
        // The anchor of the figure lies face.height * scale below the centre, which brings the
        // face to the middle. With a side of 152 and a face of side 76 and height 175, the scale
        // is 2 and the anchor is at 76 + 350 = 426, far below the picture.
        Art::paint(canvas, {face.art, "", scale}, side / 2, side / 2 + face.height * scale);
    };
    // The side is part of the key because the same face in another size is another picture.
    const auto head = picture(keyOf("head", face.art, side), {side, side}, 0, draw);
    head->name = face.art;
    // The drawn head is the substitute if there is no picture for the portrait's file.
    place.add(std::make_shared<Sprite>(pictureOf(getPlayerIcon(portraitId), head))).setPlacement({});
}

// Adds a title on its board, or nothing if there is no title.
void addPlayerTitle(Node& place, Vec middle, int titleId, float scale) {
    const auto row = TitleConfig::find(titleId);
    if (!row) return;
    constexpr float kStep = 27, kSize = 23;
    put(place, middle, {.name = "title-board", .tones = qualityTones(row->quality), .scale = scale, .file = row->head});
    // Counts characters, not bytes: each character gets its own label, and one character can take
    // several bytes.
    const int count = Utf8::count(row->name);
    size_t begin = 0;
    for (int i = 0; i < count; ++i) {
        // `begin` and `end` are byte positions around one whole character, so substr() can't cut
        // it apart.
        const size_t end = Utf8::next(row->name, begin);
        Node& letter = place.add(std::make_shared<Label>(
            row->name.substr(begin, end - begin),
            Label::Style{.font = Font::K, .size = kSize * scale, .color = "paleGold", .outline = 1.6f * scale}));
        letter.setAnchorPoint({0.5f, 0.5f});
        // Centres the row of letters on `middle`. Four letters get the offsets -1.5, -0.5, 0.5 and
        // 1.5 steps; at scale 1.62 a step is 43.74, so the first letter is 65.61 to the left.
        letter.setPosition(middle.x + (static_cast<float>(i) - static_cast<float>(count - 1) / 2) * kStep * scale,
                           middle.y);
        begin = end;
    }
}

// Adds a title as a seal, for small places.
void addPlayerTitleSeal(Node& place, int titleId) {
    const auto row = TitleConfig::find(titleId);
    if (!row) {
        // An id without a title still shows a word here, whereas addPlayerTitle() adds nothing.
        place.add(std::make_shared<Label>(Serialize::text("no"), Label::Style{.size = 20, .color = "paperInk"}))
            .setPlacement({});
        return;
    }
    const float side = place.getContentSize().width * 0.78f, letter = side * 0.38f;
    // The name is split after two characters, so four characters form a square of two lines. The
    // rest starts at the byte length of the first part, which is a border between characters.
    const std::string first(Utf8::head(row->name, 2));
    place.add(std::make_shared<Sprite>(Theme::portrait({"", row->quality}, side))).setPlacement({});
    place
        .add(std::make_shared<Label>(first + "\n" + row->name.substr(first.size()),
                                     Label::Style{.font = Font::K,
                                                  .size = letter,
                                                  .color = "paleGold",
                                                  .lineHeight = letter * 1.1f,
                                                  .align = Label::Align::Center}))
        .setPlacement({});
}

// Shows the player's portrait in the frame `effectId`.
void addFramedHead(Node& place, float side, int effectId) {
    auto& head = place.add(std::make_shared<Sprite>());
    // The size must come first, because both calls below read the content size of the sprite to
    // scale the portrait and the frame.
    head.setFixedSize({side, side});
    head.setPlacement({});
    setPlayerIconNodeImage(head, GamePlayer::instance().getIcon(), "");
    setPlayerEffectNodeTo(head, effectId);
}

// Shows a town of the highest level with this skin.
void addCitySkin(Node& place, Vec foot, int skinId, float width, const std::string& tones = "attackers") {
    constexpr float kWidth = 112;
    // All offsets below are multiplied by this scale too, so the rays and fires keep their places
    // on the town. A width of 224 gives the scale 2.
    const float scale = width / kWidth;
    const bool isGolden = skinId == kGoldenSkin;
    // The rays are added before the town and the fires after it, which puts the town between them
    // in the order of the children.
    if (isGolden) put(place, foot + Vec{0, 34} * scale, {"rays", "E6C27A", 0.4f * scale});
    Art::Picture town = getCityPicture(skinId, kHighestTown, tones);
    town.scale = scale;
    put(place, foot, std::move(town));
    if (!isGolden) return;
    for (const float side : {-18.f, 18.f}) put(place, foot + Vec{side, 12} * scale, {"fire", "", 0.5f * scale});
}

}  // namespace

// Picks one of three formations and places its figures around `foot`. A skin id that is neither
// the emperor's nor the riders' gets the plain company of foot soldiers, so unknown ids also show
// something.
void addMarchSkin(Node& place, Vec foot, int skinId, float scale, const MarchLook& look) {
    struct Kind {
        const char *art, *figure;  // the Skeleton that walks; null: none
        float size;                // with this size, the figure is as large as the picture
    };
    struct Part {
        Kind kind;
        float x, y, scale;
    };
    constexpr Kind kFoot{"soldier-foot", "BuBing1", 0.89f}, kHorse{"soldier-horse", "QiBing1", 1.19f},
        kCoach{"coach", nullptr, 0};
    // The lists are built at the first call and then reused. Offsets are relative to the foot of
    // the march, before scaling; the figures run broadly from the upper ones to the lower ones,
    // and are added in this order.
    static const std::vector<Part> company{
        {kFoot, 4, 5, 0.72f}, {kFoot, -16, 0, 0.72f}, {kFoot, 18, -6, 0.72f}, {kFoot, -4, -9, 0.72f}},
        riders{{kHorse, -26, 0, 0.8f}, {kHorse, 26, 0, 0.8f}, {kFoot, -2, -15, 0.76f}},
        emperor{{kHorse, -64, 14, 0.72f}, {kHorse, 58, 15, 0.72f}, {kCoach, -4, -2, 0.5f},  {kFoot, -78, -10, 0.72f},
                {kFoot, 58, -10, 0.72f},  {kFoot, 36, -16, 0.72f}, {kFoot, 78, -17, 0.72f}, {kFoot, -58, -18, 0.72f}};
    constexpr int kRiders = 2;
    const bool isEmperor = skinId == kEmperorMarch;
    // The emperor's march keeps its own golden tones and ignores those of the caller.
    const std::string tones = isEmperor ? "C9982B/F4DC94/6B4A0E" : look.tones;
    // The three lists have the same type, so the choice refers to one of them without copying it.
    for (const Part& part : isEmperor ? emperor : skinId == kRiders ? riders : company) {
        // Mirroring needs both the negated offset and the mirrored figure; otherwise the soldiers
        // would turn around but keep their places. At scale 2 an x of -26 becomes 52 when
        // mirrored.
        const Vec at = foot + Vec{look.isMirrored ? -part.x : part.x, part.y} * scale;
        // The coach has no Skeleton, so it stays a still picture even in a moving march. It also
        // gets no tones.
        if (!look.isMoving || !part.kind.figure) {
            put(place, at,
                {.name = part.kind.art,
                 .tones = part.kind.figure ? tones : "",
                 .scale = part.scale * scale,
                 .isMirrored = look.isMirrored});
            continue;
        }
        Skeleton& soldier = place.add(std::make_shared<Skeleton>(part.kind.figure));
        soldier.setPosition(at);
        soldier.setTones(tones);
        soldier.setMirrored(look.isMirrored);
        soldier.setSize(part.kind.size * part.scale * scale);
        soldier.play("Move", true);
    }
}

Art::Picture getCityPicture(int skinId, int level, const std::string& tones) {
    // This skin has a single picture: level, owner and flags make no difference to it.
    if (skinId == kSparrowTower) return {.name = "sparrow-tower"};
    constexpr const char* kGold = "D9A23C";
    // The clamp must come before the index is computed, since level 0 would otherwise wrap around
    // to a huge unsigned number. Level 9 counts as 5.
    level = std::clamp(level, 1, kHighestTown);
    const auto skin = CityAppearanceConfig::find(skinId);
    const auto place = static_cast<size_t>(level) - 1;
    // The golden skin replaces only the tones; the "-free" name and the flags still depend on the
    // owner. Skin 3 at level 5 without an owner is a golden "citadel-5-free" without flags. The
    // file stays empty if the skin is unknown or has no picture for this level.
    return {.name = "citadel-" + std::to_string(level) + (tones.empty() ? "-free" : ""),
            .tones = skinId == kGoldenSkin ? kGold : tones,
            .file = skin && place < skin->city_picture.size() ? "GameScene/" + skin->city_picture[place] + ".png" : "",
            .hasFlags = !tones.empty()};
}

void addPlayerFigure(Node& place, Vec foot, int portraitId, float height) {
    // A height of 252 gives the scale 1.26.
    put(place, foot, getPlayerFigure(portraitId, height / kFigure));
}

void showLookSmall(Node& place, PlayerEffectType kind, int id) {
    place.removeAllChildren();
    const float side = place.getContentSize().width;
    // Heights are given as parts of the side: in a place 100 wide, at(0.15f) is the point (50,
    // 15).
    const auto at = [side](float height) { return Vec{side / 2, side * height}; };
    switch (kind) {
        case PlayerEffectType::icon: return addPlayerHead(place, id);
        case PlayerEffectType::title: return addPlayerTitleSeal(place, id);
        case PlayerEffectType::effect: return addFramedHead(place, side * 0.55f, id);
        case PlayerEffectType::cityicon: return addCitySkin(place, at(0.15f), id, side * 0.8f);
        // The emperor's march reaches 78 to each side and the others at most 26, so it needs a
        // smaller scale. With a side of 100 the scales are 0.5 and about 0.91.
        case PlayerEffectType::mounticon: return addMarchSkin(place, at(0.32f), id, side / (id > 2 ? 200 : 110));
    }
}

void showLook(Node& stage, PlayerEffectType kind, int id) {
    stage.removeAllChildren();
    const auto [width, height] = stage.getContentSize();
    constexpr float kHead = 148, kOverHead = 268;
    const GamePlayer& player = GamePlayer::instance();
    switch (kind) {
        case PlayerEffectType::icon:
            stage.add(std::make_shared<Art>(Art::Picture{"terrace", "", 2})).setPosition(width / 2, 24);
            return addPlayerFigure(stage, {width / 2, 24}, id, 252);
        case PlayerEffectType::title:
            // A title is previewed with the frame that the player wears now, and a frame, in the
            // next case, with the current title.
            addFramedHead(stage, kHead, player.getEffect());
            return addPlayerTitle(stage, {width / 2, kOverHead}, id, 1.62f);
        case PlayerEffectType::effect:
            addFramedHead(stage, kHead, id);
            return addPlayerTitle(stage, {width / 2, kOverHead + 8}, player.getTitle(), 1.3f);
        case PlayerEffectType::cityicon: return addCitySkin(stage, {width / 2, 18}, id, 284);
        case PlayerEffectType::mounticon: {
            // A march between two towns.
            constexpr float kEdge = 76, kFoot = 56, kTown = 104, kStep = 17, kRoad = 40;
            addCitySkin(stage, {kEdge, kFoot}, 1, kTown);
            addCitySkin(stage, {width - kEdge, kFoot}, 1, kTown, "defenders");
            // The chevrons keep clear of both towns. On a stage 600 wide they run from 136 to 459,
            // which makes 20 of them; a stage of 262 or less gets none.
            for (float x = kEdge + 60; x < width - kEdge - 50; x += kStep)
                stage.add(std::make_shared<ThemeBox>(Look::Chevron)).setPosition(x, kRoad);
            return addMarchSkin(stage, {width / 2, kFoot - 2}, id, 1.72f);
        }
    }
}
