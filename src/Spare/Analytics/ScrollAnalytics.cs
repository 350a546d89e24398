using Orvo.Remoting.Analytics;

namespace Orvo.UI.Visual;

/// <summary>How far a page was scrolled. Both positions are from 0 to 1.</summary>
public sealed class ScrollEvent : ITypedEvent
{
    public string? Id;
    public float X;
    public float Y;
}

/// <summary>Reports the position of a scroll view when it has moved.</summary>
public sealed class ScrollAnalytics : BasicBehaviour
{
    /// <summary>The smallest movement that is reported, in layout units.</summary>
    private const float MinDistance = 10;

    public required ScrollView TargetScrollRect { get; init; }

    public required string Identifier { get; init; }

    /// <summary>The seconds between two reports.</summary>
    public float SamplingInterval { get; init; } = 1;

    protected override void StartStep()
    {
        if (Identifier.Length == 0)
            Log.Error("Please set identifier!");
        else
            StartRoutine(ReportPositions());
    }

    private IEnumerator<Wait> ReportPositions()
    {
        var lastPosition = new Vector2(float.NegativeInfinity);
        while (true)
        {
            var position = TargetScrollRect.Content.Position;
            if (Vector2.Distance(position, lastPosition) > MinDistance)
            {
                lastPosition = position;
                var normalisedPosition = TargetScrollRect.NormalisedPosition;
                Analytics.Track(
                    new ScrollEvent { Id = Identifier, X = normalisedPosition.X, Y = normalisedPosition.Y });
            }

            yield return Wait.Seconds(SamplingInterval);
        }
    }
}
