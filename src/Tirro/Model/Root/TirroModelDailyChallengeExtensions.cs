namespace Tirro.Model;

using Orvo.Core;

public static class TirroModelDailyChallengeExtensions
{
    public static IMutableObservable<DailyChallengeData> DailyChallengeDataCursor(
        this IMutableObservable<TirroModel> model) => model.CursorDailyChallengeData();
}
