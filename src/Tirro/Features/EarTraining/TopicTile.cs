/*
 * Builds the square of 40 at the left of a topic's row, either tinted for the topic or grey with a
 * lock.
 */
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>An ear on the colour of its topic, or a lock.</summary>
internal static class TopicTile
{
    /// <summary>
    /// One colour serves both parts: the background takes it at 14% opacity, and the ear as it is.
    /// </summary>
    private const float BackgroundAlpha = 0.14f;

    public static SceneObject Build(Colour colour) => new("Tile")
    {
        Anchored.Left(16, 40, 40), new RoundedImage { Radius = 12, Colour = colour.WithAlpha(BackgroundAlpha) },
        new SceneObject("Ear")
        {
            Anchored.Middle(22, 22), new Icon { Shape = Theme.Icon("ear"), Colour = colour },
        },
    };

    public static SceneObject BuildLockedTile() => new("Tile")
    {
        Anchored.Left(16, 40, 40), new RoundedImage { Radius = 12, Colour = Theme.Colour("grey/100") },
        Parts.Icon("lock", Anchored.Middle(20, 20), "text-tertiary"),
    };
}
