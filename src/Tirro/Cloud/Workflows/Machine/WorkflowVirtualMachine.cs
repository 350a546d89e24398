using System.Text.RegularExpressions;
using Orvo.Core.Utility;
using Orvo.Remoting;
using Orvo.Remoting.Analytics;

namespace Orvo.Workflow;

/// <summary>Runs published workflows. A tracked event may start a fiber, which is one run of a workflow, or continue
/// one that waits for it. Subclasses store the state, and decide when to tick.</summary>
public abstract class WorkflowVirtualMachine : IAnalyticsService
{
    /// <summary>The time until the next tick if no fiber wants to run earlier.</summary>
    private static readonly TimeSpan MaxSleep = TimeSpan.FromMinutes(1);

    /// <summary>Events after which the application may end, so that their fibers are stored at once.</summary>
    private static readonly HashSet<string> HighPriorityEvents = ["background"];

    private readonly HashSet<WorkflowProgram> _disabledPrograms = [];
    private IRemoteConfig? _remoteConfig;

    /// <summary>The subject of a message to <see cref="LogInfo"/>.</summary>
    public enum LogLevel
    {
        Instruction,
        Transaction,
        Fiber,
        Exception,
        Cycle,
    }

    /// <summary>The learner's id, or "" if nobody is signed in.</summary>
    public abstract string UserId { get; }

    /// <summary>The workflows that run on this device.</summary>
    public WorkflowLibrary Library { get; private set; } = WorkflowLibrary.Empty;

    public Deployments Deployments
    {
        get => field ?? throw NotStarted();
        private set;
    }

    /// <summary>Executes what workflows do outside of the machine, such as popups.</summary>
    public IWorkflowEffectDelegate SideEffects
    {
        get => field ?? throw NotStarted();
        private set;
    }

    /// <summary>Ends fibers whose next step matches, unless their workflow is enabled by now.</summary>
    public Regex? TerminateFiberPattern { get; set; }

    /// <summary>Called with messages about what the machine does, for developers.</summary>
    public Action<string, LogLevel>? LogInfo { get; set; }

    /// <summary>The triggers of fibers that wait for an event, by the event's name. Their addresses are the fibers'
    /// ids.</summary>
    protected internal ILookup<string, EventTrigger> EventFiberCallbacks { get; set; } = WaitingFibers.None;

    internal StepLimiter StepLimiter { get; } = new();

    /// <summary>Converts a time to the form that <see cref="State.FiberPriorityKey"/> stores.</summary>
    public static double ToPriority(DateTime time) => (time - State.FiberPriorityReferenceTime).TotalSeconds;

    /// <summary>Schedules a message from the cloud to the learner. It is only sent if the fiber still waits at this
    /// address.</summary>
    public abstract void SchedulePushMessage(
        DateTime timeToSend, string fiberId, string waitAddress, object? notification);

    /// <summary>Creates a fiber, or sets variables of the one with this id.</summary>
    public abstract void ResetFiber(
        string id, Dictionary<string, object?> fiberData, bool immediately = false, bool enableLocalExecution = false);

    public abstract void SetSuperParameter(string name, object? value, DateTime timestamp);

    public abstract void SetProperty(string name, object? value, DateTime timestamp);

    public virtual void SendSmokeSignal() { }

    /// <summary>Called when workflows were changed, enabled or disabled. All fibers then have to check whether they can
    /// continue.</summary>
    protected abstract void Wake();

    public void OnUserIdentityChanged(IUserIdentity? identity) { }

    public void View(string name, DateTime timestamp) => Track("view", new() { ["view_name"] = name }, timestamp);

    public void Subview(string name, DateTime timestamp) =>
        Track("subview", new() { ["subview_name"] = name }, timestamp);

    /// <summary>Reports that the learner has reached the next phase of a funnel, such as the way from the first start
    /// to a purchase.</summary>
    public void Funnel(string funnelId, int phaseId, string phaseName, DateTime timestamp)
    {
        Dictionary<string, object?> parameters = new()
        {
            ["funnel_id"] = funnelId, ["phase_id"] = phaseId, ["phase_name"] = phaseName, ["timestamp"] = timestamp,
            ["timezone"] = Stage.Running.Clock.Zone.StandardName,
        };
        Track("funnel", parameters, timestamp);
        Track($"funnel_phase_{funnelId}_{phaseId}", [], timestamp);
    }

