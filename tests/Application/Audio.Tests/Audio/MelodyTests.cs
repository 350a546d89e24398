/*
 * Feeds pitches to a MelodyDetector and checks when it reports a note or a finished melody. Sing
 * sends the same pitch for a number of frames, while the ukulele test takes the longer path
 * through the microphone, the native tuner and the PitchDetector. The listeners added in the
 * constructor collect the results in _notes and _melodies, which start empty because xUnit creates
 * a new instance for each test.
 */
using Modules.Audio.Tuner;
using Support.Sounds;
using Tirro.EarTraining;

namespace Audio.Tests;

/// <summary>Follows a melody by the detected pitches.</summary>
public sealed class MelodyTests : StageTest
{
    private readonly MelodyDetector _melody = new();
    private readonly List<int> _notes = [];
    private int _melodies;

    public MelodyTests()
    {
        _melody.OnNoteDetected.AddListener(_notes.Add);
        _melody.OnMelodyDetected.AddListener(() => _melodies++);
    }

    private void Sing(float pitch, int frames, float energy = 2000)
    {
        for (var i = 0; i < frames; i++)
            _melody.OnPitch(pitch, energy);
    }

    [Fact]
    public void DetectsEachNoteOfAMelodyPlayedOnAUkulele()
    {
        // The audio library, its synchronous input and the microphone consent are set up before
        // the tuner is shown and detection begins.
        Modules.Audio.Cairnel.Begin();
        global::Cairnel.SampleInput.IsSynchronous = true;
        Host.Stage.MicrophoneConsent.IsGiven = true;
        PitchDetector detector = new();
        detector.OnPitch.AddListener(pitch => _melody.OnPitch(pitch, detector.Energy));
        Show(new SceneObject("Echo") { new NativeTuner(), detector, _melody });
        _melody.SetMelody([60, 64, 67, 62]);
        detector.Detecting = true;
        // 65 is a wrong note that must be passed over, and 74 is the last note, 62, an octave
        // higher.
        foreach (var note in new[] { 60, 65, 64, 67, 74 })
        {
            var played = AdditiveString.Play(new Pluck { Note = note, Seconds = 1.2 }).WithStruckLevel(0.05);
            Host.PlayIntoMicrophone(played);
            // 75 frames last 1.25 seconds, just longer than the pluck of 1.2 seconds.
            Host.Step(75);
        }

        Assert.Equal([0, 1, 2, 3], _notes);
        Assert.Equal(1, _melodies);
        Host.Step(120);
        Assert.InRange(detector.Energy, 0, 1);
    }

    [Theory]
    [InlineData(72.02f, 2000, true, 1)]
    [InlineData(72.02f, 999, true, 0)]
    [InlineData(72.02f, 2000, false, 0)]
    [InlineData(59.95f, 2000, true, 1)]
    [InlineData(59.95f, 2000, false, 1)]
    [InlineData(60.15f, 2000, true, 0)]
    public void ANoteCountsOnceItWasHeldLongEnoughAtTheRightPitch(
        float pitch, float energy, bool ignoreOctave, int count)
    {
        _melody.IgnoreOctave = ignoreOctave;
        _melody.SetMelody([60, 64]);
        // 47 frames are one too few for a note. The cases put the pitch tolerance between 0.05 and
        // 0.15 semitones; 72.02 passes as 60.02 if octaves are ignored.
        Sing(pitch, 47, energy);
        Assert.Empty(_notes);
        Sing(pitch, 20, energy);
        Assert.Equal(count, _melody.NotesDetected);
    }

    [Fact]
    public void SilenceCountsAsNoNote()
    {
        _melody.SetMelody([62, 60]);
        Sing(62, 50);
        Sing(0, 100);
        Assert.Equal([0], _notes);
        Sing(60, 1);
        // A spread near zero after one frame shows that neither the silence nor the earlier 62 is
        // still counted.
        Assert.InRange(_melody.InputStdDev, 0, 0.1f);
        Sing(60, 46);
        Assert.Equal([0], _notes);
        Sing(60, 1);
        Assert.Equal([0, 1], _notes);
    }

    [Fact]
    public void TheSameNoteCanBeDetectedRepeatedly()
    {
        _melody.SetMelody([60]);
        // The note is complete at frame 48 and again at 49 and 50, hence three detections. The
        // reported index runs on, while CurrentNote returns to 0.
        Sing(60, 50);
        Assert.Equal([0, 1, 2], _notes);
        Assert.Equal((3, 0), (_melodies, _melody.CurrentNote));
    }

    [Fact]
    public void AMelodyReplacedHalfwayDoesNotCountAsPlayed()
    {
        // The melody is replaced from within the detector's own event, after its first note.
        _melody.OnNoteDetected.AddListener(_ => _melody.SetMelody([62]));
        _melody.SetMelody([60, 64]);
        Sing(60, 60);
        Assert.Equal([0], _notes);
        Assert.Equal(0, _melodies);
    }

    [Fact]
    public void ACircularBufferKeepsTheLastItemsInOrder()
    {
        CircularBuffer<float> buffer = new(3);
        foreach (var item in new[] { 1, 2, 3, 5 })
            buffer.Add(item);
        Assert.Equal([2, 3, 5], buffer);
        Assert.Equal(10 / 3f, buffer.Average(), 1e-5f);
        // The deviations from 10/3 are -4/3, -1/3 and 5/3, whose squares average 14/9. In the
        // windowed average the oldest item weighs most: (2 + 60/27 + 35/27) / 2 = 2.759.
        Assert.Equal(Math.Sqrt(14) / 3, buffer.StdDev(), 1e-5f);
        // The weights are 1, 20/27 and 7/27.
        Assert.Equal(2.759f, buffer.AverageWindowed(), 0.001f);
    }
}
