namespace Orvo.Core.Utility;

/// <summary>Reports only what differs from the last report. The first one always passes.</summary>
public sealed class ValueSensitiveProgress<T>(
    Action<T>? onProgressChanged, IEqualityComparer<T>? comparer = null) : IProgress<T>
{
    private readonly IEqualityComparer<T> _comparer = comparer ?? EqualityComparer<T>.Default;
    private T _latestValue = default!;
    private bool _isFirstReport = true;

    public void Report(T value)
    {
        if (!_isFirstReport && _comparer.Equals(value, _latestValue))
            return;
        _isFirstReport = false;
        _latestValue = value;
        onProgressChanged?.Invoke(value);
    }
}
