/*
 * Reads binary files whole or in pieces into memory and hands out their contents from a position
 * that moves forward, and gathers bytes in memory until Save writes them. Counts and blocks are
 * checked against the bytes that are left, and damage ends in an exception with path and position.
 */
#include "engine/core/Binary.h"

static_assert(std::endian::native == std::endian::little, "files hold numbers as little-endian machines do");

BinaryReader::BinaryReader(const std::filesystem::path& path, std::string_view kind) : path(path.string()) {
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    // The file is opened at its end, so the position is its size; -1 stands for a file that didn't
    // open.
    const std::streamoff size = file ? static_cast<std::streamoff>(file.tellg()) : -1;
    if (size < 0) throw std::runtime_error(this->path + ": can't be opened");
    file.seekg(0);
    Fetch(file, static_cast<std::size_t>(size));
    if (ReadText() != kind) throw std::runtime_error(this->path + ": is not of the kind \"" + std::string(kind) + '"');
}

BinaryReader::BinaryReader(const std::filesystem::path& path, const Piece& piece) : path(path.string()) {
    // A failed opening shows up in Fetch, whose read then fails too.
    std::ifstream file(path, std::ios::binary);
    file.seekg(static_cast<std::streamoff>(piece.from));
    Fetch(file, piece.size);
}

void BinaryReader::Fetch(std::istream& file, std::size_t size) {
    bytes.resize(size);
    if (!file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(size)))
        throw std::runtime_error(path + ": can't be read");
}

std::size_t BinaryReader::ReadCount(std::size_t size) {
    const auto count = Read<std::uint32_t>();
    // Dividing avoids the overflow that count * size could have. With 10 bytes left and a size of
    // 4, at most 2 pass. The size must not be 0.
    Check(count <= (bytes.size() - at) / size);
    return count;
}

std::string BinaryReader::ReadText() {
    const auto length = Read<std::uint8_t>();
    return {reinterpret_cast<const char*>(Take(length, 1)), length};
}

void BinaryReader::Check(bool sound) const {
    if (!sound) throw std::runtime_error(path + ": damaged near byte " + std::to_string(at));
}

void BinaryReader::Finish() const { Check(at == bytes.size()); }

const std::byte* BinaryReader::Take(std::size_t count, std::size_t size) {
    Check(count <= (bytes.size() - at) / size);
    const std::byte* from = bytes.data() + at;
    at += count * size;
    return from;
}

void BinaryWriter::WriteText(std::string_view text) {
    // The length is stored in one byte.
    if (text.size() > 255) throw std::runtime_error("a name is too long: " + std::string(text));
    Write(static_cast<std::uint8_t>(text.size()));
    bytes += text;
}

void BinaryWriter::Save(const std::filesystem::path& path) const {
    std::ofstream file(path, std::ios::binary);
    // Flushing brings out errors that buffering would hide until the file closes.
    if (!file.write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush())
        throw std::runtime_error(path.string() + ": can't be written");
}
