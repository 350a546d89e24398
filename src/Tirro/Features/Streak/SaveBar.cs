using Tirro.UI;

namespace Tirro.Streak;

/// <summary>The Save button of a page, with a warning while there are unsaved changes. It stays at the lower edge, or
/// in a large window below the page's column. In a low, wide window it is beside the title, so that the page has the
/// whole height.</summary>
internal sealed class SaveBar
{
    private const float Gap = 12;
    private const float BottomMargin = 52;
    private const float WideBottomMargin = 20;
    private const float StripHeight = 44;

    /// <summary>The height of the warning strip with the space around it.</summary>
    private const float WarningHeight = StripHeight + 20;

    /// <summary>The space that a toast needs below the bar.</summary>
    private const float ToastSpace = 80;

    private readonly ReadingWidth _column = new();
    private readonly PageFooter _footer = new();
    private readonly SceneObject _warning;

    public SaveBar(string warning, Action save)
    {
        _warning = new("Not saved", active: false)
        {
            Anchored.Top(WarningHeight, -WarningHeight), PageFrame.Background(), PageFrame.BottomFade(),
            new SceneObject("Strip")
            {
                Anchored.Top(StripHeight, WarningHeight - StripHeight - Gap, PageFrame.Margin), new MaxFormWidth(),
                new RoundedImage { Radius = 14, Colour = Theme.Colour("yellow/50") },
                Parts.Icon("info", Anchored.Left(16, 20, 20), "yellow/700"),
                Parts.Text(warning, "Title 3", Anchored.Inside(46, 0, 12, 0), "yellow/700",
                    vertical: VerticalAlignment.Middle),
            },
        };
        RectNode bar = Anchored.Bottom(Gap + Buttons.Height + BottomMargin), hidden = Anchored.Hidden(),
            button = Anchored.Bottom(Buttons.Height, BottomMargin);
        Object = new("Save bar")
        {
            RectNode.Fill(), new ColumnPadding { Bar = this }, new SizeListener { Bar = this },
            new SceneObject("Background")
            {
                bar, Responsive.Layouts(bar, hidden, Anchored.Bottom(Gap + Buttons.Height + WideBottomMargin)),
                PageFrame.Background(), PageFrame.BottomFade(), _footer, _warning,
            },
            new SceneObject("Save button")
            {
                button, Responsive.Layouts(
                    button, Anchored.TopRight(0, 4, 190, Buttons.Height),
                    Anchored.Bottom(Buttons.Height, WideBottomMargin)),
                Buttons.Primary("Save", save, Anchored.Bottom(Buttons.Height)).With(new MaxFormWidth()),
            },
        };
    }

    public SceneObject Object { get; }

    public bool IsUnsaved
    {
        set => _warning.Active = value;
    }

    private static bool IsBesideTitle => LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.PhoneLandscapeAny);

    private static bool IsBelowColumn => LayoutManager.Instance is { IsTablet: true };

    /// <summary>Builds the page's column, which ends where the bar begins.</summary>
    public SceneObject BuildColumn(float spacing, params IEnumerable<SceneObject> content)
    {
        var scroll = PageFrame.Column(_column, PageFrame.TitleHeight, spacing, content);
        _column.Object.Add(new SizeListener { Bar = this });
        return scroll;
    }

    /// <summary>Moves the bar up by the space that a short column leaves in a large window.</summary>
    private void Move()
    {
        var space = IsBelowColumn ? Object.Rect.Height - PageFrame.TitleHeight - _column.Rect.Height : 0;
        Object.Rect.Position = new(0, Math.Max(0, space));
        _footer.Enabled = space < ToastSpace;
    }

    private sealed class ColumnPadding : BasicUIComponentModifier
    {
        public required SaveBar Bar { get; init; }

        public override void Refresh()
        {
            Bar._column.Bottom = IsBesideTitle
                ? PageFrame.Margin
                : Gap + Buttons.Height + (IsBelowColumn ? WideBottomMargin : BottomMargin) + WarningHeight
                    + PageFrame.BottomFadeHeight;
            Bar.Move();
        }
    }

    /// <summary>Moves the bar when the size of the column or of the page has changed.</summary>
    private sealed class SizeListener : Component, ISizeListener
    {
        public required SaveBar Bar { get; init; }

        public void SizeChanged() => Bar.Move();
    }
}
