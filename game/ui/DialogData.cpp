/*
 * Turns the raw columns of a dialog row into the fields that the dialog window reads, and builds
 * such turns in code too. While parse looks texts up by key and splits content into sentences and
 * emotions, setDialogData takes finished texts and leaves soundAssetKey empty.
 */
#include "game/ui/DialogData.h"

#include "engine/text/TextStore.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/JsonText.h"
#include "game/core/ObjectExtensions.h"

void DialogData::parse() {
    assetKey = paper_doll_asset_key;
    displayName = localised(paper_doll_name);
    soundAssetKey = sound_asset_key;
    // A number other than 3 or 7 passes the cast as it is; the dialog window puts whatever isn't
    // Left on the right.
    real_Direction = static_cast<Direction>(direction);
    real_Position = static_cast<Position>(position);
    backgroundDim = background_dim != 0;
    // Both lists start empty, so parsing again doesn't append a second set, and they grow
    // together: entry i of one belongs to entry i of the other.
    sentenceList.clear();
    emotionList.clear();
    for (auto& sentence : parseJsonArray(content)) {
        sentenceList.push_back(localised(ObjectExtensions::ToText(sentence.at("sentence"))));
        emotionList.push_back(static_cast<Emotion>(ObjectExtensions::ToInt(sentence.at("emotion"))));
    }
}

DialogData DialogData::setDialogData(std::string assetKey, std::string displayName, std::vector<std::string> sentences,
                                     std::vector<Emotion> emotions, bool isLeft, Position position, bool dim) {
    DialogData turn;
    turn.assetKey = std::move(assetKey);
    turn.displayName = std::move(displayName);
    turn.sentenceList = std::move(sentences);
    turn.emotionList = std::move(emotions);
    turn.real_Direction = isLeft ? Direction::Left : Direction::Right;
    turn.real_Position = position;
    turn.backgroundDim = dim;
    return turn;
}

std::vector<DialogData> DialogData::withIds(const std::vector<int>& dialogIds) {
    std::vector<DialogData> turns;
    // One query for each id keeps the given order and repeats: {7, 3, 7} gives the turns of 7, of
    // 3 and of 7 again.
    for (int id : dialogIds)
        for (auto& turn : DatabaseZManager::getDataFromDB<DialogData>(QueryEnum::GetDialogDataByDialogId, {id}))
            turns.push_back(*turn);
    return turns;
}
