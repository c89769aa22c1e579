#pragma once
#include "engine/data/Records.h"
#include "game/core/DataModelBase.h"

#include <memory>
#include <string>
#include <vector>

// One speaker's turn in a story dialog, a row of tbl_dialog
struct DialogData : DataModelBase {
    enum class Direction { Right = 3, Left = 7 };        // where the speaker stands
    enum class Position { P_1 = 1, P_2, P_3, P_4, P_5 }; // how high the box lies
    enum class Emotion { None, Happy, Shock, Angry, Sad, Sweat, Question, Evil };

    int dialog_id = 0;
    std::string paper_doll_name, paper_doll_asset_key; // a key; the speaker's figure
    int direction = 7, position = 1, background_dim = 0;
    std::string content, sound_asset_key;
    FIELDS(DialogData, DataModelBase, dialog_id, paper_doll_name, paper_doll_asset_key, direction, position,
           background_dim, content, sound_asset_key)

    std::string assetKey, displayName, soundAssetKey;
    Direction real_Direction = Direction::Left;
    Position real_Position = Position::P_1;
    bool backgroundDim = false;
    std::vector<std::string> sentenceList;
    std::vector<Emotion> emotionList;

    // A turn made in code, with texts as they are shown
    static DialogData setDialogData(std::string assetKey, std::string displayName, std::vector<std::string> sentences,
                                    std::vector<Emotion> emotions, bool isLeft, Position position, bool dim);
    static std::vector<DialogData> withIds(const std::vector<int>& dialogIds); // from the table, in this order

protected:
    void parse() override;
};
ENUMERATORS(DialogData::Emotion, None, Happy, Shock, Angry, Sad, Sweat, Question, Evil)
