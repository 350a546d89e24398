/*
 * Checks when a learner whose ukulele is not in standard tuning is asked about it on opening a
 * learning page. The theory starts in D, answers the question and compares the stored tuning and
 * the current URL with its row. The fact starts in low G and expects no question.
 */
using Orvo.Music.Instrument;
using Tirro.Model;

namespace Learning.Tests;

public sealed class LessonTuningTests : ApplicationTest
{
    private const string Module = "learn/module_1_1.json?collection=module_1_1&day=1", Chords = "learn/chords.json";

    private static TuningType Tuning => CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning;

    private bool IsQuestionShown => Host.Stage.Scenes.Find("Stay in D") is not null;

    [Theory]
    [InlineData(Module, "Tune to G C E A", TuningType.Standard, "tune/?navigate_back=True")]
    [InlineData(Module, "Stay in D", TuningType.D, Module)]
    [InlineData(Chords, "Stay in D", TuningType.D, Chords)]
    public void AsksOncePerLearnerInDTuningWhetherToRetune(
        string page, string answer, TuningType tuning, string place)
    {
        Open(page, static learner => learner with { InstrumentDefinitionData = new(TuningType.D) });
        Host.WaitFor(answer);
        Host.Step(60);
        Host.Click(answer);
        Host.Step(60);
        Assert.Equal((tuning, place), (Tuning, RouterSingleton.CurrentUrl));
        // Leaves and opens a module again. After "Stay in D" the tuning is still D, so the
        // question can be absent only if the answer was remembered.
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        RouterSingleton.PushUrl(Module);
        Host.Step(60);
        Assert.False(IsQuestionShown);
    }

    [Fact]
    public void DoesNotAskInLowGTuning()
    {
        Open(Module, static learner => learner with { InstrumentDefinitionData = new(TuningType.LowG) });
        Host.Step(60);
        Assert.False(IsQuestionShown);
    }
}
