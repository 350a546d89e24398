namespace Tirro.UI;

/// <summary>A panel that rises from the lower edge, as high as its content. It waits for its turn among the popups, and
/// a tap beside it puts it away, or a hand that pulls it down.</summary>
internal static class SheetFrame
{
    private const float Radius = 28;
    private const float MaxWidth = 600;
    private const float Hidden = -900;

    /// <summary>Ends with the text that the content dismisses it with, or with the page below it.</summary>
    public static Promise<string> Show(string name, Func<Dismissible, IEnumerable<SceneObject>> content)
    {
        ToastManager.HidePrevious();
        var sheet = Build(name, content);
        return PopupManager.ShowAndAwait(sheet, PopupManager.EndWithPage(sheet.Require<Dismissible>().Dismissed, ""));
    }

    public static SceneObject Build(string name, Func<Dismissible, IEnumerable<SceneObject>> content)
    {
        Dismissible ending = new();
        SceneObject sheet = new(name, active: false)
        {
            Anchored.Bottom(0), new MaxFormWidth { MaxWidth = MaxWidth, Margin = 0 }, ending,
            new SizeToContent { Vertical = Fit.Preferred },
            new VerticalGroup { Spacing = 10, ForceExpand = (true, false) }, new ReadingWidth { Top = 30, Bottom = 24 },
            new RoundedImage
            {
                Colour = Theme.Colour("surface-page"), Radius = new(Radius, Radius, 0, 0),
                Shadow = Theme.Elevation("3"),
            },
            new GestureArea { Horizontal = false }, new PulledSheet(ending),
            new SceneObject("Grip")
            {
                new RectNode { Anchor = new(0.5f, 1), Position = new(0, -12.5f), SizeDelta = new(40, 5) },
                new LayoutElement { Ignored = true },
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("grey/300") },
            },
        };
        sheet.Animate(
            new AssetAnimationProperty(PropertyType.AnchorY, Hidden)
            {
                AppearDuration = 0.3f, DisappearDuration = 0.3f,
            });
        return sheet.With(content(ending));
    }

    /// <summary>What the sheet is about, with a cross that puts it away.</summary>
    public static SceneObject Header(SceneObject picture, string title, string subtitle, Action close) => new(title)
    {
        new LayoutElement { Preferred = new(-1, 62) }, picture,
        Parts.Line(title, "Heading 3", Anchored.Inside(74, 8, 50, 0), vertical: VerticalAlignment.Top),
        Parts.Line(subtitle, "Caption 1", Anchored.Inside(74, 34, 50, 0), vertical: VerticalAlignment.Top),
        Buttons.Round("close", close, Anchored.Right(0, 40, 40), "grey/700", "surface-sunken"),
    };
}
