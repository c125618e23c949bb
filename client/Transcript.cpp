/*
 * Writes a node tree as text, compares such texts with some tolerance and keeps them as sections
 * of a file. readScreen() collects the words of the nodes through describe() and adds what the
 * player's items and power have changed since the stored baseline. Comparisons split the text into
 * entries, and findCommon() pairs those of two texts for findChanges() and accept(). endSection()
 * moves the baseline, so a screen has to be read before it. save() writes the accepted sections in
 * the order of their acceptance.
 */
#include "Transcript.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <ranges>
#include <regex>
#include <sstream>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Hero/HeroManager.h"
#include "Item/Owned.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "WarMap/LegionMarchPathView.h"
#include "WarMap/MapCityView.h"
#include "World/MarchTimeView.h"
#include "platform/Application.h"
#include "platform/Art.h"
#include "platform/DrawnNodes.h"
#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/Skeleton.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/items/ItemConfig.h"
#include "shared/legion/FamilyTypes.h"

namespace {

// Tells sections from names in the file: a line that begins with it belongs to a section, any
// other line is the name of a picture.
constexpr std::string_view kIndent = "  ";
constexpr std::string_view kEffect = "animation";  // soldiers and other figures have other actions

// Joins texts to lines. Texts of several lines stay as they are.
class Lines {
public:
    void add(const std::string& text) {
        constexpr size_t kWidth = 120;  // in bytes
        if (text.empty()) return;
        // A block always gets lines of its own, so the rows of a list don't run into their
        // neighbours.
        if (text.find('\n') != std::string::npos) {
            endLine();
            m_text += text + (text.ends_with('\n') ? "" : "\n");
            return;
        }
        // The separator isn't counted, and a text longer than the width is not cut but gets a line
        // of its own.
        if (m_line.size() + text.size() > kWidth) endLine();
        const auto isStar = [](std::string_view sign) { return sign == "★" || sign == "☆"; };
        // Stars follow each other without a separator, so that a rating reads "★★☆" and is
        // compared as one text.
        m_line += (m_line.empty() || (isStar(m_last) && isStar(text)) ? "" : " | ") + text;
        m_last = text;
    }
    // Returns all texts. They have no "\n" at their end if they fit into one line.
    std::string take() {
        if (!m_text.empty()) endLine();
        return m_text + m_line;
    }

private:
    void endLine() {
        if (!m_line.empty()) m_text += std::exchange(m_line, {}) + "\n";
    }
    std::string m_text, m_line, m_last;
};

// "MenuScene/Icons/Item/101.png" becomes "Item/101".
std::string nameOf(const std::string& picture) {
    static const std::regex kRest("^(MenuScene/|Icons/)*|\\.[a-z]+$");
    return std::regex_replace(picture, kRest, "");
}

// Looks that aren't listed give an empty text, which Lines::add() drops, so mere decoration leaves
// no trace.
std::string signOf(Look look) {
    switch (look) {
        case Look::TabLight:
        case Look::SideTabLight:
        case Look::SegmentLight:
        case Look::ListRowSelected:
        case Look::SelectedFrame: return "▸";
        case Look::CheckBoxOn: return "✓";
        case Look::StarOn:
        case Look::StepOn: return "★";
        case Look::StarOff:
        case Look::StepOff: return "☆";
        case Look::RaiseMark: return "↑";
        case Look::Padlock: return "<padlock>";
        default: return "";
    }
}

std::string wordOf(const Node& node) {
    if (const auto* label = dynamic_cast<const Label*>(&node)) {
        std::string text = label->getShownText();
        constexpr std::string_view kGrey = "<Gray>", kStar = "★";
        const std::string& source = label->getString();
        if (const size_t grey = source.find(std::string(kGrey) + std::string(kStar)); grey != std::string::npos) {
            // Counts from the end, because the tags in the source shift the positions at its
            // start. For "★★<Gray>★★★" with 21 bytes, shown as "★★★★★" with 15, `i` is 15 + 6 + 6
            // - 21 = 6, the third star, and the result is "★★☆☆☆". This needs the grey stars to be
            // the last thing in the label. Both stars have three bytes in UTF-8, so replacing one
            // moves nothing.
            for (size_t i = text.size() + grey + kGrey.size() - source.size(); i < text.size(); i += kStar.size())
                text.replace(i, kStar.size(), "☆");
        }
        return !text.empty() && label->getStyle().color == "R0" ? text + "!" : text;
    }
    if (const auto* bar = dynamic_cast<const ProgressBar*>(&node)) return fmt::format("{:.0f} %", bar->getPercent());
    if (const auto* ring = dynamic_cast<const ProgressRing*>(&node)) return fmt::format("{:.0f} %", ring->getPercent());
    if (const auto* box = dynamic_cast<const ThemeBox*>(&node)) return signOf(box->getLook());
    std::string picture;
    if (const auto* figure = dynamic_cast<const Skeleton*>(&node); figure && figure->getAction() == kEffect)
        picture = figure->getFile();
    const Texture* texture = nullptr;
    if (const auto* art = dynamic_cast<const Art*>(&node)) texture = art->getTexture().get();
    if (const auto* sprite = dynamic_cast<const Sprite*>(&node)) {
        picture = nameOf(sprite->getImage());
        texture = sprite->getTexture().get();
    }
    // The texture's name is a fallback for when neither a figure's file nor a sprite's image has
    // given one.
    if (picture.empty() && texture) picture = texture->name;
    if (picture.starts_with("lacquer")) return "";  // the ground of panels
    return picture.empty() ? "" : "<" + picture + ">";
}

// Puts a node's own word before those of its children, recursively. An empty result means that the
// whole subtree is left out.
std::string describe(const Node& node) {
    if (!node.isVisible() || node.getOpacity() == 0) return "";
    // A merchant on the war maps says something else from time to time, rewards pass over the screen, and the marches
    // of others begin at any time.
    if (node.getName() == "speech" || node.getName() == "RewardTips") return "";
    if (dynamic_cast<const MarchPaoTuView*>(&node) || dynamic_cast<const MarchTimeView*>(&node)) return "";
    const auto* city = dynamic_cast<const MapCityView*>(&node);
    // Cities outside the visible part of the map are left out.
    if (city && !Application::instance().visibleRect().isIntersectRect(city->need("city").worldBox())) return "";
    Lines lines;
    lines.add(wordOf(node));
    if (dynamic_cast<const Skeleton*>(&node)) return lines.take();
    for (const auto& child : node.getChildren()) lines.add(describe(*child));
    const auto* button = dynamic_cast<const Button*>(&node);
    const bool isGray = node.isGray() || (button && !button->looksEnabled());
    std::string text = lines.take();
    if (isGray || button) text = (isGray ? "(" : "[") + text + (isGray ? ")" : "]");
    if (hasRedDot(node)) text += "•";
    // A view with several texts becomes a row. The "\n" at its end makes the Lines of its parent
    // keep it as a block.
    const bool isRow = dynamic_cast<const View*>(&node) && text.find(" | ") != std::string::npos && text.back() != '\n';
    return isRow ? text + "\n" : text;
}

// Writes equal pictures beside each other only once, with their number: "<pine> ×3". This also joins equal pictures in
// two lines, because a section can be broken into lines anywhere.
void countPictures(std::string& text) {
    // The first picture stays and its equal followers are erased, so "<pine> | <pine>" and
    // "<pine>" on the next line become "<pine> ×3".
    for (size_t at = 0; (at = text.find('<', at)) != std::string::npos; ++at) {
        const size_t end = text.find('>', at) + 1;
        // Without a ">" the search gives npos, and npos + 1 wraps to 0.
        if (end == 0) return;
        const std::string picture = text.substr(at, end - at);
        const auto dropNext = [&](std::string_view between) {
            const std::string next = std::string(between) + picture;
            const bool isEqual = text.compare(end, next.size(), next) == 0;
            if (isEqual) text.erase(end, next.size());
            return isEqual;
        };
        int count = 1;
        while (dropNext(" | ") || dropNext("\n")) ++count;
        if (count > 1) text.insert(end, fmt::format(" ×{}", count));
    }
}

// A text of a section, split into the numbers that can differ, and the rest.
struct Entry {
    struct Number {
        int64_t value, tolerance;
    };
    // Points into the text that was read, which must outlive the entry and stay unchanged.
    // accept() also derives positions from it.
    std::string_view whole;
    std::string rest;
    std::vector<Number> numbers;
    int64_t countdown = 0;  // in seconds; 0 if the text has none

