namespace Orvo.UI.Visual;

/// <summary>A column of any length of which only the objects near the visible part exist. What leaves it at one end
/// while the user scrolls comes back at the other.</summary>
public sealed partial class ScrollList : ScrollView, ISizeChanged
{
    private readonly ShownItems _items;

    private IScrollListCollection? _collection;
    private int _selectedPosition = -1;

    public ScrollList() => _items = new(this, Select);

    /// <summary>Between two items. A vertical group that the content brings along decides for itself.</summary>
    public float Spacing { get; set; }

    public Padding Padding { get; set; }

    /// <summary>Hears how far the pointer went in each step of a drag.</summary>
    public EngineEventWithVector2 OnDragDelta { get; init; } = new();

    public EngineEventWithVector2 OnDragFinished { get; init; } = new();

    /// <summary>After each drag the list goes back to the selected position.</summary>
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
            RenderListFromPosition(0);
        }
    }

    /// <summary>-1 for none.</summary>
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

    /// <summary>Shows all items anew where they are.</summary>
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

    private void ShowFromTop(IScrollListCollection collection) => RenderListFromPosition(0);

    private void Select(IScrollListItem item)
    {
        for (var i = 0; i < _items.Count; i++)
        {
            if (!item.Selected || _items[i].Position != item.Position)
                _items[i].Selected = false;
        }

        _selectedPosition = item.Selected ? item.Position : -1;
    }
}
