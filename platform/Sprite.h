#pragma once

#include <memory>
#include <string>

#include "platform/Node.h"
#include "platform/Texture.h"

// Returns the picture of a file, in the size and with the ground and overlay of its drawing, see Texture::Layers. If
// the file is missing, returns the drawing. Without `drawing`, Art::drawingOf() finds the drawing. If there is none
// either, returns the bare picture or null. Text after a space belongs only to the drawing: for
// "BackgroundMap/zhanchang1.jpg night", it is a landscape at night.
std::shared_ptr<Texture> pictureOf(const std::string& file, std::shared_ptr<Texture> drawing = nullptr);

// Shows a picture. By default, the sprite is as large as the picture and its position is the picture's centre.
class Sprite : public Node {
public:
    Sprite();
    explicit Sprite(const std::string& file);
    explicit Sprite(std::shared_ptr<Texture> texture);

    // Shows the picture of a file, see pictureOf(). If there is neither a file nor a drawing, logs the name of the file
    // once.
    void setImage(const std::string& file, std::shared_ptr<Texture> drawing = nullptr);
    void setTexture(std::shared_ptr<Texture> texture);
    const std::shared_ptr<Texture>& getTexture() const { return m_texture; }
    const std::string& getImage() const { return m_file; }
    // Sets a size that stays when the picture changes. The picture is scaled to fit into this size and centred.
    void setFixedSize(Size size);
    // Like setFixedSize(), but the picture covers this area completely, and can stick out at two sides.
    void cover(Size size);
    void setFlippedX(bool flipped) { m_flipped = flipped; }

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    std::string m_file;
    std::shared_ptr<Texture> m_texture;
    bool m_fixed = false, m_covers = false, m_flipped = false;
};
