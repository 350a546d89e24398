namespace Orvo.Core;

/// <summary>Calls all handlers, even if one of them throws: a fault on a screen mustn't keep the model from being
/// saved.</summary>
public static class HandlerList
{
    /// <summary>Calls all handlers, then throws the first exception.</summary>
    public static void InvokeAll<T>(this Action<T>? handlers, T value)
    {
        ExceptionCollector exceptions = new();
        handlers.InvokeAll(value, ref exceptions);
        exceptions.First?.Throw();
    }

    public static void InvokeAll(this Action? handlers)
    {
        ExceptionCollector exceptions = new();
        foreach (var handler in Delegate.EnumerateInvocationList(handlers))
        {
            try
            {
                handler();
            }
            catch (Exception error)
            {
                exceptions.Add(error);
            }
        }

        exceptions.First?.Throw();
    }

    internal static void InvokeAll<T>(this Action<T>? handlers, T value, ref ExceptionCollector exceptions)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(handlers))
        {
            try
            {
                handler(value);
            }
            catch (Exception error)
            {
                exceptions.Add(error);
            }
        }
    }
}
