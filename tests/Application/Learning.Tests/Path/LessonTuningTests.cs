/*
 * Checks when a lesson asks learners to change their tuning. Each test opens a lesson with a
 * stored tuning, and reads the answer's effect from the model and the current URL.
 */
using Modules.Audio.Tuner;
using Tirro.Model;

namespace Learning.Tests;

public sealed class LessonTuningTests : ApplicationTest
{
    private const string Module = "learn/module_1_1.json?collection=module_1_1&day=1";

    private static TuningType Tuning => CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning;

    private bool IsAsked => Host.Stage.Scenes.Find("Stay in D") is not null;

    [Theory]
    [InlineData("Tune to G C E A", TuningType.Standard, "tune/?navigate_back=True")]
    [InlineData("Stay in D", TuningType.D, Module)]
    public void WhoeverHasTunedToDHearsOnceThatTheLessonsHaveNot(
        string answer, TuningType tuning, string place)
    {
        Open(Module, static learner => learner with { InstrumentDefinitionData = new(TuningType.D) });
        Host.WaitFor(answer);
        Host.Step(60);
        Host.Click(answer);
        Host.Step(60);
        Assert.Equal((tuning, place), (Tuning, RouterSingleton.CurrentUrl));
        // Leaving the lesson and returning must not ask again, whichever answer was given.
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        RouterSingleton.PushUrl(Module);
        Host.Step(60);
        Assert.False(IsAsked);
    }

    [Fact]
    public void LowGHasTheShapesOfTheFilms()
    {
        // Low G changes the octave of a string but not its note name, so chord shapes stay the
        // same and there is nothing to ask.
        Open(Module, static learner => learner with { InstrumentDefinitionData = new(TuningType.LowG) });
        Host.Step(60);
        Assert.False(IsAsked);
    }
}
