/*
 * Keeps components under numbers that count up from 1, and sends failures to Errors. Do and Remove
 * resolve their handle through Find, which reports an unknown one. Add turns an argument error
 * into handle 0.
 */
using System.Collections.Concurrent;

namespace Cairnel;

/// What the handles stand for. A handle is never given out twice, so a stale one finds nothing.
internal static class Instances
{
    private static readonly ConcurrentDictionary<nint, AudioComponent> s_components = new();
    private static long s_last;

    public static nint Add(Func<AudioComponent> construct)
    {
        try
        {
            // The atomic increment gives simultaneous callers different handles.
            var handle = (nint)Interlocked.Increment(ref s_last);
            s_components[handle] = construct();
            return handle;
        }
        catch (ArgumentException error)
        {
            Errors.Report(error.Message);
            return 0;
        }
    }

    public static AudioComponent? Find(nint handle)
    {
        if (s_components.TryGetValue(handle, out var component))
            return component;
        Errors.Report($"no instance {handle}");
        return null;
    }

    public static int Do(nint handle, Action<AudioComponent> action)
    {
        if (Find(handle) is not { } component)
            return EntryPoints.Failed;
        action(component);
        return 0;
    }

    public static int Remove(nint handle)
    {
        // Stopping comes first, while the handle can still be found. For an unknown handle this
        // gives Failed, and the removal below does nothing.
        var result = Do(handle, AnalysisThread.Stop);
        s_components.TryRemove(handle, out _);
        return result;
    }
}
