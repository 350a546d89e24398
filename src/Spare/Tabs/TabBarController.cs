namespace Orvo.UI.Visual;

/// <summary>Connects the tabs of a bar to their views.</summary>
public class TabBarController : BasicBehaviour
{
    private IReadOnlyList<Component> _tabViews = [];
    private bool _isRendered;

    /// <summary>The scrolling pages, or null if the views aren't shown as pages.</summary>
    public PageScroll? PageScroll { get; init; }

    public required TabBar TabBar { get; init; }

    public EngineEventWithTabBarItem OnTabItemSelected { get; init; } = new();

    /// <summary>Raised when the pointer enters a tab.</summary>
    public EngineEventWithTabBarItem OnTabItemEntered { get; init; } = new();

    /// <summary>Raised at each selection with the tab that was selected before.</summary>
    public EngineEventWithTabBarItem OnTabItemExited { get; init; } = new();

    /// <summary>Raised when the pointer leaves a tab.</summary>
    public EngineEventWithTabBarItem OnPointerLeft { get; init; } = new();

    public int SelectedIndex { get; private set; }

    /// <summary>The tab at the selected index, also before one was selected.</summary>
    public TabBarItem? CurrentTab => BarItems.ElementAtOrDefault(SelectedIndex);

    public TabBarItem? SelectedTab { get; private set; }

    public TabBarItem? PreviousSelectedTab { get; private set; }

    public Component SelectedTabView => TabViews[SelectedIndex];

    public IReadOnlyList<TabBarItem> BarItems
    {
        get => TabBar.Items;
        set => TabBar.Items = value;
    }

    /// <summary>The views of the tabs.</summary>
    public IReadOnlyList<Component> TabViews
    {
        get => _tabViews;
        set
        {
            if (_tabViews == value)
                return;
            _tabViews = value;
            if (_isRendered)
                RenderTabViews();
        }
    }

    /// <summary>Creates the tabs. Runs in the first frame, unless it was called before.</summary>
    public virtual void Render()
    {
        _isRendered = true;
        TabBar.Render(this);
        Stage.Running.Layout.ForceUpdate(TabBar.Object);
        RenderTabViews();
        Contract.Assert(
            TabBar.Items.Count == TabViews.Count, "The number of tab bar items must match the number of tab views.");
        if (SelectedIndex < TabBar.Items.Count)
            TabBar.Items[SelectedIndex].IsSelected = true;
    }

    public void Add(Component tabView) => TabViews = [.. TabViews, tabView];

    public void Add(TabBarItem item, Component tabView)
    {
        Add(tabView);
        TabBar.Add(item);
    }

    public void SetIndicator(Vector2 tabBarPosition, Vector2 activeTabPosition) =>
        TabBar.SetIndicatorBy(tabBarPosition, activeTabPosition);

    public virtual void OnSelected(TabBarItem item) => SetTab(item.Index);

    public virtual void OnEntered(TabBarItem item) => OnTabItemEntered.Raise(item);

    /// <summary>Called at each selection with the tab that was selected before. For the pointer there is
    /// <see cref="OnPointerExited"/>.</summary>
    public virtual void OnExited(TabBarItem item) => OnTabItemExited.Raise(item);

    public void OnPointerExited(TabBarItem item) => OnPointerLeft.Raise(item);

    public void SetTab(float position) => SetTab((int)MathF.Round(position));

    public void SetTab(int index)
    {
        if (index < 0 || index >= TabViews.Count)
        {
            throw new ArgumentOutOfRangeException(
                nameof(index), $"There are(is) {TabViews.Count} tab views, index of {index} is out of range.");
        }

        var items = TabBar.Items;
        for (var i = 0; i < items.Count; i++)
            items[i].IsSelected = i == index;
        SelectedIndex = index;
        PreviousSelectedTab = SelectedTab ?? items[0];
        SelectedTab = items[index];
        TabViews[index].Object.Active = true;
        OnExited(PreviousSelectedTab);
        OnTabItemSelected.Raise(SelectedTab);
    }

    /// <summary>Deselects all tabs.</summary>
    public void ResetTabs()
    {
        foreach (var item in TabBar.Items)
            item.IsSelected = false;
    }

    public void EnableTabSwitching(bool enabled) => PageScroll?.BlockSelfGestures = !enabled;

    protected override void StartStep()
    {
        if (!_isRendered)
            Render();
    }

    private void RenderTabViews()
    {
        if (TabViews.Count > 0)
            PageScroll?.RenderPages(TabViews);
    }
}
