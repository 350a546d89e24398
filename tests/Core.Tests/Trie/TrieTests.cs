/*
 * Checks PersistentTrie, mainly by applying the same random operations to it and to a Dictionary.
 * Assoc and Dissoc return a map and leave the earlier one intact, so an old map can serve as a
 * checkpoint from which Changes lists the differences. Key carries a hash chosen by the test, so
 * that collisions happen on purpose. Smaller tests cover identity, order, untyped changes and the
 * extension methods.
 */
using Orvo.Core.Immutable;

namespace Core.Tests;

public sealed class TrieTests
{
    /// <summary>A key with a given hash, to provoke collisions.</summary>
    private sealed record Key(int Name, int Hash) : IEquatable<Key>
    {
        /// <summary>
        /// Record equality still compares both Name and Hash, so keys with the same hash and
        /// different names collide without being equal.
        /// </summary>
        public override int GetHashCode() => Hash;
    }

    /// <summary>
    /// Few hashes for 300 names force many collisions: with 4 hashes, about 75 names share each
    /// one.
    /// </summary>
    [Theory]
    [InlineData(1, 4)]
    [InlineData(2, 60)]
    [InlineData(3, 100_000)]
    public void BehavesLikeADictionaryAndReportsChanges(int seed, int hashes)
    {
        Random random = new(seed);
        Dictionary<Key, string?> expected = [];
        IAssocable<Key, string?> map = PersistentTrie<Key, string?>.Empty();
        var (checkpoint, before) = (map, new Dictionary<Key, string?>());
        for (var i = 0; i < 100_000; i++)
        {
            // The hash depends only on the name, so a name drawn again gives an equal key and hits
            // the existing entry.
            var name = random.Next(300);
            // These hashes differ only in their highest bits, which select no slot.
            Key key = new(name, name * 7919 % hashes * (hashes < 100 ? 1 << 30 | 1 : 1));
            if (random.Next(3) == 0)
            {
                expected.Remove(key);
                map = map.Dissoc(key);
            }
            else
            {
                // 0 stores null and 1 to 4 store their digits, so a null value has to be told
                // apart from a missing key.
                var value = random.Next(5) is var n and > 0 ? $"{n}" : null;
                expected[key] = value;
                map = map.Assoc(key, value);
            }

            Assert.Equal(expected.TryGetValue(key, out var known), map.TryGetValue(key, out var found));
            Assert.Equal(known, found);
            // The full comparison is slow, so it runs only on every 997th step, starting with step
            // 0.
            if (i % 997 != 0)
                continue;

            Assert.Equal(expected.Count, map.Count);
            Assert.True(expected.All(p => map.FindValue(p.Key) is { } pair && pair.Value == p.Value));
            Assert.Equal(expected.Count, map.Select(p => p.Key).Distinct().Count());
            // A null here means the key was removed; otherwise the value is wrapped, and the
            // wrapped value may itself be null. Replaying the changes on the checkpoint's
            // dictionary must give the current contents.
            foreach (var (changed, value) in map.Changes(checkpoint))
            {
                // Remove must find the key: one that was added and removed again since the
                // checkpoint must not be reported.
                if (value is null)
                    Assert.True(before.Remove(changed));
                else
                    before[changed] = value.Value;
            }

            Assert.Equal(expected.Count, before.Count);
            Assert.True(expected.All(p => before[p.Key] == p.Value));
            // Equality and hash code must depend on the contents alone, not on the history of
            // additions and removals.
            Assert.True(map.Equals(expected.ToTrie()));
            Assert.Equal(map.GetHashCode(), expected.ToTrie().GetHashCode());
            (checkpoint, before) = (map, new(expected));
        }
    }

    [Fact]
    public void ReturnsTheSameMapIfNothingChanges()
    {
        Key[] keys = [new(1, 0), new(2, 8), new(3, int.MinValue), new(4, 0)];
        var map = keys.ToTrie(k => k, k => $"{k.Name}");
        foreach (var key in keys)
        {
            Assert.Same(map, map.Assoc(key, $"{key.Name}"));
            // This key has the same hash but another name, so nothing may be removed and the same
            // map must come back.
            Assert.Same(map, map.Dissoc(key with { Name = 9 }));
            Assert.Equal(3, map.Dissoc(key).Count);
        }

        Assert.Equal(1337, map.Dissoc(keys[0]).Dissoc(keys[1]).Dissoc(keys[2]).Dissoc(keys[3]).GetHashCode());
        var missing = Assert.Throws<KeyNotFoundException>(() => new PersistentTrie<int, int>()[9]);
        Assert.Equal("Key 9 not found in trie", missing.Message);
    }

    [Fact]
    public void OrdersEntriesByStableHashes()
    {
        // An int is its own hash code. 0 and 8 share their lowest three bits, so 8 comes before 1.
        Assert.Equal([0, 8, 1, 2, 7], new[] { 7, 2, 8, 1, 0 }.ToTrie(k => k, k => k).Keys);
        var words = "Am C D7 F#m G Bb E".Split(' ');
        // .NET randomises string hash codes per process, so this fixed order holds only if the
        // trie hashes strings in its own stable way.
        Assert.Equal("F#m Bb Am G C E D7", string.Join(' ', words.ToTrie(w => w, w => 0).Keys));
    }

    [Fact]
    public void UntypedChangesTellNullFromRemoved()
    {
        IAssocable<string, string?> none = PersistentTrie<string, string?>.Empty();
        var map = none.Assoc("a", "1").Assoc("b", null);
        // With no earlier map, the whole content counts as added.
        Assert.Equal([("a", "1"), ("b", null)], Untyped(map, null));
        // Untyped changes carry no wrapper: a removal is the Deleted marker, while a plain null is
        // a stored null.
        Assert.Equal([("b", KeyValueChange.Deleted)], Untyped(map.Dissoc("b"), map));
        Assert.Equal([("a", null)], Untyped(map.Assoc("a", null), map));
        Assert.Throws<InvalidCastException>(() => map.Changes((IKeyValueChanges)new PersistentTrie<string, int>()));

        static IEnumerable<(object, object?)> Untyped(IKeyValueChanges map, IKeyValueChanges? before) =>
            map.Changes(before).Select(c => (c.Key, c.Value)).OrderBy(c => (string)c.Key);
    }

    [Fact]
    public void UpdatesAddsAndRemovesAnEntryByAFunction()
    {
        // The extension methods accept a null map: the first Update receives no entry, stores 1
        // and creates the map.
        IAssocable<string, int>? map = null;
        map = map.Update("a", entry => Ref.Create(entry is null ? 1 : entry.Value + 1));
        map = map.Update("a", entry => Ref.Create(entry!.Value + 1));
        Assert.Equal(2, TrieExtensions.From("a", map));
        Assert.Equal(7, TrieExtensions.From("b", map, 7));
        Assert.Same(map, map.UpdateIfExists("b", v => v + 1));
        // Returning null from the function removes the entry.
        Assert.Empty(map.Update("a", _ => null));
    }
}
