using System.Runtime.ExceptionServices;

namespace Orvo.Core;

/// <summary>Exceptions that must not stop what comes after them. The first is kept for the caller, the others are
/// logged.</summary>
internal struct ExceptionCollector
{
    public ExceptionDispatchInfo? First { get; private set; }

    public void Add(Exception error)
    {
        if (First is null)
            First = ExceptionDispatchInfo.Capture(error);
        else
            Log.Error(error);
    }
}
