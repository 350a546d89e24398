/*
 * Reads the chords of a tuning through the deployed content and checks that a failed read isn't
 * kept while a successful one is reused.
 */
using Modules.Init;
using Orvo.Music.Instrument;
using Tirro;

namespace Audio.Tests;

public sealed class KnownChordsTests : StageTest
{
    [Fact]
    public void CachesADocumentOnlyOnceItWasReadSuccessfully()
    {
        var content = Deployment.Load().Content;
        var missing = content with
        {
            InstrumentDefinition = [content.InstrumentDefinition[0] with { StringDefinition = "music/none.xml" }],
        };
        // The failure comes first and for the same tuning, so a cached error would break the next
        // read.
        Assert.Throws<FileNotFoundException>(() => Host.Wait(missing.ReadChords(TuningType.Standard)));
        var chords = Host.Wait(content.ReadChords(TuningType.Standard));
        Assert.Contains("C", chords.Chords);
        Assert.Same(chords, Host.Wait(content.ReadChords(TuningType.Standard)));
    }
}