    // `countdownBefore` is the countdown of the text before.
    Entry(std::string_view text, int64_t countdownBefore) : whole(text) {
        // The order matters: a time with seconds is tried before one without. A number that fits
        // no alternative, such as 500 or 6,000, stays in `rest` and must be exactly equal.
        static const std::regex kNumbers(
            "((?:\\d+(?:天|小时|时|分钟|分|:)){0,3}\\d+秒|\\d+:\\d+:\\d+)|"   // a time with seconds
            "(?:\\d+(?:天|小时|时|分钟|分|:)){1,3}\\d+(?:分钟|分|小时|时)?|"  // another time
            "(\\d+(?= %))|"                                                   // progress, which can depend on the time
            "(\\d+(?:,\\d{3}){2,}|\\d{7,})"),  // millions, such as gold that the territory brings
            kPart("[\\d,]+(天)?");
        // In other texts, 04:56 is a time of day.
        static const std::regex kCountdown("^[\\[(]*\\d+:\\d+[\\])!•]*$|(倒计时：|布阵|争夺) *\\d+:\\d+$|^\\d+:\\d+后");
        constexpr int64_t kSeconds = 30, kThousand = 1000, kFull = 100;
        const std::string all(text);
        for (std::sregex_iterator number(all.begin(), all.end(), kNumbers), end; number != end; ++number) {
            const std::string digits = number->str();
            int64_t value = 0, factor = 1;
            // Builds the value in the smallest unit of the text. "1天2小时" gives 1 * 24 + 2 = 26
            // hours, and "04:56" gives 4 * 60 + 56 = 296. stoll() stops at the 天 that a part may
            // end with.
            for (std::sregex_iterator part(digits.begin(), digits.end(), kPart); part != end; ++part) {
                std::string unit = part->str();
                std::erase(unit, ',');
                value = value * factor + std::stoll(unit);
                factor = (*part)[1].matched ? 24 : 60;
            }
            const bool isPercentage = (*number)[2].matched, isMillion = (*number)[3].matched;
            const bool hasSeconds = (*number)[1].matched || std::regex_search(all, kCountdown);
            if (hasSeconds) countdown = value;
            // 2,500,000 may differ by 2,500. Times without seconds and percentages get 1 of their
            // own unit.
            int64_t tolerance = hasSeconds ? kSeconds : isMillion ? value / kThousand : 1;
            // Assumes that the progress reaches 100 when the countdown ends. At 40 % with 600
            // seconds left, 30 seconds bring (100 - 40) * 30 / 600 = 3 points, so the tolerance is
            // 4.
            if (isPercentage && countdownBefore > 0) tolerance += (kFull - value) * kSeconds / countdownBefore;
            numbers.push_back({value, tolerance});
        }
        rest = std::regex_replace(all, kNumbers, "#");
    }
    // Uses the tolerance of the left entry, so the order of the operands can matter. The callers
    // here put the stored section on the left.
    bool operator==(const Entry& other) const {
        return whole == other.whole ||
               (rest == other.rest && std::ranges::equal(numbers, other.numbers, [](Number number, Number another) {
                    return std::abs(number.value - another.value) <= number.tolerance;
                }));
    }
};

std::vector<Entry> readEntries(std::string_view section) {
    // Line ends and " | " separate alike, so a section that is broken into lines elsewhere still
    // gives the same entries. A comma separates only with a space after it, which keeps 6,000
    // whole.
    static const std::regex kBetween("\n *| \\| |, |^ +");
    std::vector<Entry> texts;
    for (std::cregex_token_iterator text(section.begin(), section.end(), kBetween, -1), end; text != end; ++text) {
        if (text->length() == 0) continue;
        // A countdown reaches only the entry right after it, where a progress bar can use it.
        const int64_t countdown = texts.empty() ? 0 : texts.back().countdown;
        texts.emplace_back(std::string_view(text->first, text->second), countdown);
    }
    return texts;
}

// Returns the positions of the texts that both lists contain in the same order, as many as possible. The last pair is
// the end of both lists.
std::vector<std::pair<size_t, size_t>> findCommon(const std::vector<Entry>& texts, const std::vector<Entry>& others) {
    // The number of common texts from two positions on.
    std::vector<std::vector<int>> counts(texts.size() + 1, std::vector<int>(others.size() + 1));
    // Filled from the end, so that the walk below can go forwards and see at each position which
    // step keeps more common texts.
    for (size_t i = texts.size(); i-- > 0;) {
        for (size_t j = others.size(); j-- > 0;)
            counts[i][j] =
                texts[i] == others[j] ? counts[i + 1][j + 1] + 1 : std::max(counts[i + 1][j], counts[i][j + 1]);
    }
    std::vector<std::pair<size_t, size_t>> common;
    size_t i = 0, j = 0;
    // For A, B, C and A, C this gives (0, 0) and (2, 1), then the end pair (3, 2). If both steps
    // are equally good, the text of the first list is skipped.
    while (i < texts.size() && j < others.size()) {
        if (texts[i] == others[j])
            common.emplace_back(i++, j++);
        else
            ++(counts[i + 1][j] >= counts[i][j + 1] ? i : j);
    }
    common.emplace_back(texts.size(), others.size());
    return common;
}

// Counts all items, also those that a hero wears. Owned::count() doesn't count equipment.
std::map<int, int64_t> readOwned() {
    std::map<int, int64_t> owned;
    for (const ItemConfig& item : ItemConfig::rows()) {
        if (item.id == kFamilyFunds) continue;  // other members change them, too
        int64_t count = 0;
        for (const auto& stack : DepotManager::instance().getItemList(item.id)) count += stack->getCount();
        // Asks Owned only for what has no stack in the depot, so nothing is counted twice.
        if (count == 0) count = Owned::count(item.id);
        // Items with a count of 0 are missing from the map, so whoever compares two of these maps
        // has to take a missing id as 0.
        if (count != 0) owned[item.id] = count;
    }
    return owned;
}

}  // namespace

