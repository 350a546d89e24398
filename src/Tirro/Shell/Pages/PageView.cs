namespace Tirro.Shell;

/// <summary>A page as the navigation sees it. Its object stays; what is on it is made when it is first
/// wanted.</summary>
public sealed class PageView : View
{
    private Url _address;
    private bool _isBuilt;
    private IFocusable? _inFocus;

    public required PageEntry Entry { get; init; }

    /// <summary>The part of the address below the page, with its query, each time that the page is opened.</summary>
    [Derived]
    public Url Address
    {
        get => _address;
        set
        {
            _address = value;
            foreach (var listener in Object.GetAllBelow<IPageOpened>(withInactive: true))
                listener.Opened(value);
        }
    }

    /// <summary>A finger has drawn the page back in, at the address that it had.</summary>
    public bool IsSwipedIn { get; set; }

    /// <summary>Also before the page is wanted. Nothing on it wakes until it is shown.</summary>
    public void Build()
    {
        if (_isBuilt)
            return;
        // What an attempt that failed has left.
        Object.DestroyChildren();
        var page = Entry.Build();
        if (Entry.GrowsWithWindow)
            page.Add(new ScaleWithWindow());
        Object.Add(page);
        _isBuilt = true;
    }

    /// <summary>The rest of what <see cref="Build"/> leaves for when the page is shown.</summary>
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
        Address = _address;
    }

    public override void WillAppear(bool animated)
    {
        base.WillAppear(animated);
        Mute(false);
    }

    /// <summary>Whoever comes back by the keys goes on from where they were.</summary>
    public override void DidAppear(bool animated)
    {
        base.DidAppear(animated);
        var keys = Stage.Running.Keys;
        if (keys.Focused is null && _inFocus is Component { Exists: true, ActiveAndEnabled: true })
            keys.Focus(_inFocus);
    }

    public override void WillDisappear(bool animated)
    {
        _inFocus = Stage.Running.Keys.Focused is Component control && control.Object.IsBelow(Object)
            ? (IFocusable)control
            : null;
        base.WillDisappear(animated);
        Mute(true);
    }

    public override void CancelDisappear(bool animated)
    {
        base.CancelDisappear(animated);
        Mute(false);
    }

    /// <summary>What it plays belongs to whoever is on it, not to whoever is on the way to another page.</summary>
    private void Mute(bool isLeft)
    {
        foreach (var sound in Object.GetAllBelow<ISounding>(withInactive: true))
            sound.IsMuted = isLeft;
    }
}
