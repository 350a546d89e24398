using Backend;
using Modules.Init;
using Orvo.Remoting.Analytics;
using Orvo.Workflow;

namespace Modules.CloudWorkflows;

/// <summary>Executes effects, such as popups, that the server's flows queue for a learner: each at most once, and on
/// the device that the learner uses.</summary>
internal sealed class EffectQueue : IDisposable
{
    private readonly DatabaseReference _queue;
    private readonly IWorkflowEffectDelegate _effects;
    private readonly Action<string, string?> _sendAnswer;
    private readonly IExclusiveSession _session;
    private bool _isDisposed;

    /// <param name="sendAnswer">Called after an effect was executed, with the name of its callback, and with the step
    /// that the learner chose, if there was a choice.</param>
    public EffectQueue(
        DatabaseReference queue, IWorkflowEffectDelegate effects, IExclusiveSession session,
        Action<string, string?> sendAnswer)
    {
        _queue = queue;
        _effects = effects;
        _session = session;
        _sendAnswer = sendAnswer;
        // Effects that arrive during the splash or the onboarding stay in the queue.
        effects.TriggerPromise.Then(() =>
        {
            if (!_isDisposed)
                _session.Subscribe(OnSessionChanged, ObservableSubscription.Hot);
        });
    }

    public void Dispose()
    {
        _isDisposed = true;
        _session.OnValueChanged -= OnSessionChanged;
        _queue.ChildAdded -= OnAdded;
    }

    private void OnSessionChanged((bool IsOwner, SessionDescriptor Session) session)
    {
        _queue.ChildAdded -= OnAdded;
        if (session.IsOwner)
            _queue.ChildAdded += OnAdded;
    }

    private void OnAdded(DatabaseEvent added)
    {
        if (added.Snapshot is { HasChildren: true } effect)
            Consume(effect).LogErrors();
    }

    private async Task Consume(DataSnapshot effect)
    {
        if (!await Claim(effect.Reference) || _isDisposed)
            return;
        var environment = effect.Child("environment");
        if (!environment.HasChildren)
            return;
        var next = await Execute(effect, environment);
        if (!_isDisposed && TextOrNull(effect, "callback") is { } callback)
            _sendAnswer(callback, next);
    }

    /// <summary>Removes an effect from the queue. False if another device was faster, or the learner has
    /// left.</summary>
    private static async Task<bool> Claim(DatabaseReference effect)
    {
        try
        {
            var wasQueued = false;
            await effect.RunTransaction(current =>
            {
                wasQueued = current is not null;
                return TransactionResult.Success(null);
            });
            return wasQueued;
        }
        catch (CloudException error)
        {
            Log.Warning($"[WorkflowClient] The effect {effect.Key} stays in the queue: {error.Message}");
            return false;
        }
    }

    private async Task<string?> Execute(DataSnapshot effect, DataSnapshot environment)
    {
        switch (TextOrNull(effect, "type"))
        {
            case "Toast":
                _effects.ShowToast(TextOrNull(environment, "message") ?? "");
                break;
            case "SetUserProperty" when TextOrNull(environment, "propertyName") is { } name:
                Analytics.SetProperty(name, environment.Child("value").Value);
                break;
            case "SendEvent" when TextOrNull(environment, "_event") is { } name:
                Analytics.Track(name, environment.Children.Where(static c => c.Key != "_event")
                    .ToDictionary(static c => c.Key!, static c => c.Value));
                break;
            case "OpenUrl" when TextOrNull(environment, "url") is { } url:
                _effects.Route(url);
                break;
            case "Popup":
                return await ShowPopup(environment);
            case "PingDevice":
                break;
            default:
                Log.Error("Unsupported effect " + effect.GetRawJsonValue());
                break;
        }

        return null;
    }

    /// <summary>Shows a popup, and returns the step that belongs to the button that was pressed.</summary>
    private async Task<string?> ShowPopup(DataSnapshot environment)
    {
        var template = ToText(environment.Child("template"));
        var parameters = environment.Child("parameters").Children.ToDictionary(static c => c.Key!, ToText);
        var xml = await _effects.AssetProvider.Text(template + ".xml");
        if (_isDisposed)
            return null;
        var (_, button) = await _effects.ShowTemplate(
            template, parameters, xml, TextOrNull(environment, "trigger_source") ?? "workflow");
        var branch = environment.Child("OnButton").Children.FirstOrDefault(c => c.Key == button);
        return branch?.Value is string { Length: > 0 } next ? next : null;
    }

    private static string? TextOrNull(DataSnapshot node, string name) => node.Child(name).Value as string;

    private static string ToText(DataSnapshot node) => WorkflowText.From(node.Value) ?? "";
}
