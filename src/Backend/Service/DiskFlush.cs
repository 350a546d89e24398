namespace Backend;

/// <summary>Brings what was written to a file down to the disk, beside those who write: a disk that turns takes longer
/// than a frame.</summary>
/// <param name="pause">What comes within it goes down together. A power cut takes back no more than that.</param>
internal sealed class DiskFlush(string path, TimeSpan pause) : IDisposable
{
    private readonly Lock _gate = new();
    private readonly Lock _turn = new();
    private Task<bool> _last = Task.FromResult(true);
    private bool _isBehind;

    /// <summary>Completes when all that was written before is on the disk. False if that went wrong.</summary>
    public Task<bool> DoneAsync()
    {
        lock (_gate)
            return _last;
    }

    /// <summary>Something was written.</summary>
    public void Begin()
    {
        lock (_gate)
        {
            if (_isBehind)
                return;
            _isBehind = true;
            _last = FlushSoonAsync(_last);
        }
    }

    /// <summary>All that was written is on the disk then.</summary>
    public void Dispose() => Flush();

    private async Task<bool> FlushSoonAsync(Task before)
    {
        await before.ConfigureAwait(false);
        await Task.Delay(pause).ConfigureAwait(false);
        return await Task.Run(Flush).ConfigureAwait(false);
    }

    private bool Flush()
    {
        lock (_turn)
        {
            lock (_gate)
            {
                if (!_isBehind)
                    return true;
                _isBehind = false;
            }

            try
            {
                using var file = File.OpenHandle(
                    path, access: FileAccess.ReadWrite, share: FileShare.ReadWrite | FileShare.Delete);
                RandomAccess.FlushToDisk(file);
                return true;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"[Cloud] A power cut may take back what was done last: {error.Message}");
                return false;
            }
        }
    }
}
