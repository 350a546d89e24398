/*
 * Runs a packaged song through the real content service, engine and transport, and judges it by
 * its events, its position and the samples the host heard. Open serves the files from a local
 * address, builds the player and returns a transport whose events are noted in _events. Onsets
 * turns the heard samples into times, so that clicks and beats can be measured. A test sets
 * Host.Heard to an empty list just before the stretch it wants to measure.
 */
using Modules.Audio.Chords;
using Modules.Audio.Player;
using Modules.Content.Music;
using Orvo.Core.Extensions.Promise;
using Orvo.Music;
using Orvo.Music.Instrument;
using Orvo.Music.Strum;
using Orvo.Remoting;
using Orvo.Remoting.Storage;
using Tirro.PlayAlong;
using Tirro.Tests.Assets;
using SongPlugin = Ostra.Cloud.MusicContent.Configuration.MusicContentService;

namespace Tirro.Tests.Audio;

/// A song of the application, played and heard.
public sealed class TransportTests : ContentTest
{
    private const string Id = "101";

    private readonly MusicEngine _engine = new();
    /// <summary>
    /// Given to the engine with the song; cancelling it is how a caller gives the song up.
    /// </summary>
    private readonly PromiseToken _token = new();
    /// <summary>
    /// The transport's events in the order they were raised, filled by the handlers that Open
    /// attaches.
    /// </summary>
    private readonly List<string> _events = [];

    private ITransportControl Open(SongStreamVersion version)
    {
        // Each file is served under its path relative to the packaged folder, so the provider
        // below finds songs/catalog.json and the like under Address.
        foreach (var file in Directory.EnumerateFiles(Path.Combine(Folders.Packaged, "songs"), "*.json")
            .Concat(Directory.EnumerateFiles(Path.Combine(Folders.Packaged, "songs", Id))))
            Serve(Path.GetRelativePath(Folders.Packaged, file), File.ReadAllBytes(file));
        Host.Stage.OpenWebMedia = static async address => await NetworkResource.StreamBytes(address);
        UrlPrefixAssetProvider songs = new(Address + "songs/");
        MusicContentFromAssetProvider provider = new(
            new SongPlugin { SongsGeneratedAssets = songs, CatalogAssets = songs });
        Wait(provider.Begin());
        StrummingPatternPool strumming = new();
        strumming.Begin(File.ReadAllText(Path.Combine(Folders.Packaged, "music", "strumming.json")));
        // The service is begun only after the provider and the strumming patterns, since it is
        // given both.
        var begin = new MusicContentService().Begin(provider, strumming, "DE");
        Host.WaitUntil(() => begin.IsCompleted);
        var (service, song) = (begin.Result, begin.Result.SongForId(Id));
        Wait(_engine.Begin(SongPlayer.Build));
        var transport = Wait(_engine.MusicForContent(
            service.MusicAttributesForSong(song), service.StreamingOptionsForSong(song),
            Wait(service.GetSongStructure(song)), version, _token, true));
        // The handlers are attached before the transport is handed out, so a test sees what its
        // own actions raise from the first event on.
        transport.OnBeginCounting += _ => _events.Add("count");
        transport.OnEndCounting += _ => _events.Add("counted");
        transport.OnWillBeginTransport += () => _events.Add("will begin");
        transport.OnDidBeginTransport += () => _events.Add("began");
        transport.OnDidEndTransport += () => _events.Add("ended");
        return transport;
    }

    /// Seconds at which something begins to sound after silence.
    private static List<double> Onsets(List<float> heard)
    {
        const int step = Mixer.Rate / 200;
        List<double> onsets = [];
        var level = 0f;
        for (var at = 0; at + 2 * step <= heard.Count; at += 2 * step)
        {
            var loudest = heard.Skip(at).Take(2 * step).Max(Math.Abs);
            // Compared before level is updated, or a peak would be measured against itself and
            // never count.
            if (loudest > 0.05f && loudest > 4 * level)
                onsets.Add(at / 2 / (double)Mixer.Rate);
            level = Math.Max(loudest, 0.85f * level);
        }

        return onsets;
    }

    /// <summary>
    /// Expects "counted" after "began": the transport takes over before the count is reported as
    /// over. At 104 beats a minute the five onsets lie 60 / 104 = 0.577 s apart, with 25 ms of
    /// tolerance.
    /// </summary>
    [Fact]
    public void ASongIsCountedInOnTheBeat()
    {
        var transport = Open(SongStreamVersion.BandFull);
        Host.Heard = [];
        transport.Counting = true;
        Host.StepUntil(() => transport.Transporting);
        Assert.Equal(["count", "will begin", "began", "counted"], _events);
        // Lets the band's first beat sound, which is the fifth onset.
        Host.Step(20);
        var onsets = Onsets(Host.Heard);
        Assert.Equal(5, onsets.Count);
        // Four clicks, and then the band, each one beat after the other.
        Assert.All(onsets.Zip(onsets.Skip(1)),
            static pair => Assert.Equal(60 / 104.0, pair.Second - pair.First, 0.025));
    }

