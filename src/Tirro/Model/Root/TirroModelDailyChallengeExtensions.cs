namespace Tirro.Model;

using Orvo.Core;

/// <summary>The cursor to the daily challenge under the name of its type.</summary>
public static class TirroModelDailyChallengeExtensions
{
    public static IMutableObservable<DailyChallengeData> DailyChallengeDataCursor(
        this IMutableObservable<TirroModel> model) => model.CursorDailyChallengeData();
}
