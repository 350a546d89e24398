/*
 * Chooses tunings on the settings page and checks the card, the message and the stored instrument.
 * The test first stores a tuning that doesn't exist, and the page has to replace it by the
 * standard one.
 */
using Orvo.Music.Instrument;
using Tirro.Model;
using Tirro.Tuner;

namespace Audio.Tests;

public sealed class TuningSettingsTests : ApplicationTest
{
    [Fact]
    public void ChoosingATuningChangesItForTheWholeApplication()
    {
        Open();
        var instrument = CoreModelLocator.CoreModel.CursorInstrumentDefinitionData();
        instrument.Swap(static _ => new((TuningType)9) { LearnPageState = (LearnPageState)1 });
        RouterSingleton.PushUrl("settings/");
        RouterSingleton.PushUrl(TuningSettingsPage.PageUrl);
        Host.Step(60);
        // The stored tuning is no longer offered.
        Assert.Equal((TuningType.Standard, "Standard"), (instrument.Value.UkuleleTuning, SelectedTuning()));

        List<string> messages = [];
        var page = Host.Stage.Scenes.Find<UkuleleSettingsViewContent>()!;
        page.OnUserSelectedTuning.AddListener(messages.Add);
        // The D tuning is chosen twice, since choosing the current one again must keep it and
        // still send its message.
        foreach (var name in new[] { "Low G", "D tuning", "D tuning", "Baritone" })
        {
            Host.Click(name);
            Host.Step(2);
            Assert.Equal(name, SelectedTuning());
        }

        Assert.Equal(
            ["Low G Tuning mode set!", "D Tuning mode set!", "D Tuning mode set!", "Baritone Mode set!"], messages);
        // Compares the whole value, so LearnPageState has to be that of a new instrument, too.
        Assert.Equal(new InstrumentDefinitionData(TuningType.Baritone), instrument.Value);
        Host.Click("back");
        Host.Step(60);
        Assert.Equal("settings/", RouterSingleton.CurrentUrl);
    }

    /// <summary>
    /// Single throws unless just one card has a full check mark.
    /// </summary>
    private string SelectedTuning() =>
        Host.Stage.Scenes.FindAll<TuningCard>().Single(static card => card.CheckMark.Alpha == 1).Title.Text;
}
