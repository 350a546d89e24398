using Cairnel.Analysis;

namespace Cairnel.Tests;

public sealed class OnsetGateTests
{
    private const double HopSeconds = 0.01;
    private const double StrumPower = 1e-3;

    private readonly OnsetGate _gate = new(HopSeconds);

    /// <summary>After a strum was drowned by the song, the strings are heard again when the song is softer. What is
    /// louder than they were is the song.</summary>
    [Theory]
    [InlineData(1e-4, 1e-4, true)]
    [InlineData(3.5e-4, 4e-4, false)]
    public void ADrownedStrumIsHeardAgainUnlessTheSoundBecomesLouder(double power, double songPower, bool isOpen)
    {
        Process(2, 1e-7, 0);
        Process(0.02, StrumPower, 4e-4);
        Process(0.25, 1e-4, 4e-4);
        Assert.False(_gate.IsOpen);
        Process(0.03, power, songPower);
        Assert.Equal(isOpen, _gate.IsOpen);
    }

    /// <summary>The song sounds like a strum until it is known by how much it is late.</summary>
    [Theory]
    [InlineData(0.08, false)]
    [InlineData(0.25, true)]
    public void OnlyAStrumRightBeforeAnEndedDropoutIsForgotten(double secondsBefore, bool isOpen)
    {
        Process(2, 1e-7, 0);
        Process(secondsBefore, StrumPower, 1e-5);
        _gate.ForgetOnset();
        Process(0.1, StrumPower / 4, 1e-5);
        Assert.Equal(isOpen, _gate.IsOpen);
    }

    private void Process(double seconds, double power, double remainingSongPower)
    {
        for (var i = 0; i < seconds / HopSeconds; i++)
            _gate.Process(power, 1e-7, isSongKnown: true, mayBeSong: false, remainingSongPower);
    }
}
