namespace Orvo.UI.Visual;

// The position in the list.
public sealed partial class ScrollList
{
    /// <summary>The position at the upper edge of the viewport. 2.5 is the middle of the third item.</summary>
    public float ScrollPosition
    {
        get
        {
            // The items don't exist yet, so this is where they will be.
            if (_items.Count == 0 && _renderFromPosition is { } pending)
                return pending;
            var offset = (1 - NormalisedPosition.Y) * Math.Max(_items.Height - Viewport.Height, 0) - Padding.Top;
            for (var i = 0; i < _items.Count; i++)
            {
                var item = _items[i];
                var height = item.Height + Spacing;
                if (offset <= height)
                    return item.Position + offset / height;
                offset -= height;
            }

            return _collection?.Count ?? 0;
        }
        set
        {
            // Ends the animation after an earlier drag.
            StopSnap();
            RenderListFromPosition(value);
        }
    }

    /// <summary>Scrolls just far enough to show this item completely.</summary>
    public void EnsureVisiblePosition(int position)
    {
        if (_collection is not { } collection || _items.Count == 0)
            return;
        if (position < _items.First.Position || position > _items.Last.Position)
        {
            RenderListFromPosition(position);
            return;
        }

        var scrollPosition = ScrollPosition;
        var first = (int)MathF.Floor(scrollPosition);
        // How far the content has to move up, or down if negative.
        var distance = -StepAt(first) * (scrollPosition - first);
        if (first < position)
        {
            for (var i = first; i <= position; i++)
                distance += StepAt(i);
            distance = Math.Max(0, distance - Spacing - Viewport.Height);
        }

        for (var i = position; i < first; i++)
            distance -= StepAt(i);
        Content.Position += new Vector2(0, distance);

        float StepAt(int i) => collection.HeightForPosition(i) + Spacing;
    }
}
