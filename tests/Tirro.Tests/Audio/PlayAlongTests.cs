/*
 * Feeds the song's own practice recording to the microphone while the transport plays, and checks
 * which chords the tracker credits. The scheduler follows the transport and hands each chord it
 * enters to the tracker as the target, and the tracker compares that with what it hears. Consent,
 * instrument and tracker have to be ready before the transport starts.
 */
using Modules.Audio.Chords;
using Modules.Content.Music;
using Orvo.Music.Instrument;
using Tirro.PlayAlong;

namespace Tirro.Tests.Audio;

/// Somebody who plays along with a song.
public sealed class PlayAlongTests : SongTest
{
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
        tracker.Begin("101");
        KaraokeChordScheduler scheduler = new() { OnDidEnterChord = chord => tracker.SetTargetChord(chord.Id) };
        var sections = new SongStructureProvider(Structure, Metre).Sections;
        scheduler.Content = new KaraokeContent("101", sections, transport, 104, Metre);

        var file = Path.Combine(Folders.Packaged, "songs", "101", "PracticeFull-100.ogg");
        var recording = SoundClip.Decode(File.ReadAllBytes(file));
        var heard = new float[2 * recording.Frames];
        recording.Read(heard, 0);
        transport.Transporting = true;
        Host.StepUntil(() => transport.Position > 0);
        // Speaking starts only once the transport moves, so the recording is cut to begin 0.25 s
        // after the second entry of the structure's clock, which keeps the two in step.
        var begin = (int)((0.25 + Structure.Clock[1]) * recording.Rate);
        // The samples are interleaved stereo; the microphone gets the first channel.
        Host.Speak([.. heard.Chunk(2).Skip(begin).Select(static frame => frame[0])]);
        Host.StepUntil(() => transport.Position > 9);
        var played = tracker.CurrentChordDatapoint;
        Assert.Equal(["C", "G7"], played.labels);
        // The last one has only just begun.
        Assert.InRange(played.repetitions.Sum(), played.totalChords.Sum() - 1, played.totalChords.Sum());
    }
}
