/*
 * Builds text fields out of scene objects. Search and Text choose the corners, the content type
 * and the margins, leave the assembly to Build, and then put their icon on the finished object.
 * Build creates the two labels and the rects of caret and selection first, because each is needed
 * twice: the TextField gets a reference to it, and the objects under the area put it on the
 * screen.
 */
namespace Tirro.UI;

/// <summary>Builds text fields.</summary>
internal static class Fields
{
    public const float Height = 48;

    /// <summary>Matches e-mail addresses, with spaces around them.</summary>
    public const string EmailPattern = @"\s*[^@\s]+@[^@\s]+\.[^@\s]+\s*";

    private const float Margin = 16;

    /// <summary>The left margin of the text beside an icon.</summary>
    private const float LeftMarginWithIcon = 48;
    /// <summary>
    /// Also the outset of the mask in Build. A caret before the first letter lies outside the text
    /// area by this width, and would be cut off without the outset.
    /// </summary>
    private const float CaretWidth = 2;

    /// <summary>Builds a search field.</summary>
    /// <param name="rightMargin">The space to leave for a button at its end.</param>
    public static SceneObject Search(
        string hint, Action<string> changed, RectNode? rect = null, float rightMargin = Margin)
    {
        var field = Build(
            hint, changed, rect, CornerRadius.Capsule, FieldContent.Standard, LeftMarginWithIcon, rightMargin);
        // The icon reaches from 17 to 37, which leaves a gap of 11 before the text at 48.
        return field.With(Parts.Icon("search", Anchored.Left(17, 20, 20), "text-secondary"));
    }

    /// <summary>Builds a field of a form.</summary>
    public static SceneObject Text(
        string hint, Action<string> changed, RectNode? rect = null, FieldContent content = FieldContent.Standard,
        string? icon = null)
    {
        // The radius of the corners equals the margin.
        var field = Build(hint, changed, rect, Margin, content, icon is null ? Margin : LeftMarginWithIcon)
            .With(new FocusFirstEmptyField());
        // The same check of the icon chose the left margin above, so the text starts at 48 just
        // when there is an icon, and otherwise at 16.
        return icon is null ? field : field.With(Parts.Icon(icon, Anchored.Left(17, 20, 20), "text-secondary"));
    }

    private static SceneObject Build(
        string hint, Action<string> changed, RectNode? rect, CornerRadius radius, FieldContent content, float left,
        float right = Margin)
    {
        // The size of this rect is also the preferred size in a layout, so without a rect the
        // field asks for 372 by 48.
        rect ??= Anchored.Middle(372, Height);
        var label = Parts.Label("", "Body 1", "text-primary", vertical: VerticalAlignment.Middle);
        var placeholder = Parts.Label(hint, "Body 1", "text-tertiary", vertical: VerticalAlignment.Middle);
        var caret = CreateMarkRect(CaretWidth);
        // It has no width yet, and its object starts inactive like that of the caret. The
        // TextField receives both rects.
        var selection = CreateMarkRect(0);
        // Between the letters, and also before the first one.
        caret.Pivot = new(1, 0.5f);
        // Within the area, later objects are drawn over earlier ones. The selection has to come
        // first, or its background would cover the letters.
        return new(hint)
        {
            rect, new LayoutElement { Preferred = rect.SizeDelta }, new FocusRing { Radius = radius },
            new RoundedImage { Radius = radius, Border = 1.5f, BorderColour = Theme.Colour("border-default") },
            new TextField
            {
                Label = label, Placeholder = placeholder, CaretRect = caret, SelectionRect = selection,
                Content = content, Changed = { changed },
            },
            new SceneObject("Area")
            {
                Anchored.Inside(left, 0, right, 0), new Mask { Outset = CaretWidth },
                new SceneObject("Selection", active: false)
                {
                    selection, new RoundedImage { Colour = Theme.Colour("blue/100") },
                },
                new SceneObject("Hint") { RectNode.Fill(), placeholder },
                new SceneObject("Text") { RectNode.Fill(), label },
                new SceneObject("Caret", active: false)
                {
                    caret, new RoundedImage { Colour = Theme.Colour("action-primary") },
                },
            },
        };
    }

    private static RectNode CreateMarkRect(float width) => Anchored.Left(0, width, 24);
}
