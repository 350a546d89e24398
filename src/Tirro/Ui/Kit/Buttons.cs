/*
 * Builds four kinds of button as scene objects. The three kinds with a title differ in their
 * RoundedImage, text style and colour key, and pass these to Titled, which puts the object
 * together. Icon builds its own object around a symbol. The click handler goes to a SimpleButton
 * in both cases, and a button without a place stands in the middle of its parent at a default
 * size.
 */
using Orvo.UI.Visual;

namespace Tirro.UI;

/// The buttons of the house. A screen has one filled one, for what to do next.
public static class Buttons
{
    /// <summary>
    /// Used for the default place and for the preferred height, so a button with a title is equally
    /// high with and without a layout.
    /// </summary>
    public const float Height = 52;
    /// <summary>
    /// The side of the default square. The symbol in it measures 24, which leaves 10 on each side.
    /// </summary>
    public const float IconSize = 44;

    public static SceneObject Primary(string text, Action clicked, RectNode? place = null)
    {
        RoundedImage look = new()
        {
            Gradient = Looks.Gradient("action gradient"), Radius = Radii.Capsule, Shadow = Looks.Elevation("2"),
        };
        return Titled(text, place, look, "Button 1", "text-on-action", clicked);
    }

    /// On white ground with a border, for the second choice.
    public static SceneObject Secondary(string text, Action clicked, RectNode? place = null)
    {
        RoundedImage look = new()
        {
            Colour = Looks.Colour("surface-white"), Radius = Radii.Capsule, Border = 1, BorderColour = Looks.Colour("border-default"),
        };
        return Titled(text, place, look, "Button 1", "text-primary", clicked);
    }

    /// Only its title, for what is rarely wanted.
    public static SceneObject Quiet(string text, Action clicked, RectNode? place = null) =>
        Titled(text, place, new RoundedImage { Colour = Colour.Clear, Radius = Radii.Capsule }, "Title 2", "text-link", clicked);

    /// <summary>
    /// The key of the icon also becomes the object's name. A caller that passes a place decides the
    /// size too, while the symbol stays at 24.
    /// </summary>
    public static SceneObject Icon(string icon, Action clicked, RectNode? place = null, string colour = "text-secondary") => new(icon)
    {
        place ?? Place.Middle(IconSize, IconSize), new Touchable(), new Button(), new FocusRing(),
        new SimpleButton { OnClick = { clicked } },
        Parts.Icon(icon, Place.Middle(24, 24), colour),
    };

    /// <summary>
    /// Needs a fresh look for each call, since it becomes part of the new object. The preferred
    /// height stays 52 even if the given place has another height.
    /// </summary>
    private static SceneObject Titled(
        string text, RectNode? place, RoundedImage look, string style, string colour, Action clicked)
    {
        // Made beforehand because two parts share it: the SimpleButton refers to it, and the
        // "Title" child contains it.
        var label = Parts.Label(text, style, colour, HorizontalAlignment.Center, VerticalAlignment.Middle);
        return new(text)
        {
            place ?? Place.Middle(372, Height), new LayoutElement { Preferred = new(-1, Height) }, look, new Button(), new FocusRing(),
            new SimpleButton { Label = label, OnClick = { clicked } },
            new SceneObject("Title") { RectNode.Fill(), label },
        };
    }
}
