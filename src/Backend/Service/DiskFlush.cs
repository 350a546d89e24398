namespace Backend;

/// <summary>Brings what was written to a file down to the disk a moment later, so that a power cut takes back no more
/// than that. Nobody waits for it: a disk that turns takes longer than a frame.</summary>
internal sealed class DiskFlush(string path) : IDisposable
{
    /// <summary>What comes together goes down together.</summary>
    private static readonly TimeSpan Moment = TimeSpan.FromSeconds(1);

    private readonly Lock _turn = new();
    private bool _isBehind;

    /// <summary>Something was written.</summary>
    public void Begin()
    {
        if (!Interlocked.Exchange(ref _isBehind, true))
            FlushSoonAsync().LogErrors();
    }

    /// <summary>All that was written is on the disk then.</summary>
    public void Dispose() => Flush();

    private async Task FlushSoonAsync()
    {
        await Task.Delay(Moment).ConfigureAwait(false);
        Flush();
    }

    private void Flush()
    {
        lock (_turn)
        {
            if (!Interlocked.Exchange(ref _isBehind, false))
                return;
            try
            {
                using var file = File.OpenHandle(
                    path, access: FileAccess.ReadWrite, share: FileShare.ReadWrite | FileShare.Delete);
                RandomAccess.FlushToDisk(file);
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"[Cloud] A power cut may take back what was done last: {error.Message}");
            }
        }
    }
}
