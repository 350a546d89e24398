/*
 * Covers the daily challenge: opening chests, the popups about them, the choice of tasks and the
 * shortcuts that lead to pages. Tests fill chests by writing progress to the model or through the
 * manager, and then read Today, which fetches the current state at each use. Tests of the choice
 * create many challenges, because a single one may not contain the type in question.
 */
using Tirro.Challenge;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

public sealed class ChallengeTests : ApplicationTest
{
    private static DailyChallengeData Today => CoreModelLocator.CoreModel.Value.DailyChallengeData;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void FullChestsOpenOneByOneOrAllAtOnce(bool closesEarly)
    {
        Open("challenge/");
        Assert.Null(Host.Stage.Scenes.Find("Open your chest"));
        foreach (var task in Today.Objectives.Take(2))
        {
            // Sets the progress to the target, so just the first two chests are full and the third
            // has to stay unclaimed.
            CoreModelLocator.CoreModel.DailyChallengeDataCursor()
                .Swap(today => today.WithObjectiveProgress(task.Id, task.TargetValue));
        }

        Host.Step(5);
        Host.Click("Open your chests");
        Host.Step(90);
        if (closesEarly)
        {
            // Leaving before the second chest has been shown must not lose it: both count as
            // claimed in either case.
            Host.PressKey(Key.Escape);
        }
        else
        {
            for (var chest = 0; chest < 2; chest++)
            {
                Host.Click("Continue");
                Host.Step(90);
            }
        }

        Host.Step(60);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
        Assert.Equal([true, true, false], Today.Objectives.Select(static task => task.IsClaimed));
        Assert.Null(Host.Stage.Scenes.Find("Open your chests"));
    }

    /// <summary>An objective without a page would lead to the path, which is only logged.</summary>
    [Fact]
    public void EachObjectiveLeadsToItsPage()
    {
        Open("challenge/");
        ChallengeTemplate[] templates =
        [
            .. DailyChallengeTemplateConfig.BronzeTemplates, .. DailyChallengeTemplateConfig.SilverTemplates,
            .. DailyChallengeTemplateConfig.GoldTemplates,
        ];
        foreach (var template in templates)
        {
            // Repeats one objective, since a page shows three shortcuts and tasks of the same type
            // must not make one of them disappear.
            var objectives = Enumerable.Repeat(template.ToObjective(ChallengeTier.Bronze), 3);
            Assert.Equal(3, ChallengeShortcuts.SetupShortcuts(objectives, new()).Count());
        }

        Assert.Empty(Host.Log.Where(static line => line.Level == LogLevel.Error).Select(static line => line.Text));
    }

    /// <summary>The chest can stay open for any time, so its animations have to end.</summary>
    [Fact]
    public void TheAnimationsOfAnOpenedChestEnd()
    {
        Open("challenge/");
        CoreModelLocator.CoreModel.DailyChallengeDataCursor()
            .Swap(static today => today.WithObjectiveProgress(today.Objectives[0].Id, 1000));
        // A full chest that waits to be opened moves at first, which proves that the check below
        // can fail. The same holds for the opened one.
        Assert.False(StaysAtRest());
        Host.Step(20 * 60);
        // Each try of the condition steps another 180 frames itself, so this waits in units of 3
        // s.
        Host.StepUntil(StaysAtRest);
        Host.Click("Open your chest");
        Host.Step(60);
        Assert.False(StaysAtRest());
        Host.Step(20 * 60);
        Host.StepUntil(StaysAtRest);

        // Animations that run now and then pause for less time. Content loaded by other threads moves only once.
        bool StaysAtRest()
        {
            var isAtRest = true;
            for (var frame = 0; frame < 180; frame++)
            {
                Host.Step();
                // Doesn't stop at the first movement, so each call takes the same time.
                isAtRest &= Host.IsAtRest;
            }

            return isAtRest;
        }
    }

    [Fact]
    public void NoPopupTellsOfChestsThatAreAlreadyOpened()
    {
        Open("challenge/");
        Fill(0);
        Assert.True(PopupManager.Instance!.IsPopupOpen);
        Host.PressKey(Key.Escape);
        Host.Step(60);
        // The page shows only one popup.
        Fill(1);
        // The second chest is full, too, but its popup is held back. Once both chests are opened,
        // it must not turn up on the home page either.
        Assert.False(PopupManager.Instance.IsPopupOpen);
        Host.Click("Open your chests");
        Host.Step(90);
        Host.PressKey(Key.Escape);
        Host.Step(60);
        Assert.Equal([true, true, false], Today.Objectives.Select(static task => task.IsClaimed));
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        Assert.False(PopupManager.Instance.IsPopupOpen);

        void Fill(int chest)
        {
            var task = Today.Objectives[chest];
            // Adds the whole target at once, which fills the chest whatever the type of its task.
            DailyChallengeManager.Instance!.ProgressChallenge(task.Type, task.TargetValue);
            Host.Step(60);
        }
    }

