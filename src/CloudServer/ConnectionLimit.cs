namespace CloudServer;

/// <summary>Limits the connections from each network address. At the limit, a new one closes the one that has been
/// silent for longest.</summary>
internal sealed class ConnectionLimit(int maxPerAddress)
{
    /// <summary>How many connections of an account are protected from being closed for others.</summary>
    private const int MaxEstablishedPerAccount = 10;

    private readonly Lock _lock = new();
    private readonly Dictionary<string, Network> _networks = [];

    /// <summary>Adds a new connection. At the limit, closes another one from the same network address.</summary>
    /// <param name="close">Closes the connection.</param>
    public OpenConnection Add(string address, Action close)
    {
        OpenConnection connection = new(this, address, close);
        OpenConnection? evicted = null;
        lock (_lock)
        {
            if (!_networks.TryGetValue(address, out var network))
                _networks[address] = network = new([], [], []);
            if (network.Count == maxPerAddress)
            {
                evicted = (network.Others.First ?? network.Established.First)!.Value;
                network.Remove(evicted);
            }

            connection.Node = network.Others.AddLast(connection);
        }

        evicted?.Close();
        return connection;
    }

    /// <summary>Moves a connection to the end of its list, since it isn't silent.</summary>
    public void OnActivity(OpenConnection connection, string account)
    {
        lock (_lock)
        {
            if (connection.Node is not null && _networks.TryGetValue(connection.Address, out var network))
            {
                network.Remove(connection);
                network.Add(connection, account);
            }
        }
    }

    public void Remove(OpenConnection connection)
    {
        lock (_lock)
        {
            if (connection.Node is not null && _networks.TryGetValue(connection.Address, out var network))
            {
                network.Remove(connection);
                if (network.Count == 0)
                    _networks.Remove(connection.Address);
            }
        }
    }

    /// <summary>The connections of a network address, the longest silent ones first. Those of established accounts are
    /// only closed if there are no others.</summary>
    /// <param name="Accounts">The number of established connections by account.</param>
    private sealed record Network(
        LinkedList<OpenConnection> Others, LinkedList<OpenConnection> Established, Dictionary<string, int> Accounts)
    {
        public int Count => Others.Count + Established.Count;

        public void Add(OpenConnection connection, string account)
        {
            var count = Accounts.GetValueOrDefault(account);
            if (account.Length == 0 || count == MaxEstablishedPerAccount)
            {
                connection.Node = Others.AddLast(connection);
                return;
            }

            Accounts[account] = count + 1;
            connection.Account = account;
            connection.Node = Established.AddLast(connection);
        }

        public void Remove(OpenConnection connection)
        {
            connection.Node!.List!.Remove(connection.Node);
            connection.Node = null;
            if (connection.Account is { } account && --Accounts[account] == 0)
                Accounts.Remove(account);
            connection.Account = null;
        }
    }
}

/// <summary>An open connection that counts towards the limit of its network address, until it is disposed.</summary>
internal sealed class OpenConnection(ConnectionLimit limit, string address, Action close) : IDisposable
{
    public string Address => address;

    /// <summary>The connection's place in a list of its network address; null once it was removed.</summary>
    public LinkedListNode<OpenConnection>? Node { get; set; }

    /// <summary>The established account to which the connection belongs; null if there is none.</summary>
    public string? Account { get; set; }

    /// <summary>Called when the connection has sent something.</summary>
    /// <param name="account">The uid of an account that is more than a day old; otherwise empty.</param>
    public void OnActivity(string account = "") => limit.OnActivity(this, account);

    public void Close() => close();

    public void Dispose() => limit.Remove(this);
}
