/*
 * Reads single pixels from a picture in memory and writes it as a PNG without any image library.
 * `Save` lines up the rows, `Stored` wraps them as zlib data without compressing, and `Chunk`
 * frames each part with its length and checksum. `Keep` does this only if the environment names a
 * folder.
 */
#include "stage/picture.h"

#include <array>
#include <cstdlib>
#include <fstream>

namespace {

// The CRC-32 that PNG asks for, a byte at a time; the table is made at the first call.
uint32_t Checksum(std::string_view bytes) {
    static const auto table = [] {
        std::array<uint32_t, 256> made;
        for (uint32_t i = 0; i < 256; i++) {
            made[i] = i;
            for (int bit = 0; bit < 8; bit++) made[i] = made[i] & 1 ? 0xedb88320 ^ made[i] >> 1 : made[i] >> 1;
        }
        return made;
    }();
    uint32_t sum = ~0u;
    for (char byte : bytes) sum = table[(sum ^ uint8_t(byte)) & 255] ^ sum >> 8;
    return ~sum;
}

std::string Big(uint32_t value) { return {char(value >> 24), char(value >> 16), char(value >> 8), char(value)}; }

// The content begins with its four-letter type, which the checksum covers but the length does not:
// the header's 17 bytes are announced as 13.
std::string Chunk(std::string content) { return Big(uint32_t(content.size() - 4)) + content + Big(Checksum(content)); }

// Not compressed: nobody keeps these pictures.
std::string Stored(const std::string& data) {
    std::string packed = "\x78\x01";
    uint32_t a = 1, b = 0;
    // A stored block has a 16-bit length, so 100000 bytes become blocks of 65535 and 34465. Only
    // the last has its first byte set to 1. The length goes low byte first, followed by its
    // complement.
    for (size_t at = 0; at < data.size(); at += 65535) {
        uint16_t size = uint16_t(std::min<size_t>(data.size() - at, 65535)), inverse = ~size;
        packed += {char(at + size == data.size()), char(size), char(size >> 8), char(inverse), char(inverse >> 8)};
        packed.append(data, at, size);
    }
    // Adler-32, the end of zlib data: `a` sums the bytes, `b` sums the values of `a`.
    for (char byte : data) b = (b + (a = (a + uint8_t(byte)) % 65521)) % 65521;
    return packed + Big(b << 16 | a);
}

}  // namespace

Color Picture::At(ivec2 pixel) const {
    // The pixel must lie inside the picture. In one 10 wide, pixel 3, 2 starts at byte (2 * 10 +
    // 3) * 4 = 92.
    const uint8_t* at = &pixels[(size_t(pixel.y) * size.x + pixel.x) * 4];
    return Color(at[0], at[1], at[2], at[3]) / 255.f;
}

void Picture::Save(const std::filesystem::path& png) const {
    std::string rows;
    for (int y = 0; y < size.y; y++) {
        // Each PNG row starts with its filter; 0 means the bytes are unchanged. Of each pixel's
        // four bytes three are written, without alpha, as the header says.
        rows += '\0';
        for (int x = 0; x < size.x; x++)
            rows.append(reinterpret_cast<const char*>(&pixels[(size_t(y) * size.x + x) * 4]), 3);
    }
    std::filesystem::create_directories(png.parent_path());
    std::ofstream(png, std::ios::binary) << "\x89PNG\r\n\x1a\n"
                                         << Chunk("IHDR" + Big(size.x) + Big(size.y) + std::string("\x08\x02\0\0\0", 5))
                                         << Chunk("IDAT" + Stored(rows)) << Chunk("IEND");
}

// A variable that is set but empty counts as well.
bool Picture::AreWanted() { return std::getenv("WARDKEEPER_PICTURES"); }

void Picture::Keep(const std::string& name) const {
    if (AreWanted()) Save(fmt::format("{}/{} {}x{}.png", std::getenv("WARDKEEPER_PICTURES"), name, size.x, size.y));
}
