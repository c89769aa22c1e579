/*
 * Takes one GameDataGenerator through two turns and checks the text it makes of the latest turn,
 * first with a label before each value, then as a bare row.
 */
#include "game/battle/board/GameDataGenerator.h"
#include "BoardFixture.h"

struct GameDataGeneratorTest : BoardTest {};

TEST_F(GameDataGeneratorTest, TellsTheBlocksOfTheLastTurn) {
    GameDataGenerator data({.deviceId = "phone", .mapId = 2, .mapName = "Meadow", .districtId = 3, .gameId = 77});
    EXPECT_EQ(data.generateLastTurnCSV(true), "");
    data.addTurn();
    data.addBlock(Element::Ice, 3);
    data.endTurn(4);
    EXPECT_EQ(data.generateLastTurnCSV(false),
              "DeviceId:phone,\nMapId:2,\nMapName:Meadow,\nDistrictId:3,\nGameId:77,\nTurn:1,\nTurn Time:4,\n"
              "Number Of Blocks:1,\nBlocks:Unknown(3)");

    lay("TTT.HHHH\nFWF");
    // addTurn() opens turn 2, so the row no longer shows the Ice block entered in turn 1.
    data.addTurn();
    for (auto& block : board->getComboList())
        data.addBlock(board->find(block[0])->diceTopFaceElementType(), static_cast<int>(block.size()));
    data.endTurn(12.5);
    EXPECT_EQ(data.generateLastTurnCSV(true), "phone,2,Meadow,3,77,2,12.5,2,H(3);Y(3)");
}
