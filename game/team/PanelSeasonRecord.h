/// Tells where the club finished, season by season.
#pragma once

#include "engine/canvas/Element.h"
#include "game/records/Games.h"

// One season's row. It keeps no record, only the parts it writes to.
class PanelSeasonRecordInfo : public Component {
public:
    // Sets each part anew, so a row can be used again for another season.
    void Show(const VX::Data::SeasonRecordInfo& record);

private:
    Ref<Text> txtSeason, txtRanking, txtPlayoff;
    Ref<Image> imgPlace;

    NAMES(PanelSeasonRecordInfo, txtSeason, txtRanking, txtPlayoff, imgPlace)
};

class PanelSeasonRecord : public Component {
    void Shown() override;

    std::vector<Ref<PanelSeasonRecordInfo>> list;
    // Seen only while the list is empty.
    Ref<Object> txtNone;

    NAMES(PanelSeasonRecord, list, txtNone)
};
