/*
 * Fills a ring buffer beyond its capacity and reads it back by absolute position. Each sample
 * equals its position, so the values read show directly whether the right range was returned.
 */
using Modules.Tuner.PitchTracker;

namespace Spare.Tests;

/// <summary>Buffers the latest samples of a signal.</summary>
public sealed class SampleBufferTests
{
    [Fact]
    public void ReadsSamplesByTheirPosition()
    {
        using SampleBuffer<int> samples = new(4);
        // One call accepts at most the capacity of 4, so 4 and 5 are written again below, where
        // they overwrite positions 0 and 1.
        Assert.Equal(4, samples.WriteBuffer([0, 1, 2, 3, 4, 5]));
        Assert.Equal(2, samples.WriteBuffer([4, 5]));
        // The end is exclusive: positions 2 to 5 are held.
        Assert.Equal((2, 6), (samples.StartPosition, samples.EndPosition));
        Assert.False(samples.ReadBuffer(new int[2], 1));
        var read = new int[4];
        Assert.True(samples.ReadBuffer(read, 2));
        Assert.Equal([2, 3, 4, 5], read);
        // Four samples from position 3 would reach up to 7, past the end at 6, so the read is
        // refused.
        Assert.False(samples.ReadBuffer(read, 3));
    }
}
