namespace Tirro.Shell;

/// <summary>Moves garbage collections to moments in which the learner reads, since they take longer than a frame. During
/// the start, nearly everything that is allocated stays in use.</summary>
internal static class GarbageCollection
{
    /// <summary>The bytes that can be allocated before the runtime collects anyway. No start needs as many, even with
    /// years of progress, and only those that are used take memory.</summary>
    private const long AllocationBudget = 112 << 20;

    /// <summary>Suppresses collections until <see cref="Collect"/> is called, or the budget is used up.</summary>
    public static void Postpone() => GC.TryStartNoGCRegion(AllocationBudget, disallowFullBlockingGC: true);

    /// <summary>Whether much memory is waiting for the next such moment. Set by pages with large sounds or pictures when
    /// they are left: the runtime would collect only once as much is allocated again.</summary>
    public static bool IsDue
    {
        get => Stage.GetState<State>().IsDue;
        set => Stage.GetState<State>().IsDue = value;
    }

    /// <summary>Collects everything, ends the postponement, and returns free memory to the system.</summary>
    public static void Collect() =>
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);

    private sealed class State
    {
        public bool IsDue { get; set; }
    }
}
