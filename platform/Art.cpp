/*
 * Turns SVG pictures into textures for nodes and keeps the results of its lookups in static
 * caches. A picture's name leads to the text of its SVG file, in which a pose becomes a class of
 * the root element. The viewBox in that text gives size and origin, which place the drawing, the
 * texture and the node's anchor point alike. Tones become a stylesheet that is set before librsvg
 * draws. Textures are shared through a map, and removeUnused() drops those that nothing else
 * holds. JSON lists in data/art supply tones, emblems and the drawings for missing pictures.
 */
#include "platform/Art.h"

#include <fmt/format.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <utility>
#include <vector>

#include "platform/Canvas.h"
#include "platform/Files.h"
#include "platform/Log.h"
#include "platform/Palette.h"
#include "platform/Renderer.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

namespace {

using Json = nlohmann::json;

// Lets a unique_ptr give back its reference to a GObject. unique_ptr doesn't call it for null, so
// a failed load needs no special case.
struct Release {
    void operator()(void* object) const { g_object_unref(object); }
};
using SvgFile = std::unique_ptr<RsvgHandle, Release>;

// Receives and reports the error of a librsvg call.
class Complaint {
public:
    ~Complaint() { g_clear_error(&m_error); }
    // Makes `&complaint` fit a GError** parameter, so the message that the library allocates lands
    // in m_error and is freed by the destructor.
    GError** operator&() { return &m_error; }  // NOLINT: as the library wants it
    void report(const std::string& name) const {
        reportError("art/" + name + ".svg: " + (m_error ? m_error->message : "can't be drawn"));
    }

private:
    // Must be null before the call, because GLib doesn't allow an error to be set over an existing
    // one. So each function here uses a new Complaint.
    GError* m_error = nullptr;
};

// Cuts off the pose: "people/rider-10001@attack" gives "art/people/rider-10001.svg". Without "@",
// find() returns npos and substr() keeps the whole name.
std::string svgOf(const std::string& name) { return "art/" + name.substr(0, name.find('@')) + ".svg"; }

// Returns the text of the SVG file, with the pose as a class of the root. npos is the largest
// size_t, so the comparison of the maximum with npos holds only if both "@" and "<svg" were found.
std::optional<std::string> textOf(const std::string& name) {
    constexpr std::string_view kRoot = "<svg";
    auto text = Files::read(svgOf(name));
    if (!text) {
        logLine("missing picture in data/art: " + name);
    } else if (const size_t pose = name.find('@'), root = text->find(kRoot); std::max(pose, root) < std::string::npos) {
        // For "@attack", "<svg width=..." becomes "<svg class="attack" width=...". The leading
        // space separates the attribute from the tag name.
        text->insert(root + kRoot.size(), fmt::format(" class=\"{}\"", name.substr(pose + 1)));
    }
    return text;
}

SvgFile open(const std::string& name) {
    const auto text = textOf(name);
    if (!text) return nullptr;
    Complaint complaint;
    // The stream doesn't copy the text. `text` is declared earlier and so outlives it, and the
    // handle has read everything when the synchronous call returns.
    const std::unique_ptr<GInputStream, Release> stream(
        g_memory_input_stream_new_from_data(text->data(), static_cast<gssize>(text->size()), nullptr));
    // Without this flag, files with an embedded picture of more than 7 MB are refused.
    SvgFile file(
        rsvg_handle_new_from_stream_sync(stream.get(), nullptr, RSVG_HANDLE_FLAG_UNLIMITED, nullptr, &complaint));
    if (!file) complaint.report(name);
    return file;
}

// Returns the box of the picture. Its origin is that of the SVG file, and y grows downwards. The box is empty if the
// picture doesn't exist. It is read from the text of the file, because layouts need the size before the picture is
// drawn.
const Rect& boxOf(const std::string& name) {
    static FileCache<std::map<std::string, Rect>> boxes;
    // Inserts an empty box before the file is read. A missing or unusable file therefore leaves an
    // entry as well, and isn't read and reported again while that entry exists.
    const auto [known, isNew] = boxes->try_emplace(name);
    if (!isNew) return known->second;
    if (const auto text = textOf(name)) {
        constexpr std::string_view kBox = "viewBox=\"";
        const size_t at = text->find(kBox);
        // Filled separately, so that a viewBox with fewer than four numbers leaves the stored box
        // empty instead of half read.
        Rect box;
        // Between the numbers, "%*[ ,]" skips spaces and commas without being counted, so both "0
        // 0 64 64" and "0,0,64,64" give 4.
        if (at != std::string::npos && std::sscanf(text->c_str() + at + kBox.size(), "%f%*[ ,]%f%*[ ,]%f%*[ ,]%f",
                                                   &box.x, &box.y, &box.width, &box.height) == 4)
            known->second = box;
        else
            reportError("art/" + name + ".svg has no viewBox");
    }
    return known->second;
}

// ---------------------------------------------------------------- tones

struct Tones {
    Color middle, light, dark;
};

std::optional<Color> colorIn(std::string_view digits) {
    // Checked before std::stoul(), which would throw on other text, or accept a sign or a prefix
    // such as "0x12AB".
    if (digits.size() != 6 || digits.find_first_not_of("0123456789ABCDEFabcdef") != std::string_view::npos)
        return std::nullopt;
    return rgb(static_cast<uint32_t>(std::stoul(std::string(digits), nullptr, 16)));
}

// Pads each component to two digits, so that colorIn() can read the result again.
std::string digitsOf(Color c) { return fmt::format("{:02X}{:02X}{:02X}", c.r, c.g, c.b); }

// Adds a lighter and a darker shade to a colour.
Tones around(Color color) { return {color, mix(color, kWhite, 0.55f), mix(color, Palette::ink, 0.55f)}; }

// Reads one colour ("C9982B") or three ("C9982B/F4DC94/6B4A0E": middle, light, dark).
std::optional<Tones> tonesIn(std::string_view text) {
    if (text.size() == 6) {
        const auto color = colorIn(text);
        return color ? std::optional(around(*color)) : std::nullopt;
    }
    // Three colours of 6 digits and two slashes make 20 characters, with the slashes at 6 and 13.
    // The colours then start at 0, 7 and 14.
    if (text.size() != 20 || text[6] != '/' || text[13] != '/') return std::nullopt;
    const auto middle = colorIn(text.substr(0, 6)), light = colorIn(text.substr(7, 6)), dark = colorIn(text.substr(14));
    return middle && light && dark ? std::optional(Tones{*middle, *light, *dark}) : std::nullopt;
}

// A missing file counts as an empty object and isn't reported here; only text that can't be parsed
// is.
Json readData(const std::string& file) {
    Json data = Files::parse(Files::read("art/" + file).value_or("{}"));
    if (data.is_discarded()) reportError("art/" + file + " is no valid JSON");
    return data;
}

std::map<std::string, Tones, std::less<>> readTones() {
    std::map<std::string, Tones, std::less<>> all;
    const Json data = readData("tones.json");
    for (const auto& [name, colors] : data.items()) {
        // A value that isn't a string is passed as "", which tonesIn() refuses. So it is reported
        // like a wrong colour, and the other entries stay usable.
        if (const auto tones = tonesIn(colors.is_string() ? colors.get_ref<const std::string&>() : ""))
            all[name] = *tones;
        else
            reportError("art/tones.json: " + name + " must have one colour or three");
    }
    return all;
}

// Tries a literal colour first, then the names of tones.json, then the qualities. A name of six
// hexadecimal digits, such as "facade", would thus be taken for a colour. Empty tones return
// nothing without a log entry, because they mean the colours of the file.
std::optional<Tones> findTones(std::string_view name) {
    static FileCache<std::map<std::string, Tones, std::less<>>> known(readTones);
    constexpr std::string_view kQuality = "quality";
    if (name.empty()) return std::nullopt;
    if (const auto tones = tonesIn(name)) return tones;
    if (const auto found = known->find(name); found != known->end()) return found->second;
    if (name.size() == kQuality.size() + 1 && name.starts_with(kQuality)) {
        // The last character is the number: "quality3" gives '3' - '0' = 3.
        const Theme::QualityColors colors = Theme::quality(name.back() - '0');
        return Tones{colors.frame, colors.light, colors.deep};
    }
    logLine("unknown tones: " + std::string(name));
    return std::nullopt;
}

// Builds rules such as ".mid{color:#C9982B!important}". They set only `color`, so a shape in the
// SVG file follows them if it has or inherits one of these classes and paints with currentColor.
// "!important" lets them win over the normal rules of the file.
std::string styleOf(const Tones& tones) {
    const auto line = [](const char* name, Color c) {
        return fmt::format(".{}{{color:#{}!important}}", name, digitsOf(c));
    };
    return line("mid", tones.middle) + line("light", tones.light) + line("dark", tones.dark);
}

// ---------------------------------------------------------------- drawings for missing pictures

struct NamedDrawing {
    std::string pattern, text;
};

// Keeps the order of the file, because drawingOf() takes the first pattern that fits. Specific
// patterns must therefore come before general ones.
std::vector<NamedDrawing> readDrawings() {
    std::vector<NamedDrawing> all;
    for (const Json& row : readData("drawings.json")) {
        if (row.size() == 2 && row[0].is_string() && row[1].is_string())
            all.push_back({row[0], row[1]});
        else
            reportError("art/drawings.json: " + row.dump() + " must be a pattern and its drawing");
    }
    return all;
}

using Entries = std::map<std::string, std::string, std::less<>>;

// Returns the entries of a list in data/art, for example of emblems.json.
const Entries& entriesOf(const std::string& list) {
    static FileCache<std::map<std::string, Entries>> lists;
    if (const auto known = lists->find(list); known != lists->end()) return known->second;
    const Json data = readData(list + ".json");
    // Anything but an object at the top level gives an empty list, which is stored too, so the
    // file isn't read for each lookup.
    return (*lists)[list] = data.is_object() ? data.get<Entries>() : Entries();
}

// Returns the part of the name that the pattern's "*" stands for, or nothing if the pattern doesn't fit.
std::optional<std::string_view> match(std::string_view pattern, std::string_view name) {
    const size_t star = pattern.find('*');
    if (star == std::string_view::npos) return pattern == name ? std::optional<std::string_view>("") : std::nullopt;
    const std::string_view head = pattern.substr(0, star), tail = pattern.substr(star + 1);
    // The length check keeps head and tail from sharing characters: "ab*ba" must not fit "aba",
    // although that starts with "ab" and ends with "ba". It also keeps the subtraction below from
    // wrapping around.
    if (name.size() < head.size() + tail.size() || !name.starts_with(head) || !name.ends_with(tail))
        return std::nullopt;
    // For "Map/city_*.png" and "Map/city_3.png", this is 14 - 9 - 4 = 1 character from position 9:
    // "3". The result points into `name`, which must outlive it.
    return name.substr(star, name.size() - head.size() - tail.size());
}

// The map holds one reference to each texture, which is what removeUnused() relies on when it
// counts.
std::map<std::string, std::shared_ptr<Texture>>& textures() {
    static FileCache<std::map<std::string, std::shared_ptr<Texture>>> drawn;
    return *drawn;
}

}  // namespace