    /// <summary>Continues the fibers that wait for the event, and starts the workflows that it triggers.</summary>
    public void Track(string name, Dictionary<string, object?> parameters, DateTime timestamp)
    {
        var priority = ToPriority(Stage.Running.Clock.UtcNow.UtcDateTime);
        foreach (var waiting in EventFiberCallbacks[name])
        {
            LogExceptions(name, () =>
            {
                if (waiting.MatchDimensions(parameters))
                {
                    ResetFiber(waiting.Address, State.EventParametersToFiberData(parameters, new()
                    {
                        [State.FiberWokenByKey] = waiting.Pattern, [State.FiberPriorityKey] = priority,
                    }));
                }
            });
        }

        foreach (var trigger in Library.TriggersOf(name))
        {
            LogExceptions(name, () =>
            {
                if (trigger.MatchDimensions(parameters))
                {
                    Start(
                        trigger,
                        State.EventParametersToFiberData(parameters, new() { [State.FiberPriorityKey] = priority }),
                        StepLimiter.CurrentCascade).LogErrors();
                }
            });
        }
    }

    /// <summary>Executes one step of each fiber that is due, the most urgent first.</summary>
    public void Tick(DateTime logicalTime, State machineState)
    {
        foreach (var _ in TickSteps(logicalTime, machineState))
        {
        }
    }

    /// <summary>Like <see cref="Tick"/>, but returns after each fiber, so that it can be spread over several
    /// frames.</summary>
    public IEnumerable<string> TickSteps(DateTime logicalTime, State machineState)
    {
        machineState.BeginTick(logicalTime + MaxSleep);
        LogInfo?.Invoke("Tick " + State.StateToString(machineState.Root), LogLevel.Cycle);
        foreach (var id in FindDueFibers(logicalTime, machineState))
        {
            machineState.RecordAddress(id);
            TickFiber(machineState, id, logicalTime);
            yield return id;
        }

        ReportProgress(machineState);
    }

    /// <summary>Sets the services that the machine uses. Has to be called before anything else.</summary>
    /// <param name="remoteConfigPrefix">Settings with this prefix enable and disable workflows.</param>
    protected void Begin(IRemoteConfig remoteConfig, string remoteConfigPrefix, IWorkflowEffectDelegate effects)
    {
        _remoteConfig = remoteConfig;
        SideEffects = effects;
        Deployments = new(remoteConfig, remoteConfigPrefix, () => UserId);
        Deployments.Changed += SetFiberTerminationPattern;
        remoteConfig.InitialFetch.Then(() =>
        {
            Deployments.UpdateWorkflowMetadata();
            remoteConfig.OnConfigChanged += Deployments.UpdateWorkflowMetadata;
        });
    }

    /// <summary>Replaces the workflows. Running fibers continue at the same step.</summary>
    protected void Install(WorkflowLibrary library)
    {
        Library = _disabledPrograms.Aggregate(library, static (remaining, program) => remaining.Without(program));
        Deployments.SetWorkflowMetadata(Library.Programs.Select(
            static p => KeyValuePair.Create(p.Id, new WorkflowMetadata { Deploy = p.Deploy })));
    }

    /// <summary>Disables a workflow that harms the application, until another version is published.</summary>
    protected void Disable(string workflowId, Exception reason)
    {
        if (Library.Programs.FirstOrDefault(p => p.Id == workflowId) is not { } program)
            return;
        Log.Warning($"[track] Disabled {workflowId} due to {reason.Message}");
        _disabledPrograms.Add(program);
        Library = Library.Without(program);
        Wake();
    }

    private static InvalidOperationException NotStarted() => new("The workflow machine has not begun.");

