/*
 * Publishes 200 copies of a workflow to a local cloud, starts them with one event, and measures
 * frames first without events and then three times at the given rate. Print sets up the services
 * and waits for the virtual machine, on which the local functions depend. Measure prints a row
 * from the frame times that Frames collects, and Effects counts what the workflows cause. Memory
 * is given as growth since the start, so a leak would show as rising figures from row to row.
 */
using System.Diagnostics;
using Backend;
using Modules.Init;
using Orvo.Remoting.Analytics;
using Orvo.Remoting.Storage;
using Orvo.Workflow;
using Ostra.Cloud.Firebase;
using Promise = Orvo.Core.Promise;

namespace Figures;

/// <summary>Measures 200 published workflows with 1,000 waiting fibers at 50 events per second. Goal: less than 1 ms of
/// a frame, and constant memory use. Arguments: [seconds] [events per second]</summary>
internal static class WorkflowFigures
{
    /// <summary>
    /// Each workflow forks into five fibers, which makes the 1,000.
    /// </summary>
    private const int Graphs = 200;

    /// <summary>In each workflow, three fibers wait for a day, one for a condition, and one for an event,
    /// repeatedly.</summary>
    private const string Graph = """
        {
          "namespace": "Orvo.Workflow.V1", "deploy": { "public": true }, "trigger": { "begin": "fork" },
          "workflow": {
            "fork": { "type": "Fork", "fork": ["day", "day", "day", "level", "event"] },
            "day": { "type": "Wait", "timeFromNow": "1d" },
            "level": { "type": "WaitForCondition", "lhs": "${@level}", "condition": "NumberGt", "rhs": "9" },
            "event": { "type": "WaitForNextEvent", "eventName": "event_#", "next": "count" },
            "count": { "type": "Accumulate", "symbol": "sum", "next": "tell" },
            "tell": { "type": "SetUserProperty", "propertyName": "sum", "value": "${sum}", "next": "event" }
          }
        }
        """;

    public static void Print(string[] args)
    {
        var seconds = args.Length > 0 ? int.Parse(args[0]) : 20;
        var rate = args.Length > 1 ? int.Parse(args[1]) : 50;
        using HeadlessHost host = new();
        var folder = host.Folders.Data;
        using Cloud cloud = new(new(Path.Combine(folder, "cloud.db"), folder));
        Effects effects = new();
        ServiceManager.AddRecipe(new Func<IAppIdentityConfiguration>(
            () => new AppIdentityConfiguration("", "", "apps/t", "", "tov/v1", effects)));
        new FirebaseService(cloud).Initialize();
        ServiceManager.Initialize();
        // The number replaces # in the event name, so w7 waits for event_7 and an event wakes one
        // workflow out of 200.
        cloud.Workflows.Root.Child("tov/v1/flows").PublishAsync(Enumerable.Range(0, Graphs).ToDictionary(
            static i => $"w{i}", static i => JsonNode.Parse(Graph.Replace("#", $"{i}")))).GetAwaiter().GetResult();
        var starting = ServiceManager.Get<WorkflowVirtualMachine>();
        host.WaitUntil(() => !starting.IsPending);
        var machine = starting.Value;
        // Triggers the fork in each workflow. The five seconds after it let the fibers reach their
        // waits before the memory baseline is taken.
        Track("begin");
        Frames(5, 0);
        var first = GC.GetTotalMemory(forceFullCollection: true);
        Console.WriteLine(
            $"{"",-28}{"mean",8}{"95 %",8}{"99 %",8}{"worst",8}  ms a frame{"cpu",8}{"effects",9}{"MB",7}");
        Measure("without events", 0);
        // Equal rows show whether memory or frame time keeps growing under the same load.
        for (var i = 0; i < 3; i++)
            Measure($"{rate} events a second", rate);

        void Measure(string name, int events)
        {
            // The processor time covers all threads of the process, also work beside the frame,
            // whereas the frame times are elapsed time on this thread.
            var (used, before) = (Environment.CpuUsage.TotalTime, effects.Count);
            var frames = Frames(seconds, events);
            var cpu = (Environment.CpuUsage.TotalTime - used).TotalMilliseconds / frames.Count;
            var grown = (GC.GetTotalMemory(forceFullCollection: true) - first) / 1e6;
            frames.Sort();
            // The sorted list gives the percentiles by index: of 1,200 frames, 1140 for 95 % and
            // 1188 for 99 %. At 50 events a second for 20 seconds, about 1,000 effects are
            // expected, one for each event.
            Console.WriteLine(
                $"{name,-28}{frames.Average(),8:0.000}{frames[frames.Count * 95 / 100],8:0.000}" +
                $"{frames[frames.Count * 99 / 100],8:0.000}{frames[^1],8:0.000}{cpu,20:0.000}" +
                $"{effects.Count - before,9}{grown,7:0.0}");
        }

        // Steps the host in real time and returns how long each frame took, without the sleep that
        // fills up the rest of it.
        List<double> Frames(double lasting, int events)
        {
            List<double> frames = [];
            var tracked = 0;
            for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < lasting;)
            {
                var begun = watch.Elapsed;
                // Sends what is due by now: at 0.1 s and 50 events a second, five in total. After
                // a slow frame the missed events come together, which keeps the rate. The sending
                // counts as part of the frame.
                for (; tracked < begun.TotalSeconds * events; tracked++)
                    Track($"event_{Random.Shared.Next(Graphs)}");
                host.Step();
                frames.Add((watch.Elapsed - begun).TotalMilliseconds);
                if (HeadlessHost.FrameTime - (watch.Elapsed - begun) is { Ticks: > 0 } rest)
                    Thread.Sleep(rest);
            }

            return frames;
        }

        void Track(string name) => machine.Track(name, new() { ["song"] = 7, ["page"] = "play/" }, default);
    }

    /// <summary>
    /// Counts effects instead of showing them. The workflows here only set a user property; a
    /// template or an asset request throws, since none is expected.
    /// </summary>
    private sealed class Effects : IWorkflowEffectDelegate
    {
        public int Count { get; private set; }

        public IAssetProvider AssetProvider => throw new NotSupportedException();

        public Promise TriggerPromise { get; } = Promise.Resolved();

        public Promise<(int Index, string? ButtonTitle)> ShowTemplate(
            string templateId, IReadOnlyDictionary<string, string> templateParameters, string templateXmlText,
            string triggerSource) => throw new NotSupportedException();

        public void ShowToast(string message) => Count++;

        public void SendAnalyticsEvent(string evt, Dictionary<string, object?> paramDict) => Count++;

        /// <summary>
        /// Typed events aren't counted, so they can't blur the number of effects from workflows.
        /// </summary>
        public void SendAnalyticsEvent(ITypedEvent analyticsEvent) { }

        public void SetAnalyticsUserProperty(string key, string? value) => Count++;

        public void Route(string url) => Count++;

        public Promise<string> GetConfigurationValue(string key) => Promise<string>.Resolved("");
    }
}
