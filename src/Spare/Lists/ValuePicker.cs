namespace Orvo.UI.Visual;

/// <summary>Lets the user pick a text by scrolling it to the upper edge of a list, or by a click on it. For a wheel,
/// the list is as high as one row and lies in the middle of a frame that shows the rows around it.</summary>
public sealed class ValuePicker : BasicUIComponent
{
    private PickableValueCollection? _collection;
    private ValuePickerValueItem? _currentValueItem;

    public sealed class PickableValueCollection : UniformScrollListCollection<ValuePickerValueItem>
    {
        protected override void AttachItem(UniformScrollListItem item, ValuePickerValueItem value) =>
            value.OnStateChanged += ((ValuePickerScrollListItem)item).RenderItem;

        protected override void RenderItem(UniformScrollListItem item, ValuePickerValueItem value) =>
            ((ValuePickerScrollListItem)item).RenderItem(value);

        protected override void DetachItem(UniformScrollListItem item, ValuePickerValueItem? value) =>
            value?.OnStateChanged -= ((ValuePickerScrollListItem)item).RenderItem;
    }

    /// <summary>A button on it is for the pointer only: the keys turn the whole list.</summary>
    public required Template<ValuePickerScrollListItem> ItemTemplate { get; init; }

    public float ItemHeight { get; init; } = 35;

    public required ScrollList ScrollList { get; init; }

    /// <summary>Hears the text of each new current value, or none.</summary>
    public EngineEventWithString OnSelected { get; init; } = new();

    /// <summary>Writing them makes the first one current.</summary>
    public IEnumerable<string> Values
    {
        get => (_collection?.Data ?? []).Select(static value => value.Label);
        set => UpdateCollection(value);
    }

    /// <summary>To disable some of them.</summary>
    public IReadOnlyList<ValuePickerValueItem> ValueItems => _collection?.Data ?? [];

    public ValuePickerValueItem? CurrentValueItem
    {
        get => _currentValueItem;
        set
        {
            if (_currentValueItem == value)
                return;
            _currentValueItem = value;
            OnSelected.Raise(value?.Label);
        }
    }

    public void Reset()
    {
        ScrollList.SelectedPosition = 0;
        ScrollList.ScrollPosition = 0;
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        Object.Require<TurnedByKeys>().List = ScrollList;
        SubscribeUntilDestroy(ScrollList.Moved, UpdateFromScroll);
    }

    private void UpdateCollection(IEnumerable<string> values)
    {
        _collection = new()
        {
            Data = [.. values.Select(static value => new ValuePickerValueItem { Label = value })],
            ItemHeight = ItemHeight, ItemTemplate = ItemTemplate, OnSelectedItem = OnSelectedValueItem,
        };
        ScrollList.ContainerHeightFactor = 50;
        ScrollList.PreloadFactor = 10;
        ScrollList.Collection = _collection;
        CurrentValueItem = _collection.Data.FirstOrDefault();
    }

    private void UpdateFromScroll(Vector2 place)
    {
        if (_collection is not { Count: > 0 } collection)
            return;
        var position = (int)MathF.Round(Math.Clamp(ScrollList.ScrollPosition, 0, collection.Count - 1));
        ScrollList.SelectedPosition = position;
        CurrentValueItem = collection.Data[position];
    }

    private void OnSelectedValueItem(IScrollListItem item)
    {
        ScrollList.ScrollPosition = item.Position;
        CurrentValueItem = _collection?.Data[item.Position];
    }
}
