/// Compact files of our own: written in order, read back in the same order. A file that ends too early, or holds
/// more than it can, is refused with its path.
#pragma once

#include "engine/Common.h"

class BinaryReader {
public:
    /// `kind` names what the file has to hold, with its version: "clips 1".
    BinaryReader(const std::filesystem::path& path, std::string_view kind);
    /// A part of a file that has been read before.
    struct Piece {
        std::size_t from = 0, size = 0;
    };
    BinaryReader(const std::filesystem::path& path, const Piece& piece);

    template <class Value>
    Value Read() {
        Value value;
        std::memcpy(&value, Take(1, sizeof value), sizeof value);
        return value;
    }
    template <class Value>
    std::vector<Value> ReadMany(std::size_t count) {
        const std::byte* from = Take(count, sizeof(Value));
        std::vector<Value> values(count);
        if (count > 0) std::memcpy(values.data(), from, count * sizeof(Value));
        return values;
    }
    /// How many things follow, each of which takes at least `size` bytes. A damaged count is refused when the rest of
    /// the file has no room for so many.
    std::size_t ReadCount(std::size_t size = 1);
    std::string ReadText();

    std::size_t At() const { return at; }
    void Check(bool sound) const;  // throws unless the content is sound
    void Finish() const;           // throws if anything is left over

private:
    void Fetch(std::istream& file, std::size_t size);
    const std::byte* Take(std::size_t count, std::size_t size);

    std::string path;
    std::vector<std::byte> bytes;
    std::size_t at = 0;
};

class BinaryWriter {
public:
    explicit BinaryWriter(std::string_view kind) { WriteText(kind); }

    template <class Value>
    void Write(const Value& value) {
        WriteMany(std::span(&value, 1));
    }
    template <class Value, std::size_t Extent>
    void WriteMany(std::span<Value, Extent> values) {
        static_assert(std::is_trivially_copyable_v<Value>);
        bytes.append(reinterpret_cast<const char*>(values.data()), values.size_bytes());
    }
    void WriteCount(std::size_t count) { Write(static_cast<std::uint32_t>(count)); }
    void WriteText(std::string_view text);

    void Save(const std::filesystem::path& path) const;

private:
    std::string bytes;
};
