namespace Tirro.Shell;

/// A page as the navigation sees it. Its object stays; what is on it is made when it is first wanted.
public sealed class PageView : View
{
    private Url _address;

    public required PageEntry Entry { get; init; }

    /// The part of the address below the page, with its query, each time that the page is opened.
    [Derived]
    public Url Address
    {
        get => _address;
        set
        {
            _address = value;
            foreach (var listener in Object.GetAllBelow<IOpened>(withInactive: true))
                listener.Opened(value);
        }
    }

    public override void PrepareFirstAppear()
    {
        // What an attempt that failed has left.
        Object.DestroyChildren();
        Object.Add(Entry.Build());
        Address = _address;
    }
}
