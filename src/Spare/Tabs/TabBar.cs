namespace Orvo.UI.Visual;

/// <summary>A strip of tabs with an indicator below the selected one.</summary>
public sealed class TabBar : BasicUIComponent
{
    private TabBarController? _tabBarController;
    private IReadOnlyList<TabBarItem> _items = [];

    /// <summary>The strip with the items. Its anchor and pivot have to be at its left edge.</summary>
    public required RectNode ItemContainer { get; init; }

    /// <summary>The view that scrolls the strip.</summary>
    public ScrollView? TabBarScroll { get; init; }

    /// <summary>The indicator, which is part of the strip and scrolls with it.</summary>
    public RectNode? Indicator { get; init; }

    /// <summary>The duration of the indicator's movement in seconds.</summary>
    public float AnimationTime { get; init; } = 0.25f;

    public IReadOnlyList<TabBarItem> Items
    {
        get => _items;
        set
        {
            if (_items == value)
                return;
            _items = value;
            if (_tabBarController is not null)
                Render(_tabBarController);
        }
    }

    /// <summary>The position of the indicator, or its target during an animation.</summary>
    public Vector2 IndicatorPosition { get; private set; }

    public bool IsEnabledIndicator
    {
        get => Indicator?.Object.Active == true;
        set => Indicator?.Object.Active = value;
    }

    public void Add(TabBarItem item) => Items = [.. _items, item];

    public void Render(TabBarController controller)
    {
        _tabBarController = controller;
        for (var i = 0; i < _items.Count; i++)
        {
            _items[i].BarController = controller;
            _items[i].Index = i;
            if (_items[i].Object.Parent != ItemContainer.Object)
                _items[i].Object.SetParent(ItemContainer.Object, keepWorldTransform: true);
        }

        IsEnabledIndicator = true;
    }

    /// <summary>Moves the indicator to a tab's position on the screen, given the position of the strip.</summary>
    public void SetIndicatorBy(Vector2 tabBarPosition, Vector2 activeTabPosition) =>
        SetIndicatorBy(tabBarPosition.X + activeTabPosition.X - ItemContainer.Position.X, animated: false);

    /// <summary>Moves the indicator to this position on the strip.</summary>
    public void SetIndicatorBy(float x, bool animated)
    {
        if (Indicator is not { } indicator)
            return;
        var position = IndicatorPosition = indicator.Position with { X = x };
        Stage.Running.Tweens.Kill(indicator);
        if (animated)
            indicator.TweenPosition(position, AnimationTime);
        else
            indicator.Position = position;
    }
}
