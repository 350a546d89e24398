namespace Backend;

/// What becomes of a call while there is no network.
internal enum Offline
{
    /// It needs none.
    Works,

    /// It is done, in order, as soon as the network is back.
    Waits,

    /// It fails with a network error.
    Fails,
}
