/*
 * Checks that the workflow machine copes with harmful graphs, restarts, sign-outs and refused
 * writes. A test publishes graphs, starts the machine, tracks events and lets simulated time pass
 * with Run, then compares Effects with the expected toasts; Stored shows the fibers left in the
 * database under "fib". Graphs that need Uid or a launch date are published after StartMachine,
 * the others before it. A second StartMachine stands for a restart, and destroying the
 * CoroutineHost before it makes the former process count as killed.
 */
using Backend;
using Orvo.Workflow;

namespace Tirro.Tests;

/// <summary>Harmful workflows, learners who leave in the middle, and failures of the cloud.</summary>
public sealed class WorkflowHostTests : WorkflowMachineTest
{
    private const string Toast = """{ "a": { "type": "Toast", "message": "well", "trigger": "go" } }""";

    /// <summary>
    /// Several rows loop without waiting: nodes in a circle, a fork into itself, or a node that
    /// sends the event that triggers it. In the last row the nested quantifier can cost exponential
    /// time on the letters tracked below, which end in "!" and never match, hence the reason
    /// "time".
    /// </summary>
    [Theory]
    [InlineData("""{ "a": { "type": "Process", "trigger": "go" } }""", "Invalid workflow graph node")]
    [InlineData("""{ "a": { "type": "RepeatCap", "count": "x", "trigger": "go" } }""", "not in a correct format")]
    [InlineData("""{ "a": { "type": "Popup", "OnButton": 5, "trigger": "go" } }""", "\"OnButton\" is Number")]
    [InlineData(
        """{ "a": { "type": "Set", "trigger": "go", "symbol": "x", "next": "b" }, "b": { "type": "Join", "next": "a" } }""",
        "without waiting")]
    [InlineData("""{ "a": { "type": "Fork", "fork": ["a", "a"], "trigger": "go" } }""", "without waiting")]
    [InlineData("""{ "a": { "type": "SendEvent", "eventName": "go", "trigger": "go" } }""", "without waiting")]
    [InlineData("""{ "a": { "type": "Toast", "message": "again", "trigger": "go", "next": "a" } }""", "without waiting")]
    [InlineData("""{ "a": { "type": "Halt", "_triggers": ["go", "workflow_progress"] } }""", "without waiting")]
    [InlineData(
        """
        { "a": {
            "type": "Filter", "symbol": "%text", "condition": "StringRegex", "constant": "^(a+)+$", "trigger": "go"
        } }
        """, "time")]
    public void DisablesAHarmfulGraphAndLogsTheReason(string workflow, string reason)
    {
        Publish("bad", workflow);
        Publish("good", Toast);
        Publish("worse", "5", "\"deploy\": { \"launch_date\": \"soon\" }");
        StartMachine();
        for (var i = 0; i < 3; i++)
        {
            Track("go", ("text", new string('a', 40) + "!"));
            // Each round needs a further toast from good, so the round with i = 1 waits for the
            // second "well", while one error of bad satisfies all rounds.
            Host.StepUntil(() => ErrorsOf("bad").Any() && Effects.Count(static d => d == "well") > i);
            Run(1);
        }

        // More than three are possible, because TestEffects feeds an event sent by bad back to the
        // machine, where "go" starts good as well. The upper bound shows that the loop was
        // stopped.
        Assert.InRange(Effects.Count(static d => d == "well"), 3, 25);
        Assert.InRange(Effects.Count(static d => d == "again"), 0, 25);
        Assert.Contains(reason, Assert.Single(ErrorsOf("bad")));
        Assert.Single(ErrorsOf("worse"));
        Assert.False(Stored()["fib"].Exists);
    }

    [Fact]
    public void LogsInstructionsFibersAndTransactions()
    {
        Publish("w", """{ "a": { "type": "Set", "symbol": "@level", "constant": "2", "trigger": "go" } }""");
        StartMachine();
        List<(string Line, WorkflowVirtualMachine.LogLevel Level)> lines = [];
        Machine.LogInfo = (line, level) => lines.Add((line, level));
        Track("go");
        Host.StepUntil(() => Stored()["global"]["level"].AsText == "2");
        Assert.Contains(lines, static h =>
            h.Level == WorkflowVirtualMachine.LogLevel.Instruction && h.Line.EndsWith("@level = '2'"));
        Assert.Contains(lines, static h => h.Level == WorkflowVirtualMachine.LogLevel.Fiber);
        Assert.Contains(lines, static h => h.Level == WorkflowVirtualMachine.LogLevel.Transaction);
    }

