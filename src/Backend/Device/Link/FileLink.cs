namespace Backend;

/// <summary>The link to a cloud that is a file on this computer. The code of the cloud then runs in this
/// process.</summary>
internal sealed class FileLink : ILink
{
    /// <summary>The device's side of the connection, which gets the notifications.</summary>
    private readonly Cloud _device;

    /// <summary>The cloud itself, which answers the calls.</summary>
    private readonly CloudCore _cloud;

    private readonly DailyBackup _backup;
    private readonly Queue<(string Name, object? Data)> _events = [];
    private Caller? _caller;

    public FileLink(Cloud device)
    {
        _device = device;
        Thread = new CloudThread(Poll);
        var options = device.Options;
        SetAsideFile = CloudFile.MoveOutdatedAside(options.Location);
        var file = CloudFile.Open(options.Location, out var damaged);
        DamagedFile = damaged;
        _backup = new DailyBackup(options.Location, options.Time);
        _cloud = CloudCore.Create(file, options, Thread, _backup);
    }

    public CloudThread Thread { get; }

    public string? DamagedFile { get; }

    public string? SetAsideFile { get; }

    public void Open()
    {
        if (_caller is not null)
            return;
        // No key is needed: whoever can open the file can change anything in it.
        _caller = new Caller(_device.Outbox) { IsOperator = true };
        _caller.EventSent += OnEvent;
        _cloud.Connect(_caller);
        _device.OnConnected();
        Flush();
    }

    public void Close()
    {
        if (_caller is null)
            return;
        _cloud.Disconnect(_caller);
        _caller = null;
        _events.Clear();
        _device.OnDisconnected();
    }

    public async void Send(Call call)
    {
        try
        {
            var answer = await _cloud.Dispatcher.AnswerAsync(_caller!, call.Name, new CallData(call.Data));
            Flush();
            call.Complete(answer);
        }
        catch (Exception error)
        {
            Flush();
            call.Fail(error);
        }
    }

    /// <summary>Answers a request without compression, which is only useful on a network.</summary>
    public Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        request.Headers.AcceptEncoding.Clear();
        return _cloud.Web.AnswerAsync(request);
    }

    public void Dispose()
    {
        _cloud.Dispose();
        _backup.EraseDeleted();
    }

    private bool Poll()
    {
        var isNew = _caller is not null && _cloud.Poll();
        Flush();
        return isNew;
    }

    /// <summary>Queues a notification. The device handles it after the running call, but before that call's
    /// answer.</summary>
    private void OnEvent(string eventName, object? data)
    {
        _events.Enqueue((eventName, data));
        if (_events.Count == 1)
            Thread.Enqueue(Flush);
    }

    private void Flush()
    {
        while (_events.TryDequeue(out var notification))
            _device.OnEvent(notification.Name, notification.Data);
    }
}
