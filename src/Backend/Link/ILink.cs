namespace Backend;

/// The way from a device to the cloud. It belongs to the device's thread.
internal interface ILink : IDisposable
{
    /// All that belongs to the device.
    CloudThread Thread { get; }

    /// Tries to connect, and again after each failure, until it is closed.
    void Open();

    void Close();

    /// Finishes or fails the call, unless the connection ends before.
    void Send(Call call);

    /// Answers what is asked of one of the cloud's own hosts.
    Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation);
}
