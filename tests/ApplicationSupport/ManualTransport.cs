/*
 * Stands in for a playing song, with a state that changes only when a test sets it or calls Begin.
 * Code under test assigns its callbacks and reads the properties.
 */
namespace Support;

/// <summary>A song whose position is set by a test.</summary>
internal sealed class ManualTransport : ITransport
{
    public Action<float>? OnBeginCounting { get; set; }
    public Action<float>? OnUpdateCounting { get; set; }
    public Action<float>? OnEndCounting { get; set; }
    public Action? OnWillBeginTransport { get; set; }
    public Action? OnCancelBeginTransport { get; set; }
    public Action? OnDidBeginTransport { get; set; }
    public Action? OnWillEndTransport { get; set; }
    public Action? OnCancelEndTransport { get; set; }
    public Action? OnDidEndTransport { get; set; }
    public Action<float>? OnBeginPosition { get; set; }
    public Action<float>? OnUpdatePosition { get; set; }
    public Action<float>? OnEndPosition { get; set; }
    public Action<float>? OnBeginTempo { get; set; }
    public Action<float>? OnUpdateTempo { get; set; }
    public Action<float>? OnEndTempo { get; set; }
    public Action<int>? OnChangeVersion { get; set; }
    public bool Transporting { get; set; }
    public bool Counting => false;
    /// <summary>
    /// Setting this calls nothing, so a test that wants OnUpdatePosition to run must invoke it
    /// itself.
    /// </summary>
    public float Position { get; set; }
    public float Duration { get; init; } = 4;
    public float Tempo => 96;
    public float Volume { get; set; }
    public int Version => 1;
    public bool IsLoading => false;

    public void Begin()
    {
        // Set before the callback, so that a handler already sees the song as playing. Calling
        // Begin again invokes the callback again.
        Transporting = true;
        OnDidBeginTransport?.Invoke();
    }
}
