namespace Backend;

/// <summary>What happens to a device's call to the cloud while there is no network.</summary>
internal enum OfflineRule
{
    /// <summary>The call is saved, and sent when the network is back, even after a restart. It is carried out only
    /// once.</summary>
    Persist,

    /// <summary>The call is sent when the network is back, unless the application ends before.</summary>
    Wait,

    /// <summary>The call fails with a network error.</summary>
    Fail,

    /// <summary>The call is dropped, since it concerns only the lost connection.</summary>
    Drop,
}
