/*
 * Completes the campaign table after its fields are read and answers look-ups by dungeon, node,
 * map and stage. OnMapValue takes the goal and defeat texts apart, files the campaign dungeons
 * under text keys made by KeyOf, sorts them by id and notes the tutorial dungeon. The look-ups by
 * map or node build the same keys, so they need OnMapValue to have run. A missing row raises in
 * some look-ups and gives an empty result or a default number in others.
 */
#include "game/config/dungeon_config.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/config/reading/enum_parse.h"
#include "game/config/reading/rows.h"
#include "game/records/row_key.h"

namespace config {

static const Tables<DungeonConfig> tables;

std::string IDungeonInfo::MimicId() const {
    // Dungeon overrides this and gives an empty id instead when it has no mimic, so MayMimicAppear
    // is the test to use.
    Raise(ErrorKind::NotImplemented, "dungeon " + std::to_string(id) + " has no mimic");
}

DungeonMode Dungeon::GetMode() const { return EnumParseUtils::Parse(mode, DungeonMode::SCENARIO); }
void Dungeon::ParseMimicValue() {
    // Goes by position, not by the names before the equals sign: "id=50_1_12" and "rate=0.05" give
    // the id 50_1_12 and the rate 0.05. A list of any other length means no mimic, while an entry
    // without a value raises.
    if (mimic.size() != 2) return;
    auto value = [](const std::string& text) {
        auto pieces = Split(text, "=");
        if (pieces.size() < 2) Raise(ErrorKind::BadData, "mimic: '" + text + "' lacks its value");
        return pieces[1];
    };
    mimicId = value(mimic[0]);
    mimicAppearRate = float(ToNumber<double>(value(mimic[1])));
    mimicMayAppear = true;
}

static void TakeApart(const std::string& rawValue, std::string_view separator, std::string& name,
                      std::vector<std::string>& cookies) {
    cookies = Split(rawValue, separator);
    // The first piece is moved out as the name, then its emptied place is erased, so cookies keeps
    // only what followed.
    name = std::move(cookies.front());
    cookies.erase(cookies.begin());
}
Goal::Goal(std::string text) : rawValue(std::move(text)) { TakeApart(rawValue, ".", name, cookies); }
LosingCondition::LosingCondition(std::string text) : rawValue(std::move(text)) {
    TakeApart(rawValue, "_", name, cookies);
}

void Stage::ProcessGoals() { processedGoals = std::vector<Goal>(goals.begin(), goals.end()); }
void Stage::ProcessLosingConditions() {
    processedLosingConditions = std::vector<LosingCondition>(losingConditions.begin(), losingConditions.end());
}
void ProcessStages(const OrderedMap<Ref<Stage>>& stages) {
    for (auto& [id, stage] : stages) {
        stage->ProcessGoals();
        stage->ProcessLosingConditions();
    }
}

static std::string KeyOf(int mapId, ScenarioDifficulty difficulty) {
    return std::to_string(mapId) + "_" + ToText(difficulty);
}
static std::string KeyOf(int mapId, int nodeOrder, ScenarioDifficulty difficulty) {
    return RowKey({mapId, nodeOrder}) + "_" + ToText(difficulty);
}

void DungeonConfig::OnMapValue(std::string_view) {
    ProcessStages(stages);
    // Only campaign dungeons are indexed and have their mimic read; the tutorial's are left out of
    // both maps.
    for (auto& [id, dungeon] : dungeons) {
        tableMap[KeyOf(dungeon->mapId, dungeon->GetDifficulty())].push_back(dungeon);
        auto& node = nodes[KeyOf(dungeon->mapId, dungeon->nodeOrder, dungeon->GetDifficulty())];
        // If two dungeons share a node, the first in table order stays.
        if (!node) node = dungeon;
        dungeon->ParseMimicValue();
    }
    // The first and last dungeon of a map are read off the ends of these lists, so they must
    // ascend by id.
    for (auto& [key, list] : tableMap) std::ranges::stable_sort(list, {}, &Dungeon::id);
    if (!dungeonTutorial.empty()) tutorial = dungeonTutorial.begin()->second;
}

Ref<MapInfo> DungeonConfig::GetFirstMap() const {
    // Compares ids and so doesn't depend on the order of the rows. A table without maps gives an
    // empty Ref.
    Ref<MapInfo> first;
    for (auto& [id, info] : map)
        if (!first || info->id < first->id) first = info;
    return first;
}
Ref<MapInfo> DungeonConfig::GetHighestMap() const {
    Ref<MapInfo> last;
    for (auto& [id, info] : map)
        if (!last || info->id > last->id) last = info;
    return last;
}
Ref<MapInfo> DungeonConfig::GetMapInfo(int mapId) const { return RowOf(map, mapId); }

const std::vector<Ref<Dungeon>>& DungeonConfig::GetListDungeons(int mapId, ScenarioDifficulty difficulty) const {
    return ListOf(tableMap, KeyOf(mapId, difficulty));
}
Ref<Dungeon> DungeonConfig::GetDungeonInfo(int id) const {
    auto dungeon = RowOf(dungeons, id);
    // The campaign is searched first, so it wins if a tutorial dungeon has the same id.
    return dungeon ? dungeon : RowOf(dungeonTutorial, id);
}
Ref<Dungeon> DungeonConfig::GetDungeonInfo(int mapId, int nodeOrder, ScenarioDifficulty difficulty) const {
    if (auto dungeon = RowOf(nodes, KeyOf(mapId, nodeOrder, difficulty))) return dungeon;
    LogError("Not found dungeon: map: {} node: {} Difficulty: {}", mapId, nodeOrder, ToText(difficulty));
    return {};
}
std::optional<int> DungeonConfig::ParseNodeId(std::string_view text) const {
    try {
        const auto parts = Split(text, "_");
        // Raised only to share the catch below, which logs it and gives nullopt.
        if (parts.size() < 3) Raise(ErrorKind::BadData, fmt::format("'{}' lacks map, node or difficulty", text));
        return GetDungeonInfo(ToNumber<int>(parts[0]), ToNumber<int>(parts[1]), ToEnum<ScenarioDifficulty>(parts[2]))
            ->id;
    } catch (const Error& error) {
        LogError("Parse node id error: {}", error.Message());
        return std::nullopt;
    }
}
int DungeonConfig::GetMapIdOf(int dungeonId) const {
    // Tutorial dungeons aren't searched here, unlike in GetDungeonInfo by id.
    auto dungeon = RowOf(dungeons, dungeonId);
    if (!dungeon) Raise(ErrorKind::MissingKey, "Cannot get map id of dungeon id " + std::to_string(dungeonId));
    return dungeon->mapId;
}
int DungeonConfig::GetDungeonIdOfLastDungeonOfMap(int mapId) const {
    // A difficulty without dungeons yields -1, which can't beat a real id: 12, 30 and -1 give 30.
    int last = -1;
    for (auto each : EnumMembers<ScenarioDifficulty>())
        last = std::max(last, GetDungeonIdOfLastDungeonOfMap(mapId, each));
    return last;
}
int DungeonConfig::GetDungeonIdOfLastDungeonOfMap(int mapId, ScenarioDifficulty difficulty) const {
    auto& list = GetListDungeons(mapId, difficulty);
    return list.empty() ? -1 : list.back()->id;
}
int DungeonConfig::GetDungeonIdOfFirstDungeonOfMap(int mapId, ScenarioDifficulty difficulty) const {
    auto& list = GetListDungeons(mapId, difficulty);
    return list.empty() ? 0 : list.front()->id;
}

Ref<Stage> DungeonConfig::GetStageInfo(int stageId) const {
    auto stage = RowOf(stages, stageId);
    if (!stage) Raise(ErrorKind::MissingKey, "there is no stage " + std::to_string(stageId));
    return stage;
}
Ref<ScenarioDifficultyInfo> DungeonConfig::GetDifficultyInfo(ScenarioDifficulty wanted) const {
    for (auto& [key, info] : difficulty)
        if (info->GetDifficulty() == wanted) return info;
    return {};
}

std::vector<int> DungeonConfig::DungeonIds() const {
    std::vector<int> ids;
    for (auto& [key, dungeon] : dungeons) ids.push_back(dungeon->id);
    return ids;
}

}
