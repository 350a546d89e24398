namespace Orvo.Core;

/// <summary>Calls handlers so that one that fails, a screen perhaps, keeps no other from hearing, such as what saves
/// the model.</summary>
public static class HandlerList
{
    /// <summary>The first fault reaches the caller after all have been called.</summary>
    public static void Tell<T>(this Action<T>? handlers, T value)
    {
        Faults faults = new();
        handlers.Tell(value, ref faults);
        faults.First?.Throw();
    }

    public static void Tell(this Action? handlers)
    {
        Faults faults = new();
        foreach (var handler in Delegate.EnumerateInvocationList(handlers))
            try
            {
                handler();
            }
            catch (Exception error)
            {
                faults.Add(error);
            }

        faults.First?.Throw();
    }

    internal static void Tell<T>(this Action<T>? handlers, T value, ref Faults faults)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(handlers))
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
