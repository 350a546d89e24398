namespace Tirro.Shell;

/// <summary>Keeps a card in view while its list is rendered again: the one that has the focus or was pressed last, or
/// the first in view if another renderer takes over.</summary>
internal sealed class ScrollAnchor
{
    /// <summary>The id of the card that was pressed last.</summary>
    private string? _pressedId;

    /// <summary>The id of the card that was the first in view before another renderer took over, and stays
    /// there.</summary>
    private string? _firstVisibleId;

    /// <summary>The card that keeps its place on the screen, its position in the list before that is rendered again,
    /// and the position of its focused control on the screen.</summary>
    private (string? Id, float? Position, Vector2? Focus) _saved;

    /// <summary>Scrolls to a position in the list, as far as it is long enough.</summary>
    public static void ScrollTo(ScrollView view, CardListRenderer cards, float position)
    {
        var content = view.Content;
        content.Position = content.Position with
        {
            Y = Math.Clamp(position, 0, Math.Max(0, content.Height - view.Viewport.Height)),
        };
        cards.ViewDidScroll();
    }

    /// <summary>Remembers the card under a press. While a popup is open it stays the card that opened it.</summary>
    public void OnPressed(Vector2 position, CardListRenderer cards)
    {
        if (PopupManager.Instance is not { IsPopupOpen: true })
        {
            _pressedId = Stage.Running.Renderer.HitTest(position) is { } hit ? cards.FindItemId(hit.Object) : null;
        }
    }

    public void ForgetPressed() => _pressedId = null;

    /// <summary>Keeps the first card in view until the next <see cref="Restore"/>, before another renderer takes
    /// over.</summary>
    public void KeepFirstVisible(CardListRenderer cards) => _firstVisibleId ??= cards.FirstVisibleId;

    public void ForgetFirstVisible() => _firstVisibleId = null;

    /// <summary>Saves where the pressed or focused card is, before the list is rendered again. Returns false if there
    /// is none.</summary>
    public bool Save(CardListRenderer cards)
    {
        var focused = Stage.Running.Keys.Focused as Component;
        var focusedId = focused is null ? null : cards.FindItemId(focused.Object);
        var id = focusedId ?? _pressedId;
        _saved = (id, cards.FindCardPosition(id), focusedId is null ? null : focused?.Rect.WorldMiddle);
        return _saved.Position is not null;
    }

    /// <summary>Scrolls to the card that was kept, after the list was rendered.</summary>
    public void Restore(ScrollView view, CardListRenderer cards)
    {
        if (cards.FindCardPosition(_firstVisibleId) is { } top)
            ScrollTo(view, cards, top);
        else if (cards.FindCardPosition(_saved.Id) - _saved.Position is { } distance and not 0)
            ScrollBy(view, cards, distance);
        _firstVisibleId = null;
        // Columns have made the card again.
        if (cards is ContentColumnBrowserRenderer && _saved.Focus is { } focus
            && cards.DisplayItems.FirstOrDefault(item => item.Id == _saved.Id)?.Instance is { } card)
        {
            Stage.Running.Keys.FocusAt(card, focus);
        }
    }

    /// <summary>Moves the list by a distance. Where it is too short for that, it gets empty space at that
    /// end.</summary>
    private static void ScrollBy(ScrollView view, CardListRenderer cards, float distance)
    {
        var content = view.Content;
        content.Position += new Vector2(0, distance);
        content.Height = Math.Max(content.Height, content.Position.Y + view.Viewport.Height);
        view.TopInset = Math.Max(0, -content.Position.Y);
        cards.ViewDidScroll();
    }
}
