namespace Engine;

/// <summary>Something that several graphics show. After a change they all draw themselves anew.</summary>
public abstract class SharedLook
{
    /// <summary>Another one after every change.</summary>
    public int Version { get; private set; }

    private protected void MarkChanged()
    {
        Version++;
        if (MainThread.IsCurrent)
            Stage.Current?.Painter.Mark();
    }
}
