using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>How often a chord was heard, and how often it was due.</summary>
internal static class TirroChordBallWithRepetitions
{
    public static readonly Vector2 Size = new(180, 92);

    private const float CountTime = 0.8f;

    public static SceneObject Build(string chord, int repetitions, int total)
    {
        var count = Parts.Label("0", "Number 2", vertical: VerticalAlignment.Middle);
        Ring heard = new() { Thickness = 4, Amount = 0, Colour = Looks.Colour("icon-success") };
        count.TweenFloat(() => 0, share =>
        {
            count.Text = $"{(int)MathF.Round(share * repetitions)}";
            heard.Amount = total > 0 ? share * repetitions / total : 0;
        }, 1, CountTime);
        return new(chord)
        {
            new RoundedImage { Radius = Cards.Radius, Shadow = Looks.Elevation("1") },
            new SceneObject("Share")
            {
                Place.Left(9, 70, 70), new Ring { Thickness = 4, Colour = Looks.Colour("bar-track") },
                new SceneObject("Heard") { RectNode.Fill(), heard }, ChordBalls.Build(Place.Middle(56, 56), chord),
            },
            new SceneObject("Count")
            {
                Place.Inside(90, 0, 6, 0), new HorizontalGroup { Alignment = new(0, 0.5f), Spacing = 1 },
                new SceneObject("Repetitions") { count },
                // On the line on which the larger number stands.
                new SceneObject("Total")
                {
                    new LayoutElement { Preferred = new(-1, 28) },
                    Parts.Label($"/{total}", "Title 3", "text-secondary", vertical: VerticalAlignment.Bottom),
                },
            },
        };
    }
}
