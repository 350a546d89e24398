/*
 * Turns plain coordinates into rects for the application's own text, icon and button builders.
 */
using Kit = Tirro.UI.Parts;

namespace Gallery;

/// <summary>Helpers to place objects by their distance from the upper left corner, in logical pixels.</summary>
public static class Parts
{
    public static RectNode At(float x, float y, float width, float height) => Anchored.TopLeft(x, y, width, height);

    /// <summary>
    /// The box is 80 high whatever the style, and only the width can be chosen.
    /// </summary>
    public static SceneObject Text(
        string text, string style, float x, float y, string? colour = null, float width = 300,
        HorizontalAlignment align = HorizontalAlignment.Left) =>
        Kit.Text(text, style, At(x, y, width, 80), colour, align);

    public static SceneObject Icon(string icon, float x, float y, float size, string colour) =>
        Kit.Icon(icon, At(x, y, size, size), colour);

    /// <summary>
    /// Starting at 20 and 372 wide, it ends at 392, which leaves equal margins on a canvas 412
    /// wide.
    /// </summary>
    public static SceneObject Button(string text, float y, Action clicked) =>
        Buttons.Primary(text, clicked, At(20, y, 372, Buttons.Height));
}
