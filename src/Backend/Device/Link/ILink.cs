namespace Backend;

/// <summary>Connects a device to the cloud. Belongs to the device's thread.</summary>
internal interface ILink : IDisposable
{
    /// <summary>The device's thread.</summary>
    CloudThread Thread { get; }

    /// <summary>Connects, and reconnects after each loss until the link is closed.</summary>
    void Open();

    void Close();

    /// <summary>Sends a call. Later, the link completes it with the answer, or makes it fail. It does neither if the
    /// connection is lost before.</summary>
    void Send(Call call);

    /// <summary>Sends an HTTP request to one of the cloud's own hosts.</summary>
    Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation);
}
