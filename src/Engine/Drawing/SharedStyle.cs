namespace Engine;

/// <summary>Something that several graphics show. After a change they all draw themselves anew.</summary>
public abstract class SharedStyle
{
    /// <summary>Another one after every change.</summary>
    public int Version { get; private set; }

    private protected void IncrementVersion()
    {
        Version++;
        if (MainThread.IsCurrent)
            Stage.Current?.Renderer.Mark();
    }
}