    private static void LogExceptions(string eventName, Action action)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            Log.Error($"Unhandled exception while processing trigger {eventName}: {error}");
        }
    }

    /// <summary>The ids of the fibers that are due.</summary>
    private List<string> FindDueFibers(DateTime logicalTime, State machineState)
    {
        var now = ToPriority(logicalTime);
        List<(double Priority, string Id)> due = [];
        foreach (var (id, value) in machineState.Fibers)
        {
            var fiber = value as Dictionary<string, object?>;
            var priority = State.GetFiberPriority(fiber);
            var address = fiber?.GetValueOrDefault(State.FiberProgramCounterKey) as string ?? "";
            if (Library.IsForeign(address))
                continue;
            if (priority > now && machineState.IsSleeping(id, WorkflowLibrary.WorkflowOf(address)))
                machineState.YieldUntil(State.FiberPriorityReferenceTime.AddSeconds(priority));
            else
                due.Add((priority, id));
        }

        due.Sort(static (a, b) => a.Priority.CompareTo(b.Priority) is var order and not 0
            ? order
            : string.CompareOrdinal(a.Id, b.Id));
        return due.ConvertAll(static d => d.Id);
    }

    /// <summary>The step at an address, or null if there is none or the fiber has to end.</summary>
    private IWorkflowNode? FindStep(string? address) =>
        // The learner may have signed in since the pattern was set, or the launch date has come.
        address is null || (TerminateFiberPattern?.IsMatch(address) == true
            && Deployments.EndsFibers(WorkflowLibrary.WorkflowOf(address).ToString())) ? null : Library.Find(address);

    private void TickFiber(State machineState, string fiberId, DateTime logicalTime)
    {
        var fiber = machineState.Get(State.FiberKey, fiberId);
        var address = fiber?.GetValueOrDefault(State.FiberProgramCounterKey) as string;
        if (fiber is null || FindStep(address) is not { } node || address is null)
        {
            End();
            return;
        }

        var workflow = WorkflowLibrary.WorkflowOf(address).ToString();
        try
        {
            fiber.Remove(State.FiberPriorityKey);
            var cascade = StepLimiter.CascadeOf(fiberId);
            Fiber engine = new(this, machineState, fiberId, workflow, logicalTime);
            using (StepLimiter.EnterCascade(cascade))
                node.Execute(engine);
            StepLimiter.CountStep(fiberId, cascade, engine.HasJumped);
            if (!engine.HasJumped && engine.HasYielded)
                machineState.MarkSleeping(fiberId);
            if (CurrentAddress() is null)
                End();
        }
        catch (Exception error)
        {
            End();
            if (error is EndlessWorkflowException or RegexMatchTimeoutException)
                Disable(workflow, error);
            else
                Log.Error(error);
        }

        string? CurrentAddress() => machineState.Get(State.FiberKey, fiberId)?
            .GetValueOrDefault(State.FiberProgramCounterKey) as string;

        void End()
        {
            machineState.Fibers.Remove(fiberId);
            machineState.DidModify(StateModified.FiberScope, State.FiberKey, fiberId);
        }
    }

    private void ReportProgress(State machineState)
    {
        foreach (var (id, previousAddress) in machineState.PreviousAddresses)
        {
            var fiber = machineState.Fibers.GetValueOrDefault(id) as Dictionary<string, object?>;
            var address = fiber?.GetValueOrDefault(State.FiberProgramCounterKey) as string;
            if (address == previousAddress)
                continue;
            if (address is null)
                StepLimiter.RemoveFiber(id);
            WorkflowProgressEvent progress = new(id, previousAddress, address);
            if (!progress.IsIdentity)
            {
                machineState.AddSideEffect(
                    effects => effects.SendAnalyticsEvent(progress), requireTransaction: false);
            }
        }
    }

    private void SetFiberTerminationPattern()
    {
        // The remote configuration decides which workflows may run, so it has to be loaded.
        if (_remoteConfig?.InitialFetch.IsPending == false)
        {
            string[] ended = [.. Library.Programs.Select(static p => p.Id).Where(Deployments.EndsFibers)];
            TerminateFiberPattern =
                ended.Length == 0 ? null : new($"^({string.Join('|', ended.Select(Regex.Escape))})/");
        }

        Wake();
    }

    private async Task Start(EventTrigger trigger, Dictionary<string, object?> fiberData, StepLimiter.Cascade? cause)
    {
        var workflow = WorkflowLibrary.WorkflowOf(trigger.Address).ToString();
        await SideEffects.TriggerPromise;
        if (Deployments[workflow]?.WaitFor.RemoteConfig == true)
            await _remoteConfig!.InitialFetch;
        var deploymentId = Deployments.GetDeploymentId(workflow);
        if (!Deployments.IsWorkflowEnabled(deploymentId))
            return;
        var id = UniqueIdentifier.Generate();
        fiberData.Add(State.FiberProgramCounterKey, trigger.Address);
        fiberData.Add(State.FiberGroupKey, $"{deploymentId}-{trigger.EventName}_{id}");
        StepLimiter.JoinCascade(id, cause, StepLimiter.StepsPerStart);
        ResetFiber(id, fiberData, HighPriorityEvents.Contains(trigger.EventName), enableLocalExecution: true);
    }
}
