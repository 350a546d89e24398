/*
 * Gives workflow tests a real machine on a simulated device, with its visible actions replaced by
 * entries in a list. StartMachine has to come before Track, Stored and uses of Machine or User,
 * because it launches the device and sets them; Publish works before it too. Run then drives
 * frames and cloud calls in turn. TestEffects receives what the workflows do, records it in
 * Effects and passes analytics events back to the machine.
 */
using Backend;
using Modules.Init;
using Orvo.Remoting.Analytics;
using Orvo.Remoting.Storage;
using Orvo.Workflow;
using Ostra.Cloud.Firebase;
using Promise = Orvo.Core.Promise;

namespace Tirro.Tests;

/// <summary>Runs the workflow machine on a device, and records the actions of its workflows.</summary>
public abstract class WorkflowMachineTest : LaunchedDevicesTest
{
    private Cloud? _device;

    /// <summary>The actions of workflows, in their order.</summary>
    protected List<string> Effects { get; } = [];

    /// <summary>Pending while popups of workflows couldn't be shown.</summary>
    protected Promise Ready { get; set; } = Promise.Resolved();

    /// <summary>The push messages that the cloud has sent to this device.</summary>
    protected List<CloudMessage> Messages { get; } = [];

    /// <summary>
    /// Created on first use and kept across calls of StartMachine, so a new machine finds what the
    /// former one stored.
    /// </summary>
    protected Cloud FirstDevice => _device ??= AddDevice("a");

    protected FirebaseVirtualMachine Machine { get; private set; } = null!;

    /// <summary>The database location of the signed-in user's workflows.</summary>
    protected Observable<DatabaseReference?> User { get; private set; } = new();

    protected string Uid { get; private set; } = "";

    internal FixedConfig Config { get; } = [];

    /// <summary>Starts the machine like a new process. Anything that the former one hasn't stored is lost.</summary>
    protected void StartMachine()
    {
        Uid = Launch(FirstDevice)!.Uid!;
        Wait(ServiceManager.Get<FirebaseNotificationService>()).Message
            .Subscribe(Messages.Add, ObservableSubscription.Cold);
        var root = FirstDevice.Workflows.Root;
        // Each start gets a new observable. A former machine that still runs keeps its own, so
        // setting User.Value reaches only the latest one.
        User = new(root.Child($"users/{Uid}"));
        Machine = Wait(
            new FirebaseVirtualMachine(FirstDevice, root).Begin(User, Config, "tov_", new TestEffects(this)));
    }

    /// <summary>
    /// Both texts are spliced in as they are, so "more" must consist of JSON members without a
    /// comma at the end. It replaces the default, and a graph given only "publish_dev" therefore
    /// has no public deployment.
    /// </summary>
    protected void Publish(string id, string workflow, string more = "\"deploy\": { \"public\": true }") =>
        PublishGraph(id, $$"""{ "namespace": "Orvo.Workflow.V1", {{more}}, "workflow": {{workflow}} }""");

    protected void PublishGraph(string id, string json) =>
        Wait(FirstDevice.Workflows.Root.Child($"flows/{id}").PublishAsync(JsonNode.Parse(json)));

    protected void Track(string name, params (string Key, object? Value)[] parameters) => Machine.Track(
        name, parameters.ToDictionary(static p => p.Key, static p => p.Value), Host.Time.GetUtcNow().UtcDateTime);

    protected void Run(double seconds)
    {
        // Counts 60 steps for a second, so Run(1.5) takes 90. The device's cloud calls settle
        // after each step, before the next frame can depend on them.
        for (var frame = 0; frame < seconds * 60; frame++)
        {
            Host.Step();
            Wait(FirstDevice.SettleAsync());
        }
    }

    /// <summary>
    /// A user without data gives an empty object, so a lookup of "fib" reports that it doesn't
    /// exist.
    /// </summary>
    protected JsonNode Stored() =>
        JsonNode.Parse(
            Wait(FirstDevice.Workflows.Root.Child($"users/{Uid}").GetValueAsync()).GetRawJsonValue() ?? "{}");

    private sealed class TestEffects(WorkflowMachineTest test) : IWorkflowEffectDelegate
    {
        public IAssetProvider AssetProvider => throw new InvalidOperationException("There are no templates.");

        public Promise TriggerPromise => test.Ready;

        public Promise<(int Index, string? ButtonTitle)> ShowTemplate(
            string templateId, IReadOnlyDictionary<string, string> templateParameters, string templateXmlText,
            string triggerSource) => throw new InvalidOperationException("There is no screen.");

        public void ShowToast(string message) => test.Effects.Add(message);

        public void SendAnalyticsEvent(string evt, Dictionary<string, object?> paramDict)
        {
            test.Effects.Add(evt + string.Concat(paramDict.Select(static p => $" {p.Key}={p.Value}")));
            // Lets a workflow trigger itself or another one by an event. The machine is looked up
            // at the time of the call, so an event from an older machine goes to the latest.
            test.Machine.Track(evt, paramDict, default);
        }

        public void SendAnalyticsEvent(ITypedEvent analyticsEvent) => test.Machine.Track(
            AnalyticsEvent.GetEventName(analyticsEvent.GetType()),
            AnalyticsEvent.SerializeToDictionary(analyticsEvent), default);

        public void SetAnalyticsUserProperty(string key, string? value) => test.Effects.Add($"{key}: {value}");

        public void Route(string url) => test.Effects.Add(url);

        /// <summary>
        /// Looks up the key as it stands, without the prefix "tov_" that is given to Begin.
        /// </summary>
        public Promise<string> GetConfigurationValue(string key) =>
            Promise<string>.Resolved(test.Config.GetString(key));
    }
}
