namespace Engine;

/// Something that several graphics show. After a change they all draw themselves anew.
public abstract class SharedLook
{
    /// Another one after every change.
    public int Version { get; private set; }

    private protected void MarkChanged()
    {
        Version++;
        if (MainThread.IsCurrent)
            Stage.Current?.Painter.Mark();
    }
}
