/// What SQLite has written ahead of a file. SQLite reads its log itself, but only up to the first damaged byte; a
/// repair needs the rest, too.
#pragma once

#include "engine/Common.h"

class WriteAheadLog {
public:
    explicit WriteAheadLog(const std::filesystem::path& file);
    WriteAheadLog(const WriteAheadLog&) = delete;

    size_t Pages() const { return pages.size(); }
    /// How many pages come before the first damaged one.
    size_t ReadablePages() const { return readable; }
    /// Whether changes stand behind a damaged page. The last change doesn't count: a server that is killed may have
    /// written only half of it.
    bool HidesChanges() const;
    /// Copies the file and moves so many pages of the log into the copy, from the first one. Damaged ones are left out.
    void CopyFile(const std::filesystem::path& to, size_t count) const;

private:
    struct Page {
        std::string_view lastHeader, header, content;
        int64_t Offset() const;  // in the file
        bool EndsChange() const;
        /// Whether this content is what was written to the page.
        bool Was(std::string_view content) const;
    };

    std::filesystem::path file;
    std::string text;
    std::vector<Page> pages;
    size_t readable = 0;
};
