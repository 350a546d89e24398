using System.Runtime.ExceptionServices;

namespace Orvo.Core;

/// Exceptions that must not stop what comes after them: all are logged, and the first is thrown at the end.
internal struct Faults
{
    private ExceptionDispatchInfo? _first;

    public void Add(Exception error)
    {
        Log.Error(error);
        _first ??= ExceptionDispatchInfo.Capture(error);
    }

    public readonly void ThrowFirst() => _first?.Throw();
}
