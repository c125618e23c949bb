#include "platform/Texture.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <map>
#include <utility>

#include "platform/Files.h"
#include "platform/Log.h"
#include "platform/Renderer.h"

Texture::Texture(Source source, Size size, float margin)
    : m_source(std::move(source)), m_size(size), m_margin(margin) {}

Texture::~Texture() { Renderer::release(*this); }

namespace {
std::map<std::string, std::shared_ptr<Texture>>& textures() {
    static FileCache<std::map<std::string, std::shared_ptr<Texture>>> cache;
    return *cache;
}

Pixels loadPicture(const std::string& path) {
    SDL_Surface* loaded = IMG_Load(path.c_str());
    SDL_Surface* surface = loaded ? SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
    SDL_FreeSurface(loaded);
    if (!surface) {
        logLine("not a picture: " + path);
        return {};
    }
    Pixels pixels{surface->w, surface->h, std::vector<uint8_t>(size_t(surface->w) * size_t(surface->h) * 4)};
    for (int y = 0; y < surface->h; ++y) {
        const auto* row = static_cast<const uint8_t*>(surface->pixels) + size_t(y) * size_t(surface->pitch);
        std::copy_n(row, size_t(surface->w) * 4, pixels.rgba.data() + size_t(y) * size_t(surface->w) * 4);
    }
    SDL_FreeSurface(surface);
    return pixels;
}
}  // namespace

std::shared_ptr<Texture> TextureCache::get(const std::string& file) {
    const auto known = textures().find(file);
    if (known != textures().end()) return known->second;
    std::shared_ptr<Texture> texture;
    const std::string path = Files::find("images/" + file);
    if (!path.empty()) {
        if (Pixels first = loadPicture(path); !first.empty()) {
            const Size size{static_cast<float>(first.width), static_cast<float>(first.height)};
            // The file is loaded here to find out its size. The first call of the source returns these pixels, and
            // later calls load the file again.
            auto ready = std::make_shared<Pixels>(std::move(first));
            texture = std::make_shared<Texture>(
                [path, ready](float) { return ready->empty() ? loadPicture(path) : std::exchange(*ready, {}); }, size);
        }
    }
    textures()[file] = texture;
    return texture;
}

bool TextureCache::exists(const std::string& file) { return Files::exists("images/" + file); }

void TextureCache::removeUnused(const std::vector<std::string>& kept) {
    std::erase_if(textures(), [&kept](const auto& entry) {
        return entry.second.use_count() <= 1 && std::ranges::find(kept, entry.first) == kept.end();
    });
}
