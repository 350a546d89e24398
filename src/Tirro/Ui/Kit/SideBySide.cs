/*
 * Lays out two cards in a row from a width of 680, and stacked below that. Arrange runs on
 * enabling and on each change of size, takes the cards as children 0 and 1, and reports the height
 * they need through the layout element.
 */
namespace Tirro.UI;

/// Two cards beside one another where there is room, otherwise one below the other.
public sealed class SideBySide : Component, ISizeChanged
{
    private const float LeastWidth = 680;
    private const float Gap = 12;

    private readonly LayoutElement _room = new();

    private SideBySide() { }

    /// Each card is as high as it is built.
    public static SceneObject Build(string name, SceneObject first, SceneObject second)
    {
        SideBySide arranger = new();
        return new(name) { arranger._room, arranger, first, second };
    }

    public void SizeChanged() => Arrange();

    protected override void EnableStep() => Arrange();

    private void Arrange()
    {
        var (first, second) = (Object.Children[0].Rect, Object.Children[1].Rect);
        var (upper, lower) = (first.SizeDelta.Y, second.SizeDelta.Y);
        var isWide = Rect.Width >= LeastWidth;
        _room.Preferred = new(-1, isWide ? Math.Max(upper, lower) : upper + Gap + lower);
        Put(first, 0, isWide ? 0.5f : 1, 0);
        Put(second, isWide ? 0.5f : 0, 1, isWide ? 0 : upper + Gap);
    }

    private static void Put(RectNode card, float left, float right, float top)
    {
        // Both vertical anchors are at the top, so SizeDelta.Y stays the card's height and the
        // next Arrange can read it again.
        var height = card.SizeDelta.Y;
        (card.AnchorMin, card.AnchorMax) = (new(left, 1), new(right, 1));
        // Each card in a row gives up half the gap: at a width of 700, both are 350 - 6 = 344
        // wide.
        card.SetOffsets(new(left > 0 ? Gap / 2 : 0, -top - height), new(right < 1 ? -Gap / 2 : 0, -top));
    }
}
