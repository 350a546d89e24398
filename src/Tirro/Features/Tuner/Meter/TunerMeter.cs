using Modules.Audio.Tuner;
using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>The upper half of the tuner: an arc of marks, the needle, and the disc with the note.</summary>
internal sealed class TunerMeter
{
    /// <summary>The angle between two marks, in degrees.</summary>
    private const float TickAngle = 6.6f;

    /// <summary>The number of marks on each side of the middle.</summary>
    private const int TicksPerSide = 10;
    private const float Radius = 150;
    private const float GreenRadius = 166.5f;
    private const float NeedleLength = 161;
    private const int WaveCount = 4;
    private const float InnerWaveRadius = 92;
    private const float WaveAngle = 84;

    private static readonly Vector2 Size = new(412, 240);
    private static readonly Vector2 DiscCentre = new(206, 168);

    /// <summary>The centre of the arc, about which the needle turns.</summary>
    private static readonly Vector2 ArcCentre = new(206, 187);

    public TunerMeter(NativeTunerLogic logic, SceneObject notice)
    {
        Hints = new("Hints")
        {
            TunerHint.Build("Too low", "arrow-up", Anchored.TopLeft(30, 168, 110, 22), 0, out var tooLow),
            TunerHint.Build("Too high", "arrow-down", Anchored.TopLeft(272, 168, 110, 22), 1, out var tooHigh),
        };
        TooLow = tooLow;
        TooHigh = tooHigh;
        Disc = new(DiscCentre, logic);
        var needlePivot = BuildNeedleEnd(0);
        Group group = new() { Alpha = 0 };
        Graphic[] needleGraphics =
            [new RoundedImage { Radius = CornerRadius.Capsule }, new RoundedImage { Radius = CornerRadius.Capsule }];
        SceneObject needle = new("Needle") { group, BuildNeedle(needlePivot, needleGraphics) };
        var marks = new SceneObject("Marks").With(BuildArcMarks());
        Visualisation = new()
        {
            Left = BuildNeedleEnd(TicksPerSide * TickAngle), Right = BuildNeedleEnd(-TicksPerSide * TickAngle),
            Pointer = needlePivot,
            PointerCanvasGroup = group, PointerImages = needleGraphics, Scale = linear =>
                MagnifyMiddle(linear, logic.TuningErrorThreshold),
            LedBackground = marks, LedForeground = needle, PermissionWarning = notice,
        };
        Object = new SceneObject("Meter")
        {
            Anchored.Middle(Size.X, Size.Y), Visualisation, marks, needle, SoundWaves, Disc.Object, Hints, notice,
        };
    }

    public SceneObject Object { get; }

    public TunerLedStrip Visualisation { get; }

    public TunerHint TooLow { get; }

    public TunerHint TooHigh { get; }

    public SceneObject Hints { get; }

    public TunerDisc Disc { get; }

    /// <summary>Waves around the disc. They replace the arc while the page plays a string to tune by ear.</summary>
    public SceneObject SoundWaves { get; } =
        new SceneObject("Sound", active: false).With(Enumerable.Range(0, WaveCount).Select(BuildWave));

    private static SceneObject BuildWave(int index)
    {
        var radius = InnerWaveRadius + index * 20;
        return new("Wave")
        {
            Anchored.TopLeft(DiscCentre.X - radius, DiscCentre.Y - radius, 2 * radius, 2 * radius), new Ring
            {
                Thickness = 5, Amount = WaveAngle / 360, StartAngle = -90 - WaveAngle / 2, IsHitTestVisible = false,
                Colour = Theme.Colour("blue/400").WithAlpha(0.7f - 0.17f * index),
            },
        };
    }

    private static RectNode BuildNeedleEnd(float angle)
    {
        var end = Anchored.TopLeft(ArcCentre.X, ArcCentre.Y, 0, 0);
        end.Rotation = angle;
        return end;
    }

    private static IEnumerable<SceneObject> BuildArcMarks()
    {
        for (var i = -TicksPerSide; i <= TicksPerSide; i++)
        {
            var isLong = i % 5 == 0;
            var isNear = Math.Abs(i) <= 1;
            var rect = Anchored.TopLeft(ArcCentre.X, ArcCentre.Y, isLong ? 3 : 2.4f, isLong ? 20 : 11);
            // The mark turns about the centre of the arc, far below itself.
            rect.Pivot = new(0.5f, 1 - Radius / rect.SizeDelta.Y);
            rect.Rotation = -i * TickAngle;
            yield return new("Mark")
            {
                rect,
                new RoundedImage
                {
                    Radius = CornerRadius.Capsule, Colour = Theme.Colour(isNear ? "tuner-in-tune" : "switch-off-track"),
                },
            };
        }

        yield return new("In tune")
        {
            Anchored.TopLeft(ArcCentre.X - GreenRadius, ArcCentre.Y - GreenRadius, 2 * GreenRadius, 2 * GreenRadius),
            new Ring
            {
                Thickness = 8, Amount = 2 * TickAngle / 360, StartAngle = -90 - TickAngle,
                Colour = Theme.Colour("icon-success"),
            },
        };
    }

    /// <summary>Builds a needle that turns about the centre of the arc.</summary>
    private static SceneObject BuildNeedle(RectNode rect, IReadOnlyList<Graphic> graphics) => new("Turning")
    {
        rect, new SceneObject("Hand")
        {
            new RectNode { Anchor = new(0.5f), Pivot = new(0.5f, 0), SizeDelta = new(5, NeedleLength) }, graphics[0],
        },
        new SceneObject("Ball")
        {
            new RectNode { Anchor = new(0.5f), Position = new(0, NeedleLength), SizeDelta = new(18, 18) }, graphics[1],
        },
    };

    /// <summary>Stretches the middle of a linear scale, so that a string in tune can be told from one that is nearly
    /// so. The green field is exactly what counts as in tune.</summary>
    private float MagnifyMiddle(float linear, float tolerance)
    {
        var signed = 2 * linear - 1;
        // With this exponent, a tone at the limit of the tolerance is shown at the first mark beside the middle.
        var exponent = Math.Log(1.0 / TicksPerSide) / Math.Log(tolerance / Visualisation.PositiveEdge);
        return (1 + MathF.CopySign((float)Math.Pow(Math.Abs(signed), exponent), signed)) / 2;
    }
}
