/*
 * Checks how ServiceManager builds services from recipes, passes failures on and warns about
 * pending ones, and how Analytics serves receivers that become ready at different times. A test
 * adds its recipes, calls Initialize and then steps the host so that asynchronous recipes can
 * continue. First and Second form a dependency that several tests reuse. Log lines reach _lines
 * through a handler that is attached in the constructor and detached in CleanUp.
 */
using Modules.Init;
using Orvo.Remoting.Analytics;

namespace Orvo.Tests.Services;

public sealed class ServiceManagerTests : StageTest
{
    private readonly List<string> _lines = [];

    private sealed record First(Second Second);

    private sealed record Second;

    /// <summary>
    /// Stands for a service that never comes about: its recipe is added too late, is missing, or
    /// returns a promise that stays pending.
    /// </summary>
    private sealed record Hanging;

    /// <summary>
    /// Writes calls down as text, so that the lists of two recorders can be compared directly.
    /// </summary>
    private sealed class Recorder : IAnalyticsService
    {
        public List<string> Events { get; } = [];
        public void OnUserIdentityChanged(IUserIdentity? identity) => Events.Add($"user {identity?.Uid}");
        /// <summary>
        /// Of the parameters only "service" is kept. Trim removes the space left over when it is
        /// absent, so "before " becomes "before".
        /// </summary>
        public void Track(string name, Dictionary<string, object?> parameters, DateTime timestamp) =>
            Events.Add($"{name} {parameters.GetValueOrDefault("service")}".Trim());
        public void View(string name, DateTime timestamp) { }
        public void Subview(string name, DateTime timestamp) { }
        public void SetSuperParameter(string name, object? value, DateTime timestamp) { }
        public void SetProperty(string name, object? value, DateTime timestamp) { }
    }

    public ServiceManagerTests()
    {
        LogOutput.LineWritten += AddLine;
    }

    /// <summary>
    /// The event is static: a handler left attached would keep this instance alive and go on
    /// collecting lines of later tests.
    /// </summary>
    protected override void CleanUp()
    {
        LogOutput.LineWritten -= AddLine;
    }

    private void AddLine(LogLine line) => _lines.Add($"{line.Level} {line.Text.TrimEnd()}");

    [Fact]
    public void CreatesEachServiceOnceAfterInitialization()
    {
        var built = 0;
        // Added before the recipe of Second, on which it depends: the await bridges the order.
        ServiceManager.AddRecipe<First>(
            async () => new First(await ServiceManager.ResolveFor<First>().Service<Second>()));
        ServiceManager.AddRecipe(() =>
        {
            built++;
            return new Second();
        });
        // A request made before Initialize gets a pending promise, and this same promise is
        // resolved later.
        var early = ServiceManager.Get<First>();
        Assert.True(early.IsPending);
        Assert.Null(ServiceManager.GetInstance<Second>());
        Assert.Equal(default, ServiceManager.GetInstance<DeveloperConfiguration>());
        ServiceManager.Initialize();
        Host.Step(2);
        Assert.Same(early.Value.Second, ServiceManager.Get<Second>().Value);
        Assert.Equal(1, built);
        // Initialize closes the list of recipes and may run only once.
        Assert.Throws<Contract.AssertionException>(() => ServiceManager.AddRecipe(() => new Hanging()));
        Assert.Throws<PromiseStateException>(ServiceManager.Initialize);
    }

    [Fact]
    public void AFailedServiceFailsItsDependants()
    {
        ServiceManager.AddRecipe<Second>(() => Promise<Second>.Rejected(new FormatException("broken")));
        ServiceManager.AddRecipe<First>(
            async () => new First(await ServiceManager.ResolveFor<First>().Service<Second>()));
        ServiceManager.Initialize();
        var first = ServiceManager.Get<First>();
        Host.Step(2);
        Assert.Equal("broken", first.Error?.Message);
        Assert.Contains("does not have init recipe for", ServiceManager.Get<Hanging>().Error?.Message);
        // Failures count as completed too: First and Second were rejected and Hanging has no
        // recipe, yet both values agree.
        Assert.Equal(ServiceManager.RequestedServices.Value, ServiceManager.CompletedServices.Value);
    }

    [Fact]
    public void WarnsAboutAServiceThatStaysPending()
    {
        ServiceManager.AddRecipe<Hanging>(() => new Promise<Hanging>());
        ServiceManager.AddRecipe<First>(async () =>
        {
            // Asking through ResolveFor<First> records who waits for whom. The warnings below
            // print this as waitingFor and waitedBy.
            await ServiceManager.ResolveFor<First>().Service<Hanging>();
            return new First(new());
        });
        ServiceManager.Initialize();
        ServiceManager.Get<First>();
        // This is 16 seconds at 60 steps a second, just past the warnings at 5 and 15 seconds.
        Host.Step(60 * 16);
        Assert.Equal(
            [
                "Warning [ServiceManager] Pending First after 5s, waitingFor: Hanging, waitedBy:",
                "Warning [ServiceManager] Pending First after 15s, waitingFor: Hanging, waitedBy:",
            ],
            _lines.Where(l => l.Contains("Pending First")));
        Assert.Contains(_lines, l => l.Contains("Pending Hanging after 5s, waitingFor: , waitedBy: First"));
    }

    [Fact]
    public void LateAnalyticsServicesReceiveAllEventsInOrder()
    {
        Recorder early = new(), late = new();
        Promise<Second> gate = new();
        AuthenticatedUser user = new() { Value = new UserIdentity { Uid = "u" } };
        ServiceManager.AddRecipe(() => new DeveloperConfiguration());
        ServiceManager.AddRecipe<IAuthenticatedUser>(() => user);
        // The lambda registers this one as Recorder and the late one is registered as
        // IAnalyticsService, so the two have separate service types.
        ServiceManager.AddRecipe(() => early);
        // A lambda that only throws has no return type to infer, hence the explicit Func. Its
        // failure must reach both recorders as a service_failure event.
        ServiceManager.AddRecipe(new Func<LogAnalytics>(() => throw new FormatException("one that fails")));
        ServiceManager.AddRecipe<IAnalyticsService>(async () =>
        {
            await gate;
            return late;
        });
        // Tracked before any service exists, so the event has to be held back and delivered later.
        Analytics.Track("before");
        ServiceManager.Initialize();
        Host.Step(3);
        Analytics.Track("between");
        gate.Resolve(new());
        Host.Step(2);
        Analytics.Track("after");
        Assert.Equal(early.Events, late.Events);
        Assert.Equal(["before", "between", "after"], late.Events.Where(h => h is "before" or "between" or "after"));
        // The late service learns the user before it receives the stored events.
        Assert.Equal("user u", late.Events[0]);
        Assert.Contains("service_failure LogAnalytics", late.Events);
    }

    [Fact]
    public void SendsErrorsImmediately()
    {
        List<(string, object?)> sent = [];
        AnalyticsEvent.DirectLogging = (name, parameters) => sent.Add((name, parameters["message_1"]));
        ServiceManager.Initialize();
        Log.Warning("only a warning");
        Log.Error("Orvo.Core.Thing failed");
        // No host step lies between logging and this check, so the error is passed on
        // synchronously. The warning is left out, and the type name loses its namespace.
        Assert.Equal([("unhandled_exception", "Thing failed\n")], sent);
    }
}
