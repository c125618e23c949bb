#include "platform/Texture.h"

#include <SDL.h>
#include <SDL_image.h>
#include <cairo.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <stdexcept>
#include <utility>

#include "platform/Canvas.h"
#include "platform/Files.h"
#include "platform/Log.h"
#include "platform/Renderer.h"

namespace fs = std::filesystem;

Texture::Texture(Source source, Size size, float margin)
    : m_source(std::move(source)), m_size(size), m_margin(margin) {}
Texture::Texture(Layers layers, Size size, float margin)
    : m_layers(std::move(layers)), m_size(size), m_margin(margin) {}

Texture::~Texture() { Renderer::release(*this); }

Pixels Texture::draw(float scale) const {
    if (m_source) return m_source(scale);
    // On a large screen, the ground of the home screen would otherwise take seconds and hundreds of MB.
    constexpr float kLargeWidth = 2000, kMaxScale = 2;
    if (m_size.width > kLargeWidth) scale = std::min(scale, kMaxScale);
    Canvas canvas(m_size, scale, m_margin);
    canvas.save();
    if (m_layers.ground) m_layers.ground(canvas);
    m_layers.subject(canvas);
    canvas.restore();
    if (m_layers.overlay) m_layers.overlay(canvas);
    return canvas.take();
}

void savePicture(Pixels picture, const std::string& file) {
    constexpr int kQuality = 85, kDepth = 32;
    const int margin = picture.margin, width = picture.width - 2 * margin, height = picture.height - 2 * margin;
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
        picture.rgba.data() + (size_t(margin) * size_t(picture.width) + size_t(margin)) * 4, width, height, kDepth,
        picture.width * 4, SDL_PIXELFORMAT_RGBA32);
    const bool isSaved = (file.ends_with(".jpg") ? IMG_SaveJPG(surface, file.c_str(), kQuality)
                                                 : IMG_SavePNG(surface, file.c_str())) == 0;
    SDL_FreeSurface(surface);
    if (!isSaved) throw std::runtime_error("can't write " + file);
}

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// Loads a picture in Cairo's format. Returns null if the file is damaged, and logs this once.
Surface load(const std::string& path) {
    const Surface file(IMG_Load(path.c_str()), SDL_FreeSurface);
    Surface surface(file ? SDL_ConvertSurfaceFormat(file.get(), SDL_PIXELFORMAT_ARGB8888, 0) : nullptr,
                    SDL_FreeSurface);
    if (surface)
        SDL_PremultiplyAlpha(surface->w, surface->h, surface->format->format, surface->pixels, surface->pitch,
                             surface->format->format, surface->pixels, surface->pitch);
    else
        logOnce("not a picture: " + path);
    return surface;
}

// True if more than three quarters of the picture's edge are opaque, for example that of a card with cut corners. A
// head without a background touches up to two thirds.
bool hasOpaqueEdge(const SDL_Surface& file) {
    const auto isOpaque = [&](int x, int y) {
        const auto* row = static_cast<const uint8_t*>(file.pixels) + ptrdiff_t(y) * file.pitch;
        return reinterpret_cast<const uint32_t*>(row)[x] >> 24 == 255;
    };
    int opaque = 0;
    for (int x = 0; x < file.w; ++x) opaque += isOpaque(x, 0) + isOpaque(x, file.h - 1);
    for (int y = 0; y < file.h; ++y) opaque += isOpaque(0, y) + isOpaque(file.w - 1, y);
    return 2 * opaque > 3 * (file.w + file.h);
}

Rect placeOf(const Texture& drawing) {
    const Rect& place = drawing.layers().place;
    return place == Rect{} ? Rect{0, 0, drawing.size().width, drawing.size().height} : place;
}

// Draws the picture into `place` or, if its edge is opaque, over the whole `box`, too.
void paint(Canvas& canvas, const SDL_Surface& file, Rect place, const Rect& box) {
    const bool isOpaque = hasOpaqueEdge(file);
    if (isOpaque) place.merge(box);
    const auto width = static_cast<float>(file.w), height = static_cast<float>(file.h);
    const float across = place.width / width, down = place.height / height;
    cairo_surface_t* surface = cairo_image_surface_create_for_data(static_cast<unsigned char*>(file.pixels),
                                                                   CAIRO_FORMAT_ARGB32, file.w, file.h, file.pitch);
    canvas.save();
    canvas.box(place.x, place.y, place.width, place.height);
    canvas.clip();
    canvas.translate(place.x + place.width / 2, place.y + place.height / 2);
    canvas.scale(isOpaque ? std::max(across, down) : std::min(across, down));
    cairo_set_source_surface(canvas.context(), surface, -width / 2, -height / 2);
    // Otherwise, the edges of the picture would be half transparent.
    if (isOpaque) cairo_pattern_set_extend(cairo_get_source(canvas.context()), CAIRO_EXTEND_PAD);
    cairo_paint(canvas.context());
    canvas.restore();
    cairo_surface_destroy(surface);
}

