using Modules.Audio.Tuner;

namespace Tirro.Tune;

/// <summary>The needle as one sees it. An even scale would leave no room to tell a good string from one that is nearly
/// good, so the scale grows finer towards its middle: the green field is exactly what counts as in tune.</summary>
public sealed class TunerNeedle : Behaviour
{
    /// <summary>Goes evenly between the ends.</summary>
    public required TunerLedStrip Meter { get; init; }

    /// <summary>In semitones, still in tune.</summary>
    public required float Tolerance { get; init; }

    /// <summary>How far the green field goes, as a part of a side.</summary>
    public required float Green { get; init; }

    protected override void LateStep()
    {
        var end = Meter.Left.Rotation;
        var even = Meter.Pointer.Rotation / end;
        var fineness = Math.Log(Green) / Math.Log(Tolerance / Meter.PositiveEdge);
        Rect.Rotation = end * MathF.CopySign((float)Math.Pow(Math.Abs(even), fineness), even);
    }
}
