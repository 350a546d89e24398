namespace Engine;

/// <summary>A style that several graphics share. After a change they are all redrawn.</summary>
public abstract class SharedStyle
{
    /// <summary>Incremented by every change.</summary>
    public int Version { get; private set; }

    private protected void IncrementVersion()
    {
        Version++;
        if (MainThread.IsCurrent)
            Stage.Current?.Renderer.RequestRedraw();
    }
}
