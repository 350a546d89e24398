using Modules.Audio.Tuner;
using Support.Sounds;
using Tirro.EarTraining;

namespace Audio.Tests;

/// <summary>Follows a melody by the pitches that the microphone hears.</summary>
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

    private void Hold(float pitch, int frames, float energy = 2000)
    {
        for (var i = 0; i < frames; i++)
            _melody.OnPitch(pitch, energy);
    }

    [Fact]
    public void AMelodyPlayedOnAUkuleleIsFollowedToItsEnd()
    {
        Modules.Audio.Cairnel.Begin();
        global::Cairnel.SampleInput.IsSynchronous = true;
        Host.Stage.MicrophoneConsent.IsGiven = true;
        PitchDetector ear = new();
        ear.OnPitch.AddListener(pitch => _melody.OnPitch(pitch, ear.Energy));
        Show(new SceneObject("Echo") { new NativeTuner(), ear, _melody });
        _melody.SetMelody([60, 64, 67, 62]);
        ear.Detecting = true;
        foreach (var note in new[] { 60, 65, 64, 67, 74 })
        {
            var played = AdditiveString.Play(new Pluck { Note = note, Seconds = 1.2 }).WithStruckLevel(0.05);
            Host.Speak(played);
            Host.Step(75);
        }

        Assert.Equal([0, 1, 2, 3], _notes);
        Assert.Equal(1, _melodies);
        Host.Step(120);
        Assert.InRange(ear.Energy, 0, 1);
    }

    [Theory]
    [InlineData(72.02f, 2000, true, 1)]
    [InlineData(72.02f, 999, true, 0)]
    [InlineData(72.02f, 2000, false, 0)]
    [InlineData(59.95f, 2000, true, 1)]
    [InlineData(59.95f, 2000, false, 1)]
    [InlineData(60.15f, 2000, true, 0)]
    public void ANoteCountsWhenItWasHeldSteadyAndIsRight(float pitch, float energy, bool ignoreOctave, int count)
    {
        _melody.IgnoreOctave = ignoreOctave;
        _melody.SetMelody([60, 64]);
        Hold(pitch, 47, energy);
        Assert.Empty(_notes);
        Hold(pitch, 20, energy);
        Assert.Equal(count, _melody.NotesDetected);
    }

    [Fact]
    public void SilenceIsNoNote()
    {
        _melody.SetMelody([62, 60]);
        Hold(62, 50);
        Hold(0, 100);
        Assert.Equal([0], _notes);
        Hold(60, 1);
        Assert.InRange(_melody.InputStdDev, 0, 0.1f);
        Hold(60, 46);
        Assert.Equal([0], _notes);
        Hold(60, 1);
        Assert.Equal([0, 1], _notes);
    }

    [Fact]
    public void TheSameNoteMayComeAgainAndAgain()
    {
        _melody.SetMelody([60]);
        Hold(60, 50);
        Assert.Equal([0, 1, 2], _notes);
        Assert.Equal((3, 0), (_melodies, _melody.CurrentNote));
    }

    [Fact]
    public void AMelodyThatIsReplacedInItsMiddleWasNotPlayed()
    {
        _melody.OnNoteDetected.AddListener(_ => _melody.SetMelody([62]));
        _melody.SetMelody([60, 64]);
        Hold(60, 60);
        Assert.Equal([0], _notes);
        Assert.Equal(0, _melodies);
    }

    [Fact]
    public void TheLastItemsAreKeptInTheirOrder()
    {
        CircularBuffer<float> last = new(3);
        foreach (var item in new[] { 1, 2, 3, 5 })
            last.Add(item);
        Assert.Equal([2, 3, 5], last);
        Assert.Equal(10 / 3f, last.Average(), 1e-5f);
        Assert.Equal(Math.Sqrt(14) / 3, last.StdDev(), 1e-5f);
        // Weights of 1, 20/27 and 7/27.
        Assert.Equal(2.759f, last.AverageWindowed(), 0.001f);
    }
}
