namespace Orvo.UI.Visual;

/// <summary>Lets the user select a text by scrolling it to the upper edge of a list, or by a click. For a wheel picker,
/// the list is as high as a row and centred in a frame that shows the rows around it.</summary>
public sealed class ValuePicker : BasicUIComponent
{
    private PickableValueCollection? _collection;
    private ValuePickerValueItem? _currentValueItem;

    /// <summary>Updates each row when its value is enabled or disabled.</summary>
    public sealed class PickableValueCollection : UniformScrollListCollection<ValuePickerValueItem>
    {
        protected override void AttachItem(UniformScrollListItem item, ValuePickerValueItem value) =>
            value.OnStateChanged += ((ValuePickerScrollListItem)item).RenderItem;

        protected override void RenderItem(UniformScrollListItem item, ValuePickerValueItem value) =>
            ((ValuePickerScrollListItem)item).RenderItem(value);

        protected override void DetachItem(UniformScrollListItem item, ValuePickerValueItem? value) =>
            value?.OnStateChanged -= ((ValuePickerScrollListItem)item).RenderItem;
    }

    /// <summary>The template of a row. A button in it is only for the pointer, because keys scroll the whole
    /// list.</summary>
    public required Template<ValuePickerScrollListItem> ItemTemplate { get; init; }

    public float ItemHeight { get; init; } = 35;

    public required ScrollList ScrollList { get; init; }

    /// <summary>Raised with the new text, or null if there is none.</summary>
    public EngineEventWithString OnSelected { get; init; } = new();

    /// <summary>The texts. Setting them selects the first one.</summary>
    public IEnumerable<string> Values
    {
        get => (_collection?.Data ?? []).Select(static value => value.Label);
        set => UpdateCollection(value);
    }

    /// <summary>The values, which can be disabled individually.</summary>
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
        Object.GetOrAdd<ScrollListKeyControl>().List = ScrollList;
        SubscribeUntilDestroy(ScrollList.Moved, UpdateFromScroll);
    }

    private void UpdateCollection(IEnumerable<string> values)
    {
        _collection = new()
        {
            Data = [.. values.Select(static value => new ValuePickerValueItem { Label = value })],
            ItemHeight = ItemHeight, ItemTemplate = ItemTemplate, OnSelectedItem = OnSelectedValueItem,
        };
        // Both factors are in heights of the list, which shows only a single row.
        ScrollList.ContainerHeightFactor = 50;
        ScrollList.PreloadFactor = 10;
        ScrollList.Collection = _collection;
        CurrentValueItem = _collection.Data.FirstOrDefault();
    }

    private void UpdateFromScroll(Vector2 scrollPosition)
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
