/*
 * Runs the same program again in child processes and compares what they print. Without a mode in
 * its arguments, Print is the parent: Compare calls Run for a learner of 0 days and for an old
 * one, and Run starts a "write" process and then two "measure" processes on one folder. The
 * children enter through Print as well and go to WriteLearner or MeasureLearner. Figures come back
 * as lines of name, tab and value on standard output, so both ends must agree on that form.
 */
using System.Diagnostics;
using System.Globalization;
using Backend;
using Tirro;
using Tirro.Model;
using Tirro.Shell;

namespace Figures;

/// <summary>Compares a new learner with one who has practised daily for five years, with a local cloud and with a
/// server. Goals: a start within 1.5 times that of a new learner, no frame over 16 ms, and 300 MB. Arguments:
/// [days]</summary>
internal static class LongTermFigures
{
    /// <summary>
    /// With 20 events and 5 chord results a day, this makes 40,000 events and 10,000 results.
    /// </summary>
    private const int FiveYears = 2000;
    /// <summary>
    /// Rounds that count. Slowest runs as many again before them and ignores those.
    /// </summary>
    private const int Rounds = 5;
    /// <summary>
    /// These words are both written to the command line of a child and matched by Print there.
    /// Server is also the heading of its table.
    /// </summary>
    private const string Write = "write", Measure = "measure", Server = "server";

    public static async Task Print(string[] args)
    {
        // The modes of a child process. They must be tried before the number of days is read, and
        // return so that a child doesn't start children itself.
        if (args is [Write, var written, var count])
        {
            WriteLearner(written, int.Parse(count));
            return;
        }

        if (args is [Measure, var measured, var where])
        {
            MeasureLearner(measured, where);
            return;
        }

        var days = args is [var other] ? int.Parse(other) : FiveYears;
        Compare("own computer", days);
        // Has to run before the children of the next comparison connect to it, and until they have
        // ended.
        await using var server = await MeasuredServer.StartAsync();
        Compare(Server, days);
    }

    /// <summary>Creates a learner who has practised on their own computer, in a process of its own.</summary>
    public static void CreateLearner(string folder, int days = FiveYears) => Start(Write, folder, $"{days}");

    private static void Compare(string place, int days)
    {
        // One after the other, so that the two learners don't compete for the processor. Both runs
        // must print the same names, as each name of the first is looked up in the second.
        var (fresh, old) = (Run(place, 0), Run(place, days));
        Console.WriteLine($"{$"# {place}",-44}{"new",9}{$"{days} days",12}");
        foreach (var (name, value) in fresh)
            Console.WriteLine($"{name,-44}{value,9:0.0}{old[name],12:0.0}");
    }

    /// <summary>Measures in separate processes. The first one creates the learner.</summary>
    private static OrderedDictionary<string, double> Run(string place, int days)
    {
        var folder = Directory.CreateTempSubdirectory("years-").FullName;
        CreateLearner(folder, days);
        // To a server, it comes along with the first start there. Which methods there are to compile is known from then
        // on.
        Start(Measure, folder, place);
        // Keeps the order in which the child printed, which becomes the order of the table.
        OrderedDictionary<string, double> figures = [];
        // Other output of the child is skipped, as it has no tab. "Start: allocated, MB", a tab
        // and "12.5" become one entry; a carriage return at the end does no harm, since parsing
        // allows white space there.
        foreach (var line in Start(Measure, folder, place).Split('\n').Where(static line => line.Contains('\t')))
            figures[line.Split('\t')[0]] = double.Parse(line.Split('\t')[1], CultureInfo.InvariantCulture);
        Directory.Delete(folder, recursive: true);
        return figures;
    }

    private static string Start(params string[] args)
    {
        // "years" comes first so that the program finds its way back to Print; the rest are the
        // arguments matched there.
        using var process = Process.Start(
            new ProcessStartInfo(Environment.ProcessPath!, ["years", .. args]) { RedirectStandardOutput = true })!;
        // Read before waiting: a child that fills the pipe would otherwise stop in its output and
        // never exit.
        var lines = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        return lines;
    }

    /// <summary>
    /// The folder is the only thing that the processes share: what one host leaves below it, the
    /// next one finds.
    /// </summary>
    private static HeadlessHost NewHost(string folder) =>
        new(program: new("Figures", "example.figures") { Folders = Folders.CreateBelow(folder) })
        {
            // What other threads do is there as early as a learner has it.
            HasPendingWork = static () => true,
        };

    /// <summary>
    /// Any place but Server means the local cloud, so the heading "own computer" chooses it too.
    /// </summary>
    private static Cloud NewCloud(HeadlessHost host, string place) => place != Server
        ? Rehearsal.OpenCloudWithoutOnboarding(host) : Rehearsal.OpenCloudWithoutOnboarding(host, new(MeasuredServer.Address, host.Folders.Data)
        {
            ContentFolder = host.Folders.Content, OperatorKey = MeasuredServer.OperatorKey,
        });

    /// <summary>
    /// The application has to be started first, because the progress is swapped into its running
    /// model. The steps give it frames to react, and settling must come last, before the process
    /// ends and takes unsaved work with it.
    /// </summary>
    private static void WriteLearner(string folder, int days)
    {
        using var host = NewHost(folder);
        using var cloud = Rehearsal.OpenCloudWithoutOnboarding(host);
        Rehearsal.StartApplication(host, cloud);
        GeneratedProgress years = new(days, host.Time.GetUtcNow().UtcDateTime);
        CoreModelLocator.CoreModel.Swap(years.AddTo);
        host.Step(60);
        host.Wait(cloud.SettleAsync());
    }

    private static void MeasureLearner(string folder, string place)
    {
        // Taken before the host exists, so processor time and allocation include creating it and
        // the call to JitWarmup. The time until the first page starts later, at the cloud.
        var (bytes, cpu, main) = (GC.GetTotalAllocatedBytes(), Environment.CpuUsage.TotalTime, ThreadTime.Milliseconds);
        using var host = NewHost(folder);
        JitWarmup.CompileStart(host.Folders.Cache);
        var begin = Stopwatch.GetTimestamp();
        using var cloud = NewCloud(host, place);
        Rehearsal.StartApplication(host, cloud);
        Print("Start: until the first page, ms", Stopwatch.GetElapsedTime(begin).TotalMilliseconds);
        Print("Start: main thread, ms", ThreadTime.Milliseconds - main);
        Print("Start: all threads, ms", (Environment.CpuUsage.TotalTime - cpu).TotalMilliseconds);
        Print("Start: allocated, MB", (GC.GetTotalAllocatedBytes() - bytes) / 1e6);
        // Collects first, so that only what is still in use counts. It comes after the other start
        // figures because the collection itself costs time.
        Print("Start: managed heap, MB", GC.GetTotalMemory(forceFullCollection: true) / 1e6);
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TuneTutorialShown = true });
        // Lets the work that follows a start run out, so that it isn't charged to the first action
        // below.
        host.Step(120);

