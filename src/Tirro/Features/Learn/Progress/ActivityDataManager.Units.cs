using Tirro.Model;

namespace Tirro.Learn;

// Units, which are sets of modules. A unit is identified by its number and its path, "standard" or "baritone".
public sealed partial class ActivityDataManager
{
    public JsonNode GetLessonsForUnit(int unitNumber, string tuningType)
    {
        if (ActivityNodes is null)
            Log.Warning("ActivityDataManager: activityNodes not initialized when GetLessonsForUnit was called");
        return LessonsOf(unitNumber, tuningType).ToJsonArray();
    }

    public IReadOnlyList<string> GetModulesForUnit(int unitNumber, string tuningType) =>
        CollectionsOf(LessonsOf(unitNumber, tuningType));

    public int GetUnitModuleAmount(int unit, string tuningType) => GetModulesForUnit(unit, tuningType).Count;

    /// <summary>Whether all modules of a unit are completed. That is true for a unit without modules.</summary>
    public bool GetUnitCompleted(int unit, string tuningType) =>
        GetUnitModulesCompleted(unit, tuningType) == GetUnitModuleAmount(unit, tuningType);

    public int GetUnitModulesCompleted(int unit, string tuningType) => GetModulesForUnit(unit, tuningType).Count(
        module => ContentVisitData.Value.GetCollectionCompletionState(module) == CompletionState.Completed);

    public int GetLessonsCompletedInUnit(int unit, string tuningType) => GetModulesForUnit(unit, tuningType).Sum(
        module => ContentVisitData.Value.CollectionLessonsCompleted.TryGetValue(module, out var lessons)
            ? lessons.Split(',').Length : 0);

    /// <summary>Returns the rewards for a module that was just completed. If it was the last one of its unit, there is
    /// another for the unit.</summary>
    public IEnumerable<ProgressionSubtype> GetRewards(string module)
    {
        JsonNode[] lessons = [.. Nodes.Where(node => HasValue(node, CollectionKey, module))];
        if (lessons.Length == 0)
            yield break;
        yield return Array.Exists(lessons, static lesson => lesson.Has("chords"))
            ? ProgressionSubtype.CompleteModuleChords : ProgressionSubtype.CompleteModuleSkill;
        if (GetUnitCompleted(lessons[0]["unit_number"].AsInt, lessons[0]["tuning_type"].AsText))
            yield return ProgressionSubtype.CompleteUnit;
    }

    private IEnumerable<JsonNode> LessonsOf(int unit, string tuningType) =>
        Nodes.Where(node => HasValue(node, "unit_number", unit) && HasValue(node, "tuning_type", tuningType));
}
