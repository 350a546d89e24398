namespace Backend;

/// Messages from the cloud to its devices. They wait until their device runs and listens.
public sealed class Messaging
{
    private const string TopicsFile = "topics";

    private readonly Cloud _cloud;
    private readonly string _secret;
    private readonly string _token;
    private readonly HashSet<string> _topics;
    private volatile Action<CloudMessage>? _received;
    private long _known;

    internal Messaging(Cloud cloud)
    {
        _cloud = cloud;
        // Whoever knows the token can write to this device, whoever knows the secret can read what comes.
        _secret = DeviceFile.ReadOrMake(cloud.Options.DeviceFolder, "message-token", () => Secrets.New());
        _token = Secrets.Digest(_secret);
        var topics = DeviceFile.Read(cloud.Options.DeviceFolder, TopicsFile) ?? "";
        _topics = [.. topics.Split('\n', StringSplitOptions.RemoveEmptyEntries)];
    }

    /// From the first handler on, what has been waiting is delivered.
    public event Action<CloudMessage> MessageReceived
    {
        add
        {
            _received += value;
            _cloud.Run("receive", FetchAsync);
        }
        remove => _received -= value;
    }

    /// Every new handler hears the token.
    public event Action<string> TokenReceived
    {
        add => _cloud.Post(() => value(_token));
        remove { }
    }

    /// One for each installation.
    public Task<string> GetTokenAsync() => _cloud.Run(nameof(GetTokenAsync), async () =>
    {
        await GreetAsync(Offline.Fails);
        return _token;
    });

    public Task SubscribeAsync(string topic) => ChangeTopics(nameof(SubscribeAsync), () => _topics.Add(topic));

    public Task UnsubscribeAsync(string topic) => ChangeTopics(nameof(UnsubscribeAsync), () => _topics.Remove(topic));

    /// For operators and tests: to a topic, or to the device with this token.
    public Task SendAsync(string target, CloudMessage message) => _cloud.Run(nameof(SendAsync), () => _cloud.Ask(
        Offline.Fails, "messages/send", CallData.Of(("target", target), ("message", message.ToData()))));

    /// The cloud knows nothing of this device yet.
    internal void Connect()
    {
        GreetAsync(Offline.Ends).LogErrors();
        FetchAsync().LogErrors();
    }

    /// Raises what is new for this device.
    internal async Task<bool> FetchAsync()
    {
        while (_received is not null)
        {
            CallData answer = new(await _cloud.Ask(Offline.Ends, "messages/fetch", CallData.Of(
                ("known", _known), ("topics", _topics.ToList<object?>()))));
            // Another call may have brought them meanwhile.
            if (answer.Number("last") <= _known)
                return true;
            _known = answer.Number("last");
            foreach (var (_, data) in Tree.Children(answer["messages"]))
            {
                var target = new CallData(data).Text("target");
                var message = CloudMessage.FromData(data) with { Topic = target == _token ? null : target };
                _cloud.Post(() => _received?.Invoke(message));
            }
        }

        return false;
    }

    private Task<object?> GreetAsync(Offline rule) =>
        _cloud.Ask(rule, "messages/greet", CallData.Of(("secret", _secret)));

    private Task ChangeTopics(string call, Func<bool> change) => _cloud.Run(call, async () =>
    {
        await GreetAsync(Offline.Fails);
        if (change())
            DeviceFile.Write(_cloud.Options.DeviceFolder, TopicsFile, string.Join('\n', _topics));
        return await FetchAsync();
    });
}
