/*
 * Checks that the ukulele tunings on offer match the tuning enum and carry the string labels that
 * the deployed content gives the tuner.
 */
using Backend;
using Orvo.Music.Instrument;
using Tirro.Model;

namespace Tirro.Tests;

public sealed class TuningChoiceTests : StageTest
{
    /// <summary>Each card names the strings for which the tuner listens.</summary>
    [Fact]
    public void OffersEveryTuningWithItsStrings()
    {
        using Cloud cloud = new(new CloudOptions(Path.Combine(Host.Folders.Data, "cloud.db"), Host.Folders.Data));
        var content = Deployment.Load().Content;
        var offered = UkuleleModel.Ukulele.ukuleleTunings;
        // Compares whole sequences, so a tuning that is missing, repeated or out of enum order
        // fails.
        Assert.Equal(Enum.GetValues<TuningType>(), offered.Select(tuning => tuning.tuningType));
        Assert.All(offered, t => Assert.Equal(content.TunerDefinition(t.tuningType).StringLabels, t.strings));
    }
}
