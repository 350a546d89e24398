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

internal static class DailyChallengeAnalytics
{
    public static void Subscribe(DailyChallengeManager challenge)
    {
        challenge.OnObjectiveCompleted.AddListener(OnDailyChallengeObjectiveCompleted);
        challenge.OnChallengeCompleted.AddListener(OnDailyChallengeCompleted);
        challenge.OnRewardClaimed.AddListener(OnDailyChallengeRewardClaimed);
        challenge.OnShortcutUsed.AddListener(OnDailyChallengeShortcutUsed);
    }

    public static void OnDailyChallengeObjectiveCompleted(string type, string tier) =>
        Analytics.Track(new DailyChallengeObjectiveCompletedEvent { Type = type, Value = tier });

    public static void OnDailyChallengeCompleted(string minutes, string days) =>
        Analytics.Track(new DailyChallengeCompletedEvent { Result = minutes, Value = days });

    public static void OnDailyChallengeRewardClaimed(string type, string tier) =>
        Analytics.Track(new DailyChallengeRewardClaimedEvent { Type = type, Value = tier });

    public static void OnDailyChallengeShortcutUsed(string shortcut) =>
        Analytics.Track(new DailyChallengeShortcutUsedEvent { Value = shortcut });
}
