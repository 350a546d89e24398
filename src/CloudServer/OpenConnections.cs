namespace CloudServer;

/// <summary>The connections from each place. Each takes memory as long as it is open, so there are only so many. A
/// newcomer takes the place of whoever has been silent for longest: nobody keeps their neighbours out by opening ever
/// more of them.</summary>
internal sealed class OpenConnections(int mostAtPlace)
{
    private readonly Lock _gate = new();
    private readonly Dictionary<string, Place> _places = [];

    /// <param name="end">Breaks it off.</param>
    public OpenConnection Add(string place, Action end)
    {
        OpenConnection connection = new(this, place, end);
        OpenConnection? silent = null;
        lock (_gate)
        {
            if (!_places.TryGetValue(place, out var there))
                _places[place] = there = new([], []);
            if (there.Count == mostAtPlace)
            {
                silent = (there.Strangers.First ?? there.Known.First)!.Value;
                there.Remove(silent);
            }

            connection.At = there.Strangers.AddLast(connection);
        }

        silent?.End();
        return connection;
    }

    public void Hear(OpenConnection connection, bool isKnown)
    {
        lock (_gate)
            if (connection.At is not null && _places.TryGetValue(connection.Place, out var there))
            {
                there.Remove(connection);
                connection.At = (isKnown ? there.Known : there.Strangers).AddLast(connection);
            }
    }

    public void Remove(OpenConnection connection)
    {
        lock (_gate)
            if (connection.At is not null && _places.TryGetValue(connection.Place, out var there))
            {
                there.Remove(connection);
                if (there.Count == 0)
                    _places.Remove(connection.Place);
            }
    }

    /// <summary>In the order in which they were heard last. Those that are known stay as long as there are
    /// strangers.</summary>
    private sealed record Place(LinkedList<OpenConnection> Strangers, LinkedList<OpenConnection> Known)
    {
        public int Count => Strangers.Count + Known.Count;

        public void Remove(OpenConnection connection)
        {
            connection.At!.List!.Remove(connection.At);
            connection.At = null;
        }
    }
}

/// <summary>One of them, until it is closed.</summary>
internal sealed class OpenConnection(OpenConnections all, string place, Action end) : IDisposable
{
    public string Place => place;

    /// <summary>None once it had to make room.</summary>
    public LinkedListNode<OpenConnection>? At { get; set; }

    /// <summary>It has said something.</summary>
    /// <param name="isKnown">It belongs to somebody who has been here before.</param>
    public void Hear(bool isKnown = false) => all.Hear(this, isKnown);

    public void End() => end();

    public void Dispose() => all.Remove(this);
}
