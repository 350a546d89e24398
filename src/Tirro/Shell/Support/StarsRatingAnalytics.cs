using Orvo.Remoting.Analytics;
using Tirro.Events.UI;

namespace Tirro.Shell;

/// <summary>Reports that the learner was asked for stars, how many they chose, and where that has led them.</summary>
public sealed class StarsRatingAnalytics
{
    private int _stars = 5;

    /// <summary>What the question followed on.</summary>
    public string TriggerSource { get; init; } = "";

    public void OnRatingTriggersShown() => Analytics.Track(new RatingTriggerEvent { TriggerSource = TriggerSource });

    public void SetStars(int star) => _stars = star;

    public void OnRatingTriggersResult(string result) => Analytics.Track(new FeedbackRatingVisitEvent
    {
        Result = result, TriggerSource = TriggerSource, Stars = _stars,
    });
}
