/*
 * Builds a complete HTML page from tab-separated text files, one for each language. LegalPage
 * chooses the file and the key, TextOf fetches the title and the body, and Paragraphs turns the
 * body into markup. The file is read anew for both texts, so edits show without a restart.
 */
#include "server/main/Pages.h"

namespace {

constexpr const char* head =
    "<meta charset=utf-8><meta name=viewport content='width=device-width'>"
    "<style>body{background:#0d1530;color:#e8ecfa;font:18px/1.6 sans-serif;max-width:38em;margin:3em auto;"
    "padding:0 1.2em}h1{color:#ff8a1e}</style>";

/// A line reads "Account_Lang<tab>KEY<tab>text<tab>…", with "\n" between paragraphs.
std::string TextOf(const std::filesystem::path& file, const std::string& key) {
    // The closing tab keeps AGREE_TERMS from matching the line of AGREE_TERMS_TEXT.
    const std::string start = "Account_Lang\t" + key + '\t';
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);)
        if (line.starts_with(start)) return line.substr(start.size(), line.find('\t', start.size()) - start.size());
    return {};
}

std::string Paragraphs(const std::string& text) {
    std::string html = "<p>";
    // A break is two characters in the file, a backslash and an n, hence the extra step after it.
    for (size_t i = 0; i < text.size(); i++)
        if (text.compare(i, 2, "\\n") == 0)
            html += "</p><p>", i++;
        else if (text[i] == '<')
            html += "&lt;";
        else
            html += text[i];
    return html + "</p>";
}

}  // namespace

std::string LegalPage(const std::filesystem::path& texts, const std::string& name, const std::string& language) {
    // The language is part of a file's name, so only one that could be meant is looked for.
    std::error_code tooLong;
    // Given an error code, exists returns false for an overlong name instead of throwing.
    const bool known = !language.empty() &&
                       language.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ_") == language.npos &&
                       std::filesystem::exists(texts / (language + ".tsv"), tooLong);
    const auto file = texts / ((known ? language : "EN") + ".tsv");
    const std::string key = name == "terms" ? "AGREE_TERMS" : "AGREE_PRIVACY";
    // The direction follows the file in use: AR without its file falls back to English, which runs
    // left to right.
    const std::string title = TextOf(file, key), direction = known && language == "AR" ? "rtl" : "ltr";
    return "<!doctype html><html dir=" + direction + ">" + head + "<title>" + title + "</title><h1>" + title + "</h1>" +
           Paragraphs(TextOf(file, key + "_TEXT")) + "</html>";
}
