using Orvo.UI.Visual;
using Tirro.Levels;
using Tirro.UI;

namespace Tirro.Learn;

using Switcher = LearnPageTuningTypeSwitcher;

/// <summary>The header of the path: the switch between the path and the courses, and the learner's progress.</summary>
internal sealed class PathHeader
{
    private const float DefaultHeight = 70;

    /// <summary>The height in a wide window, where all margins are equal.</summary>
    private const float TabletHeight = 79;

    private const float SwitchWidth = 220;

    private static readonly Action[] Tabs = [Switcher.ShowLearn, Switcher.ShowSkill];

    private readonly SceneObject _tabs;
    private int _selectedTab;

    public PathHeader()
    {
        // On a phone, the switch takes the available width.
        RectNode tabs = new() { AnchorMin = new(0, 0.5f), AnchorMax = new(1, 0.5f) };
        tabs.SetOffsets(new(16, -Segments.Height / 2), new(-176, Segments.Height / 2));
        _tabs = Segments.Build(
            ["Path", "Courses"], 0, OnTabChanged, tabs,
            style: Segments.Style.Strong with { Track = "surface-white" });
        _tabs.Add(Responsive.Layouts(tabs, Anchored.Left(PageFrame.Margin, SwitchWidth, Segments.Height)));
        _tabs.Get<RoundedImage>()?.Shadow = Theme.Elevation("1");
        Object = new("Path")
        {
            Anchored.Top(DefaultHeight), new MatchListWidth(), _tabs,
            ProgressionHeader.Build(Anchored.Right(PageFrame.Margin, ProgressionHeader.Width, 44), hasPractice: false),
        };
    }

    public SceneObject Object { get; }

    public int SelectedTab
    {
        set
        {
            _selectedTab = value;
            _tabs.GetOrAdd<MultiToggle>().SelectedIndex = value;
        }
    }

    /// <summary>Sets the height for this window, and returns it.</summary>
    public float UpdateHeight() =>
        Object.Rect.Height = LayoutManager.Instance is { IsTablet: true } ? TabletHeight : DefaultHeight;

    /// <summary>Only a choice of the learner changes the model. A tab that the page selects may be outdated already,
    /// since changes of the model are applied later.</summary>
    private void OnTabChanged(int tab)
    {
        if (tab != _selectedTab)
            Tabs[tab]();
    }
}
