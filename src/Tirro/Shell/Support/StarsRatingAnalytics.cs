/*
 * Sends one event when the rating popup is shown and another with its result, both with the same
 * trigger source. SetStars sends nothing and only keeps the number for the second event.
 */
using Orvo.Remoting.Analytics;
using Tirro.Events.UI;

namespace Tirro.Shell;

/// <summary>Reports what happens in the rating popup.</summary>
public sealed class StarsRatingAnalytics
{
    /// <summary>
    /// Reported if the learner chooses no stars.
    /// </summary>
    private int _stars = 5;

    /// <summary>What led to the popup.</summary>
    public string TriggerSource { get; init; } = "";

    public void OnRatingTriggersShown() => Analytics.Track(new RatingTriggerEvent { TriggerSource = TriggerSource });

    public void SetStars(int star) => _stars = star;

    public void OnRatingTriggersResult(string result) => Analytics.Track(new FeedbackRatingVisitEvent
    {
        Result = result, TriggerSource = TriggerSource, Stars = _stars,
    });
}
