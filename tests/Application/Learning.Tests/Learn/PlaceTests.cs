using Orvo.Music.Instrument;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

/// <summary>Where a learner goes on who skips modules, goes back, and takes courses.</summary>
public sealed class PlaceTests : DailyTest
{
    /// <summary>Each step is a lesson, all lessons of a module ("1-*"), a skip to a module (">9"), the beginning of a
    /// course, another instrument, or the answer that one is advanced.</summary>
    /// <param name="steps">What the learner does.</param>
    /// <param name="current">The number of the module with which they continue.</param>
    /// <param name="known">The number of modules whose chords they know.</param>
    [Theory]
    [InlineData("1-*", 2, 1)]
    [InlineData("1-* 9-1", 2, 1)]
    [InlineData("1-* course 9-1", 2, 1)]
    [InlineData(">9", 9, 8)]
    [InlineData(">9 9-*", 10, 9)]
    [InlineData(">5 5-1 >12", 12, 11)]
    [InlineData(">17 1-1", 1, 0)]
    [InlineData(">17 17-1 1-1", 17, 16)]
    [InlineData(">17 17-1 1-1 1-2", 1, 0)]
    [InlineData(">17 1-1 17-1", 17, 16)]
    [InlineData(">9 9-1 9-2 9-3 2-1 2-2", 9, 8)]
    [InlineData(">17 17-1 17-2 17-3 10-1 10-2", 17, 16)]
    [InlineData(">17 1-1 course 14-1", 1, 0)]
    [InlineData(">17 course 9-1", 17, 16)]
    [InlineData(">17 17-1 17-2 course 9-1 9-2", 17, 16)]
    [InlineData(">9 baritone standard", 9, 8)]
    [InlineData("advanced 5-1", 5, 4)]
    [InlineData("advanced 1-1 5-1", 1, 0)]
    [InlineData("advanced course 9-1", 1, 0)]
    public void ThePathFollowsTheLearner(string steps, int current, int known)
    {
        OpenHome();
        foreach (var step in steps.Split(' '))
            Do(step);
        Host.Step(5);
        var path = ActivityDataManager.Instance!;
        Assert.EndsWith($"_{current}", Progression.GetCurrentLearningPathCollection());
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
            model.CursorContentVisits().Swap(all => all.WithPlace("standard", int.Parse(step[1..])));
        else
            CompleteLessons(step);
        Host.Step();
    }

    private void CompleteLessons(string name)
    {
        foreach (var (url, lesson) in ActivityDataManager.Instance!.ActivityNodes!.Members)
        {
            if (url == "lesson/" + name || (name.EndsWith('*') && url.StartsWith("lesson/" + name[..^1])))
            {
                Complete($"{url}?collection={lesson["collection"].AsText}&lesson_number={lesson["lesson_number"].AsInt}"
                    + $"&module_number={lesson["module_number"].AsInt}");
            }
        }
    }
}
