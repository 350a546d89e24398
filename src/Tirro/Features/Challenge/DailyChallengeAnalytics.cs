using Orvo.Remoting.Analytics;

namespace Tirro.Challenge;

/// <summary>Reports a completed objective: its type, and the tier of its chest as the value.</summary>
internal sealed class DailyChallengeObjectiveCompletedEvent : ITypedEvent
{
    public string? Type;
    public string? Value;
}

/// <summary>Reports that all objectives of a day are completed: the minutes since midnight as the result, and the
/// length of the streak in days as the value.</summary>
internal sealed class DailyChallengeCompletedEvent : ITypedEvent
{
    public string? Result;
    public string? Value;
}

/// <summary>Reports an opened chest: the type of its objective, and its tier as the value.</summary>
internal sealed class DailyChallengeRewardClaimedEvent : ITypedEvent
{
    public string? Type;
    public string? Value;
}

/// <summary>Reports that the learner followed a link from the challenge, with the link's type as the value.</summary>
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
