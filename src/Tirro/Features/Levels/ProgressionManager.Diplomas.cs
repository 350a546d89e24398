using Modules.Init;
using Orvo.Core.User;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Levels;

// Diplomas, and how levels are shown.
public sealed partial class ProgressionManager
{
    /// <summary>How many certificates can be requested at once. After that, one more can be requested each
    /// minute.</summary>
    private const int MaxDiplomaRequests = 6;

    private const float SecondsPerDiplomaRequest = 60;

    public IReadOnlyList<ProgressionUIConfig> UiConfigs => ProgressionUIConfig.All;

    public IReadOnlyList<Diploma> DiplomaUiConfigs { get; private set; } = Diploma.All;

    private static IMutableObservable<int> DiplomaRequests => Progression.CursorDiplomasRequested();

    public ProgressionUIConfig? GetUIConfig(ProgressionCategory category) =>
        UiConfigs.FirstOrDefault(config => config.Category == category);

    public Diploma? GetDiplomaConfig(string id) => DiplomaUiConfigs.FirstOrDefault(diploma => diploma.Id == id);

    public Diploma? GetDiplomaConfigWithUnitId(string unitId) =>
        DiplomaUiConfigs.FirstOrDefault(diploma => diploma.UnitId == unitId);

    /// <summary>Returns the text for a milestone level, or "" for any other level.</summary>
    public string GetMilestoneLevelCopy(ProgressionCategory category, int level) =>
        ProgressionMetaData?.MilestoneData.GetValueOrDefault((category, level)) ?? "";

    /// <summary>Counts a requested certificate. Returns false if there were too many in the last minutes.</summary>
    public bool GrantDiplomaRequest()
    {
        if (DiplomaRequests.Value >= MaxDiplomaRequests)
            return false;
        DiplomaRequests.Swap(static count => count + 1);
        return true;
    }

    public void ReduceDiplomaRequestCount() => DiplomaRequests.Swap(static count => Math.Max(0, count - 1));

    public void ResetDiplomaRequests() => DiplomaRequests.Reset(0);

    private async Task LimitDiplomaRequests()
    {
        await ServiceManager.DependOn<UsageModel>(typeof(ProgressionManager));
        if (!Exists)
            return;
        ResetDiplomaRequests();
        StartRoutine(ReduceRequestsRegularly());
    }

    private IEnumerator<Wait> ReduceRequestsRegularly()
    {
        while (true)
        {
            yield return Wait.UnscaledSeconds(SecondsPerDiplomaRequest);
            ReduceDiplomaRequestCount();
        }
    }

    /// <summary>Takes the names and last modules of the diplomas from the published content.</summary>
    private void ReadDiplomas(JsonNode diplomas) => DiplomaUiConfigs =
    [
        .. DiplomaUiConfigs.Select(diploma =>
            diplomas.Items.FirstOrDefault(entry => entry["id"].AsText == diploma.Id) is not { } entry ? diploma
                : diploma with
                {
                    Name = entry.Has("name") ? entry["name"].AsText : diploma.Name,
                    UnlockedAt = entry.Has("unlocked_at") ? entry["unlocked_at"].AsInt : diploma.UnlockedAt,
                }),
    ];
}
