using System.Diagnostics;
using Cairnel;
using Modules.Audio;
using Support.Measures;
using Tirro.Model;
using Tirro.PlayAlong;

namespace Figures;

/// <summary>Counts the chords that the page of a song accepts while the microphone hears the page itself from a
/// loudspeaker. The learner is silent, or strums along. Goal: no chord for a silent learner, and all others for one who
/// plays.</summary>
internal static class PageEcho
{
    /// <summary>The frames between opening the microphone and pressing Play.</summary>
    private const int FramesBeforePlaying = 150;

    /// <summary>How loud the page is in the microphone, relative to its samples, and how loud the learner
    /// strums.</summary>
    private static readonly (string Name, float Echo, double Strum, bool HasDropouts)[] Cases =
    [
        ("silent, +3 dB", 1.4f, 0, false), ("silent, -3 dB", 0.7f, 0, false), ("silent, -14 dB", 0.2f, 0, false),
        ("silent, -30 dB", 0.03f, 0, false), ("firm, -3 dB", 0.7f, 0.07, false), ("firm, -14 dB", 0.2f, 0.07, false),
        ("soft, -14 dB", 0.2f, 0.03, false), ("soft, -30 dB", 0.03f, 0.03, false),
        ("silent, -3 dB, busy", 0.7f, 0, true), ("firm, -3 dB, busy", 0.7f, 0.07, true),
    ];

    /// <summary>Plays the beginning of each song, with the numbers of some songs only of those. Each is played in its
    /// own process, since a loudspeaker that isn't known yet is the hardest.</summary>
    public static void Print(string[] args)
    {
        var seconds = args.Length > 0 ? int.Parse(args[0]) : 20;
        if (args is [_, "child", var song])
        {
            PlayAll(song, seconds);
            return;
        }

        string[] songs = args.Length > 1 ? args[1..]
            :
            [
                .. Directory.GetFiles(Path.Combine(Folders.Packaged, "songs"), "???.json")
                    .Select(static file => Path.GetFileNameWithoutExtension(file)).Order(),
            ];
        var rows = songs.AsParallel().AsOrdered().WithDegreeOfParallelism(4)
            .SelectMany(id => PlayInProcess(id, seconds)).ToArray();
        Console.WriteLine($"\nThe page in the microphone, {seconds} s of {songs.Length} songs    chords accepted");
        foreach (var (name, _, _, _) in Cases)
        {
            var some = rows.Where(row => row[1] == name).ToArray();
            Console.WriteLine($"{name,-22}{some.Sum(static row => int.Parse(row[2])),6} of "
                + $"{some.Sum(static row => int.Parse(row[3]))}");
        }

        Console.WriteLine("\nAccepted while nobody played, with the bars");
        foreach (var row in rows.Where(static row => row[1].StartsWith("silent") && row[2] != "0"))
            Console.WriteLine($"{row[0]}   {row[1],-20}{row[4]}");
    }

    private static string[][] PlayInProcess(string song, int seconds)
    {
        ProcessStartInfo start = new(Environment.ProcessPath ?? "", ["ears", "page", $"{seconds}", "child", song])
        {
            RedirectStandardOutput = true,
        };
        using var process = Process.Start(start) ?? throw new InvalidOperationException("No process was started.");
        return
        [
            .. process.StandardOutput.ReadToEnd().Split('\n').Select(static line => line.Split('\t'))
                .Where(static row => row.Length > 1),
        ];
    }

    private static void PlayAll(string song, int seconds)
    {
        // Frames wait for a seek, so that each frame is the same in each run.
        using HeadlessHost host = new() { Timeout = TimeSpan.FromSeconds(5) };
        using var cloud = PagesFigures.Open(host);
        host.Stage.MicrophoneConsent.IsGiven = true;
        SampleInput.IsSynchronous = true;
        AudioRouting.IsWearingHeadphones = true;
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TutorialShown = true });
        host.Step();
        foreach (var (name, echo, strum, hasDropouts) in Cases)
        {
            var (accepted, count) = Play(host, song, seconds, echo, strum, hasDropouts);
            Console.WriteLine($"{song}\t{name}\t{accepted.Count}\t{count}\t{string.Join(' ', accepted)}");
        }
    }

    /// <summary>Plays the beginning of a song.</summary>
    /// <returns>The positions at which chords were accepted, and how many were due.</returns>
    private static (List<string> Accepted, int Count) Play(
        HeadlessHost host, string id, int seconds, float echo, double strum, bool hasDropouts)
    {
        _ = RouterSingleton.PushUrl($"karaoke/{id}/player/");
        host.StepUntil(() => host.Stage.Scenes.Find<TirrookeViewContent>() is { TransportControl.IsLoading: false });
        host.Step(20);
        var page = host.Stage.Scenes.Find<TirrookeViewContent>()!;
        var song = page.TransportControl!;
        List<string> accepted = [];
        page.OnCorrectChord += Accept;

        // Loading takes a different number of frames each time, so the analysis begins anew.
        var listener = page.Follower.Microphone.AudioInput;
        listener.Enabled = false;
        EchoReference.Application.DeviceNames = "none";
        host.Step();
        listener.Enabled = true;
        var players = host.Stage.Scenes.FindAll<MediaPlayer>().ToArray();
        host.HasPendingWork = () => Array.Exists(players, static player => player.IsSeeking);
        PageMicrophone microphone = new(host, page, echo, strum, seconds + 10, hasDropouts);
        microphone.Step(FramesBeforePlaying);
        page.TogglePause();
        microphone.Step(60 * seconds);

        var count = page.Content!.Sections.SelectMany(static bar => bar.Chords)
            .Count(chord => chord.Id is not null && chord.Position >= 0 && chord.Position < song.Position);
        page.OnCorrectChord -= Accept;
        host.HasPendingWork = static () => false;
        host.PlayedSamples = null;
        RouterSingleton.GoBack();
        // The next song starts the output anew, and doesn't depend on this one.
        host.StepQuicklyUntil(() => !host.IsOutputRunning);
        return (accepted, count);

        void Accept() => accepted.Add(FormattableString.Invariant($"{song.Position:0.00}"));
    }
}
