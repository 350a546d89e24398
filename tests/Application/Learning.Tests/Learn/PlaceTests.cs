using Orvo.Music.Instrument;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

/// <summary>Where a learner goes on who skips modules, goes back, and takes courses.</summary>
public sealed class PlaceTests : DailyTest
{
    /// <summary>Each step is a lesson opened from its module's page ("1-1"), all of a module ("1-*"), one to which the home
    /// page leads ("home-9-1") or the tuner's help ("help-1-2"), a skip to a module (">9"), a change to the courses or to
    /// another instrument, or the answer that one is advanced.</summary>
    /// <param name="steps">What the learner does.</param>
    /// <param name="current">The number of the module with which they continue, or 0 if they are asked for it.</param>
    /// <param name="known">The number of modules whose chords they know.</param>
    [Theory]
    [InlineData("1-*", 2, 1)]
    [InlineData("1-* course 9-1", 2, 1)]
    [InlineData("advanced help-1-2", 0, 0)]
    [InlineData("advanced course 9-1", 0, 0)]
    [InlineData("advanced 1-1", 1, 0)]
    [InlineData("advanced >9", 9, 8)]
    [InlineData(">9 9-1", 9, 0)]
    [InlineData(">9 9-1 9-2", 9, 8)]
    [InlineData(">9 9-*", 10, 9)]
    [InlineData(">9 course home-9-1 home-9-2", 9, 8)]
    [InlineData(">9 baritone standard", 9, 0)]
    [InlineData(">17 1-1", 1, 0)]
    [InlineData(">17 17-1 1-1", 1, 0)]
    [InlineData("advanced >17 2-1", 17, 16)]
    [InlineData(">9 9-1 9-2 9-3 2-1", 9, 8)]
    [InlineData(">9 9-1 9-2 9-3 2-1 2-2", 2, 8)]
    [InlineData(">9 9-1 9-2 9-3 2-1 2-2 9-4", 9, 8)]
    [InlineData("advanced >17 7-1 7-2", 7, 16)]
    [InlineData(">17 1-1 course 14-1", 1, 0)]
    [InlineData(">17 17-1 17-2 course 9-1 9-2", 17, 16)]
    [InlineData(">17 17-1 17-2 help-1-2 help-1-1", 17, 16)]
    [InlineData(">5 5-1 5-2 >12", 12, 4)]
    [InlineData(">5 5-1 5-2 >12 12-1 12-2", 12, 11)]
    public void ThePathFollowsTheLearner(string steps, int current, int known)
    {
        OpenHome();
        foreach (var step in steps.Split(' '))
            Do(step);
        Host.Step(5);
        var path = ActivityDataManager.Instance!;
        Assert.Equal(current == 0, Progression.IsPlaceUnknown());
        Assert.EndsWith($"_{Math.Max(1, current)}", Progression.GetCurrentLearningPathCollection());
        Assert.Equal(Enumerable.Range(1, known), path.LearnedModules.Order());
        Assert.Equal(known < 3, Practice.Locked);
    }

    private void Do(string step)
    {
        var model = CoreModelLocator.CoreModel;
        var instrument = model.CursorInstrumentDefinitionData();
        if (step == "advanced")
            UserProps.SetUserProperty("user_skill_level", "I'm an advanced player");
        else if (step == "course")
            instrument.Swap(static current => current with { LearnPageState = LearnPageState.Courses });
        else if (step is "standard" or "baritone")
            instrument.Swap(_ => new(step == "baritone" ? TuningType.Baritone : TuningType.Standard));
        else if (step.StartsWith('>'))
            model.CursorContentVisits().Swap(all => all.WithSkip("standard", int.Parse(step[1..])));
        else if (step.StartsWith("help-"))
            CompleteLessons(step[5..], "tune/");
        else if (step.StartsWith("home-"))
            CompleteLessons(step[5..], "learn/{0}.json?referral=home_page");
        else
            CompleteLessons(step);
        Host.Step();
    }

    /// <param name="name">The name of the lesson, or of the module with an asterisk.</param>
    /// <param name="page">The page from which it is opened, with the name of its module as {0}.</param>
    private void CompleteLessons(string name, string page = "learn/{0}.json")
    {
        foreach (var (url, lesson) in ActivityDataManager.Instance!.ActivityNodes!.Members)
        {
            if (url == "lesson/" + name || (name.EndsWith('*') && url.StartsWith("lesson/" + name[..^1])))
            {
                var module = lesson["collection"].AsText;
                RouterSingleton.SetHistory(
                    [
                        $"{url}?collection={module}&lesson_number={lesson["lesson_number"].AsInt}"
                            + $"&module_number={lesson["module_number"].AsInt}",
                        string.Format(page, module),
                    ],
                    route: false);
                Complete(RouterSingleton.CurrentUrl);
            }
        }
    }
}
