using System.Runtime.ExceptionServices;

namespace Orvo.Core;

/// <summary>Collects exceptions that mustn't stop the following code. The first is kept for the caller, the others are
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
