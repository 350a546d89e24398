/*
 * Checks that the practice page follows the learner's progress, both in the lessons it lists and
 * in whether it offers quizzes. The tests open the page at an address, set the completed modules
 * in the shared CoreModelLocator.CoreModel, and step frames before they look at the result.
 */
using Tirro.Challenge;
using Tirro.Learn;
using Tirro.Model;

namespace Practice.Tests;

public sealed class PracticePageTests : ApplicationTest
{
    [Fact]
    public void ListsCompletedLessonsBySection()
    {
        Open("practicepage/");
        Host.WaitFor("Locked quiz");
        Assert.Null(Host.Stage.Scenes.Find("Lesson again"));
        // The model changes while the page is open, so the lessons have to appear without opening
        // it again. Six lessons are marked in each of the four modules.
        CoreModelLocator.CoreModel.Swap(static model => model with
        {
            ContentVisits = new[] { "1_1", "1_2", "1_3", "2_4" }.Aggregate(
                model.ContentVisits, static (visits, module) => Enumerable.Range(1, 6).Aggregate(
                    visits.WithCollectionCompleted("module_" + module),
                    (done, lesson) => done.WithCollectionLessonCompleted("module_" + module, lesson))),
        });
        Host.Step(60);
        var first = Host.Find("Lesson again").Rect.WorldPosition.X;
        Host.Click("Strumming");
        Host.Step(60);
        Assert.True(Host.Stage.Scenes.Find("Down, down-up") is not null);
        Assert.NotEqual(first, Host.Find("Lesson again").Rect.WorldPosition.X);
        Host.TurnWheel(new(200, 400), -20);
        Host.Step(60);
        Host.Click("Open quiz");
        Host.Step(60);
        Assert.Contains("randomized_quiz", RouterSingleton.CurrentUrl);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void OffersQuizzesOnceThreeChordsAreKnown(int modules)
    {
        // For 0 modules the range is empty and the visits stay as they were; 3 marks module_1_1 to
        // module_1_3.
        Open("practicepage/", model => model with
        {
            ContentVisits = Enumerable.Range(1, modules).Aggregate(
                model.ContentVisits, static (visits, module) => visits.WithCollectionCompleted($"module_1_{module}")),
        });
        Host.StepUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        // Sixty challenges are generated since a single one needn't contain a quiz. With modules
        // one hit is enough, without them no objective may be a quiz.
        var days = Enumerable.Range(0, 60).Select(static _ =>
            DailyChallengeManager.Instance!.ChallengeGenerator.GenerateNewChallenge(CoreModelLocator.CoreModel.Value));
        Assert.Equal(modules > 0, days.SelectMany(static day => day.Objectives).Any(
            static objective => objective.Type == ChallengeType.CompleteQuizzes));
        Host.WaitFor(modules > 0 ? "Open quiz" : "Locked quiz");
    }
}
