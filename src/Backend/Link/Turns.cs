using System.Diagnostics.CodeAnalysis;

namespace Backend;

/// <summary>What waits for its turn, from several places: each place comes in turn, however much one of them wants. Not
/// for several threads at once.</summary>
internal sealed class Turns<T>
{
    private readonly Dictionary<string, Queue<T>> _waiting = [];
    private readonly Queue<string> _places = [];

    public void Add(string place, T item)
    {
        if (!_waiting.TryGetValue(place, out var items))
        {
            _waiting[place] = items = [];
            _places.Enqueue(place);
        }

        items.Enqueue(item);
    }

    public bool IsEmpty => _places.Count == 0;

    /// <summary>Whose turn it is stays so.</summary>
    public bool TryPeek([MaybeNullWhen(false)] out T next)
    {
        next = default;
        return _places.TryPeek(out var place) && _waiting[place].TryPeek(out next);
    }

    /// <summary>False if nothing waits.</summary>
    public bool TryTake([MaybeNullWhen(false)] out T next)
    {
        next = default;
        if (!_places.TryDequeue(out var place))
            return false;
        var items = _waiting[place];
        next = items.Dequeue();
        if (items.Count > 0)
            _places.Enqueue(place);
        else
            _waiting.Remove(place);
        return true;
    }
}

/// <summary>The same for several people at each place: there, each of them comes in turn.</summary>
internal sealed class PeopleTurns<T>
{
    private readonly Dictionary<string, Turns<T>> _at = [];

    /// <summary>A place has as many turns as there is that waits there.</summary>
    private readonly Turns<string> _places = new();

    public bool IsEmpty => _places.IsEmpty;

    /// <param name="who">Among those at the place.</param>
    public void Add(string place, string who, T item)
    {
        if (!_at.TryGetValue(place, out var people))
            _at[place] = people = new();
        people.Add(who, item);
        _places.Add(place, place);
    }

    /// <summary>False if nothing waits.</summary>
    public bool TryTake([MaybeNullWhen(false)] out T next)
    {
        next = default;
        if (!_places.TryTake(out var place) || !_at[place].TryTake(out next))
            return false;
        if (_at[place].IsEmpty)
            _at.Remove(place);
        return true;
    }
}