    /// <summary>If the former process wasn't killed, both run side by side, like two devices.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ResumesAfterARestartWithoutRepeatingEffects(bool isKilled)
    {
        const int steps = 40;
        // Toast i is followed by a wait of one second before toast i + 1. The last wait points to
        // n40, which the graph doesn't have, and the fiber is expected to end there.
        var chain = Enumerable.Range(0, steps).Select(static i => $$"""
            "n{{i}}": { "type": "Toast", "message": "{{i}}", "next": "w{{i}}" },
            "w{{i}}": { "type": "Wait", "timeFromNow": "1s", "next": "n{{i + 1}}" }
            """);
        PublishGraph("chain", $$"""
            {
              "namespace": "Orvo.Workflow.V1", "deploy": { "public": true }, "trigger": { "go": "n0" },
              "workflow": { {{string.Join(',', chain)}} }
            }
            """);
        StartMachine();
        Track("go");
        // A fixed seed repeats the same pauses in each run. They last half a second on average,
        // about 25 seconds for the 50 restarts, so the restarts hit the chain of 40 seconds while
        // it is under way.
        Random random = new(7);
        for (var restart = 0; restart < 50; restart++)
        {
            Run(random.NextDouble());
            if (isKilled)
                CoroutineHost.Instance.Object.Destroy();
            StartMachine();
        }

        while (Stored()["fib"].Exists)
            Run(1);
        // If the program ends between storing and running an effect, the effect is lost, but never repeated.
        var shown = Effects.ConvertAll(int.Parse);
        // Holds only if the numbers rise strictly, so a repeated or late toast breaks it. Killed
        // processes may lose toasts, but at least 20 of the 40 must remain; side by side, none may
        // be missing.
        Assert.Equal(shown.Distinct().Order(), shown);
        Assert.Equal(steps - 1, shown[^1]);
        Assert.InRange(shown.Count, isKilled ? steps / 2 : steps, steps);
    }

    [Fact]
    public void AnEventWakesOneFiberOfAQueue()
    {
        // The first event fits only b, since a asks for to=all. The second finds a alone and wakes
        // nobody, and the third wakes it. The name under "tov" in a shows up as %_node; b has none
        // and falls back to "second".
        Publish("queue", """
            {
              "a": {
                "type": "Park", "queueId": "q", "priority": 5, "dequeueEvent": "next[to=all]", "trigger": "go",
                "next": "say", "_fork": [], "tov": { "name": "first" }
              },
              "b": { "type": "Park", "queueId": "q", "priority": 9,
                "dequeueEvent": "next", "trigger": "go", "next": "say" },
              "say": { "type": "Toast", "message": "${%_node:second} ${%to}" }
            }
            """);
        StartMachine();
        Track("go");
        Run(1);
        Track("next", ("to", "some"));
        Run(1);
        Track("next", ("to", "some"));
        Run(1);
        Track("next", ("to", "all"));
        Run(1);
        Assert.Equal(["second some", "first all"], Effects);
        Assert.False(Stored()["fib"].Exists);
    }

    [Fact]
    public void TheRemoteConfigurationEnablesAndDisablesWorkflows()
    {
        // The key carries the prefix "tov_" that is given to Begin. An entry outweighs the graph's
        // own deployment: hidden runs without being public, and shown stays off although it is
        // public.
        Config["tov_publish_all"] = """{ "hidden": true, "shown": false }""";
        Publish("hidden", Toast, "\"publish_dev\": true");
        Publish("shown", Toast.Replace("well", "shown"));
        Publish("elsewhere", "{}", "\"deploy\": { \"public\": true, \"platform\": [\"ios\"] }");
        StartMachine();
        Track("go");
        Run(1);
        Assert.Equal(["well"], Effects);
        Config["tov_publish_all"] = """{ "hidden": false, "shown": true }""";
        Config.OnConfigChanged!();
        Track("go");
        Run(1);
        Assert.Equal(["well", "shown"], Effects);
    }

    [Fact]
    public void WaitingFibersSurviveARestart()
    {
        const string wait = """
            { "a": { "type": "Wait", "timeFromNow": "2s", "trigger": "go", "next": "b" },
              "b": { "type": "Toast", "message": "NAME" } }
            """;
        Config["tov_variant_c"] = "d";
        StartMachine();
        var launchDate = Host.Time.GetUtcNow().AddSeconds(5);
        Publish("a", wait.Replace("NAME", "for a tester"), $$""" "deploy": { "testers": ["{{Uid}}"] }""");
        Publish("b", wait.Replace("NAME", "launched"),
            $$""" "deploy": { "public": true, "launch_date": "{{launchDate:O}}" }""");
        Publish("c", wait.Replace("NAME", "enabled by a variant"), "\"publish_dev\": true");
        Publish("d", "{}");
        // Six seconds take the clock past the launch date, which lies five seconds after the
        // start, so "go" also starts b. The wait of two seconds is then interrupted after one, and
        // the three seconds after the restart let it end.
        Run(6);
        Host.StepUntil(() => Machine.Deployments["d"] is not null);
        Track("go");
        Run(1);
        CoroutineHost.Instance.Object.Destroy();
        StartMachine();
        Run(3);
        // Sorted because the three waits end together and the test doesn't fix their order.
        Assert.Equal(["enabled by a variant", "for a tester", "launched"], Effects.Order());
    }

