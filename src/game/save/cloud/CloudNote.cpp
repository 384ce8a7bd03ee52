#include "save/cloud/CloudNote.h"

#include "data/RowReader.h"
#include "engine/files/Places.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "server/client/GameServer.h"
#include "text/ScriptLocalization.h"

void CloudNote::Describe(Fields<CloudNote>& fields) {
    fields.Add("term", &CloudNote::m_term);
}
void CloudNote::ShowLanguage() {
    SetText(GetComponent<UiLabel>(), GameServer::Inside()
                                         ? Format(ScriptLocalization::Get("Cloud/Alone"), Places::Data())
                                         : ScriptLocalization::Get(m_term));
}
