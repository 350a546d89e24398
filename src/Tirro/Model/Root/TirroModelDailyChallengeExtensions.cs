namespace Tirro.Model;

/// <summary>Another name for the model's generated cursor to the daily challenge.</summary>
public static class TirroModelDailyChallengeExtensions
{
    public static IMutableObservable<DailyChallengeData> DailyChallengeDataCursor(
        this IMutableObservable<TirroModel> model) => model.CursorDailyChallengeData();
}
