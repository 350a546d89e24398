using System.Diagnostics;
using Cairnel;
using Modules.Audio;
using Support.Measures;
using Support.Sounds;
using Tirro.Model;
using Tirro.PlayAlong;

namespace Figures;

/// <summary>Prints what the end of a song says to learners who play beside a loudspeaker, or in some other way than
/// firmly on each beat. Goals: nobody who plays all chords right is sent to practise one, whoever plays another chord
/// is, and silence gets no ticks.</summary>
internal static class SongConclusions
{
    /// <summary>The frames between opening the microphone and pressing Play.</summary>
    private const int FramesBeforePlaying = 150;

    private const double MaxSongSeconds = 300;

    /// <summary>Half of the application's songs.</summary>
    private static readonly int[] Songs = [.. Enumerable.Range(101, 16)];

    private static readonly string[] WrongChords = ["F", "Em", "Dm", "D", "Am", "Bb"];

    /// <summary>How loud the page is in the microphone, relative to its samples.</summary>
    private static readonly Case[] Cases =
    [
        new("headphones", 0),
        new("fan", 0) { BuildSurroundings = static seconds => Noise.Fan(seconds, 0.01) },
        new("television", 0) { BuildSurroundings = static seconds => Speech.Talk(seconds, 0.03, 130) },
        new("soft band", 0.2f), new("band", 0.7f),
        new("band, next song", 0.7f) { IsKnown = true }, new("loud band", 1.4f), new("drowning band", 2.8f),
        new("band, dropouts", 0.7f) { HasDropouts = true },
        new("band, clipping", 0.7f) { ClipLevel = 0.05f }, new("band, large room", 0.7f) { RoomSeconds = 1.2 },
    ];

    private static readonly Player[] Players =
    [
        new("right"), new("wrong") { IsWrong = true }, new("silent") { StrumLevel = 0 },
        new("soft") { StrumLevel = 0.015, IsOnlyAlone = true },
        new("once") { IsOnceAChord = true, IsOnlyAlone = true },
        new("late") { IsOnceAChord = true, StrumOffsets = [0.3], IsOnlyAlone = true },
        new("early") { IsOnceAChord = true, StrumOffsets = [-0.12], IsOnlyAlone = true },
        new("twice") { IsOnceAChord = true, StrumOffsets = [0, 0.2], IsOnlyAlone = true },
        new("muffled") { Hand = new() { DampedStrings = [1] }, IsOnlyAlone = true },
        new("flat") { Hand = new() { DetuneSemitones = -0.3 }, IsOnlyAlone = true },
        new("singing") { VoiceLevel = 0.05, IsOnlyAlone = true },
        new("only singing") { VoiceLevel = 0.05, StrumLevel = 1e-6, IsOnlyAlone = true },
    ];

    /// <summary>Plays whole songs, by default all kinds of rooms and players. Each song is played in its own process,
    /// since a loudspeaker that isn't known yet is the hardest.</summary>
    /// <param name="args">Parts of the names of some cases and players, and the numbers of some songs.</param>
    public static void Print(string[] args)
    {
        if (args is ["child", var only, .. var names])
        {
            PlayAll(only, names);
            return;
        }

        int[] songs = [.. args.Where(static arg => int.TryParse(arg, out _)).Select(int.Parse)];
        string[] filters = [.. args.Where(static arg => !int.TryParse(arg, out _))];
        var rows = (songs.Length > 0 ? songs : Songs).AsParallel().AsOrdered().WithDegreeOfParallelism(3)
            .SelectMany(song => PlayInProcess(song, filters)).ToArray();
        foreach (var row in rows)
            Console.WriteLine(string.Join("  ", row));
        Console.WriteLine($"\n{"",-24}{"",-14}{"chords heard",16}{"sent to practise",20}{"told it was loud",20}");
        foreach (var group in rows.GroupBy(static row => (Case: row[1], Player: row[2])))
        {
            var advised = group.Count(static row => row[6].Contains("minute") || row[6].Contains("Practise"));
            var told = group.Count(static row => row[5].Contains("loud"));
            Console.WriteLine($"{group.Key.Case,-24}{group.Key.Player,-14}"
                + $"{group.Sum(static row => int.Parse(row[3])),8} of {group.Sum(static row => int.Parse(row[4])),-5}"
                + $"{advised,12} of {group.Count(),-5}{told,12} of {group.Count()}");
        }
    }

