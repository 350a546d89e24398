using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Builds a picture for each step of playing a tune back. The notes are arranged around an icon from left to
/// right, the higher ones further out. Heard notes are filled, imagined ones are outlines, and played ones are
/// green.</summary>
internal static class TunePicture
{
    /// <summary>How the notes look, depending on the step that the picture explains.</summary>
    public enum NoteStyle
    {
        Heard,
        Imagined,
        Played,
    }

    private const float Size = 340;
    private const float IconSize = 112;
    private const float NoteSize = 46;

    /// <summary>The distance of the lowest notes from the centre of the icon.</summary>
    private const float MinRadius = 104;
    private const float RadiusPerStep = 5;

    /// <summary>The direction of the first note, counter-clockwise from the right.</summary>
    private const float StartDegrees = 205;
    private const float EndDegrees = -25;

    /// <summary>The notes of the picture. The height is the number of steps above the lowest one.</summary>
    private static readonly (string Letter, int Height)[] Tune =
        [("C", 0), ("E", 2), ("G", 4), ("C", 7), ("G", 4), ("E", 2), ("C", 0)];

    public static SceneObject Build(string icon, NoteStyle style)
    {
        var colour = Theme.Colour("violet/400");
        return WavePicture.WithFadingWaves(
            new SceneObject("Tune") { Anchored.Middle(Size, Size), new FillScaled { MaxScale = 1.4f } }
                .With(WavePicture.BuildDisc(icon, colour, IconSize))
                .With(Tune.Select((note, i) => BuildNote(
                    note.Letter, MinRadius + RadiusPerStep * note.Height,
                    float.Lerp(StartDegrees, EndDegrees, i / (Tune.Length - 1f)), style))),
            colour);
    }

    private static SceneObject BuildNote(string letter, float radius, float degrees, NoteStyle style)
    {
        var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
        var colour = style == NoteStyle.Played ? "green/forest" : "violet/400";
        var isImagined = style == NoteStyle.Imagined;
        return new("Note")
        {
            Anchored.Middle(NoteSize, NoteSize, radius * cos, radius * sin),
            new RoundedImage
            {
                Radius = CornerRadius.Capsule, Colour = Theme.Colour(isImagined ? "surface-page" : colour),
                Border = 2.5f, BorderColour = Theme.Colour(colour),
            },
            Parts.Text(letter, "Title 1", RectNode.Fill(), isImagined ? colour : "white/default",
                HorizontalAlignment.Center, VerticalAlignment.Middle),
        };
    }
}