    [Theory]
    [InlineData(0, 2, 600)]
    [InlineData(18, 1, 0)]
    [InlineData(19, 0, 0)]
    public void ATaskAsksForNoMoreLessonsThanAreLeft(int modules, int expectedLessons, int expectedSeconds)
    {
        // Completes the first modules by their ids. The first number of an id is 1 for modules 1
        // to 3, 2 for 4 to 8, 3 for 9 to 13 and 4 from 14 on, so the last one is "module_4_19".
        Open("home/", model => model with
        {
            ContentVisits = Enumerable.Range(1, modules).Aggregate(
                model.ContentVisits, static (visits, number) => visits.WithCollectionCompleted(
                    $"module_{(number < 4 ? 1 : number < 9 ? 2 : number < 14 ? 3 : 4)}_{number}")),
        });
        // Completes three lessons of the module that is left, after which no task may ask for more
        // than one.
        if (modules == 18)
        {
            foreach (var lesson in new[] { 1, 2, 3 })
                Progression.Complete($"lesson/19-{lesson}?collection=module_4_19&lesson_number={lesson}");
        }

        Host.Step();
        List<DailyChallengeObjective> tasks = [];
        // The tasks vary, so the largest target of 60 challenges is taken. One alone might miss
        // the type or have a smaller target.
        for (var day = 0; day < 60; day++)
        {
            DailyChallengeManager.Instance!.ForceGenerateNewChallenge();
            Host.Step();
            tasks.AddRange(Today.Objectives);
        }

        Assert.Equal(
            (expectedLessons, expectedSeconds),
            (FindLargest(ChallengeType.CompleteNextLessons), FindLargest(ChallengeType.SpendTimeLearning)));

        // The added 0 is the result if no task has this type. Max would throw for an empty
        // sequence.
        int FindLargest(ChallengeType type) =>
            tasks.Where(task => task.Type == type).Select(static task => task.TargetValue).Append(0).Max();
    }

    /// <summary>Without a network, progress on both then counts for the same chests.</summary>
    [Fact]
    public void TwoComputersChooseTheSameChestsForADay()
    {
        Open("home/");
        Host.StepUntil(static () => Today.Objectives.Count == 3);
        // Both choices of a day use the same state of the learner, so that only the date can
        // change them.
        var learner = CoreModelLocator.CoreModel.Value;
        HashSet<string> choices = [];
        for (var day = 0; day < 10; day++)
        {
            Host.Time.Start = Host.Time.Start.AddDays(1);
            var choice = Choose();
            Assert.Equal(choice, Choose());
            choices.Add(choice);
        }

        // At least two different choices in ten days, as a generator that ignores the date would
        // pass the comparison above.
        Assert.InRange(choices.Count, 2, 10);

        string Choose() => string.Join(", ", DailyChallengeManager.Instance!.ChallengeGenerator
            .GenerateNewChallenge(learner).Objectives.Select(static task => task.Title));
    }

    [Fact]
    public void EveryShortcutOfATaskOpensAPage()
    {
        Open("challenge/");
        foreach (var type in Enum.GetValues<ChallengeType>())
        {
            var objectives = Enumerable.Repeat(new DailyChallengeObjective { Type = type }, 3);
            foreach (var shortcut in ChallengeShortcuts.SetupShortcuts(objectives, new()))
            {
                // Sets the address without opening its page, so a different one afterwards can
                // only come from the click. A shortcut without a button leaves it as it is and
                // fails.
                RouterSingleton.SetHistory(["challenge/"], route: false);
                Host.Stage.Scenes.Load("Way", new SceneObject("Way") { new Canvas(), shortcut });
                shortcut.Get<Button>()?.Clicked.Raise();
                Host.Step(2);
                Assert.NotEqual("challenge/", RouterSingleton.CurrentUrl);
                shortcut.Root.Destroy();
            }
        }
    }

    /// <summary>
    /// The list has six places, which the learned chords fill in turn: C alone six times, or C and
    /// Am three times each. After three modules it is Am, F and C7, without the C.
    /// </summary>
    [Theory]
    [InlineData(0, "C,C,C,C,C,C")]
    [InlineData(2, "C,Am,C,Am,C,Am")]
    [InlineData(3, "Am,F,C7,Am,F,C7")]
    public void ShortcutsOnlyContainLearnedChords(int modules, string chords)
    {
        Open("challenge/", model => model with
        {
            ContentVisits = Enumerable.Range(1, modules).Aggregate(
                model.ContentVisits, static (visits, module) => visits.WithCollectionCompleted($"module_1_{module}")),
        });
        // The shortcuts are created only after the activities have loaded.
        Host.StepUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        var shortcuts = ChallengeShortcuts.SetupShortcuts(
            Enumerable.Repeat(new DailyChallengeObjective { Type = ChallengeType.CompleteChordPractices }, 3), new());
        shortcuts.First().Get<Button>()?.Clicked.Raise();
        Assert.Equal([chords], Url.Parse(RouterSingleton.CurrentUrl).Query!["chords"]);
    }
}
