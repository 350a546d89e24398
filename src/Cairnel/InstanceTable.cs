/*
 * Creates, looks up and removes the components behind the handles of EntryPoints. Invoke and
 * Remove both go through Find, so an unknown handle is reported there and gives Failed. Threads
 * share the dictionary and the counter without a lock.
 */
using System.Collections.Concurrent;

namespace Cairnel;

/// <summary>Maps handles to components. Handles are never reused, so a stale one finds nothing.</summary>
internal static class InstanceTable
{
    private static readonly ConcurrentDictionary<nint, AudioComponent> Components = new();
    private static long _lastHandle;

    public static nint Add(Func<AudioComponent> construct)
    {
        try
        {
            // Counting starts before construction, so the first handle is 1, and a constructor
            // that throws uses up its number.
            var handle = (nint)Interlocked.Increment(ref _lastHandle);
            Components[handle] = construct();
            return handle;
        }
        catch (ArgumentException error)
        {
            // A hop size of 100 ends here, as ArgumentOutOfRangeException is an ArgumentException;
            // other exception types reach the caller.
            ErrorReporter.Report(error.Message);
            return 0;
        }
    }

    public static AudioComponent? Find(nint handle)
    {
        if (Components.TryGetValue(handle, out var component))
            return component;
        ErrorReporter.Report($"no instance {handle}");
        return null;
    }

    public static int Invoke(nint handle, Action<AudioComponent> action)
    {
        if (Find(handle) is not { } component)
            return EntryPoints.Failed;
        action(component);
        return 0;
    }

    public static int Remove(nint handle)
    {
        var result = Invoke(handle, AnalysisThread.Stop);
        Components.TryRemove(handle, out _);
        return result;
    }
}
