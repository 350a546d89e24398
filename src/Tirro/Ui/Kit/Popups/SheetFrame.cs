namespace Tirro.UI;

/// <summary>A panel that opens from the lower edge, after popups that already wait. It closes by a tap beside it or by
/// dragging it down.</summary>
internal static class SheetFrame
{
    private const float Radius = 28;
    private const float MaxWidth = 600;

    /// <summary>The y of a closed sheet, below the window.</summary>
    private const float HiddenY = -900;

    /// <summary>Shows a sheet, and resolves with the text with which its content closes it. It is empty if the learner
    /// leaves the page.</summary>
    public static Promise<string> Show(string name, Func<Dismissible, IEnumerable<SceneObject>> content)
    {
        ToastManager.HidePrevious();
        var sheet = Build(name, content);
        return PopupManager.ShowAndAwait(
            sheet, PopupManager.ResolveOnPageLeft(sheet.GetOrAdd<Dismissible>().Dismissed, ""));
    }

    public static SceneObject Build(string name, Func<Dismissible, IEnumerable<SceneObject>> content)
    {
        Dismissible dismissible = new();
        SceneObject sheet = new(name, active: false)
        {
            Anchored.Bottom(0), new MaxFormWidth { MaxWidth = MaxWidth, Margin = 0 }, dismissible,
            new SizeToContent { Vertical = Fit.Preferred },
            new VerticalGroup { Spacing = 10, ForceExpand = (true, false) }, new ReadingWidth { Top = 30, Bottom = 24 },
            new RoundedImage
            {
                Colour = Theme.Colour("surface-page"), Radius = new(Radius, Radius, 0, 0),
                Shadow = Theme.Elevation("3"),
            },
            new GestureArea { Horizontal = false }, new DraggableSheet(dismissible),
            new SceneObject("Grip")
            {
                new RectNode { Anchor = new(0.5f, 1), Position = new(0, -12.5f), SizeDelta = new(40, 5) },
                new LayoutElement { Ignored = true },
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("grey/300") },
            },
        };
        sheet.Animate(
            new AssetAnimationProperty(PropertyType.AnchorY, HiddenY)
            {
                AppearDuration = 0.3f, DisappearDuration = 0.3f,
            });
        return sheet.With(content(dismissible));
    }

    /// <summary>Builds the head of a sheet, with a picture, two lines and a close button.</summary>
    public static SceneObject Header(SceneObject picture, string title, string subtitle, Action close) => new(title)
    {
        new LayoutElement { Preferred = new(-1, 62) }, picture,
        Parts.Line(title, "Heading 3", Anchored.Inside(74, 8, 50, 0), vertical: VerticalAlignment.Top),
        Parts.Line(subtitle, "Caption 1", Anchored.Inside(74, 34, 50, 0), vertical: VerticalAlignment.Top),
        Buttons.Round("close", close, Anchored.Right(0, 40, 40), "grey/700", "surface-sunken"),
    };
}
