/// Terms and privacy policy as web pages, for the buttons in the game's settings.
#pragma once

#include "engine/Common.h"

/// `name` is "terms" or "privacy". The page is in English where the language is unknown.
std::string LegalPage(const std::filesystem::path& texts, const std::string& name, const std::string& language);
