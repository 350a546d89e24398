/*
 * Draws seven notes in an arc around a disc with an icon. Build lays out the poster and turns each
 * entry of Tune into an angle and a distance, and Note turns those into an x and y offset and
 * picks the colours for the step. The class keeps no state, so each call to Build makes new
 * objects.
 */
using Orvo.UI;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Pictures of the steps for a tune: its notes are arranged around an icon from left to right, the higher ones
/// further out. Heard notes are filled, imagined ones are outlines, and played ones are green.</summary>
internal static class TuneArt
{
    public enum Notes
    {
        Heard,
        Kept,
        Played,
    }

    private const float Size = 340;
    private const float Sign = 112;
    private const float Ball = 46;
    /// <summary>
    /// The highest note lies at 104 + 5 * 7 = 139 from the centre. With half a ball, 23, it reaches
    /// 162, which still fits in half of Size, 170.
    /// </summary>
    private const float Nearest = 104;
    private const float Step = 5;
    private const float From = 205;
    private const float To = -25;

    private static readonly (string Letter, int Height)[] Tune =
        [("C", 0), ("E", 2), ("G", 4), ("C", 7), ("G", 4), ("E", 2), ("C", 0)];

    public static SceneObject Build(string icon, Notes notes)
    {
        var colour = Theme.Colour("violet/400");
        return ExplainerArt.Poster(
            new SceneObject("Tune") { Anchored.Middle(Size, Size), new FillScaled { MaxScale = 1.4f } }
                .With(ExplainerArt.Disc(icon, colour, Sign))
                .With(Tune.Select((note, i) => Note(
                    note.Letter, Nearest + Step * note.Height, float.Lerp(From, To, i / (Tune.Length - 1f)), notes))),
            colour);
    }

    private static SceneObject Note(string letter, float distance, float angle, Notes notes)
    {
        var (sin, cos) = MathF.SinCos(angle * MathF.PI / 180);
        var colour = notes == Notes.Played ? "green/forest" : "violet/400";
        var isKept = notes == Notes.Kept;
        return new("Note")
        {
            Anchored.Middle(Ball, Ball, distance * cos, distance * sin),
            new RoundedImage
            {
                Radius = CornerRadius.Capsule, Colour = Theme.Colour(isKept ? "surface-page" : colour), Border = 2.5f,
                BorderColour = Theme.Colour(colour),
            },
            Parts.Text(letter, "Title 1", RectNode.Fill(), isKept ? colour : "white/default",
                HorizontalAlignment.Center, VerticalAlignment.Middle),
        };
    }
}
