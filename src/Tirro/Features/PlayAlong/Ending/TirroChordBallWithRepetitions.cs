using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Shows a chord with how often it was heard, and how often it was due.</summary>
internal sealed class TirroChordBallWithRepetitions
{
    private const float Height = 92;

    private const float CountSeconds = 0.8f;

    /// <summary>The opacity of a chord that was never due.</summary>
    private const float FadedAlpha = 0.45f;

    private readonly ChordBall _chordBall = ChordBalls.Build(Anchored.Middle(56, 56));
    private readonly TextLabel _heardLabel = Parts.Label("0", "Number 2", vertical: VerticalAlignment.Middle);
    private readonly TextLabel _totalLabel =
        Parts.Label("", "Title 3", "text-secondary", vertical: VerticalAlignment.Bottom);
    private readonly Ring _heardRing = new() { Thickness = 4, Amount = 0, Colour = Theme.Colour("icon-success") };
    private readonly Group _group = new();
    private int _expectedCount;

    public TirroChordBallWithRepetitions() => Object = new("Chord")
    {
        // Without a preferred width, all of them get the same width.
        new LayoutElement { Preferred = new(0, Height) }, _group,
        new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") },
        new SceneObject("Share")
        {
            Anchored.Left(9, 70, 70), new Ring { Thickness = 4, Colour = Theme.Colour("bar-track") },
            new SceneObject("Heard") { RectNode.Fill(), _heardRing }, _chordBall,
        },
        new SceneObject("Count")
        {
            Anchored.Inside(90, 0, 6, 0), new HorizontalGroup { Alignment = new(0, 0.5f), Spacing = 1 },
            new SceneObject("Repetitions") { _heardLabel },
            // Puts both numbers on one baseline.
            new SceneObject("Total") { new LayoutElement { Preferred = new(-1, 28) }, _totalLabel },
        },
    };

    public SceneObject Object { get; }

    public void SetChord(string chord) => Object.Name = _chordBall.Chord = chord;

    public void SetTotal(int total)
    {
        _expectedCount = total;
        _totalLabel.Text = $"/{total}";
        _group.Alpha = total > 0 ? 1 : FadedAlpha;
    }

    /// <summary>Shows how often the chord was heard, and counts up to it.</summary>
    public void SetRepetitions(int repetitions) => _heardLabel.TweenFloat(() => 0, share =>
    {
        _heardLabel.Text = $"{(int)MathF.Round(share * repetitions)}";
        _heardRing.Amount = _expectedCount > 0 ? share * repetitions / _expectedCount : 0;
    }, 1, CountSeconds);
}
