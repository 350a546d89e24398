/*
 * Builds the profiles that arise when two devices have worked separately, and checks how they are
 * repaired. Most tests write such a state into the core model or the practice session, raise
 * ProfileLoaded to start the repair, and step the program before reading the result. One test
 * calls ProfileRepair directly, without a running program. Some raise the signal twice, because a
 * second repair must neither pay a reward again nor change the result.
 */
using Tirro.Challenge;
using Tirro.DailyPractice;
using Tirro.Learn;
using Tirro.Levels;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

public sealed class JoinedProgressTests : ApplicationTest
{
    [Fact]
    public void ProgressOfTwoDevicesIsCombined()
    {
        Open();
        Host.StepUntil(static () => ProgressionManager.Instance?.ProgressionMetaData is not null
            && ActivityDataManager.Instance?.ActivityNodes is not null
            && CoreModelLocator.CoreModel.Value.ProfileLoaded);
        var before = CoreModelLocator.CoreModel.Value;
        Progression.Complete("lesson/1-2?collection=module_1_1&lesson_number=2&module_number=1");
        Progression.Complete("karaoke/101/player/");
        Host.Step(5);
        var after = CoreModelLocator.CoreModel.Value;
        // Makes sure that the activities changed the levels at all. Otherwise the comparison after
        // the repair would succeed without any repair.
        Assert.NotEqual(before.ProgressionData.CategoryLevelData, after.ProgressionData.CategoryLevelData);

        // The cloud contains the other device's progress and chests. What is rewarded once was rewarded there, too.
        var rewards = after.ProgressionData.ProgressionEvents.Values.Where(static done =>
            done.progressionSubtype is not (ProgressionSubtype.Lesson or ProgressionSubtype.SongPlay));
        // The merged profile keeps the events, but has the visits and levels from before them. The
        // rewards are added a second time under their subtype as key, so they are now there twice,
        // and the challenge is marked as completed although its objectives are not.
        CoreModelLocator.CoreModel.Swap(model => model with
        {
            ContentVisits = before.ContentVisits,
            DailyChallengeData = before.DailyChallengeData with { IsCompleted = true },
            ProgressionData = model.ProgressionData with
            {
                ProgressionEvents = rewards.Aggregate(
                    model.ProgressionData.ProgressionEvents,
                    static (all, done) => all.Assoc($"{done.progressionSubtype}", done)),
                CategoryLevelData = before.ProgressionData.CategoryLevelData,
            },
        });
        TirroLogic.Instance!.ProfileLoaded.Raise();
        Host.Step(5);
        // The levels are worked out again from the events. Equal values show that nothing was lost
        // and that the doubled rewards were counted once.
        Assert.Equal(
            after.ProgressionData.CategoryLevelData,
            CoreModelLocator.CoreModel.Value.ProgressionData.CategoryLevelData);
        // The lesson's visit was taken away above, so it can only come back from its event.
        Assert.True(CoreModelLocator.CoreModel.Value.ContentVisits.HasLessonCompleted("module_1_1", 2));
        Assert.False(CoreModelLocator.CoreModel.Value.DailyChallengeData.IsCompleted);
    }

    /// <summary>The repair would otherwise fail each time the profile is loaded.</summary>
    [Fact]
    public void AnEventWithoutATimeIsCounted()
    {
        // Timestamp is left unset on purpose, as the repair has to cope with such an event.
        ProgressionEvent streak = new() { id = "home/", progressionSubtype = ProgressionSubtype.ActivateStreak };
        TirroModel model = new();
        var repaired = ProfileRepair.Repair(
            model with
            {
                ProgressionData = model.ProgressionData with
                {
                    ProgressionEvents = model.ProgressionData.ProgressionEvents.Assoc("1", streak),
                },
            },
            new()
            {
                UkuleleLevelScaling = new(ProgressionCategory.UkuleleLevel, 1, 1, 1, 1),
                Nodes = [new(ProgressionCategory.Routine, ProgressionSubtype.ActivateStreak, 10)],
            });
        // One ActivateStreak event at 10 points for its node gives 10, starting from an empty
        // model.
        Assert.Equal(10, repaired.ProgressionData.CategoryLevelData.RoutineXp);
    }

    /// <summary>Yesterday, a device without a network has left a full chest.</summary>
    [Fact]
    public void YesterdaysFullChestIsPaidOutAndTodaysStays()
    {
        Open();
        // Today's objectives must have been generated, because they are copied now and compared
        // after the repair.
        Host.StepUntil(static () => ProgressionManager.Instance?.ProgressionMetaData is not null
            && DailyChallengeManager.Instance?.GetChallengeObservable() is { Value.ShouldGenerateNew: false });
        var today = CoreModelLocator.CoreModel.Value.DailyChallengeData.Objectives;
        // Derived from today's first objective, so it competes with that one for the same tier.
        // The fixed category determines which completion event to expect.
        var full = today[0] with
        {
            Id = "yesterday",
            PrimaryCategory = ChallengeCategory.Chords,
            Day = today[0].Day.AddDays(-1),
            CurrentProgress = today[0].TargetValue,
            IsCompleted = true,
        };
        // The other device may load the profile before it has heard that the chest was paid out.
        for (var i = 0; i < 2; i++)
        {
            CoreModelLocator.CoreModel.DailyChallengeDataCursor().Swap(
                merged => merged.WithObjectives([full, .. today]).WithOneObjectivePerTier());
            Host.Step();
            TirroLogic.Instance!.ProfileLoaded.Raise();
            Host.Step(5);
            // Yesterday's chest has made way for today's objective, and its reward exists once
            // even after the second round brought the same chest back.
            Assert.Equal(today, CoreModelLocator.CoreModel.Value.DailyChallengeData.Objectives);
            Assert.Single(
                CoreModelLocator.CoreModel.Value.ProgressionData.ProgressionEvents.Values,
                static done => done.progressionSubtype == ProgressionSubtype.BronzeCompletionChords);
        }
    }