Art::Picture Art::Picture::read(std::string_view text) {
    Picture picture;
    // Takes the text up to the next colon and removes both from `text`. At the end of the text it
    // returns "", so missing parts need no check.
    const auto next = [&text] {
        const size_t end = std::min(text.find(':'), text.size());
        const std::string part(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
        return part;
    };
    picture.name = next();
    picture.tones = next();
    // "soldier-foot::1.12" has empty tones and the scale 1.12. Without a third part, the default
    // of 1 stays.
    if (const std::string scale = next(); !scale.empty()) picture.scale = std::strtof(scale.c_str(), nullptr);
    // The sign must be read before std::abs() removes it: "-1.5" becomes mirrored with scale 1.5.
    // texture() accepts only positive scales.
    picture.isMirrored = picture.scale < 0;
    picture.scale = std::abs(picture.scale);
    return picture;
}

bool Art::exists(const std::string& name) { return Files::exists(svgOf(name)); }

std::string Art::tonesOf(Color middle, Color light, Color dark) {
    return fmt::format("{}/{}/{}", digitsOf(middle), digitsOf(light), digitsOf(dark));
}

Color Art::colorOf(const std::string& tones) {
    const auto found = findTones(tones);
    return found ? found->middle : Palette::text1;
}

// Draws the picture or, if `group` isn't null, only the group with this id ("#flags").
static void render(Canvas& canvas, const Art::Picture& picture, float x, float y, const char* group = nullptr) {
    const Rect& box = boxOf(picture.name);
    const float scale = picture.scale;
    // With an empty box, the file isn't opened, since boxOf() has already logged or reported the
    // problem.
    const SvgFile file = box.width > 0 ? open(picture.name) : nullptr;
    if (!file) return;
    Complaint complaint;
    if (const auto colors = findTones(picture.tones)) {
        const std::string style = styleOf(*colors);
        rsvg_handle_set_stylesheet(file.get(), reinterpret_cast<const guint8*>(style.data()), style.size(), nullptr);
    }
    canvas.newPath();  // otherwise librsvg would also fill the remaining path
    // Puts the origin of the file at (x, y). With the viewBox "-30 -80 100 100", scale 2 and the
    // position (100, 200), the viewport starts at (40, 40) and is 200 wide and high.
    const RsvgRectangle viewport{x + box.x * scale, y + box.y * scale, box.width * scale, box.height * scale};
    if (!rsvg_handle_render_layer(file.get(), canvas.context(), group, &viewport, &complaint))
        complaint.report(picture.name);
}

void Art::paint(Canvas& canvas, const Picture& picture, float x, float y) { render(canvas, picture, x, y); }

Texture::Layers Art::subject(const Picture& picture, float x, float y) {
    const Rect& box = boxOf(picture.name);
    const float scale = picture.scale;
    // The lambda copies the picture and the position, so it can run after the caller's variables
    // are gone.
    return {.subject = [=](Canvas& canvas) { paint(canvas, picture, x, y); },
            .place = {x + box.x * scale, y + box.y * scale, box.width * scale, box.height * scale}};
}

std::shared_ptr<Texture> Art::texture(const Picture& picture) {
    const Rect& box = boxOf(picture.name);
    if (box.width <= 0 || picture.scale <= 0) return nullptr;
    // The key contains what changes the drawing. `file` isn't part of it, because pictureOf() is
    // applied to the shared texture afterwards. The variable is a reference into the map, so the
    // assignment below also stores the new texture.
    std::shared_ptr<Texture>& texture = textures()[fmt::format("{} {} {} {} {}", picture.name, picture.tones,
                                                               picture.scale, picture.isMirrored, picture.hasFlags)];
    if (!texture) {
        const Size size{box.width * picture.scale, box.height * picture.scale};
        // Moves the upper left corner of the box to (0, 0) of the texture. The viewBox "-30 -80
        // 100 100" at scale 2 gives the origin (60, 160).
        const Vec origin{-box.x * picture.scale, -box.y * picture.scale};
        Texture::Layers layers;
        layers.subject = [picture, size, origin](Canvas& canvas) {
            const auto draw = [&] {
                render(canvas, picture, origin.x, origin.y, picture.hasFlags ? "#town" : nullptr);
            };
            if (!picture.isMirrored) return draw();
            // librsvg can't draw every picture mirrored. So the finished picture is mirrored.
            cairo_push_group(canvas.context());
            draw();
            cairo_pattern_t* drawn = cairo_pop_group(canvas.context());
            // Moves to the right edge and then flips, so that the picture lands inside the texture
            // again. Both steps must come before cairo_set_source(), which ties the pattern to the
            // coordinates valid at that moment.
            canvas.translate(size.width, 0);
            canvas.mirror();
            cairo_set_source(canvas.context(), drawn);
            cairo_paint(canvas.context());
            // Releases the reference that cairo_pop_group() handed over; the context holds its
            // own.
            cairo_pattern_destroy(drawn);
        };
        if (picture.hasFlags) {
            layers.overlay = [picture, origin](Canvas& canvas) {
                render(canvas, picture, origin.x, origin.y, "#flags");
            };
            layers.isTemplate = false;  // the template is the town without an owner
        }
        texture = std::make_shared<Texture>(std::move(layers), size);
        texture->name = picture.name + (picture.tones.empty() ? "" : ":") + picture.tones;
    }
    return pictureOf(picture.file, texture);
}

// Anchor points count from the bottom as a share of the size, whereas y in the file grows
// downwards. The viewBox "-30 -80 100 100" gives (0.3, 0.2), or (0.7, 0.2) if mirrored. The scale
// would cancel out, so it isn't needed.
Vec Art::originOf(const std::string& name, bool mirrored) {
    const Rect& box = boxOf(name);
    if (box.width <= 0) return {};
    const float across = -box.x / box.width;
    return {mirrored ? 1 - across : across, 1 + box.y / box.height};
}

std::string Art::drawingOf(const std::string& file) {
    static FileCache<std::vector<NamedDrawing>> all(readDrawings);
    for (const auto& [pattern, text] : *all) {
        const auto covered = match(pattern, file);
        if (!covered) continue;
        std::string found = text;
        // Puts the part covered by the pattern's star into the drawing, at its first star only. A
        // drawing without a star is returned unchanged.
        if (const size_t star = found.find('*'); star != std::string::npos) found.replace(star, 1, *covered);
        return found;
    }
    return "";
}

std::string Art::listed(const std::string& list, std::string_view key) {
    const Entries& entries = entriesOf(list);
    const auto found = entries.find(key);
    return found == entries.end() ? "" : found->second;
}

std::string Art::emblemOf(std::string_view itemName) {
    // emblems.json contains parts of names and their emblems. The end of a Chinese name says what the item is, so the
    // part that ends last decides. If several parts end there, the longest one decides.
    itemName = itemName.substr(0, itemName.find("·"));
    // Pairs compare the end first and the length second. In "swordbelt", "belt" with (9, 4) beats
    // "sword" with (5, 5), and "swordbelt" with (9, 9) would beat both. The positions are bytes,
    // which is enough for comparing.
    std::pair<size_t, size_t> best;  // end and length of the best part so far
    std::string found;
    for (const auto& [part, emblem] : entriesOf("emblems")) {
        const size_t at = itemName.rfind(part);
        if (at == std::string_view::npos) continue;
        const std::pair rank{at + part.size(), part.size()};
        if (rank <= best) continue;
        best = rank;
        found = emblem;
    }
    return found;
}

void Art::removeUnused() {
    // A count of 1 means that only the map still holds the texture. If it is requested again
    // later, texture() creates it anew.
    std::erase_if(textures(), [](const auto& entry) { return entry.second.use_count() == 1; });
}

// ---------------------------------------------------------------- the node

Art::Art(Picture picture) { setArt(std::move(picture)); }

// Size and anchor point must change together with the texture, or the origin of the picture would
// leave the node's position. A missing picture gives an empty size and draws nothing.
void Art::setArt(Picture picture) {
    m_picture = std::move(picture);
    m_texture = texture(m_picture);
    setContentSize(m_texture ? m_texture->size() : Size{});
    setAnchorPoint(originOf(m_picture.name, m_picture.isMirrored));
}

void Art::setMirrored(bool mirrored) {
    m_picture.isMirrored = mirrored;
    // Mirroring needs another texture and moves the anchor point to the other side, so everything
    // is set again. The parameter is a copy, so passing the member itself is fine.
    setArt(m_picture);
}

void Art::setTones(const std::string& tones) {
    m_picture.tones = tones;
    setArt(m_picture);
}

void Art::draw(Renderer& renderer, const DrawState& state) {
    if (!m_texture) return;
    const Size size = getContentSize();
    // A picture that fills the screen continues with its mirror image at both sides, for very wide windows. They
    // overlap by one unit, so that there is no gap.
    constexpr float kWholeScreen = 1200, kOverlap = 1;
    if (size.width == kWholeScreen * m_picture.scale) {
        // A negative width draws from the right edge to the left, which mirrors the picture. With
        // a width of 1200, the copies cover -1199 to 1 and 1199 to 2399.
        for (const float right : {kOverlap, 2 * size.width - kOverlap})
            renderer.drawTexture(state, *m_texture, {right, 0, -size.width, size.height}, getColor());
    }
    // Drawn last, so that the picture itself covers the overlapping edges of its mirror images.
    renderer.drawTexture(state, *m_texture, {0, 0, size.width, size.height}, getColor());
}
