using Microsoft.Win32.SafeHandles;

namespace Backend;

/// <summary>Flushes written data to the disk on a pool thread, since a slow disk takes longer than a frame. All writes
/// during a flush share the next one.</summary>
/// <param name="flush">Returns false if the disk doesn't have the data.</param>
/// <param name="delay">How long to collect writes for one flush. A power cut can undo no more than these.</param>
internal sealed class DiskFlusher(Func<bool> flush, TimeSpan delay) : IDisposable
{
    private readonly Lock _lock = new();
    private readonly Lock _flushLock = new();
    private Task<bool> _lastFlush = Task.FromResult(true);
    private bool _isDirty;

    /// <summary>Opens a file that SQLite uses, to flush it.</summary>
    public static SafeFileHandle Open(string path) =>
        File.OpenHandle(path, access: FileAccess.ReadWrite, share: FileShare.ReadWrite | FileShare.Delete);

    /// <summary>Completes when all earlier writes are on the disk. Returns false if that has failed.</summary>
    public Task<bool> WaitAsync()
    {
        lock (_lock)
            return _lastFlush;
    }

    /// <summary>Must be called after each write; starts a flush if none is planned.</summary>
    public void Schedule()
    {
        lock (_lock)
        {
            if (_isDirty)
                return;
            _isDirty = true;
            _lastFlush = FlushSoonAsync(_lastFlush);
        }
    }

    /// <summary>Flushes the last writes.</summary>
    public void Dispose() => Flush();

    private async Task<bool> FlushSoonAsync(Task before)
    {
        await before.ConfigureAwait(false);
        await Task.Delay(delay).ConfigureAwait(false);
        return await Task.Run(Flush).ConfigureAwait(false);
    }

    private bool Flush()
    {
        lock (_flushLock)
        {
            lock (_lock)
            {
                if (!_isDirty)
                    return true;
                _isDirty = false;
            }

            return flush();
        }
    }
}
