namespace Tirro.Shell;

/// <summary>Memory is tidied up once the learner reads, not while the program starts or the first pages open: nearly
/// all that they make is there to stay, and looking through it takes longer than a frame.</summary>
internal static class GarbageCollection
{
    /// <summary>More bytes than it takes up to then, also for who comes back after years. What is not needed of them is
    /// not taken from the system.</summary>
    private const long NoCollectionBytes = 112 << 20;

    public static void Postpone() => GC.TryStartNoGCRegion(NoCollectionBytes, disallowFullBlockingGC: true);

    /// <summary>Ends that too, and gives back to the system what nobody needs.</summary>
    public static void Collect() =>
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
}