    private static string[][] PlayInProcess(int song, string[] names)
    {
        ProcessStartInfo start = new(Environment.ProcessPath ?? "", ["ears", "ends", "child", $"{song}", .. names])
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

    private static void PlayAll(string song, string[] names)
    {
        // Frames wait for a seek, so that each frame is the same in each run.
        using HeadlessHost host = new() { Timeout = TimeSpan.FromSeconds(5) };
        using var cloud = PagesFigures.Open(host);
        host.Stage.MicrophoneConsent.IsGiven = true;
        SampleInput.IsSynchronous = true;
        AudioRouting.IsWearingHeadphones = true;
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TutorialShown = true });
        host.Step();
        foreach (var room in Cases)
        {
            foreach (var player in Players)
            {
                if (player.IsOnlyAlone && room.Echo > 0
                    || !Array.TrueForAll(names, name => $"{room.Name}. {player.Name}".Contains(name)))
                {
                    continue;
                }

                var (heard, due, summary, advice) = Play(host, song, room, player);
                Console.WriteLine($"{song}\t{room.Name}\t{player.Name}\t{heard}\t{due}\t{summary}\t{advice}");
            }
        }
    }

    /// <summary>Plays a song to its end.</summary>
    /// <returns>How many chords were heard and due, and what the end screen says.</returns>
    private static (int Heard, int Due, string Summary, string Advice) Play(
        HeadlessHost host, string id, Case room, Player player)
    {
        _ = RouterSingleton.PushUrl($"karaoke/{id}/player/");
        host.StepUntil(() => host.Stage.Scenes.Find<TirrookeViewContent>() is { TransportControl.IsLoading: false });
        host.Step(20);
        var page = host.Stage.Scenes.Find<TirrookeViewContent>()!;

        // Loading takes a different number of frames each time, so the analysis begins anew.
        var listener = page.Follower.Microphone.AudioInput;
        listener.Enabled = false;
        if (!room.IsKnown)
            EchoReference.Application.DeviceNames = "none";
        host.Step();
        listener.Enabled = true;
        var players = host.Stage.Scenes.FindAll<MediaPlayer>().ToArray();
        host.HasPendingWork = () => Array.Exists(players, static player => player.IsSeeking);
        PageMicrophone microphone = new(host, page, room.Echo, player.StrumLevel, MaxSongSeconds, room.HasDropouts)
        {
            Loudspeaker = room.Build(),
            Chord = player.IsWrong ? WrongChords.First(chord => !page.Chords.Contains(chord)) : null,
            StrumOffsets = player.StrumOffsets, IsOnceAChord = player.IsOnceAChord, Hand = player.Hand,
            VoiceLevel = player.VoiceLevel, Surroundings = room.BuildSurroundings(MaxSongSeconds),
        };
        microphone.Step(FramesBeforePlaying);
        page.TogglePause();
        while (!page.IsSongEnding)
            microphone.Step(30);
        var played = page.Follower.Tracker.CurrentChordDatapoint;
        host.HasPendingWork = static () => false;
        host.PlayedSamples = null;
        host.Step(60);
        host.Click("Nailed it, start to finish");
        host.Step(60);
        var summary = host.Find("Summary").Get<TextLabel>()!.Text;
        var advice = host.Stage.Scenes.Find("Advice")?.GetBelow<TextLabel>()?.Text ?? "";
        RouterSingleton.GoBack();
        // The next song starts the output anew, and doesn't depend on this one.
        host.StepQuicklyUntil(() => !host.IsOutputRunning);
        return (played.repetitions?.Sum() ?? 0, played.totalChords?.Sum() ?? 0, summary, advice);
    }

    /// <summary>A loudspeaker in a room.</summary>
    /// <param name="Echo">How loud the page is in the microphone, relative to its samples.</param>
    private sealed record Case(string Name, float Echo)
    {
        public bool HasDropouts { get; init; }

        /// <summary>Whether the loudspeaker is known from the song before.</summary>
        public bool IsKnown { get; init; }

        /// <summary>The amplitude at which the loudspeaker clips.</summary>
        public float ClipLevel { get; init; } = float.PositiveInfinity;

        /// <summary>The time in which an echo fades by 60 dB.</summary>
        public double RoomSeconds { get; init; } = 0.45;

        /// <summary>Creates what else is heard in the room, for some seconds.</summary>
        public Func<double, float[]> BuildSurroundings { get; init; } = static _ => [];

        public Func<float, float> Build()
        {
            RoomReverb reverb = new(RoomSeconds > 1 ? 0.5 : 0.35, RoomSeconds);
            return sample => reverb.Add(Math.Clamp(sample, -ClipLevel, ClipLevel));
        }
    }

    /// <summary>A way to play along. By default, the learner strums the right chords firmly on each beat.</summary>
    private sealed record Player(string Name)
    {
        public double StrumLevel { get; init; } = 0.07;

        /// <summary>Whether the learner always plays a chord that isn't in the song.</summary>
        public bool IsWrong { get; init; }

        public bool IsOnceAChord { get; init; }

        /// <summary>The seconds from a beat to each strum.</summary>
        public double[] StrumOffsets { get; init; } = [0];

        public Hand? Hand { get; init; }

        /// <summary>How loud the learner sings along.</summary>
        public double VoiceLevel { get; init; }

        /// <summary>Whether this is measured with headphones only.</summary>
        public bool IsOnlyAlone { get; init; }
    }
}
