/// A device of its own for each test, whose way to the server may be disturbed.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include "game/api/HttpRequest.h"
#include "tests/play/Person.h"

class PlayTest : public testing::Test {
protected:
    ~PlayTest() override {
        VX::Http::HttpRequest::post = usual;
        std::filesystem::remove_all(folder);
    }
    const decltype(VX::Http::HttpRequest::post) usual = VX::Http::HttpRequest::post;
    const std::filesystem::path folder = testing::TempDir() + "rimward-play-" + std::to_string(getpid());
};
