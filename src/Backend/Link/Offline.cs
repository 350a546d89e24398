namespace Backend;

/// What becomes of a call while there is no network.
internal enum Offline
{
    /// It is done, in order, as soon as the network is back, after a restart too, and never twice.
    Lasts,

    /// It is done, in order, as soon as the network is back.
    Waits,

    /// It fails with a network error.
    Fails,

    /// It concerns this connection only: the next one begins anew.
    Ends,
}
