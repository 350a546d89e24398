namespace Engine;

/// <summary>Keeps requested assets loaded until it is released.</summary>
public sealed class AssetHandle<T> where T : class
{
    private readonly Assets.Entry[] _entries;
    private readonly Task<object>[] _loading;
    private bool _isReleased;

    internal AssetHandle(Assets.Entry[] entries)
    {
        _entries = entries;
        _loading = [.. entries.Select(e => e.Acquire())];
        // Completes in a later frame, never during the call that requests the assets.
        Task.WhenAll(_loading).ContinueWith(all => MainThread.Post(() =>
        {
            if (all.Exception?.InnerException is { } error)
                Ready.Reject(error);
            else
                Ready.Resolve([.. all.Result.Cast<T>()]);
        }), TaskScheduler.Default);
    }

    /// <summary>Resolves with the assets when all are loaded, or is rejected if one can't be loaded.</summary>
    public Promise<IReadOnlyList<T>> Ready { get; } = new();

    /// <summary>The progress from 0 to 1.</summary>
    public float Progress => _loading.Length == 0 ? 1 : (float)_loading.Count(l => l.IsCompleted) / _loading.Length;

    public void Release()
    {
        if (_isReleased)
            return;
        _isReleased = true;
        foreach (var entry in _entries)
            entry.Release();
    }
}
