#pragma once
#include <memory>

class World;

// Makes a world's sounds heard. Without a sound card it stays silent.
class SoundDevice {
public:
    explicit SoundDevice(World& world);
    ~SoundDevice();

private:
    struct Al;
    void frame();
    World& _world;
    unsigned _following = 0;
    std::unique_ptr<Al> _al;
};
