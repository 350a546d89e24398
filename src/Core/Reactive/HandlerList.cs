namespace Orvo.Core;

/// <summary>Calls handlers so that one that fails, a screen perhaps, keeps no other from hearing, such as what saves
/// the model.</summary>
public static class HandlerList
{
    /// <summary>The first fault reaches the caller after all have been called.</summary>
    public static void InvokeAll<T>(this Action<T>? handlers, T value)
    {
        ExceptionCollector faults = new();
        handlers.InvokeAll(value, ref faults);
        faults.First?.Throw();
    }

    public static void InvokeAll(this Action? handlers)
    {
        ExceptionCollector faults = new();
        foreach (var handler in Delegate.EnumerateInvocationList(handlers))
        {
            try
            {
                handler();
            }
            catch (Exception error)
            {
                faults.Add(error);
            }
        }

        faults.First?.Throw();
    }

    internal static void InvokeAll<T>(this Action<T>? handlers, T value, ref ExceptionCollector faults)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(handlers))
        {
            try
            {
                handler(value);
            }
            catch (Exception error)
            {
                faults.Add(error);
            }
        }
    }
}
