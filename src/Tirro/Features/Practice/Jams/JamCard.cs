/*
 * Turns a jam definition into one card that can be chosen, and keeps no state. The jam page lists
 * these cards when its URL leads to no tracks, and passes a callback that opens the chosen jam's
 * own URL. The chords are gathered across the tracks, so their row sums up the whole jam.
 */
using Modules.Audio;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Builds the card of a jam, which is a set of backing tracks to play along with. It shows the number of
/// tracks and their chords.</summary>
internal static class JamCard
{
    /// <summary>
    /// The insets of the chord row count on this height: 96 - 54 - 18 leaves 24, just the size of a
    /// ball.
    /// </summary>
    private const float Height = 96;
    private const float TileSize = 64;
    private const float BallSize = 24;

    public static SceneObject Build(JamExerciseDefinition jam, Action onChosen)
    {
        var tracks = jam.ExerciseClips.Count;
        // A jam without an id gets an empty name here, not an error.
        return Cards.Link(jam.ExerciseId ?? "", onChosen, Height).With(
            new SceneObject("Tile")
            {
                Anchored.Left(16, TileSize, TileSize), new Mask { Radius = 12 },
                new RoundedImage { Radius = 12, Gradient = Theme.Gradient("tonewood"), IsHitTestVisible = false },
                SoundHole.Build(0.8f * TileSize),
            },
            Parts.Line(jam.ExerciseId ?? "", "Title 1", Anchored.Inside(96, 18, 44, 54)),
            Parts.Text(
                tracks == 1 ? "1 track" : $"{tracks} tracks", "Caption 1", Anchored.TopLeft(96, 54, 64, 24), null,
                vertical: VerticalAlignment.Middle),
            new SceneObject("Chords")
            {
                Anchored.Inside(164, 54, 44, 18), new HorizontalGroup
                {
                    Spacing = 4, Alignment = new(0, 0.5f), ControlSize = (false, false),
                },
            }.With(jam.ExerciseClips.SelectMany(static track => track.Chords).Distinct().Take(6).Select(
                static chord => ChordBalls.Build(Anchored.Middle(BallSize, BallSize), chord).Object)));
    }
}
