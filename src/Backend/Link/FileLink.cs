namespace Backend;

/// <summary>The link to a cloud that is a file, and runs in this process.</summary>
internal sealed class FileLink : ILink
{
    private readonly Cloud _device;
    private readonly CloudCore _cloud;
    private readonly GoodCopy _copy;
    private readonly Queue<(string What, object? Data)> _told = [];
    private Caller? _caller;

    public FileLink(Cloud device)
    {
        _device = device;
        Thread = new CloudThread(Look);
        var (options, file) = (device.Options, CloudFile.Open(device.Options.Place, out var damaged));
        DamagedFile = damaged;
        _copy = new GoodCopy(options.Place, options.Time);
        _cloud = CloudCore.Begin(file, options, Thread, _copy);
    }

    public CloudThread Thread { get; }

    public string? DamagedFile { get; }

    public void Open()
    {
        if (_caller is not null)
            return;
        // No key is needed: who can open the file can change anything in it.
        _caller = new Caller(_device.Outbox) { IsOperator = true };
        _caller.Told += Tell;
        _cloud.Enter(_caller);
        _device.Connected();
        Flush();
    }

    public void Close()
    {
        if (_caller is null)
            return;
        _cloud.Leave(_caller);
        _caller = null;
        _told.Clear();
        _device.Disconnected();
    }

    public async void Send(Call call)
    {
        try
        {
            var answer = await _cloud.AnswerAsync(_caller!, call.Name, new CallData(call.Data));
            Flush();
            call.Finish(answer);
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
        _copy.Clean();
    }

    private bool Look()
    {
        var isNew = _caller is not null && _cloud.Look();
        Flush();
        return isNew;
    }

    /// <summary>Queues a notification. It is handled before the answer of the present call, but not during
    /// it.</summary>
    private void Tell(string what, object? data)
    {
        _told.Enqueue((what, data));
        if (_told.Count == 1)
            Thread.Add(Flush);
    }

    private void Flush()
    {
        while (_told.TryDequeue(out var told))
            _device.Hear(told.What, told.Data);
    }
}
