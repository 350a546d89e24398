/*
 * Compares `PersistentTrie` with `ImmutableDictionary` in look-up, insertion, removal, enumeration
 * and difference. `Fill` runs once for each `Size` and gives both maps the same entries, along
 * with the keys that the benchmarks use. The benchmarks only read these fields: changes yield new
 * maps, so every invocation starts from the same content. In each category the standard map is the
 * baseline to which the ratio refers.
 */
using System.Collections.Immutable;
using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Configs;

namespace Core.Benchmarks;

/// <summary>The model's map beside the standard library's, with text keys.</summary>
[GroupBenchmarksBy(BenchmarkLogicalGroupRule.ByCategory)]
public class MapBenchmarks
{
    private const int Batch = 100;

    private string[] _keys = [];
    private string[] _others = [];
    private IAssocable<string, int> _trie = PersistentTrie<string, int>.Empty();
    private PersistentTrie<string, int> _changed = [];
    private ImmutableDictionary<string, int> _standard = ImmutableDictionary<string, int>.Empty;
    private ImmutableDictionary<string, int> _standardChanged = ImmutableDictionary<string, int>.Empty;

    [Params(100, 10_000, 1_000_000)]
    public int Size { get; set; }

    [GlobalSetup]
    public void Fill()
    {
        // The factor scatters the keys, and none repeats because 1,000,003 is prime and larger
        // than any `Size`: 1 gives `song/7919`, and 127 gives 1,005,713 and so `song/5710`. The
        // `L` is needed because the product exceeds an `int` at a million keys.
        var all = Enumerable.Range(0, Size).Select(i => $"song/{i * 7919L % 1_000_003}").ToArray();
        _trie = all.ToTrie(k => k, k => k.Length);
        _standard = all.ToImmutableDictionary(k => k, k => k.Length);
        Random random = new(1);
        // `new string` copies the text, so a look-up has to compare characters and can't succeed
        // by finding the same reference. The fixed seed draws the same keys in every run; a key
        // may be drawn more than once.
        _keys = [.. Enumerable.Range(0, Batch).Select(_ => new string(all[random.Next(Size)]))];
        _others = [.. Enumerable.Range(0, Batch).Select(i => $"new/{i}")];
        var changed = _trie;
        _standardChanged = _standard;
        // `Distinct` comes before `Take` so that ten different keys change. The new value -1
        // differs from every stored one, since those are text lengths of at least 6.
        foreach (var key in _keys.Distinct().Take(10))
        {
            changed = changed.Assoc(key, -1);
            _standardChanged = _standardChanged.SetItem(key, -1);
        }

        _changed = (PersistentTrie<string, int>)changed;
    }

    /// <summary>
    /// Returning the sum keeps the look-ups from being optimised away. It can't overflow, as values
    /// are at most 12.
    /// </summary>
    [Benchmark(OperationsPerInvoke = Batch), BenchmarkCategory("Look-up")]
    public int Find()
    {
        var sum = 0;
        foreach (var key in _keys)
            sum += _trie[key];
        return sum;
    }

    [Benchmark(OperationsPerInvoke = Batch, Baseline = true), BenchmarkCategory("Look-up")]
    public int FindStandard()
    {
        var sum = 0;
        foreach (var key in _keys)
            sum += _standard[key];
        return sum;
    }

    /// <summary>
    /// Keys that begin with `new/` are never among those that begin with `song/`, so each step adds
    /// an entry and replaces none.
    /// </summary>
    [Benchmark(OperationsPerInvoke = Batch), BenchmarkCategory("Insertion")]
    public object Insert()
    {
        var map = _trie;
        foreach (var key in _others)
            map = map.Assoc(key, 1);
        return map;
    }

    [Benchmark(OperationsPerInvoke = Batch, Baseline = true), BenchmarkCategory("Insertion")]
    public object InsertStandard()
    {
        var map = _standard;
        foreach (var key in _others)
            map = map.SetItem(key, 1);
        return map;
    }

    /// <summary>
    /// A key that was drawn twice is already gone the second time, in both maps alike.
    /// </summary>
    [Benchmark(OperationsPerInvoke = Batch), BenchmarkCategory("Removal")]
    public object Remove()
    {
        var map = _trie;
        foreach (var key in _keys)
            map = map.Dissoc(key);
        return map;
    }

    [Benchmark(OperationsPerInvoke = Batch, Baseline = true), BenchmarkCategory("Removal")]
    public object RemoveStandard()
    {
        var map = _standard;
        foreach (var key in _keys)
            map = map.Remove(key);
        return map;
    }

    /// <summary>
    /// Without `OperationsPerInvoke` the figure is for a walk through the whole map, so it grows
    /// with `Size`.
    /// </summary>
    [Benchmark, BenchmarkCategory("Enumeration")]
    public int Enumerate()
    {
        var sum = 0;
        foreach (var (_, value) in _trie)
            sum += value;
        return sum;
    }

    [Benchmark(Baseline = true), BenchmarkCategory("Enumeration")]
    public int EnumerateStandard()
    {
        var sum = 0;
        foreach (var (_, value) in _standard)
            sum += value;
        return sum;
    }

    /// <summary>Two versions that differ in ten keys.</summary>
    [Benchmark, BenchmarkCategory("Difference")]
    public int Difference() => _changed.Changes(_trie).Count();

    /// <summary>
    /// `Except` is the LINQ method: it puts all pairs of `_standard` into a set and then tests all
    /// pairs of the changed map, whatever the number of differences. Both benchmarks count
    /// differences in the same ten keys.
    /// </summary>
    [Benchmark(Baseline = true), BenchmarkCategory("Difference")]
    public int DifferenceStandard() => _standardChanged.Except(_standard).Count();
}
