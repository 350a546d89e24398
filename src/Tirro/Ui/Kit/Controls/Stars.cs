/*
 * Builds three star icons, of which the first ones are filled according to a count. Row leaves the
 * placing to a layout group, while Arch has fixed places and a larger star in the middle. Both
 * leave the choice of shape and colour to BuildStar.
 */
namespace Tirro.UI;

/// <summary>Shows the stars that learners give themselves, up to three.</summary>
internal static class Stars
{
    public const int MaxCount = 3;

    private const string Gold = "yellow/300";

    public static SceneObject Row(RectNode rect, int count, float size, float spacing, string filledColour = Gold)
    {
        SceneObject row = new("Stars")
        {
            rect, new HorizontalGroup { Spacing = spacing, Alignment = new(0.5f, 0.5f) },
        };
        for (var i = 0; i < MaxCount; i++)
        {
            // A count of 2 fills the stars 0 and 1 and leaves the last one empty. Counts below 0
            // or above 3 look like 0 and 3.
            row.Add(BuildStar(i < count, Anchored.Middle(size, size), "grey/400", filledColour)
                .With(new LayoutElement { Preferred = new(size) }));
        }

        return row;
    }

    /// <summary>Builds three stars for a dark background, with the middle one higher.</summary>
    public static SceneObject Arch(int count) => new("Stars")
    {
        RectNode.Fill(), BuildStar(count > 0, Anchored.Middle(42, 42, -53, -3), "blue/200"),
        BuildStar(count > 1, Anchored.Middle(51, 51, 0, 3), "blue/200"),
        BuildStar(count > 2, Anchored.Middle(42, 42, 53, -3), "blue/200"),
    };

    private static SceneObject BuildStar(bool isGiven, RectNode rect, string emptyColour, string filledColour = Gold) =>
        Parts.Icon(isGiven ? "star-filled" : "star", rect, isGiven ? filledColour : emptyColour);
}
