namespace Tirro.UI;

/// <summary>Shows the stars that learners give themselves, up to three.</summary>
internal static class Stars
{
    public const int MaxCount = 3;

    private const string Gold = "yellow/300";

    public static SceneObject Row(RectNode place, int count, float size, float spacing, string given = Gold)
    {
        SceneObject row = new("Stars")
        {
            place, new HorizontalGroup { Spacing = spacing, Alignment = new(0.5f, 0.5f) },
        };
        for (var i = 0; i < MaxCount; i++)
        {
            row.Add(Star(i < count, Anchored.Middle(size, size), "grey/400", given)
                .With(new LayoutElement { Preferred = new(size) }));
        }

        return row;
    }

    /// <summary>Builds three stars for a dark background, with the middle one higher.</summary>
    public static SceneObject Arch(int count) => new("Stars")
    {
        RectNode.Fill(), Star(count > 0, Anchored.Middle(42, 42, -53, -3), "blue/200"),
        Star(count > 1, Anchored.Middle(51, 51, 0, 3), "blue/200"),
        Star(count > 2, Anchored.Middle(42, 42, 53, -3), "blue/200"),
    };

    private static SceneObject Star(bool isGiven, RectNode place, string otherwise, string given = Gold) =>
        Parts.Icon(isGiven ? "star-filled" : "star", place, isGiven ? given : otherwise);
}
