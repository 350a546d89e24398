using Modules.Audio.Tuner;
using Modules.Tuner.PitchTracker;
using Support.Sounds;
using Tirro.EarTraining;

namespace Spare.Tests;

/// <summary>A learner who plays a melody back.</summary>
public sealed class SampleBufferTests : StageTest
{
    private readonly MelodyDetector _melody = new();
    private readonly List<int> _notes = [];
    private int _melodies;

    public SampleBufferTests()
    {
        _melody.OnNoteDetected.AddListener(_notes.Add);
        _melody.OnMelodyDetected.AddListener(() => _melodies++);
    }

    [Fact]
    public void SamplesAreFoundByTheirPlaceInTheSignal()
    {
        using SampleBuffer<int> samples = new(4);
        Assert.Equal(4, samples.WriteBuffer([0, 1, 2, 3, 4, 5]));
        Assert.Equal(2, samples.WriteBuffer([4, 5]));
        Assert.Equal((2, 6), (samples.StartPosition, samples.EndPosition));
        Assert.False(samples.ReadBuffer(new int[2], 1));
        var read = new int[4];
        Assert.True(samples.ReadBuffer(read, 2));
        Assert.Equal([2, 3, 4, 5], read);
        Assert.False(samples.ReadBuffer(read, 3));
    }
}
