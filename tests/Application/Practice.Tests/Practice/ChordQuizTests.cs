/*
 * Checks the quiz in which the learner finds a chord among three diagrams. A question is answered
 * by clicking a diagram and then Check, a wrong choice leaves it open, and a right one adds the
 * chord to Events and leads to the next question. The end screen depends on how many were right at
 * the first try. The tests also cover the choice of chords in a random quiz and the state of the
 * Check button after a mistake.
 */
using Support.Sounds;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Practice;
using Tirro.UI;
using static Tirro.Practice.ChordPracticeViewContent;

namespace Practice.Tests;

/// <summary>The chord quiz.</summary>
public sealed class ChordQuizTests : ChordPracticeTest
{
    /// <summary>
    /// The number is how many were found at the first try, and only a full score is praised.
    /// Repeated chords are named once: "F,F" with two found speaks of F alone.
    /// </summary>
    [Theory]
    [InlineData("F,Am,C", 3, true, "You found three chords by their diagrams")]
    [InlineData("F,Am,C", 1, false, "One of three at the first try.")]
    [InlineData("F,Am,C", 0, false, "You found them all in the end. Once more?")]
    [InlineData("F,F", 2, true, "You found F by its diagram")]
    public void TheEndScreenOfAQuizOnlyPraisesFirstTries(string chords, int found, bool isPraise, string expected)
    {
        var ending = ChordPracticeEnding.CreateEndScreen(ExerciseTypes.ChordQuiz, [chords.Split(',')], found, true);
        Assert.Equal((expected, isPraise), (ending.Description, ending.IsPraise));
    }

    [Fact]
    public void AQuizQuestionStaysUntilItIsAnsweredCorrectly()
    {
        OpenPage("practice/chordquiz/3-6?chords=F,Am,C");
        foreach (var chord in new[] { "F", "Am", "C" })
        {
            Assert.Equal(chord, Content.CurrentChord);
            // Answers are numbered from 1, and their places are searched by the chord of each
            // diagram, so the test doesn't rely on their order.
            var right = 1 + Enumerable.Range(0, 3).First(i =>
                Host.Find($"Answer {i + 1}").GetBelow<TirroFretboard>()!.Chord == chord);
            // Picks the answer after the right one, going round from 3 to 1: 1 gives 2, 2 gives 3
            // and 3 gives 1.
            Answer(right % 3 + 1);
            Assert.EndsWith("Try again!", Host.Find("Result").Find("Words")!.Get<TextLabel>()!.Text);
            Answer(right);
            // Once the question is solved, another choice and further presses of Check must
            // neither undo it nor count again.
            Answer(right % 3 + 1);
            Host.Click("Check");
            // Leaves time for the next question to appear, which the start of the loop expects.
            Host.Step(70);
        }

        // One entry for each question shows that wrong answers and late clicks raised no event.
        Assert.Equal(["F", "Am", "C"], Events);
        Host.StepUntil(() => IsOver);
        Host.Step(60);
        // Each question began with a wrong answer, so none counts as a first try.
        Assert.StartsWith(
            "You found them all in the end.", Host.Find("End of activity").Find("Text")!.Get<TextLabel>()!.Text);

        void Answer(int number)
        {
            Host.Click($"Answer {number}");
            Host.Step(2);
            Host.Click("Check");
            Host.Step(2);
        }
    }

    [Fact]
    public void ARandomQuizAsksForOtherChordsTheNextTime()
    {
        Open();
        // The collection names are read from the activity data, which has to be loaded first.
        Host.WaitUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        // Completes the first eight collections of the path before the quiz opens, so that there
        // are enough chords for two rounds without a common one.
        CoreModelLocator.CoreModel.ContentVisitDataCursor().Swap(static visits => visits with
        {
            CollectionsCompleted = ActivityDataManager.Instance!.GetCollectionNamesForLearningPath("standard").Take(8)
                .Aggregate(visits.CollectionsCompleted, static (all, module) =>
                    all.Assoc(module, CompletionState.Completed)),
        });
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(
            static data => data with { ChordQuizTutorialShown = true });
        Host.Step();
        // The page is opened only now, after the progress has been set, as the quiz draws on it.
        RouterSingleton.PushUrl("practice/chordquiz/x?randomized_quiz=true");
        Host.WaitFor("Answer 1");
        Host.WaitUntil(() => Content.Value.InstrumentDefinition is not null);
        Host.Step(60);
        var first = AnswerAll();
        Host.StepUntil(() => IsOver);
        Host.Step(60);
        Host.Click("Play it again");
        Host.Step(60);
        // The second call runs the repeated quiz and returns its chords, none of which may have
        // been in the first round.
        Assert.Empty(first.Intersect(AnswerAll()));

        string[] AnswerAll()
        {
            // Copies the chords before answering. Single also checks that a quiz consists of one
            // group.
            string[] chords = [.. Content.Value.ChordPractice.Chords.Single()];
            foreach (var chord in chords)
            {
                Assert.Equal(chord, Content.CurrentChord);
                Content.CompleteChord();
                Host.Step(70);
            }

            return chords;
        }
    }

    [Fact]
    public void TheCheckButtonResetsAfterAWrongAnswer()
    {
        OpenPage("practice/chordquiz/3-6?chords=F,Am,C");
        // Finds an answer that is wrong for the first question, which asks for F.
        var wrong = 1 + Enumerable.Range(0, 3).First(i =>
            Host.Find($"Answer {i + 1}").GetBelow<TirroFretboard>()!.Chord != "F");
        var check = Host.Find("Check").Rect;
        // The resting state, taken before an answer is chosen, is what the button has to return
        // to.
        var before = (check.Position, check.Scale);
        Host.Click($"Answer {wrong}");
        Host.Step(2);
        // Pressing and releasing separately holds the button for 12 steps, so the feedback for the
        // wrong answer meets a button that is still pressed.
        Host.Press(check.WorldMiddle);
        Host.Step(12);
        Host.Release(check.WorldMiddle);
        Host.Step(20);
        Assert.Equal(before.Scale, check.Scale);
        Host.Click($"Answer {wrong}");
        Host.Step(20);
        // After another choice the position has to match as well, not only the scale.
        Assert.Equal(before, (check.Position, check.Scale));
    }
}
