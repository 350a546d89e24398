using Tirro.UI;

namespace Tirro.Streak;

/// <summary>The Save button of a page, with a warning while there are unsaved changes. It stays at the lower edge. In a
/// low, wide window it is beside the title, so that the page has the whole height.</summary>
internal sealed class SaveBar
{
    private const float Gap = 12;
    private const float BottomMargin = 52;
    private const float WideBottomMargin = 20;
    private const float StripHeight = 44;

    /// <summary>The height of the warning strip with the space around it.</summary>
    private const float WarningHeight = StripHeight + 20;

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
            RectNode.Fill(), new ColumnPadding { Column = Column },
            new SceneObject("Background")
            {
                bar, Responsive.Layouts(bar, hidden, Anchored.Bottom(Gap + Buttons.Height + WideBottomMargin)),
                PageFrame.Background(), PageFrame.BottomFade(), new PageFooter(), _warning,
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

    /// <summary>The padding of the page's column, which ends where the bar begins.</summary>
    public ReadingWidth Column { get; } = new();

    public bool IsUnsaved
    {
        set => _warning.Active = value;
    }

    /// <summary>Ends the page's column where the bar begins.</summary>
    private sealed class ColumnPadding : BasicUIComponentModifier
    {
        public required ReadingWidth Column { get; init; }

        public override void Refresh() => Column.Bottom =
            LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.PhoneLandscapeAny)
                ? PageFrame.Margin
                : Gap + Buttons.Height + BottomMargin + WarningHeight;
    }
}
