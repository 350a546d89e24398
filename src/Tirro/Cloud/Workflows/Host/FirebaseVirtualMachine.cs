using System.Text.RegularExpressions;
using Backend;
using Modules.Init;
using Orvo.Core.Extensions;
using Orvo.Remoting;
using Orvo.Remoting.Analytics;
using Orvo.Workflow;

namespace Ostra.Cloud.Firebase;

using Orvo.Core;

/// <summary>Runs the published workflows for the learner who is signed in.</summary>
public sealed class FirebaseVirtualMachine(global::Backend.Cloud cloud, DatabaseReference workflowDataRoot)
    : WorkflowVirtualMachine
{
    private const string ScheduleMessageFunction = "messaging_schedule";
    private const string TokenKey = "fcm_token";

    /// <summary>The number of steps that a fiber, which is one run of a workflow, may take without being
    /// stored.</summary>
    private const int MaxLocalSteps = 100;

    private readonly GraphCompiler _graphs = new();
    private readonly Promise _graphsRead = new();
    private readonly Promise _firstUser = new();
    private Task _graphsReading = Task.CompletedTask;
    private WorkflowSession? _session;

    public string? FcmToken { get; private set; }

    /// <summary>The learner's id, or "" if nobody is signed in.</summary>
    public override string UserId => _session?.Node.Key ?? "";

    private DatabaseReference PublishedWorkflows => workflowDataRoot.Child("flows");

    /// <summary>Starts the machine. Completes when the first learner's state was read.</summary>
    public async Task<FirebaseVirtualMachine> Begin(
        IObservable<DatabaseReference?> userData, IRemoteConfig remoteConfig, string workflowOptionPrefix,
        IWorkflowEffectDelegate effects)
    {
        var notifications = await ServiceManager.DependOn<FirebaseNotificationService>(typeof(WorkflowVirtualMachine));
        Begin(remoteConfig, workflowOptionPrefix, effects);
        notifications.FcmToken.Subscribe(HandleMessagingToken, ObservableSubscription.Hot);
        // Earlier messages are reported elsewhere, and must not be reported twice.
        notifications.Message.Subscribe(HandleCloudMessage, ObservableSubscription.Cold);
        PublishedWorkflows.ValueChanged += WorkflowsChanged;
        await _graphsRead;
        userData.Subscribe(RunForUser, ObservableSubscription.Hot);
        await _firstUser;
        return this;
    }

    public override void ResetFiber(
        string id, Dictionary<string, object?> fiberData, bool immediately = false, bool enableLocalExecution = false)
    {
        if (_session is null || (enableLocalExecution && RunFiberLocally(id, fiberData)))
            StepLimiter.RemoveFiber(id);
        else
            _session.ResetFiber(id, fiberData, immediately);
    }

    /// <summary>Sets a property of the learner, which workflows read as "@name".</summary>
    public override void SetProperty(string name, object? value, DateTime timestamp) =>
        _session?.SetGlobal(VariableNames.ToKey(name), value is null ? null : State.ToText(value));

    public override void SetSuperParameter(string name, object? value, DateTime timestamp) =>
        SetProperty(name, value, timestamp);

    public override void SchedulePushMessage(
        DateTime timeToSend, string fiberId, string waitAddress, object? notification) =>
        Schedule(timeToSend, fiberId, waitAddress, notification).LogErrors();

    /// <summary>Reports this device, so that a developer can find its learner.</summary>
    public override void SendSmokeSignal()
    {
        if (_session is not null)
            Send().LogErrors();

        async Task Send()
        {
            var device = Stage.Running.Host.Device;
            await workflowDataRoot.Child("signal").Child(UserId).SetValueAsync(new Dictionary<string, object?>
            {
                ["time"] = Stage.Running.Clock.UtcNow.UtcDateTime.ToRoundTripString(),
                ["device"] = device.Model, ["os"] = device.System, ["fcm"] = FcmToken,
            });
            Log.Message("Smoke signal sent");
        }
    }

    /// <summary>Reports to the workflows that a link was opened, with its parts and parameters.</summary>
    public static void HandleDynamicLink(Uri link)
    {
        Dictionary<string, object?> parameters = new()
        {
            ["scheme"] = link.Scheme, ["authority"] = link.Authority, ["path"] = link.LocalPath,
        };
        foreach (var (name, value) in Url.Parse(link.ToString()).GetQueryParameters())
            parameters.TryAdd(name ?? "", value);
        Analytics.Track("dynamic_link_receive", parameters);
    }

    protected override void Wake() => _session?.Wake();

    private void HandleCloudMessage(CloudMessage message)
    {
        Log.Message("[Notifications] FirebaseConnector.HandleCloudMessage");
        Dictionary<string, object?> parameters = new()
        {
            ["error"] = GetField("error"), ["from"] = message.Topic, ["priority"] = GetField("priority"),
            ["to"] = message.Topic ?? FirebaseNotificationService.Shorten(FcmToken ?? ""),
            ["collapse_key"] = GetField("collapse_key"), ["error_description"] = GetField("error_description"),
            ["id"] = message.Id, ["type"] = GetField("type"), ["link"] = GetField("url"),
            // Desktops don't report clicks on notifications.
            ["notification_opened"] = false,
        };
        if (message.Title is not null || message.Text is not null)
        {
            parameters["notification_title"] = message.Title;
            parameters["notification_body"] = message.Text;
            parameters["notification_action"] = GetField("click_action");
            parameters["notification_badge"] = GetField("badge");
            parameters["notification_icon"] = GetField("icon");
        }

        Analytics.Track("cloud_message_receive", parameters);

        // The other fields of a message are in its data.
        string? GetField(string name) => message.Data.GetValueOrDefault(name);
    }

    /// <summary>Compiles the graphs on another thread. Running workflows continue.</summary>
    private void WorkflowsChanged(DatabaseEvent change)
    {
        if (change.Error is { } error)
            Log.Error(error);
        else if (change.Snapshot is { } snapshot)
            _graphsReading = Read(_graphsReading, snapshot);

        async Task Read(Task previous, DataSnapshot graphs)
        {
            await previous;
            Install(await Task.Run(() => _graphs.ParseWorkflows(graphs)));
            _graphsRead.TryResolve();
        }
    }

    private void RunForUser(DatabaseReference? node)
    {
        if (_session is not null)
            Log.Attention($"Workflow VM stopped for {UserId}");
        _session?.Dispose();
        _session = node is null ? null : new(this, node);
        if (_session is null)
            return;
        Log.Attention($"Workflow VM started for {UserId}");
        _session.Started.Then(() => _firstUser.TryResolve());
        StoreToken();
    }

    private void HandleMessagingToken(string? token)
    {
        // The token itself stays out of the log, since anybody who knows it can send messages.
        Log.Message("[Notifications] FirebaseConnector.HandleMessagingToken: FCM Token received: ");
        FcmToken = token;
        StoreToken();
    }

    private void StoreToken()
    {
        if (FcmToken is not null && _session is not null)
        {
            _ = _session.Node.Child(TokenKey).SetValueAsync(FcmToken)
                .LogFailure("The token for messages was not stored");
        }
    }

    private async Task Schedule(DateTime timeToSend, string fiberId, string waitAddress, object? notification)
    {
        if (_session is null)
            return;
        var user = Uri.UnescapeDataString(new Uri(_session.Node.Url).AbsolutePath);
        await cloud.Functions.CallAsync(ScheduleMessageFunction, new Dictionary<string, object?>
        {
            ["payload"] = new Dictionary<string, object?> { ["token"] = FcmToken, ["notification"] = notification },
            ["key"] = $"{user}/{State.FiberKey}/{fiberId}/{State.FiberProgramCounterKey}",
            ["expectedValue"] = waitAddress,
            ["tokenPath"] = $"{user}/{TokenKey}",
            ["timeToSend"] = timeToSend.ToRoundTripString(),
            ["now"] = Stage.Running.Clock.UtcNow.UtcDateTime.ToRoundTripString(),
        });
        Log.Message("Scheduled FCM");
    }

    /// <summary>Runs a new fiber without storing its state, as long as it needs only its own variables. Returns whether
    /// it has ended that way.</summary>
    private bool RunFiberLocally(string fiberId, Dictionary<string, object?> fiberData)
    {
        if (fiberData.GetValueOrDefault(State.FiberProgramCounterKey) is not string address
            || Library.ProgramOf(address) is not { } program)
        {
            return true;
        }

        var cascade = StepLimiter.CascadeOf(fiberId);
        using var _ = StepLimiter.EnterCascade(cascade);
        FiberLocalExecutionEngine engine = new(fiberData, program.ProgramNodes, Stage.Running.Clock.UtcNow.UtcDateTime)
        {
            OnFiberProgress = (from, to) => ReportLocally(new(fiberId, from, to)),
        };
        try
        {
            StepLimiter.CountStep(fiberId, cascade, hasMoved: true);
            for (var i = 0; i < MaxLocalSteps; i++)
            {
                if (!engine.TickFiber())
                    return true;
            }
        }
        catch (NotSupportedException)
        {
            // The next step needs the stored state.
        }
        catch (Exception error) when (error is RegexMatchTimeoutException or EndlessWorkflowException)
        {
            Disable(program.Id, error);
            return true;
        }

        return false;
    }

    /// <summary>Reports progress in the next frame, since this may be called while such an event is handled.</summary>
    private void ReportLocally(WorkflowProgressEvent progress)
    {
        var report = StepLimiter.AttributeToCurrentCascade(effects => effects.SendAnalyticsEvent(progress));
        if (!progress.IsIdentity)
            MainThread.Post(() => report(SideEffects));
    }
}
