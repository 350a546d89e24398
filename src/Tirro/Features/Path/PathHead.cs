using Orvo.UI.Visual;
using Tirro.Rewards;
using Tirro.UI;

namespace Tirro.Learning;

using Switcher = LearnPageTuningTypeSwitcher;

/// <summary>Stands above the path: the way to the courses beside it, and how far the learner is.</summary>
internal sealed class PathHead
{
    private const float UsualHeight = 70;

    /// <summary>In a wide window a page keeps the same distance from all edges.</summary>
    private const float TabletHeight = 79;

    private const float SwitchWidth = 220;

    private static readonly Action[] Tabs = [Switcher.ShowLearn, Switcher.ShowSkill];

    private readonly SceneObject _tabs;

    public PathHead()
    {
        // As wide as there is room for on a phone.
        RectNode tabs = new() { AnchorMin = new(0, 0.5f), AnchorMax = new(1, 0.5f) };
        tabs.SetOffsets(new(16, -Segments.Height / 2), new(-176, Segments.Height / 2));
        _tabs = Segments.Build(
            ["Path", "Courses"], 0, static tab => Tabs[tab](), tabs,
            style: Segments.Style.Strong with { Track = "surface-white" });
        _tabs.Add(Responsive.Layouts(tabs, Anchored.Left(PageFrame.Margin, SwitchWidth, Segments.Height)));
        _tabs.Get<RoundedImage>()?.Shadow = Theme.Elevation("1");
        Object = new("Path")
        {
            Anchored.Top(UsualHeight), new MatchListWidth(), _tabs,
            ProgressionHeader.Build(Anchored.Right(PageFrame.Margin, ProgressionHeader.Width, 44), hasPractice: false),
        };
    }

    public SceneObject Object { get; }

    public int Tab
    {
        set => _tabs.Require<MultiToggle>().SelectedIndex = value;
    }

    /// <summary>Returns the height that it has in this window.</summary>
    public float Fit() =>
        Object.Rect.Height = LayoutManager.Instance is { IsTablet: true } ? TabletHeight : UsualHeight;
}
