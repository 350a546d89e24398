namespace Backend;

/// <summary>The way from a device to the cloud. It belongs to the device's thread.</summary>
internal interface ILink : IDisposable
{
    /// <summary>All that belongs to the device.</summary>
    CloudThread Thread { get; }

    /// <summary>Tries to connect, and again after each failure, until it is closed.</summary>
    void Open();

    void Close();

    /// <summary>Finishes or fails the call, unless the connection ends before.</summary>
    void Send(Call call);

    /// <summary>Answers what is asked of one of the cloud's own hosts.</summary>
    Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation);
}
