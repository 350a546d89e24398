namespace Backend;

/// <summary>What becomes of a call while there is no network.</summary>
internal enum Offline
{
    /// <summary>It is done, in order, as soon as the network is back, after a restart too, and never twice.</summary>
    Lasts,

    /// <summary>It is done, in order, as soon as the network is back.</summary>
    Waits,

    /// <summary>It fails with a network error.</summary>
    Fails,

    /// <summary>It concerns this connection only: the next one begins anew.</summary>
    Ends,
}
