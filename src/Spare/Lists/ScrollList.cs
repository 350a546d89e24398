namespace Orvo.UI.Visual;

/// <summary>A list of any length, of which only the items near the visible part exist. While the user scrolls, items
/// that leave at one end are reused at the other.</summary>
public sealed partial class ScrollList : ScrollView, ISizeListener
{
    private readonly ScrollListWindow _items;

    private IScrollListCollection? _collection;
    private int _selectedPosition = -1;

    public ScrollList() => _items = new(this, UpdateSelection);

    /// <summary>The distance between items. Not used if the content has a vertical group of its own.</summary>
    public float Spacing { get; set; }

    public Padding Padding { get; set; }

    /// <summary>Raised with the movement of the pointer at each step of a drag.</summary>
    public EngineEventWithVector2 OnDragDelta { get; init; } = new();

    public EngineEventWithVector2 OnDragFinished { get; init; } = new();

    /// <summary>Whether the list returns to the selected position after each drag.</summary>
    public bool IsScrolling { get; set; }

    public IScrollListCollection? Collection
    {
        get => _collection;
        set
        {
            if (_collection == value)
                return;
            _items.ClearList();
            _collection?.OnCollectionChanged -= ShowFromTop;
            _collection = value;
            _collection?.OnCollectionChanged += ShowFromTop;
            ScrollPosition = 0;
        }
    }

    /// <summary>The selected position, or -1.</summary>
    public int SelectedPosition
    {
        get => _selectedPosition;
        set
        {
            _selectedPosition = value;
            for (var i = 0; i < _items.Count; i++)
                _items[i].Selected = _items[i].Position == value;
        }
    }

    /// <summary>Updates all items in place.</summary>
    public void UpdateItems() => _items.Update();

    protected override void WakeStep()
    {
        base.WakeStep();
        var content = Content;
        if (content.Object.Get<VerticalGroup>() is { } group)
        {
            Spacing = group.Spacing;
            Padding = group.Padding;
        }
        else
        {
            content.Object.Add(new VerticalGroup { Spacing = Spacing, Padding = Padding, ControlSize = (true, false) });
        }

        content.Anchor = content.Pivot = new(0.5f, 1);
    }

    protected override void DestroyStep()
    {
        _collection?.OnCollectionChanged -= ShowFromTop;
        base.DestroyStep();
    }

    private void ShowFromTop(IScrollListCollection collection) => ScrollPosition = 0;

    private void UpdateSelection(IScrollListItem item)
    {
        for (var i = 0; i < _items.Count; i++)
        {
            if (!item.Selected || _items[i].Position != item.Position)
                _items[i].Selected = false;
        }

        _selectedPosition = item.Selected ? item.Position : -1;
    }
}
