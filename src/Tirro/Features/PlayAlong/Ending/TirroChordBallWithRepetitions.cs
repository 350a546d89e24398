using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>How often a chord was heard, and how often it was due.</summary>
internal sealed class TirroChordBallWithRepetitions
{
    private const float Height = 92;

    private const float CountTime = 0.8f;

    /// <summary>Of a chord that never came up.</summary>
    private const float FadedAlpha = 0.45f;

    private readonly ChordBall _chordBall = ChordBalls.Build(Anchored.Middle(56, 56));
    private readonly TextLabel _text = Parts.Label("0", "Number 2", vertical: VerticalAlignment.Middle);
    private readonly TextLabel _total =
        Parts.Label("", "Title 3", "text-secondary", vertical: VerticalAlignment.Bottom);
    private readonly Ring _heardRing = new() { Thickness = 4, Amount = 0, Colour = Theme.Colour("icon-success") };
    private readonly Group _group = new();
    private int _expectedCount;

    public TirroChordBallWithRepetitions() => Object = new("Chord")
    {
        // All are equally wide.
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
            new SceneObject("Repetitions") { _text },
            // On the line on which the larger number stands.
            new SceneObject("Total") { new LayoutElement { Preferred = new(-1, 28) }, _total },
        },
    };

    public SceneObject Object { get; }

    public void SetChord(string chord) => Object.Name = _chordBall.Chord = chord;

    public void SetTotal(int total)
    {
        _expectedCount = total;
        _total.Text = $"/{total}";
        _group.Alpha = total > 0 ? 1 : FadedAlpha;
    }

    /// <summary>Counts up to them.</summary>
    public void SetRepetitions(int repetitions) => _text.TweenFloat(() => 0, share =>
    {
        _text.Text = $"{(int)MathF.Round(share * repetitions)}";
        _heardRing.Amount = _expectedCount > 0 ? share * repetitions / _expectedCount : 0;
    }, 1, CountTime);
}
