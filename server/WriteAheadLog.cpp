#include "server/WriteAheadLog.h"

#include <ranges>

#include "server/Database.h"

namespace {

// SQLite's format. The log begins with a header, and so does each page; both end with the log's mark and a sum.
constexpr size_t logHeader = 32, pageHeader = 24, pageSize = 4096;

/// The log's mark. Pages that are left from an older log have another one.
std::string_view MarkOf(std::string_view header) { return header.substr(header.size() - 16, 8); }

uint32_t Number(std::string_view bytes, size_t at) {
    uint32_t number = 0;
    for (const char byte : bytes.substr(at, 4)) number = number << 8 | uint8_t(byte);
    return number;
}

using Sum = std::array<uint32_t, 2>;
Sum SumOf(std::string_view header) { return {Number(header, header.size() - 8), Number(header, header.size() - 4)}; }
/// Each checksum continues from that of the page before.
Sum Continue(Sum sum, std::string_view bytes) {
    for (Sum next; !bytes.empty(); bytes.remove_prefix(sizeof next)) {
        std::memcpy(&next, bytes.data(), sizeof next);
        sum[0] += next[0] + sum[1];
        sum[1] += next[1] + sum[0];
    }
    return sum;
}

/// Parts that a worn disk can't read stay zero.
std::string PageOf(const std::filesystem::path& file, int64_t offset) {
    std::string content(pageSize, '\0');
    std::ifstream(file, std::ios::binary).seekg(offset).read(content.data(), pageSize);
    return content;
}

}  // namespace

WriteAheadLog::WriteAheadLog(const std::filesystem::path& file) : file(file) {
    const auto log = std::filesystem::path(file) += "-wal";
    const size_t size = std::filesystem::exists(log) ? std::filesystem::file_size(log) : 0;
    while (text.size() < size) text += PageOf(log, int64_t(text.size()));
    text.resize(size);
    const std::string_view all = text, header = all.substr(0, logHeader);
    std::string_view last = header;
    for (size_t at = logHeader; at + pageHeader + pageSize <= all.size(); at += pageHeader + pageSize) {
        pages.push_back({last, all.substr(at, pageHeader), all.substr(at + pageHeader, pageSize)});
        last = pages.back().header;
    }
    if (pages.empty()) return;

    const bool isWhole = Number(header, 0) && Continue({}, header.substr(0, logHeader - 8)) == SumOf(header);
    // Whatever has damaged the header may have damaged many pages as well.
    const auto sound =
        std::ranges::find_if(pages, [](const Page& page) { return page.Offset() >= 0 && page.Was(page.content); });
    const std::string_view mark = MarkOf(isWhole || sound == pages.end() ? header : sound->header);
    std::erase_if(pages, [&](const Page& page) { return MarkOf(page.header) != mark; });
    const auto isReadable = [&](const Page& page) { return MarkOf(page.lastHeader) == mark && page.Was(page.content); };
    if (isWhole) readable = size_t(std::ranges::find_if_not(pages, isReadable) - pages.begin());
}

int64_t WriteAheadLog::Page::Offset() const { return (int64_t(Number(header, 0)) - 1) * int64_t(pageSize); }
bool WriteAheadLog::Page::EndsChange() const { return Number(header, 4) != 0; }
bool WriteAheadLog::Page::Was(std::string_view content) const {
    return Continue(Continue(SumOf(lastHeader), header.substr(0, 8)), content) == SumOf(header);
}

bool WriteAheadLog::HidesChanges() const {
    const auto hidden = std::span(pages).subspan(readable);
    return !hidden.empty() && std::ranges::any_of(hidden.first(hidden.size() - 1), &Page::EndsChange);
}

void WriteAheadLog::CopyFile(const std::filesystem::path& to, size_t count) const {
    std::ofstream copy(to, std::ios::binary);
    const auto size = int64_t(std::filesystem::file_size(file));
    for (int64_t offset = 0; offset < size; offset += pageSize) copy << PageOf(file, offset);

    // Each place gets its newest page, so the log is gone through from its end.
    std::set<int64_t> done;
    bool isOver = false;  // the last change may be half written
    for (const Page& page : std::span(pages).first(count) | std::views::reverse) {
        const int64_t offset = page.Offset();
        const bool isSound = page.Was(page.content);
        isOver = isOver || (isSound && page.EndsChange());
        if (!isOver || done.contains(offset)) continue;
        if (isSound) copy.seekp(offset) << page.content;
        // A page that is damaged in the log may have been moved into the file before.
        if (isSound || page.Was(PageOf(file, offset))) done.insert(offset);
    }
    if (!copy.flush()) throw Database::DiskFull("no room for " + to.string());
}
