using System.Globalization;
using Backend;
using Modules.Init;
using Orvo.Core.Extensions;
using Orvo.Remoting.Analytics;
using Orvo.Workflow;
using Ostra.Cloud.Firebase;

namespace Modules.CloudWorkflows;

/// <summary>Connects the application with flows, which are workflows that run on the server: sends the events that they
/// wait for, and executes the effects that they put into a queue of the database.</summary>
internal sealed class WorkflowClient(
    Cloud cloud, RemoteWorkflowApi api, DatabaseReference databaseRoot, IWorkflowEffectDelegate effectDelegate,
    IExclusiveSession session)
    : IWorkflowClient, ISmokeSignalClient, IDisposable
{
    private LearnerConnection? _connection;

    /// <summary>The connection for one learner. It is closed when they sign out, so that nothing is sent for another
    /// learner.</summary>
    private sealed record LearnerConnection(
        string Uid, EventForwarder Events, EffectQueue Effects, RemoteWorkflowVariables Variables);

    public void Track(string name, Dictionary<string, object?> parameters, DateTime timestamp) =>
        // Copied, since the caller may reuse the parameters.
        _connection?.Events.Track(name, parameters.ToDictionary(), timestamp).LogErrors();

    public void View(string name, DateTime timestamp) { }

    public void Subview(string name, DateTime timestamp) { }

    public void SetSuperParameter(string name, object? value, DateTime timestamp) { }

    public void SetProperty(string name, object? value, DateTime timestamp) =>
        LogFailure("The property was not kept", SetUserVariable(
            name, WorkflowText.From(PrivacyFilter.RedactValue(value)))).LogErrors();

    /// <summary>Opens a new connection if another learner has signed in. Nothing happens if the same learner has a new
    /// name or email address.</summary>
    public void OnUserIdentityChanged(IUserIdentity? identity)
    {
        var uid = identity?.Uid ?? "";
        if (uid == (_connection?.Uid ?? ""))
            return;
        Dispose();
        if (uid.Length == 0)
            return;
        var user = databaseRoot.Child("users").Child(uid);
        LogFailure("The device was not described", DescribeDevice(uid)).LogErrors();
        EventForwarder events = new(api, cloud.Accounts, identity!);
        EffectQueue effects = new(user.Child("mutable/effects"), effectDelegate, session, events.SendAnswer);
        _connection = new(uid, events, effects, new RemoteWorkflowVariables(user));
    }

    public async Task<string?> GetUserVariable(string key) =>
        _connection is null ? null : await _connection.Variables.Get(key);

    public async Task SetUserVariable(string key, string? value)
    {
        if (_connection is not null)
            await _connection.Variables.Set(key, value);
    }

    public async Task SendSmokeSignal()
    {
        var messages = await ServiceManager.DependOn<FirebaseNotificationService>(typeof(WorkflowClient));
        var uid = _connection?.Uid ?? throw new InvalidOperationException("Nobody is signed in.");
        await databaseRoot.Child("signal").Child(uid).SetValueAsync(new Dictionary<string, object?>
        {
            ["time"] = Now(),
            ["device"] = Stage.Running.Host.Device.Model,
            ["os"] = Stage.Running.Host.Device.System,
            ["fcm"] = messages.FcmToken.Value,
        });
    }

    public void Dispose()
    {
        _connection?.Effects.Dispose();
        _connection?.Events.Dispose();
        _connection = null;
    }

    private static string Now() => Stage.Running.Clock.UtcNow.UtcDateTime.ToRoundTripString();

    /// <summary>Pads a version, "1.2" to "0001.0002.0000", so that versions can be compared as texts.</summary>
    private static string ToSortableVersion(string version)
    {
        // The two zeros complete a short version, and are left out of a longer one.
        string[] parts = [.. version.Split('.'), "0", "0"];
        return string.Join('.', parts.Take(Math.Max(3, parts.Length - 2)).Select(static part =>
            (int.TryParse(part, CultureInfo.InvariantCulture, out var number) ? number : 0).ToString("d4")));
    }

    /// <summary>Awaits a write whose failure the learner won't notice.</summary>
    private static async Task LogFailure(string failure, Task write)
    {
        try
        {
            await write;
        }
        catch (CloudException error)
        {
            Log.Warning($"[WorkflowClient] {failure}: {error.Message}");
        }
    }

    /// <summary>Writes facts about the device that flows may use.</summary>
    private Task DescribeDevice(string uid)
    {
        const string platform = "other";
        var user = $"users/{uid}";
        var attributes = $"attributes/{uid}";
        var offset = (int)Stage.Running.Clock.Zone.BaseUtcOffset.TotalMinutes;
        return databaseRoot.UpdateChildrenAsync(new Dictionary<string, object?>
        {
            [$"{attributes}/device_login"] = Now(),
            [$"{attributes}/{UserVariableKeys.TimeZoneOffset}"] = offset,
            [$"{attributes}/{UserVariableKeys.AppVersion}"] = ToSortableVersion(Stage.Running.Host.Program.Version),
            [$"{attributes}/platform"] = platform,
            [$"{user}/{UserVariableKeys.TimeZoneOffset}"] = offset,
            [$"{user}/mutable/ga4/instance-id"] = cloud.Recorder.InstanceId,
            [$"{user}/mutable/ga4/session-id"] = cloud.Recorder.SessionId,
            [$"{user}/mutable/ga4/platform"] = platform,
        });
    }
}
