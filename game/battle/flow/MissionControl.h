#pragma once

// What the pause asks of the scene in which a mission is played: a battle, or the map between them.
class MissionControl {
public:
    virtual bool canPause() const = 0;
    virtual void setPaused(bool paused) = 0;
    virtual float inGameSpeed() const = 0;
    virtual void setInGameSpeed(float speed) = 0; // of all but the moves
    virtual void quitMission() = 0;               // the player gives up

protected:
    ~MissionControl() = default;
};
