/*
 * Builds a new tree of one card and 29 overlapping parts at each call, so that callers can destroy
 * what they got.
 */
using static Gallery.Parts;

namespace Figures;

internal static class CardsPage
{
    /// <summary>One of 30 objects.</summary>
    public static SceneObject Build()
    {
        SceneObject card = new("Card") { At(0, 0, 372, 96), new RoundedImage { Radius = 20 } };
        for (var i = 0; i < 29; i++)
            card.Add(new SceneObject("Part") { At(i * 10, 10, 30, 30), new RoundedImage { Radius = 8 } });
        return card;
    }
}