// The items and the power at this moment are the first baseline. If the file can't be opened,
// there are simply no sections.
Transcript::Transcript(std::string file)
    : m_file(std::move(file)), m_owned(readOwned()), m_power(HeroManager::instance().getStrongestPower()) {
    std::ifstream stream(m_file);
    std::string* section = nullptr;
    for (std::string line; std::getline(stream, line);) {
        // The lines keep their indent, because readScreen() writes it too and both texts are
        // compared as they are. Indented lines before the first name are ignored.
        if (!line.starts_with(kIndent))
            section = &m_sections[line];
        else if (section)
            *section += line + "\n";
    }
}

std::string Transcript::readScreen(const std::string& path) const {
    const Node* shown = path.empty() ? g_scene->getTopDialog() : &g_scene->need(path);
    std::string screen = describe(shown ? *shown : *g_scene);
    // Must come before the indent is added, since it looks for a picture directly after a line
    // end.
    countPictures(screen);
    std::istringstream lines(screen);
    std::string text;
    for (std::string line; std::getline(lines, line);) text += std::string(kIndent) + line + "\n";

    std::string paid, gained;
    auto owned = readOwned();
    // An item that is used up is missing from `owned`. With a 0 in its place, 20 before and none
    // now show as -20.
    for (const auto& [id, count] : m_owned) owned.try_emplace(id, 0);
    for (const auto& [id, count] : owned) {
        const int64_t change = count - valueIn(m_owned, id);
        if (change != 0) (change < 0 ? paid : gained) += fmt::format("{} {:+}, ", ItemConfig::find(id)->name, change);
    }
    std::string changes = paid + gained;
    const int64_t power = HeroManager::instance().getStrongestPower();
    if (power != m_power) changes += fmt::format("战力 {}, ", power);
    // Cuts off the last ", ".
    if (!changes.empty()) text += std::string(kIndent) + changes.substr(0, changes.size() - 2) + "\n";
    return text;
}

