/*
 * Measures writes to a value nested in three records, made through a chain of three cursors.
 * `SwapAndApply` queues the writes on the shared `_leaf`, then applies them in a single call.
 */
using BenchmarkDotNet.Attributes;

namespace Core.Benchmarks;

/// <summary>Writes through three levels of cursors, applied in one batch.</summary>
public class CursorBenchmarks
{
    private const int Writes = 10_000;

    private readonly IMutableObservable<int> _leaf = Leaf();

    private sealed record Level<T>(T Inner, int Other);

    [Benchmark(OperationsPerInvoke = Writes)]
    public void SwapAndApply()
    {
        // `OperationsPerInvoke` divides the time by the 10,000 writes, so the reported figure is
        // one swap plus its share of the single batch at the end.
        for (var i = 0; i < Writes; i++)
            _leaf.Swap(static n => n + 1);
        MutableObservable.ApplyUpdateBatch();
    }

    /// <summary>
    /// Each cursor reads `Inner` and writes it back with a copied record, so three of them lead
    /// from the outermost `Level` down to the innermost `int`.
    /// </summary>
    private static IMutableObservable<int> Leaf() =>
        new MutableObservable<Level<Level<Level<int>>>>(new(new(new(0, 0), 0), 0))
            .CursorGetSet(o => o.Inner, (o, i) => o with { Inner = i })
            .CursorGetSet(o => o.Inner, (o, i) => o with { Inner = i })
            .CursorGetSet(o => o.Inner, (o, i) => o with { Inner = i });
}
