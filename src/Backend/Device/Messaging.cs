using System.Globalization;

namespace Backend;

/// <summary>Receives push messages from the cloud. They wait in the cloud until the application runs and has added a
/// handler.</summary>
public sealed class Messaging
{
    private const string TopicsFile = "topics";

    private readonly Cloud _cloud;
    private readonly HashSet<string> _topics;
    private volatile Action<CloudMessage>? _messageHandlers;
    private long _lastReceivedNumber;

    internal Messaging(Cloud cloud)
    {
        _cloud = cloud;
        var topics = DeviceFile.Read(cloud.Folder, TopicsFile) ?? "";
        _topics = [.. topics.Split('\n', StringSplitOptions.RemoveEmptyEntries)];
    }

    /// <summary>Raised for each new message. The first handler also gets the messages that have waited in the
    /// cloud.</summary>
    public event Action<CloudMessage> MessageReceived
    {
        add
        {
            _messageHandlers += value;
            _cloud.Run("receive", FetchAsync);
        }
        remove => _messageHandlers -= value;
    }

    /// <summary>Calls each added handler once, with this installation's token.</summary>
    public event Action<string> TokenReceived
    {
        add => _cloud.PostEvent(() => value(_cloud.DeviceToken));
        remove { }
    }

    /// <summary>Returns the token by which messages reach this installation.</summary>
    public Task<string> GetTokenAsync() => _cloud.Run(nameof(GetTokenAsync), async () =>
        await _cloud.IsUnreachableAsync() ? throw CloudException.CreateNetworkError() : _cloud.DeviceToken);

    public Task SubscribeAsync(string topic) => _cloud.Run(nameof(SubscribeAsync), async () =>
    {
        if (await _cloud.IsUnreachableAsync())
            throw CloudException.CreateNetworkError();
        if (_topics.Add(topic))
            DeviceFile.Write(_cloud.Folder, TopicsFile, string.Join('\n', _topics));
        return await FetchAsync();
    });

    /// <summary>Sends a message to a topic, or to the device with this token. For operators and tests.</summary>
    public Task SendAsync(string target, CloudMessage message) => _cloud.Run(nameof(SendAsync), () => _cloud.CallAsync(
        OfflineRule.Fail, "messages/send", CallData.CreateMap(("target", target), ("message", message.ToData()))));

    /// <summary>Fetches new messages and raises them. Returns false if there is no handler for them.</summary>
    internal async Task<bool> FetchAsync()
    {
        while (_messageHandlers is not null)
        {
            CallData answer = new(await _cloud.CallAsync(OfflineRule.Drop, "messages/fetch", CallData.CreateMap(
                ("known", _lastReceivedNumber), ("topics", _topics.ToList<object?>()))));
            // A simultaneous call may have fetched the same messages.
            if (answer.GetNumber("last") <= _lastReceivedNumber)
                return true;
            var previouslyReceived = _lastReceivedNumber;
            _lastReceivedNumber = answer.GetNumber("last");
            foreach (var (_, data) in Tree.Children(answer["messages"]))
            {
                var target = new CallData(data).GetText("target");
                var message = CloudMessage.FromData(data) with { Topic = target == _cloud.DeviceToken ? null : target };
                if (long.Parse(message.Id!, CultureInfo.InvariantCulture) > previouslyReceived)
                    _cloud.PostEvent(() => _messageHandlers?.Invoke(message));
            }
        }

        return false;
    }
}
