namespace CloudServer;

/// <summary>The connections from each place. Each takes memory as long as it is open, so there are only so many. A
/// newcomer takes the place of whoever has been silent for longest: nobody keeps their neighbours out by opening ever
/// more of them.</summary>
internal sealed class OpenConnections(int mostAtPlace)
{
    /// <summary>An account's devices. Whoever opens more of them is no better known for that.</summary>
    private const int MaxKnownOfAccount = 10;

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
                _places[place] = there = new([], [], []);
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

    public void Hear(OpenConnection connection, string account)
    {
        lock (_gate)
            if (connection.At is not null && _places.TryGetValue(connection.Place, out var there))
            {
                there.Remove(connection);
                there.Add(connection, account);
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
    /// <param name="Accounts">How many of the known ones each account has.</param>
    private sealed record Place(
        LinkedList<OpenConnection> Strangers, LinkedList<OpenConnection> Known, Dictionary<string, int> Accounts)
    {
        public int Count => Strangers.Count + Known.Count;

        public void Add(OpenConnection connection, string account)
        {
            var count = Accounts.GetValueOrDefault(account);
            if (account.Length == 0 || count == MaxKnownOfAccount)
            {
                connection.At = Strangers.AddLast(connection);
                return;
            }

            Accounts[account] = count + 1;
            connection.Account = account;
            connection.At = Known.AddLast(connection);
        }

        public void Remove(OpenConnection connection)
        {
            connection.At!.List!.Remove(connection.At);
            connection.At = null;
            if (connection.Account is { } account && --Accounts[account] == 0)
                Accounts.Remove(account);
            connection.Account = null;
        }
    }
}

/// <summary>One of them, until it is closed.</summary>
internal sealed class OpenConnection(OpenConnections all, string place, Action end) : IDisposable
{
    public string Place => place;

    /// <summary>None once it had to make room.</summary>
    public LinkedListNode<OpenConnection>? At { get; set; }

    /// <summary>As whose it counts among those that are known.</summary>
    public string? Account { get; set; }

    /// <summary>It has said something.</summary>
    /// <param name="account">Of somebody who has been here before; empty for all others.</param>
    public void Hear(string account = "") => all.Hear(this, account);

    public void End() => end();

    public void Dispose() => all.Remove(this);
}
