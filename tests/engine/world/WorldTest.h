/// A world of its own for each test, and a picture of it.
#pragma once

#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/graphics/Device.h"
#include "engine/world/WorldPainter.h"

class WorldTest : public testing::Test {
protected:
    ~WorldTest() override {
        World::DestroyAll();
    }

    /// An object with one component, which `fill` may change before it comes to life.
    template <class T>
    static T* Put(const glm::vec3& at, const std::function<void(T&)>& fill = {}, Object* parent = nullptr) {
        Object* object = Object::Create("thing", parent);
        object->SetPosition(at);
        auto* component = new T;
        if (fill) fill(*component);
        object->AddComponent(component);
        return component;
    }
};

class PictureTest : public WorldTest {
protected:
    static constexpr int width = 360, height = 640;

    static Device& Screen() {
        static Device device({.title = "test", .width = width, .height = height, .window = false});
        return device;
    }
    PictureTest() {
        Screen();
        painter = std::make_unique<WorldPainter>();
    }

    void Draw() {
        Screen().Begin();
        painter->Draw(width, height);
        picture = Screen().Picture();
    }
    /// The mean colour around a pixel, counted from the lower left corner.
    Colour At(glm::vec2 pixel, int reach = 1) const {
        glm::vec4 sum(0);
        for (int y = -reach; y <= reach; y++)
            for (int x = -reach; x <= reach; x++) {
                const size_t at = (size_t(height - 1 - int(pixel.y) - y) * width + size_t(int(pixel.x) + x)) * 4;
                for (int part = 0; part < 4; part++) sum[part] += picture.pixels.at(at + size_t(part)) / 255.f;
            }
        sum /= float((2 * reach + 1) * (2 * reach + 1));
        return {sum.r, sum.g, sum.b, sum.a};
    }

    std::unique_ptr<WorldPainter> painter;
    Bitmap picture;
};
