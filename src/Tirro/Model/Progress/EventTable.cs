using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Orvo.Core.Immutable;

namespace Tirro.Model;

using Orvo.Core;

/// <summary>What the learner has done since they began. Years of it lie in a table, as they were read, which takes
/// little more than the events themselves; what came since stands beside it.</summary>
internal sealed partial class EventTable : IAssocable<string, ProgressionEvent>
{
    public const string Key = "tirro.model.progression";

    /// <summary>Rows of a block: a table that grows is never copied.</summary>
    private const int BlockLength = 1024;

    /// <summary>By their numbers, as texts are ordered.</summary>
    private readonly List<Row[]> _blocks;
    private readonly int _length;
    private readonly IAssocable<string, ProgressionEvent> _since;

    private EventTable(List<Row[]> blocks, int length, IAssocable<string, ProgressionEvent> since)
    {
        _blocks = blocks;
        _length = length;
        _since = since;
    }

    private readonly record struct Row(long Number, ProgressionEvent Event);

    public Type TypeOfKey => typeof(string);

    public Type TypeOfValue => typeof(ProgressionEvent);

    public int Count => _length + _since.Count;

    public IEnumerable<string> Keys => this.Select(static pair => pair.Key);

    public IEnumerable<ProgressionEvent> Values => Rows.Select(static row => row.Event).Concat(_since.Values);

    private IEnumerable<Row> Rows => _blocks.SelectMany(static block => block).Take(_length);

    public ProgressionEvent this[string key] =>
        TryGetValue(key, out var done) ? done : throw new KeyNotFoundException($"There is no event {key}.");

    /// <summary>Whether it is quickly found out what differs, and not by a look at everything.</summary>
    public static bool ShareBlocks(
        IAssocable<string, ProgressionEvent> one, IAssocable<string, ProgressionEvent> other) =>
        one is EventTable table ? other is EventTable next && next._blocks == table._blocks : other is not EventTable;

    public IAssocable<string, ProgressionEvent> Assoc(string key, ProgressionEvent value) =>
        Find(key) < 0 ? new EventTable(_blocks, _length, _since.Assoc(key, value)) : ToTrie().Assoc(key, value);

    public IAssocable<string, ProgressionEvent> Dissoc(string key) =>
        Find(key) < 0 ? new EventTable(_blocks, _length, _since.Dissoc(key)) : ToTrie().Dissoc(key);

    public bool ContainsKey(string key) => TryGetValue(key, out _);

    public bool TryGetValue(string key, [MaybeNullWhen(false)] out ProgressionEvent value)
    {
        if (Find(key) is not (>= 0 and var at))
            return _since.TryGetValue(key, out value);
        value = RowAt(at).Event;
        return true;
    }

    public KeyValuePair<string, ProgressionEvent>? FindValue(string key) =>
        TryGetValue(key, out var done) ? new(key, done) : null;

    public IEnumerable<KeyValuePair<string, Ref<ProgressionEvent>?>> Changes(
        IAssocable<string, ProgressionEvent> other)
    {
        var (now, before) = Differing(other);
        return now.Changes(before);
    }

    IEnumerable<KeyValuePair<object, object?>> IKeyValueChanges.Changes(IKeyValueChanges? other)
    {
        var (now, before) = Differing(other as IAssocable<string, ProgressionEvent> ?? Empty);
        return now.Changes((IKeyValueChanges)before);
    }

    public IEnumerator<KeyValuePair<string, ProgressionEvent>> GetEnumerator() =>
        Rows.Select(static row => KeyValuePair.Create($"{row.Number}", row.Event)).Concat(_since).GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public override bool Equals(object? other) =>
        ReferenceEquals(other, this) || other is IAssocable<string, ProgressionEvent> map
            && map.Count == Count && !Changes(map).Any();

    public override int GetHashCode() => ToTrie().GetHashCode();

    private static PersistentTrie<string, ProgressionEvent> Empty => PersistentTrie<string, ProgressionEvent>.Empty();

    /// <summary>Those that have the same table differ only in what came since.</summary>
    private (IAssocable<string, ProgressionEvent> Now, IAssocable<string, ProgressionEvent> Before) Differing(
        IAssocable<string, ProgressionEvent> other) =>
        other is not EventTable table ? (ToTrie(), other)
        : table._blocks == _blocks || table._length == _length && table.Rows.SequenceEqual(Rows)
            ? (_since, table._since)
        : (ToTrie(), table.ToTrie());

    private IAssocable<string, ProgressionEvent> ToTrie() => TrieExtensions.ToTrie(this);

    private Row RowAt(int at) => _blocks[at / BlockLength][at % BlockLength];

    /// <summary>Less than nothing where it isn't in the table.</summary>
    private int Find(string key)
    {
        Span<char> text = stackalloc char[20];
        var (from, to) = (0, _length - 1);
        while (from <= to)
        {
            var middle = (from + to) / 2;
            RowAt(middle).Number.TryFormat(text, out var length);
            switch (key.AsSpan().SequenceCompareTo(text[..length]))
            {
                case 0:
                    return middle;
                case < 0:
                    to = middle - 1;
                    break;
                default:
                    from = middle + 1;
                    break;
            }
        }

        return -1;
    }
}
