/*
 * Composes one entry from a tile, a name, and a row with the track count and chords. Build only
 * reads the definition and hands the callback on to Cards.Leading, so the caller decides what a
 * choice does.
 */
using Modules.Audio;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>A jam to choose: its name, its tracks, and the chords that they need.</summary>
internal static class JamChoice
{
    /// <summary>
    /// The tile ends at 16 + 64 = 80, which leaves 16 before the texts at 96; a wider tile needs
    /// their offsets moved too.
    /// </summary>
    private const float Height = 96, TileSize = 64, BallSize = 24;

    public static SceneObject Build(JamExerciseDefinition jam, Action chosen)
    {
        var tracks = jam.ExerciseClips.Count;
        // A chord that several tracks share appears once. Six balls at most take 6 * 24 + 5 * 4 =
        // 164 in width.
        return Cards.Leading(jam.ExerciseId ?? "", chosen, Height).With(
            new SceneObject("Tile")
            {
                Place.Left(16, TileSize, TileSize), new Mask { Radius = 12 },
                new RoundedImage { Radius = 12, Gradient = Looks.Gradient("tonewood"), TakesHits = false },
                SoundHole.Build(0.8f * TileSize),
            },
            Parts.Line(jam.ExerciseId ?? "", "Title 1", Place.Inside(96, 18, 44, 54)),
            Parts.Text(tracks == 1 ? "1 track" : $"{tracks} tracks", "Caption 1", Place.At(96, 54, 64, 24), null,
                vertical: VerticalAlignment.Middle),
            new SceneObject("Chords")
            {
                Place.Inside(164, 54, 44, 18), new HorizontalGroup
                {
                    Spacing = 4, Alignment = new(0, 0.5f), ControlSize = (false, false),
                },
            }.With(jam.ExerciseClips.SelectMany(static track => track.Chords).Distinct().Take(6).Select(
                static chord => ChordBalls.Build(Place.Middle(BallSize, BallSize), chord).Object)));
    }
}