    /// <summary>No event starts the workflow here after its launch date.</summary>
    [Fact]
    public void AFiberOfAnotherDeviceSurvivesHere()
    {
        StartMachine();
        Publish("a", """{ "a": { "type": "Toast", "message": "launched" } }""",
            $$""" "deploy": { "public": true, "launch_date": "{{Host.Time.GetUtcNow().AddSeconds(1):O}}" }""");
        Run(2);
        Host.StepUntil(() => Machine.Deployments["a"] is not null);
        // Writes a fiber as another device would. Its program counter a/a/ means node a of
        // workflow a, in the form of the addresses that GraphAssembler gives. No event is tracked,
        // so the toast can come only from this fiber.
        Wait(FirstDevice.Workflows.Root.Child($"users/{Uid}").UpdateChildrenAsync(new Dictionary<string, object?>
        {
            [$"{State.FiberKey}/b/{State.FiberProgramCounterKey}"] = "a/a/", [State.SequentialKey] = "9_b",
        }));
        Host.StepUntil(() => Effects.Count > 0);
        Assert.Equal(["launched"], Effects);
    }

    [Fact]
    public void PausesWithoutAUser()
    {
        Publish("late", """
            { "a": { "type": "Wait", "timeFromNow": "2s", "trigger": "go", "next": "b" },
              "b": { "type": "Toast", "message": "${@name}" } }
            """);
        StartMachine();
        Machine.SetProperty("name", "Ann", default);
        Track("go");
        Run(1);
        // Without a user the wait passes its two seconds and shows no toast, and neither Bob nor
        // the second "go" is taken in. Once the node is back, only the first fiber goes on, still
        // with Ann.
        var node = User.Value;
        User.Value = null;
        Machine.SetProperty("name", "Bob", default);
        Track("go");
        Run(3);
        Assert.Empty(Effects);
        User.Value = node;
        Run(3);
        Assert.Equal(["Ann"], Effects);
    }

    [Fact]
    public void LoggingOutDuringAWriteRaisesNoError()
    {
        Publish("late", Toast);
        StartMachine();
        TaskCompletionSource refused = new();
        var isStoring = false;
        // The |= latches: from the first transaction on, each call gets the pending task, which
        // the test fails only after the sign-out.
        FirstDevice.Interceptor = call =>
            (isStoring |= call.StartsWith("transaction", StringComparison.Ordinal)) ? refused.Task : null;
        Track("go");
        Host.StepUntil(() => isStoring);
        User.Value = null;
        refused.SetException(new CloudException(CloudError.PermissionDenied, "Nobody is signed in."));
        Run(0.1);
        // Unobserved errors are reported by the finalizer.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        Assert.Empty(TakeExceptions());
    }

    [Fact]
    public void WaitsWithEffectsUntilTheApplicationIsReady()
    {
        Publish("late", """
            { "a": { "type": "Wait", "timeFromNow": "2s", "trigger": "go", "next": "b" },
              "b": { "type": "Toast", "message": "hello" } }
            """);
        StartMachine();
        Track("go");
        Run(1);
        CoroutineHost.Instance.Object.Destroy();
        // The next machine meets a pending promise, so it has to hold back the toast although the
        // wait ends during Run(3).
        Ready = new();
        StartMachine();
        Run(3);
        Assert.Empty(Effects);
        Ready.Resolve();
        Run(1);
        Assert.Equal(["hello"], Effects);
    }

    [Theory]
    [InlineData("CloudMessage", "notification")]
    [InlineData("CloudTask", "Task")]
    public void TheCloudSendsAScheduledMessageWhileTheFiberWaits(string type, string field)
    {
        Publish("remind", $$"""
            {
              "a": {
                "type": "{{type}}", "timeFromNow": "2s", "{{field}}": { "title": "Hello", "body": "Play?" },
                "trigger": "go", "next": "b"
              },
              "b": { "type": "Toast", "message": "later" }
            }
            """);
        StartMachine();
        Track("go");
        Host.StepUntil(() => Messages.Count > 0);
        Assert.Equal("Play?", Assert.Single(Messages).Text);
        Assert.Empty(Effects);
        // The clock jumps by 16 minutes with no steps in between. The message had to arrive while
        // the fiber was still waiting; only now must the fiber reach b.
        Host.Time.Start += TimeSpan.FromMinutes(16);
        Host.StepUntil(() => Effects.Count > 0);
    }

    /// <summary>
    /// Reads the log again on each enumeration, so StepUntil can poll it.
    /// </summary>
    private IEnumerable<string> ErrorsOf(string id) =>
        Host.Log.Select(static l => l.Text)
            .Where(t => t.StartsWith($"[track] Disabled {id} due to ", StringComparison.Ordinal));
}
