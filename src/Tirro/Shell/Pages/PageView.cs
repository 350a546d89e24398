namespace Tirro.Shell;

/// <summary>The view of a page. Its object always exists; its content is built when it is first needed.</summary>
public sealed class PageView : View
{
    private Url _url;
    private bool _isBuilt;

    /// <summary>The length of the history when the page was opened.</summary>
    private int _historyLength;

    /// <summary>The control that had the focus when the page was left, its middle in surface pixels, and the page's
    /// URL, which a search may have changed since it was opened. The URL is null if the learner went back.</summary>
    private (IFocusable Control, Vector2 Position, string? Url)? _lastFocused;

    public required PageEntry Entry { get; init; }

    /// <summary>The part of the URL that follows the page's route, with its query. Set each time that the page is
    /// opened.</summary>
    [Derived]
    public Url Url
    {
        get => _url;
        set
        {
            _url = value;
            _historyLength = History.Count;
            foreach (var listener in Object.GetAllBelow<IPageOpened>(withInactive: true))
                listener.Opened(value);
        }
    }

    /// <summary>Whether the learner is swiping back to the page. The history still ends with the page that they
    /// leave.</summary>
    public bool IsSwipedIn { get; set; }

    /// <summary>The URLs from this page back to the first.</summary>
    public IReadOnlyList<string> History =>
        [.. RouterSingleton.Bookmark.Skip(IsSwipedIn && !RouterSingleton.IsOutsideHistory ? 1 : 0)];

    /// <summary>Builds the page, perhaps in advance. Its components don't wake until it is shown.</summary>
    public void Build()
    {
        if (_isBuilt)
            return;
        // A failed attempt may have left parts.
        Object.DestroyChildren();
        var page = Entry.Build();
        if (Entry.GrowsWithWindow)
            page.Add(new ScaleWithWindow());
        Object.Add(page);
        _isBuilt = true;
    }

    /// <summary>Creates the page's content in advance, which is otherwise created when the page is shown.</summary>
    public void BuildContent()
    {
        foreach (var part in Object.GetAllBelow<IViewContainer>(withInactive: true))
            part.Prepare();
    }

    public override void PrepareFirstAppear()
    {
        if (_isBuilt)
            return;
        Build();
        Url = _url;
    }

    public override void WillAppear(bool animated)
    {
        base.WillAppear(animated);
        SetMuted(false);
    }

    /// <summary>Gives the focus back to the control that had it when the page was left. If that was built anew since,
    /// the one in its place gets it. Another song or exercise on the page begins without a focus, so that Space plays
    /// it.</summary>
    public override void DidAppear(bool animated)
    {
        base.DidAppear(animated);
        var keys = Stage.Running.Keys;
        if (keys.Focused is null && _lastFocused is var (control, position, url) && url == History.FirstOrDefault())
        {
            if (control is Component { Exists: true, ActiveAndEnabled: true })
                keys.Focus(control);
            else
                keys.FocusAt(Object, position);
        }
    }

    public override void WillDisappear(bool animated)
    {
        var history = RouterSingleton.Bookmark;
        var url = history.ElementAtOrDefault(history.Count - _historyLength);
        _lastFocused = Stage.Running.Keys.Focused is Component control && control.Object.IsBelow(Object)
            ? ((IFocusable)control, control.Rect.WorldMiddle, url) : null;
        base.WillDisappear(animated);
        SetMuted(true);
    }

    public override void CancelDisappear(bool animated)
    {
        base.CancelDisappear(animated);
        SetMuted(false);
    }

    /// <summary>Mutes the page's sounds while it is being left.</summary>
    private void SetMuted(bool isMuted)
    {
        foreach (var sound in Object.GetAllBelow<ISoundPlayer>(withInactive: true))
            sound.IsMuted = isMuted;
    }
}
