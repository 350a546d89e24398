using Orvo.Remoting.Analytics;

namespace Tirro.Learning;

internal sealed class DailyChallengeObjectiveCompletedEvent : ITypedEvent
{
    public string? Type;
    public string? Value;
}

internal sealed class DailyChallengeCompletedEvent : ITypedEvent
{
    public string? Result;
    public string? Value;
}

internal sealed class DailyChallengeRewardClaimedEvent : ITypedEvent
{
    public string? Type;
    public string? Value;
}

internal sealed class DailyChallengeShortcutUsedEvent : ITypedEvent
{
    public string? Value;
}

/// <summary>Reports what becomes of the daily challenge.</summary>
internal static class DailyChallengeAnalytics
{
    public static void Follow(DailyChallengeManager challenge)
    {
        challenge.OnObjectiveCompleted.AddListener(static (type, tier) =>
            Analytics.Track(new DailyChallengeObjectiveCompletedEvent { Type = type, Value = tier }));
        challenge.OnChallengeCompleted.AddListener(static (minutes, days) =>
            Analytics.Track(new DailyChallengeCompletedEvent { Result = minutes, Value = days }));
        challenge.OnRewardClaimed.AddListener(static (type, tier) =>
            Analytics.Track(new DailyChallengeRewardClaimedEvent { Type = type, Value = tier }));
        challenge.OnShortcutUsed.AddListener(static shortcut =>
            Analytics.Track(new DailyChallengeShortcutUsedEvent { Value = shortcut }));
    }
}