    /// <summary>One device had no network. The profile then has the events of both, but the tasks of only
    /// one.</summary>
    /// <param name="here">The number of tasks that were done on this device.</param>
    /// <param name="elsewhere">The number of tasks that were done on the other device.</param>
    [Theory]
    [InlineData(1, 4, 4)]
    [InlineData(1, 1, 2)]
    [InlineData(2, 2, 4)]
    public void TodaysPracticeOfTwoDevicesIsCombined(int here, int elsewhere, int total)
    {
        Open();
        var manager = PracticeSessionsManager.Instance!;
        Host.StepUntil(() => manager.PracticeSessionTasks is not null && manager.CurrentPracticeSession.Value.Locked);
        // With these three collections completed, the locked session is replaced by one with four
        // tasks.
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(static visits =>
            visits.WithCollectionCompleted("module_1_1").WithCollectionCompleted("module_1_2")
                .WithCollectionCompleted("module_1_3"));
        Host.StepUntil(() => manager.CurrentPracticeSession.Value.Tasks is { Count: 4 });
        // The other device's work is done first. Its events stay in the model, while the session
        // is then replaced by open tasks with different links: "a?b" becomes "a/other?b". The
        // repair therefore cannot find the earlier work by its links.
        Practise(elsewhere);
        // The other device has chosen other tasks.
        manager.CurrentPracticeSession.Swap(static session => session with
        {
            Completed = false,
            Tasks = session.Tasks!.ConvertAll(
                static task => task with { link = task.link.Replace("?", "/other?"), Completed = false }),
        });
        Host.Step();
        Practise(here);
        // The second round must give the same total, so tasks that were already credited may not
        // be credited again.
        for (var i = 0; i < 2; i++)
        {
            TirroLogic.Instance!.ProfileLoaded.Raise();
            Host.Step(5);
            var session = manager.CurrentPracticeSession.Value;
            Assert.Equal(total, session.Tasks!.Count(static task => task.Completed));
            Assert.Equal(total == 4, session.Completed);
        }

        // With 1 and 4 tasks the other device has already recorded the finished practice, so the
        // repair must not add a second event. With 2 and 2 neither device finished alone, and the
        // event comes from combining them.
        Assert.Equal(total == 4 ? 1 : 0, CoreModelLocator.CoreModel.Value.ProgressionData.ProgressionEvents.Values.Count(
            static done => done.progressionSubtype == ProgressionSubtype.DailyPractice));

        // Asks for the next link before each task, because completing one changes which task is
        // open. The steps let the session take note of it first.
        void Practise(int tasks)
        {
            for (var i = 0; i < tasks; i++)
            {
                Progression.Complete(PracticeTaskCards.FindNextLink(manager.CurrentPracticeSession.Value));
                Host.Step(5);
            }
        }
    }

    /// <summary>The profile has the session of the other device, on which nothing was done.</summary>
    [Fact]
    public void ATaskThatWasDoneOnAnotherPageStaysCompleted()
    {
        Open();
        var manager = PracticeSessionsManager.Instance!;
        Host.StepUntil(() => manager.PracticeSessionTasks is not null && manager.CurrentPracticeSession.Value.Locked);
        // Completed before the session below is created with the current time, so this song must
        // not count for it, and the third task stays open.
        Progression.Complete("karaoke/102/player/");
        Host.Step(60);
        PracticeSession session = new(
            Host.Stage.Clock.LocalNow.DateTime,
            [
                new() { link = "karaoke/101/player/" }, new() { link = "practice/chordquiz/3-6?chords=F,Am,C" },
                new() { link = "karaoke/102/player/" },
            ],
            default, Locked: false, Animate: false);
        manager.CurrentPracticeSession.Reset(session);
        Host.Step();
        // Neither address equals its task's link. The song has an additional query, and the lesson
        // stands for the chord quiz 3-6, yet both tasks must count as done.
        Progression.Complete("karaoke/101/player/?playlist=mine&index=2");
        Progression.Complete("lesson/3-6?collection=module_1_3&lesson_number=6&module_number=3");
        Host.Step(5);
        // The record still holds the tasks as they were created, so this brings back a session
        // without any completed task. The repair has to mark them again from the events.
        manager.CurrentPracticeSession.Reset(session);
        Host.Step();
        TirroLogic.Instance!.ProfileLoaded.Raise();
        Host.Step(5);
        Assert.Equal([true, true, false], manager.CurrentPracticeSession.Value.Tasks!.Select(static t => t.Completed));
    }
}
