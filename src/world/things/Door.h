#pragma once

#include <memory>

#include "src/world/entity/Entity.h"

namespace game {

struct DoorRecord {
    /// Its row of TB_door, and its id on the stage.
    int doorId = 0;
    engine::Point position;
    /// The server has opened it already.
    bool isActive = false;
};

/// The gate that is seen where a map leads on. It is shut until the server opens it, and never
/// shuts again. Whether the hero stands in it, and where that takes him, is the scene's business.
class Door : public Entity {
public:
    /// None without a row.
    static std::shared_ptr<Door> create(Stage& stage, const DoorRecord& record);
    Door(Stage& stage, const DoorRow& row, bool isActive);

    /// What kind it is, and where it leads.
    const DoorRow& row() const { return mRow; }
    bool isActive() const { return mIsActive; }
    /// Opens it and pushes `fight::DoorOpened`, unless it is open.
    void activate();

    void animationCompleteEvent(const std::string& movement) override;

protected:
    void onEnter() override;

private:
    void showState();

    const DoorRow& mRow;
    bool mIsActive;
};

}  // namespace game
