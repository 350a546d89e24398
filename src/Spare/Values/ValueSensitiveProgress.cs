namespace Orvo.Core.Utility;

/// <summary>Reports only values that differ from the last one. The first is always reported.</summary>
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
