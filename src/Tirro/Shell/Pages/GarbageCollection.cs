namespace Tirro.Shell;

/// <summary>Postpones garbage collection until the learner reads. Nearly everything that is allocated during the start
/// stays in use, and a collection takes longer than a frame.</summary>
internal static class GarbageCollection
{
    /// <summary>The bytes that can be allocated before the runtime collects anyway. No start needs as many, even with
    /// years of progress, and only those that are used take memory.</summary>
    private const long AllocationBudget = 112 << 20;

    /// <summary>Suppresses collections until <see cref="Collect"/> is called, or the budget is used up.</summary>
    public static void Postpone() => GC.TryStartNoGCRegion(AllocationBudget, disallowFullBlockingGC: true);

    /// <summary>Collects everything, ends the postponement, and returns free memory to the system.</summary>
    public static void Collect() =>
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
}
