using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Orvo.Core.Immutable;

namespace Tirro.Model;

/// <summary>Everything that the learner has done, as a map from numbers to events. Stored events are in a compact
/// table, since they can be those of years. Events of this run are in a small trie beside it.</summary>
internal sealed partial class EventTable : IAssocable<string, ProgressionEvent>
{
    public const string Key = "tirro.model.progression";

    /// <summary>The number of rows in a block. The table grows by blocks, so that it is never copied.</summary>
    private const int BlockLength = 1024;

    /// <summary>The rows, ordered by their numbers as texts.</summary>
    private readonly List<Row[]> _blocks;
    private readonly int _length;
    private readonly IAssocable<string, ProgressionEvent> _newEvents;

    private EventTable(List<Row[]> blocks, int length, IAssocable<string, ProgressionEvent> newEvents)
    {
        _blocks = blocks;
        _length = length;
        _newEvents = newEvents;
    }

    private readonly record struct Row(long Number, ProgressionEvent Event);

    public Type TypeOfKey => typeof(string);

    public Type TypeOfValue => typeof(ProgressionEvent);

    public int Count => _length + _newEvents.Count;

    public IEnumerable<string> Keys => this.Select(static pair => pair.Key);

    public IEnumerable<ProgressionEvent> Values => Rows.Select(static row => row.Event).Concat(_newEvents.Values);

    private IEnumerable<Row> Rows => _blocks.SelectMany(static block => block).Take(_length);

    public ProgressionEvent this[string key] =>
        TryGetValue(key, out var found) ? found : throw new KeyNotFoundException($"There is no event {key}.");

    /// <summary>Whether two maps share their table of stored events, so that only the events of this run have to be
    /// compared.</summary>
    public static bool HaveSameTable(
        IAssocable<string, ProgressionEvent> first, IAssocable<string, ProgressionEvent> second) =>
        (first as EventTable)?._blocks == (second as EventTable)?._blocks;

    public IAssocable<string, ProgressionEvent> Assoc(string key, ProgressionEvent value) =>
        FindIndex(key) < 0 ? new EventTable(_blocks, _length, _newEvents.Assoc(key, value))
            : ToTrie().Assoc(key, value);

    public IAssocable<string, ProgressionEvent> Dissoc(string key) =>
        FindIndex(key) < 0 ? new EventTable(_blocks, _length, _newEvents.Dissoc(key)) : ToTrie().Dissoc(key);

    public bool ContainsKey(string key) => TryGetValue(key, out _);

    public bool TryGetValue(string key, [MaybeNullWhen(false)] out ProgressionEvent value)
    {
        var index = FindIndex(key);
        if (index < 0)
            return _newEvents.TryGetValue(key, out value);
        value = RowAt(index).Event;
        return true;
    }

    public KeyValuePair<string, ProgressionEvent>? FindValue(string key) =>
        TryGetValue(key, out var found) ? new(key, found) : null;

    public IEnumerable<KeyValuePair<string, Ref<ProgressionEvent>?>> Changes(
        IAssocable<string, ProgressionEvent> other)
    {
        var (newPart, oldPart) = GetDifferingParts(other);
        return newPart.Changes(oldPart);
    }

    IEnumerable<KeyValuePair<object, object?>> IKeyValueChanges.Changes(IKeyValueChanges? other)
    {
        var (newPart, oldPart) = GetDifferingParts(other as IAssocable<string, ProgressionEvent> ?? Empty);
        return newPart.Changes((IKeyValueChanges)oldPart);
    }

    public IEnumerator<KeyValuePair<string, ProgressionEvent>> GetEnumerator() =>
        Rows.Select(static row => KeyValuePair.Create($"{row.Number}", row.Event)).Concat(_newEvents).GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public override bool Equals(object? other) =>
        ReferenceEquals(other, this) || (other is IAssocable<string, ProgressionEvent> map
            && map.Count == Count && !Changes(map).Any());

    public override int GetHashCode() => ToTrie().GetHashCode();

    private static PersistentTrie<string, ProgressionEvent> Empty => PersistentTrie<string, ProgressionEvent>.Empty();

    /// <summary>The parts in which two maps can differ: only the later events if both have the same table, otherwise
    /// all.</summary>
    private (IAssocable<string, ProgressionEvent> Now, IAssocable<string, ProgressionEvent> Before) GetDifferingParts(
        IAssocable<string, ProgressionEvent> other)
    {
        if (other is not EventTable table)
            return (ToTrie(), other);
        var isSameTable = table._blocks == _blocks || (table._length == _length && table.Rows.SequenceEqual(Rows));
        return isSameTable ? (_newEvents, table._newEvents) : (ToTrie(), table.ToTrie());
    }

    private IAssocable<string, ProgressionEvent> ToTrie() => TrieExtensions.ToTrie(this);

    private Row RowAt(int index) => _blocks[index / BlockLength][index % BlockLength];

    /// <summary>The index of a row, or -1 if the table doesn't have the key.</summary>
    private int FindIndex(string key)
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