bool Transcript::isSame(const std::string& section, const std::string& other) {
    return section == other || readEntries(section) == readEntries(other);
}

std::string Transcript::findChanges(const std::string& section, const std::string& screen) {
    const auto before = readEntries(section), now = readEntries(screen);
    std::string changes;
    const auto add = [&changes](char sign, const std::vector<Entry>& texts, size_t from, size_t to) {
        if (from == to) return;
        changes += fmt::format("\n    {} ", sign);
        // Starts one text early, so that a changed number is shown after the text it belongs to.
        for (size_t i = from > 0 ? from - 1 : 0; i < to; ++i)
            changes += std::string(texts[i].whole) + (i + 1 < to ? " | " : "");
    };
    // `i` and `j` are the first texts not yet handled. What lies between them and the next common
    // pair was removed or added, and the end pair covers what follows the last common text.
    size_t i = 0, j = 0;
    for (const auto& [nextI, nextJ] : findCommon(before, now)) {
        add('-', before, i, nextI);
        add('+', now, j, nextJ);
        i = nextI + 1;
        j = nextJ + 1;
    }
    return changes;
}

std::string Transcript::getSection(const std::string& picture) const { return valueIn(m_sections, picture); }

void Transcript::accept(const std::string& picture, const std::string& screen) {
    // Entered even if the text stays the same, because save() drops every section that isn't in
    // this list.
    m_pictures.push_back(picture);
    std::string& section = m_sections[picture];
    const auto before = readEntries(section), now = readEntries(screen);
    if (before == now) return;
    auto common = findCommon(before, now);
    common.pop_back();
    std::string text = screen;
    // Puts the old wording back wherever it still counts as equal: with "[04:56]" stored and
    // "[04:50]" on the screen, "[04:56]" stays. It goes from the end to the start, because the
    // positions come from `screen` and a replacement of another length would shift those after it.
    for (const auto& [i, j] : common | std::views::reverse)
        text.replace(static_cast<size_t>(now[j].whole.data() - screen.data()), now[j].whole.size(), before[i].whole);
    // Only now, since the entries in `before` point into the old section.
    section = text;
}

void Transcript::endSection() {
    m_owned = readOwned();
    m_power = HeroManager::instance().getStrongestPower();
}

// Shifts the baseline by what `change` does, so that earlier changes in this section still count.
// With a baseline of 100, 80 before and 130 after, it becomes 150, and the section still shows
// -20.
void Transcript::leaveOut(const std::function<void()>& change) {
    const auto before = readOwned();
    change();
    for (const auto& [id, count] : before) m_owned[id] -= count;
    for (const auto& [id, count] : readOwned()) m_owned[id] += count;
    // Time that has passed before can also change the power, for example when the legion learns a science.
    m_power = HeroManager::instance().getStrongestPower();
}

void Transcript::save() const {
    // With nothing accepted, the file stays as it is instead of becoming empty.
    if (m_pictures.empty()) return;
    std::string text;
    // Each section has to end with "\n", as readScreen() makes it, or the next name would not
    // begin a line.
    for (const std::string& picture : m_pictures) text += picture + "\n" + m_sections.at(picture);
    if (!Files::replace(m_file, text)) throw std::runtime_error(m_file + " can't be written");
}