        Slowest("An event of progress", () => Progression.Progress(new()
        {
            id = "figures", progressionSubtype = ProgressionSubtype.Tune, streakItem = true,
            Timestamp = host.Time.GetUtcNow().UtcDateTime,
        }));
        Slowest("A song is finished", static () => Progression.Complete("karaoke/101/player/"));
        Slowest("A chord result is kept", () => CoreModelLocator.CoreModel.CursorChordHistory().Swap(
            history => history.With(new()
            {
                songId = "101", timeStamp = host.Time.GetUtcNow().UtcDateTime, labels = ["C"], repetitions = [1],
                totalChords = [2], percentages = [0.5f],
            })));
        // Each page is opened from the settings, where the way back leads after every round;
        // otherwise later rounds would open a page that is already there.
        string[] pages = ["streak/", "profile/", "home/", "learn/", "play/", "practice/", "karaoke/101/results/"];
        foreach (var page in pages)
        {
            Slowest(
                $"{page} opens", () => _ = RouterSingleton.PushUrl(page),
                static () => _ = RouterSingleton.PushUrl("settings/"));
        }

        // Work still under way would otherwise count as memory in use.
        host.Wait(cloud.SettleAsync());
        Print("Memory after that, MB", Environment.WorkingSet / 1e6);
        Print("Managed heap after that, MB", GC.GetTotalMemory(forceFullCollection: true) / 1e6);

        // The slowest frame, in the middle of several rounds. The first ones compile.
        void Slowest(string name, Action act, Action? back = null)
        {
            // One entry for each round: the slowest frame in milliseconds and the megabytes
            // allocated during all 60 frames.
            List<(double Time, double Bytes)> rounds = [];
            for (var round = 0; round < 2 * Rounds; round++)
            {
                var allocated = GC.GetTotalAllocatedBytes();
                var slowest = 0.0;
                for (var frame = 0; frame < 60; frame++)
                {
                    // Time of this thread only, so waiting and other threads don't count. The
                    // action runs inside the first frame and is part of its time, but a later
                    // frame may turn out slower.
                    var start = ThreadTime.Milliseconds;
                    if (frame == 0)
                        act();
                    host.Step();
                    slowest = Math.Max(slowest, ThreadTime.Milliseconds - start);
                }

                // Allocation is that of the whole process, unlike the time. It is read before
                // going back, which is therefore not measured, nor are the 60 frames after it.
                rounds.Add((slowest, (GC.GetTotalAllocatedBytes() - allocated) / 1e6));
                back?.Invoke();
                host.Step(60);
            }

            Print($"{name}: slowest frame, ms", Middle(static round => round.Time));
            Print($"{name}: allocated, MB", Middle(static round => round.Bytes));

            // Drops rounds 0 to 4, sorts the other five and takes the third: 9, 4, 5, 4 and 30
            // give 5, so a single outlier has no effect. Time and allocation are sorted separately
            // and may come from different rounds.
            double Middle(Func<(double Time, double Bytes), double> value) =>
                rounds[Rounds..].Select(value).Order().ElementAt(Rounds / 2);
        }
    }

    /// <summary>
    /// The invariant culture matches the parsing in Run, whatever the computer's language.
    /// </summary>
    private static void Print(string name, double value) =>
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{name}\t{value}"));
}
