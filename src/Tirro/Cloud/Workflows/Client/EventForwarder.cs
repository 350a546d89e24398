using Backend;
using Orvo.Core.Utility;
using Orvo.Remoting.Analytics;

namespace Modules.CloudWorkflows;

/// <summary>Sends the server the events for which its flows (workflows that run there) wait. Every learner who signs in
/// gets a new forwarder.</summary>
internal sealed class EventForwarder(RemoteWorkflowApi api, Accounts accounts, IUserIdentity user) : IDisposable
{
    // The triggers are loaded again after this time.
#if DEVELOPMENT_BUILD
    private static readonly TimeSpan TriggersLifetime = TimeSpan.FromMinutes(1);
#else
    private static readonly TimeSpan TriggersLifetime = TimeSpan.FromDays(1);
#endif

    /// <summary>Events within this time are sent together.</summary>
    private const float BatchSeconds = 0.3f;

    private readonly List<PendingEvent> _queue = [];
    private TriggerTable? _triggers;
    private DateTimeOffset _lastUpdated = DateTimeOffset.MinValue;
    private Task? _updateTask;
    private bool _isDisposed;

    /// <summary>An event that has to be sent, with the trigger that it matches.</summary>
    public sealed record PendingEvent(
        EventTrigger Trigger, IReadOnlyDictionary<string, object?> Parameters, DateTime TimeStamp);

    /// <summary>Queues an event, once for each trigger that it matches. All others are ignored.</summary>
    public async Task Track(string name, Dictionary<string, object?> parameters, DateTime timestamp)
    {
        // While one event waits for the table, later ones have to wait, too, to stay in order.
        if (_updateTask is not null || _triggers is null
            || Stage.Running.Clock.UtcNow - _lastUpdated > TriggersLifetime)
        {
            await UpdateTriggers();
        }
        if (_isDisposed || _triggers is null)
            return;
        foreach (var trigger in _triggers.Match(name, parameters))
        {
            _queue.Add(new(trigger, PrivacyFilter.Redact(parameters), timestamp));
            CoroutineHost.InvokeDelayed(BatchSeconds, () => SendQueuedEvents());
        }
    }

    /// <summary>Reports at once that an effect was executed, and the step at which its flow continues.</summary>
    public void SendAnswer(string callback, string? next)
    {
        Dictionary<string, object?> parameters = [];
        if (next is not null)
            parameters[RemoteWorkflowVariables.ProgramCounter] = next;
        _queue.Add(new(
            // The server knows a callback by its name, which serves as the pattern, too.
            new(callback, callback, new Dictionary<string, string>()), parameters,
            Stage.Running.Clock.UtcNow.UtcDateTime));
        SendQueuedEvents(force: true);
    }

    public void Dispose()
    {
        _isDisposed = true;
        _queue.Clear();
    }

    /// <summary>Loads the triggers. All callers wait for the same answer, and if it fails, the old triggers
    /// stay.</summary>
    private async Task UpdateTriggers()
    {
        _updateTask ??= Update();
        await _updateTask;
        _updateTask = null;

        async Task Update()
        {
            try
            {
                _lastUpdated = Stage.Running.Clock.UtcNow;
                _triggers = new(await api.GetTriggers(), user);
            }
            catch (Exception error)
            {
                Log.Failure(error, $"[WorkflowClient] The triggers can't be read: {error}");
            }
        }
    }

    private void SendQueuedEvents(bool force = false)
    {
        if (_isDisposed || (_queue.Count == 0 && !force))
            return;
        PendingEvent[] batch = [.. _queue];
        _queue.Clear();
        Log.Message("[WorkflowClient] Triggering " + string.Join(", ", batch.Select(static e => e.Trigger.Pattern)));
        api.Trigger(async () =>
        {
            // The token must belong to the learner who caused the events.
            if (_isDisposed || accounts.CurrentUser?.Uid != user.Uid)
                return null;
            var token = await accounts.GetTokenAsync();
            if (_isDisposed)
                return null;
            var body = JsonNode.Object(("triggers", ToJson(batch)));
            Log.Message(body.ToJson(indented: true));
            body["token"] = token;
            return body;
        }).LogErrors();
    }

    private static JsonNode ToJson(IEnumerable<PendingEvent> events) => JsonNode.Object(events.Select(static e => (
        UniqueIdentifier.Generate(),
        JsonNode.Object(
            ("event", e.Trigger.Pattern),
            // Milliseconds since the year 1.
            ("time-millis", e.TimeStamp.ToUniversalTime().Ticks / TimeSpan.TicksPerMillisecond),
            ("environment", JsonNode.Object(e.Parameters.Select(static p => (p.Key, ToText(p.Value)))))))));

    private static JsonNode ToText(object? value) =>
        value is false ? "" : WorkflowText.From(value) ?? "";
}