std::shared_ptr<Texture> makeTexture(const std::string& path, const std::shared_ptr<Texture>& drawing) {
    if (drawing) {
        const Size size = drawing->size();
        Texture::Layers layers = drawing->layers();
        layers.subject = [path, place = placeOf(*drawing), size, subject = layers.subject](Canvas& canvas) {
            const Surface file = load(path);
            if (file)
                paint(canvas, *file, place, {0, 0, size.width, size.height});
            else
                subject(canvas);
        };
        auto texture = std::make_shared<Texture>(std::move(layers), size, drawing->margin());
        texture->name = drawing->name;
        texture->setPatient();
        return texture;
    }
    // The file is loaded here to find out its size. The first drawing uses this picture, and later ones load it again.
    const auto first = std::make_shared<Surface>(load(path));
    if (!*first) return nullptr;
    const Rect box{0, 0, static_cast<float>((*first)->w) / 2, static_cast<float>((*first)->h) / 2};
    const auto draw = [path, first, box](Canvas& canvas) {
        Surface file = std::exchange(*first, Surface(nullptr, SDL_FreeSurface));
        if (!file) file = load(path);
        if (file) paint(canvas, *file, box, box);
    };
    return std::make_shared<Texture>(Texture::Layers{draw}, Size{box.width, box.height});
}

// Saves a template for artists: the subject of a missing picture, twice as large. This does nothing unless the
// environment variable TEMPLATES contains a folder.
void saveTemplate(const std::string& file, const Texture& drawing) {
    const char* folder = std::getenv("TEMPLATES");
    if (!folder || !drawing.layers().isTemplate) return;
    constexpr float kScale = 2;
    static std::map<fs::path, float> widths;  // of the saved templates; the largest drawing of a file is saved
    const fs::path path = fs::path(folder) / "images" / file;
    const auto [saved, isNew] = widths.try_emplace(path, 0.f);
    if (isNew && fs::exists(path)) {
        if (const Surface old = load(path)) saved->second = static_cast<float>(old->w);
    }
    const Rect place = placeOf(drawing);
    const float width = std::round(kScale * place.width);
    if (width <= saved->second) return;
    saved->second = width;
    fs::create_directories(path.parent_path());
    // Other processes can save the same template at the same time.
    const fs::path draft = path.parent_path() / (std::to_string(getpid()) + path.filename().string());
    Canvas canvas({place.width, place.height}, kScale);
    canvas.translate(-place.x, -place.y);
    drawing.layers().subject(canvas);
    savePicture(canvas.take(), draft.string());
    fs::rename(draft, path);
}

// The textures of a file. The same picture can replace several drawings, for example a hero's large and small card.
struct Entry {
    std::string path;                                                       // "" if the file is missing
    std::map<std::shared_ptr<Texture>, std::shared_ptr<Texture>> textures;  // by drawing

    void removeUnused() {
        std::erase_if(textures, [](const auto& texture) { return texture.second.use_count() <= 1; });
    }
};

std::map<std::string, Entry>& entries() {
    static FileCache<std::map<std::string, Entry>> cache;
    return *cache;
}

}  // namespace

std::shared_ptr<Texture> TextureCache::get(const std::string& file, const std::shared_ptr<Texture>& drawing) {
    if (file.empty()) return drawing;
    const auto [known, isNew] = entries().try_emplace(file);
    Entry& entry = known->second;
    if (isNew) entry.path = Files::find(file);
    if (entry.path.empty()) {
        if (drawing) saveTemplate(file, *drawing);
        return drawing;
    }
    // The portrait of a lord has one drawing for each player who uses it.
    constexpr size_t kMany = 50;
    if (entry.textures.size() > kMany) entry.removeUnused();
    const auto [texture, isFirst] = entry.textures.try_emplace(drawing);
    if (isFirst) texture->second = makeTexture(entry.path, drawing);
    return texture->second;
}

void TextureCache::removeUnused(const std::vector<std::string>& kept) {
    for (auto& [file, entry] : entries()) entry.removeUnused();
    std::erase_if(entries(), [&kept](const auto& entry) {
        return entry.second.textures.empty() && std::ranges::find(kept, entry.first) == kept.end();
    });
}
