namespace Orvo.UI.Visual;

/// <summary>Which segments light up: the one at the value, all up to it, or all from it on.</summary>
public enum DiscreteMeterMode
{
    NearestActive,
    MinToActive,
    ActiveToMax,
}

/// <summary>A meter whose segments light up to show a value. If the value changes, the meter follows
/// gradually.</summary>
public class DiscreteMeter : ValueBehaviour<float>
{
    /// <summary>A time so long that all segments reach their final state in one step.</summary>
    private const float InstantSeconds = 1000;

    private float _displayed;

    public IReadOnlyList<Group> ActiveMeterSegments { get; set; } = [];

    /// <summary>How much the opacity of a segment that lights up grows per second.</summary>
    public float SwitchOnRate { get; set; } = 10;

    /// <summary>How much the opacity of a segment that goes out falls per second.</summary>
    public float SwitchOffRate { get; set; } = 2;

    /// <summary>How fast the meter follows a rising value, in segments per second.</summary>
    public float MeterRiseRate { get; set; } = 5;

    /// <summary>How fast the meter follows a falling value, in segments per second.</summary>
    public float MeterFallRate { get; set; } = 5;

    /// <summary>The value of the first segment.</summary>
    public int SegmentIndexBase { get; set; }

    public DiscreteMeterMode DisplayMode { get; set; }

    public int SegmentCount => ActiveMeterSegments.Count;

    protected override void EnableStep()
    {
        _displayed = CurrentValue;
        UpdateSegments(InstantSeconds);
    }

    protected override void UpdateStep() => UpdateSegments(Stage.Running.Clock.Delta);

    private static float Approach(float value, float target, float rise, float fall) =>
        target > value ? Math.Min(target, value + Math.Max(0, rise)) : Math.Max(target, value - Math.Max(0, fall));

    private void UpdateSegments(float seconds)
    {
        var previous = _displayed;
        _displayed = Approach(_displayed, CurrentValue, MeterRiseRate * seconds, MeterFallRate * seconds);
        // Everything between the previous and the new value lights up, so that a jump skips no segment.
        var low = DisplayMode == DiscreteMeterMode.MinToActive ? SegmentIndexBase - 1 : Math.Min(_displayed, previous);
        var high = DisplayMode == DiscreteMeterMode.ActiveToMax
            ? SegmentIndexBase + SegmentCount + 1
            : Math.Max(_displayed, previous);
        for (var i = 0; i < SegmentCount; i++)
        {
            float centre = i + SegmentIndexBase;
            // Up to half a segment outside of the range, segments are fully lit. From a whole segment on they are dark.
            var target = Math.Clamp(2 - Math.Abs(2 * (Math.Min(centre - low, 0) + Math.Max(centre - high, 0))), 0, 1);
            var segment = ActiveMeterSegments[i];
            var alpha = Approach(segment.Alpha, target, SwitchOnRate * seconds, SwitchOffRate * seconds);
            if (alpha != segment.Alpha)
                segment.Alpha = alpha;
        }
    }
}