    /// <summary>
    /// Changes the tempo and then the version in mid-song, and checks that the position neither
    /// jumps nor starts over.
    /// </summary>
    [Fact]
    public void AnotherSpeedAndTheMetronomeGoOnAtTheSamePlace()
    {
        var transport = Open(SongStreamVersion.PracticeFull);
        transport.Transporting = true;
        Host.StepUntil(() => transport.Position > 1.5f);
        transport.BeginTempoChange();
        transport.UpdateTempoChange(75);
        transport.EndTempoChange();
        // Checked straight after the change, while the new recording may still be loading: the
        // place has to be kept already.
        Assert.InRange(transport.Position, 1.5f, 1.55f);
        Host.WaitUntil(() => !transport.IsLoading);
        // 75 was asked for, but the transport settles on 73. The clicks below show the exact
        // speed, 72.8, which is 0.7 * 104, so they come 60 / 72.8 = 0.824 s apart.
        Assert.Equal(73, transport.Tempo);
        Host.Step(30);
        Assert.InRange(transport.Position, 1.55f, 1.8f);
        transport.ChangeVersion(SongStreamVersion.Metronome);
        Host.StepUntil(() => !transport.IsLoading);
        // Emptied once the metronome has loaded, so that the practice recording isn't taken for
        // clicks.
        Host.Heard = [];
        Host.StepUntil(() => transport.Position > 3.1f);
        Assert.Equal((int)SongStreamVersion.Metronome, transport.Version);
        var clicks = Onsets(Host.Heard);
        Assert.True(clicks.Count > 3);
        Assert.All(clicks.Zip(clicks.Skip(1)), static pair => Assert.Equal(60 / 72.8, pair.Second - pair.First, 0.03));
    }

    /// <summary>
    /// Covers both ways to stop: running out, with a single "ended", and cancelling the token, with
    /// silence.
    /// </summary>
    [Fact]
    public void TheSongStopsAtItsEndAndWhenItsCallerGivesItUp()
    {
        var transport = Open(SongStreamVersion.BandNoVocals);
        transport.Transporting = true;
        transport.BeginPositionChange();
        // Jumps to 0.2 s before the end, so the test needn't play the whole song.
        transport.UpdatePositionChange(transport.Duration - 0.2f);
        transport.EndPositionChange();
        Host.StepUntil(() => !transport.Transporting);
        Assert.Equal(["will begin", "began", "ended"], _events);
        // A transport that has ended can be moved back and started again; this gives the token
        // something to silence.
        transport.BeginPositionChange();
        transport.UpdatePositionChange(3);
        transport.EndPositionChange();
        transport.Transporting = true;
        Host.StepUntil(() => transport.Position > 3.1f);
        _token.Cancel();
        Host.Heard = [];
        Host.Step(30);
        // Rate / 5 samples of interleaved stereo are 0.1 s, allowed for the sound to die away;
        // after that every sample has to be exactly 0.
        Assert.All(Host.Heard.Skip(Mixer.Rate / 5), static sample => Assert.Equal(0, sample));
    }

    /// <summary>
    /// One address uses http, the other names a different file. Both have to end in the same
    /// exception and leave the player in the error state.
    /// </summary>
    [Theory]
    [InlineData("http://content.tirro.example/songs/101/BandFull-100.ogg")]
    [InlineData("https://content.tirro.example/songs/none.ogg")]
    public void ARecordingThatCannotBeHadIsAFailure(string address)
    {
        // Opening the song is what puts the one AudioPlayer on the stage that the next line looks
        // for.
        Open(SongStreamVersion.BandFull);
        var player = Assert.Single(Host.Stage.Scenes.FindAll<AudioPlayer>());
        Assert.Equal("Error loading audio.",
            Assert.IsType<AudioPlayerLoadException>(Fails(player.LoadSong(address, new()))).Message);
        Assert.Equal(StateValue.Error, player.State);
    }

    /// The learner's ukulele is the one of the recording.
    [Fact]
    public void WhoPlaysAlongIsHeard()
    {
        var transport = Open(SongStreamVersion.PracticeFull);
        Modules.Audio.Cairnel.Begin();
        global::Cairnel.SampleInput.AnalysesAtOnce = true;
        Host.Stage.MicrophoneConsent.IsGiven = true;
        StringInstrumentDefinition ukulele = new();
        ukulele.Init(File.ReadAllText(Path.Combine(Folders.Packaged, "music", "chords-standard.xml")));
        KaraokeChordTracker tracker = new() { LowNoteLimit = 60, HighNoteLimit = 76 };
        Show(new SceneObject("Tracker") { tracker });
        tracker.SetInstrumentDefinition(ukulele);
        tracker.Begin(Id);
        var structure = SongStructure.Parse(File.ReadAllText(Path.Combine(Folders.Packaged, "songs", Id + ".json")));
        // Links the two halves: as the transport enters a chord, the scheduler makes it the
        // tracker's target.
        KaraokeChordScheduler scheduler = new() { OnDidEnterChord = chord => tracker.SetTargetChord(chord.Id) };
        TimeSignature metre = new("4/4");
        var sections = new SongStructureProvider(structure, metre).Sections;
        scheduler.Content = new KaraokeContent(Id, sections, transport, 104, metre);

        var file = Path.Combine(Folders.Packaged, "songs", Id, "PracticeFull-100.ogg");
        var recording = SoundClip.Decode(File.ReadAllBytes(file));
        var heard = new float[2 * recording.Frames];
        recording.Read(heard, 0);
        transport.Transporting = true;
        Host.StepUntil(() => transport.Position > 0);
        // The transport has just left 0, so the recording is entered 0.25 s after the second clock
        // entry to sound in step with it.
        var begin = (int)((0.25 + structure.Clock[1]) * recording.Rate);
        Host.Speak([.. heard.Chunk(2).Skip(begin).Select(static frame => frame[0])]);
        Host.StepUntil(() => transport.Position > 9);
        var played = tracker.CurrentChordDatapoint;
        Assert.Equal(["C", "G7"], played.labels);
        // The last one has only just begun.
        Assert.InRange(played.repetitions.Sum(), played.totalChords.Sum() - 1, played.totalChords.Sum());
    }
}
