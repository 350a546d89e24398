/*
 * Drives the ear training page through a simulated host. A test opens an address, clicks or
 * presses keys, lets frames pass, and then compares label texts, the session model and the stored
 * progress. Session, Question and Learner look up the current state on each read, so they follow
 * the page as it moves on. OpenEarTraining returns only once a session model exists, so tests that
 * hold back or fail a download call Open instead. Input takes effect over the following frames,
 * which is why Click steps the host after each click.
 */
using System.Net;
using Tirro.EarTraining;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

public sealed class EarTrainingTests : ApplicationTest
{
    /// <summary>
    /// The object name of one button with several roles: it turns the pages of the welcome and the
    /// explanations, confirms a sequence and leaves a judged question. Its label can differ, such
    /// as "Confirm".
    /// </summary>
    private const string Next = "Next exercise";

    /// <summary>
    /// Inactive objects are included, so the view is also found while the overview covers it.
    /// </summary>
    private EarTrainingExercisePageView Session =>
        Host.Find("Ear training").GetBelow<EarTrainingExercisePageView>(withInactive: true)!;

    /// <summary>
    /// Throws if no question is open. After the last step of a question it already refers to the
    /// next one, so a test that needs the old answer has to keep it in a variable.
    /// </summary>
    private EarTrainingChallenge Question => Session.Value!.CurrentFlashcard!.Challenge;

    /// <summary>
    /// The model is replaced and not changed in place, so this has to be read again after each
    /// action.
    /// </summary>
    private static EarTrainingProgress Learner => CoreModelLocator.CoreModel.Value.EarTrainingProgress;

    [Fact]
    public void OneSessionTakesABeginnerToTheSecondLevel()
    {
        OpenEarTraining("eartraining/");
        Assert.True(IsShown("Your ear knows more than you think"));
        foreach (var button in new[] { Next, Next, Next, Next })
            Click(button);

        for (var question = 0; question < 9; question++)
        {
            // The index is checked after this click, so Next must not move past a question that
            // has no answer yet.
            Click(Next);
            Assert.Equal(question, Session.Value!.CurrentChallengeIndex);
            Assert.True(IsShown("Ear Training #1"));
            var right = Question.CorrectAnswer[0];
            Assert.NotNull(Host.Stage.Scenes.Find("help"));
            // The fifth question is answered wrongly on purpose. That leaves 8 of 9 right, which
            // is 88.9% and is shown as 89%.
            Click(question == 4 ? Question.Options.First(option => option != right) : right);
            // Help would lead back to the open question.
            Assert.Null(Host.Stage.Scenes.Find("help"));
            Assert.Equal(question != 4, IsShown("That's it. You heard it."));
            Click(Next);
        }

        Assert.True(IsShown("89%"));
        Click("Try again");
        Assert.True(IsShown("Restart session"));
        Assert.Null(Host.Stage.Scenes.Find("replay"));
        Click("Try again");
        // Reaching the results is not enough: the session is counted when it is ended.
        Assert.Equal(0, Learner.SessionCount);
        // Both presses happen without a frame in between, so the second reaches a session that is
        // already ending. It must still be counted once.
        foreach (var _ in new int[2])
            Host.Find("End Session").GetOrAdd<Button>().Press();
        Host.Step(10);
        Assert.Equal((1, 2f, true), (Learner.SessionCount, Learner.Level, Learner.OnboardingCompleted));
        // The wrong answer is stored as well, so there is one entry for each of the nine
        // questions.
        Assert.Equal(9, Learner.Flashcards.Count);
        // The first topic stays passed, even if its questions are answered wrongly later.
        Assert.Single(Learner.Progress);
        Assert.True(IsShown("Start Session 2"));
    }

    /// <summary>Nothing else collects them while the learner reads. The next visit decodes them again before a question
    /// needs them.</summary>
    [Fact]
    public void TheInstrumentsAreFreedOnceThePageWasLeft()
    {
        // 50 << 20 is 52,428,800 bytes. The managed heap is expected above this with the
        // instruments decoded and below it without them.
        const long instruments = 50 << 20;
        var collections = GC.CollectionCount(GC.MaxGeneration);
        OpenEarTraining("eartraining/");
        Host.Stage.Scenes.Find<IdlePreloader>()!.Enabled = true;
        // The second round shows that the instruments are decoded again after they were freed, and
        // freed again after that.
        for (var visit = 0; visit < 2; visit++)
        {
            // After other tests, the runtime may collect them as soon as they are decoded.
            Host.WaitUntil(() => GC.GetTotalMemory(false) > instruments
                || GC.CollectionCount(GC.MaxGeneration) > collections);
            RouterSingleton.PushUrl("home/");
            // The argument false keeps the measurement from forcing a collection itself, so the
            // heap shrinks here only if something else collects it.
            Host.StepUntil(static () => GC.GetTotalMemory(false) < instruments);
            // Counted anew, or the collection that has just happened would end the wait of the
            // next visit at once.
            collections = GC.CollectionCount(GC.MaxGeneration);
            RouterSingleton.PushUrl("eartraining/");
        }
    }

    [Fact]
    public void ASessionCanBeDoneWithTheKeyboardAlone()
    {
        OpenEarTraining("eartraining/");
        TabTo(Next);
        for (var page = 0; page < 3; page++)
            Enter();
        TabTo(Next);
        // The number of slides depends on the topics in the session, so the loop follows the flag
        // and not a count.
        while (Session.Value!.IsExplaining)
            Enter();
        for (var question = 0; question < 9; question++)
        {
            // A new question must put the focus on its first option by itself, without a Tab.
            Assert.Equal(Question.Options[0], FocusedName);
            TabTo(Question.CorrectAnswer[0]);
            // The first Enter chooses the focused option, and the second continues without moving
            // the focus by hand.
            Enter();
            Enter();
        }

        Assert.True(IsShown("100%"));

        void Enter()
        {
            Host.PressKey(Key.Enter);
            // A second quick press must not skip the praise.
            Host.Step(30);
        }
    }

    /// <summary>There is no way back to a skipped page of the welcome.</summary>
    [Fact]
    public void ADoubleClickSkipsNoPageOfTheWelcome()
    {
        OpenEarTraining("eartraining/");
        Click(Next);
        var second = FindTitle();
        // Posts only the press, marked as a repeated one, as in the second half of a double click.
        // The release follows a frame later.
        Host.Stage.Pointers.Post(new(PointerPhase.Pressed, Host.FindMiddle(Next)) { IsRepeated = true });
        Host.Step();
        Host.Release(Host.FindMiddle(Next));
        Host.Step(10);
        Assert.Equal(second, FindTitle());
        // A normal click still turns the page, so the button ignored the repeated press only and
        // was not blocked.
        Click(Next);
        Assert.NotEqual(second, FindTitle());

        string FindTitle() => Host.Find("Welcome").GetAllBelow<TextLabel>()[0].Text;
    }

    [Fact]
    public void EnterContinuesAfterAClick()
    {
        // An address with a question's id opens a session of just that question, so one right
        // answer gives 100% and a wrong one 0%.
        OpenEarTraining("eartraining/higher_or_lower:10");
        // Enter without an answer must not end the session.
        Host.PressKey(Key.Enter);
        Host.Step(10);
        Assert.False(Session.Value!.IsOver);
        Click(Question.CorrectAnswer[0]);
        // Extra presses must not skip the summary.
        Host.PressKey(Key.Enter);
        Host.PressKey(Key.Enter);
        Host.Step(30);
        Assert.True(IsShown("100%"));
        Host.PressKey(Key.Enter);
        Host.Step(10);
        Assert.True(IsShown("Start Session 2"));
    }

    /// <summary>An answer is stored once it is judged, and a session counts once all questions are answered.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ASessionThatIsClosedAtItsEndCounts(bool showsResults)
    {
        // Starts at level 8, so the check at the end also shows that a wrong answer doesn't lower
        // the level.
        Open("eartraining/higher_or_lower:10", static model => model with
        {
            EarTrainingProgress = new() { OnboardingCompleted = true, Level = 8 },
        });
        Host.WaitUntil(() => Session.HasModel && Session.Value is not null);
        Host.Step(10);
        Click(Question.Options.First(option => option != Question.CorrectAnswer[0]));
        // With true the session is closed from its results, with false while the solution of the
        // last question is still shown. Both must count the same.
        if (showsResults)
            Click(Next);
        Host.PressKey(Key.Escape);
        Host.Step(10);
        // The button shows the number of the next session, so 2 means that this one was counted.
        Assert.True(IsShown("Start Session 2"));
        Assert.Equal((1, 8), (Learner.Flashcards["higher_or_lower:10"].Views, Learner.Level));
        Assert.Equal(1, Progression.GetProgressionEventsForToday(
            CoreModelLocator.CoreModel.Value.ProgressionData.ProgressionEvents));
    }

    /// <summary>Otherwise the learner could see the right answer and then choose it.</summary>
    [Fact]
    public void AnAnswerCannotBeChangedOnceTheSolutionIsShown()
    {
        OpenEarTraining("eartraining/higher_or_lower:10");
        Click(Question.Options.First(option => option != Question.CorrectAnswer[0]));
        // A judged answer can't be taken back either, so there is nothing to clear.
        Assert.Null(Host.Stage.Scenes.Find("Clear"));
        // This click must have no effect. If it were judged, the result would be 100% and not 0%.
        Click(Question.CorrectAnswer[0]);
        Click(Next);
        Assert.True(IsShown("0%"));
    }

    [Fact]
    public void AQuestionWaitsForASoundOutput()
    {
        const string message = "No loudspeaker found. Plug in headphones.";
        Host.HasSoundOutput = false;
        OpenEarTraining("eartraining/higher_or_lower:10");
        Assert.True(IsShown(message));
        // Without an output the question can't be heard, so neither this click nor Next may bring
        // it further.
        Click(Question.Options[0]);
        Click(Next);
        Assert.Equal(0, Session.Value!.CurrentChallengeIndex);
        Host.HasSoundOutput = true;
        // Starts an empty recording, so that only sound from after the change of the output is
        // found below.
        Host.PlayedSamples = [];
        Host.ChangeOutput("Headphones");
        Host.StepUntil(() => Host.PlayedSamples.Exists(static sample => Math.Abs(sample) > 0.01f));
        Assert.False(IsShown(message));
        // If the early click had been judged with a wrong option, this one would come too late and
        // the result would be 0%.
        Click(Question.CorrectAnswer[0]);
        Click(Next);
        Assert.True(IsShown("100%"));
    }

    [Fact]
    public void ASequenceCountsOnlyAfterItIsConfirmed()
    {
        OpenEarTraining("eartraining/chord_by_chord:116");
        // Kept in a variable because the loop and the clicks need the same answer throughout.
        var answer = Question.CorrectAnswer;
        // A first choice that is cleared must leave no trace, or the full sequence after it would
        // have one chord too many.
        Click(answer[0]);
        Click("Clear");
        foreach (var chord in answer)
            Click(chord);
        Assert.True(IsShown("Confirm"));
        // The sequence is complete but not judged, so nothing may be stored yet.
        Assert.Empty(Learner.Flashcards);
        Click(Next);
        Assert.True(IsShown("That's it. You heard it."));
        Assert.Null(Host.Stage.Scenes.Find("Clear"));
        Click(Next);
        Assert.True(IsShown("100%"));
        Assert.Equal((1, true), (
            Learner.Flashcards["chord_by_chord:116"].Views, Learner.Flashcards["chord_by_chord:116"].Completed));
    }

    /// <summary>In a low window the options are beside the question, in a high one below it.</summary>
    [Fact]
    public void AllOptionsCanBeClickedInBothOrientations()
    {
        OpenEarTraining("eartraining/chord_by_chord:116");
        var last = Question.Options[^1];
        foreach (var (width, height) in new[] { (892, 412), (412, 892) })
        {
            Host.Resize(width, height);
            Host.Step(10);
            var position = Host.Find(last).Rect.WorldMiddle;
            // Clamping leaves a point unchanged only if it is inside the surface, so this fails if
            // the last option is beyond an edge.
            Assert.Equal(position, Vector2.Clamp(position, Vector2.Zero, Host.Stage.Surface.Size));
            // At 892 x 412 the option has to be right of 446 + 50 = 496. At 412 x 892 it must not
            // be right of 206 + 50 = 256.
            Assert.Equal(width > height, position.X > width / 2 + 50);
            Click(last);
            Assert.True(Host.Find("Clear").ActiveInTree);
            // Leaves the sequence empty for the next window size.
            Click("Clear");
        }
    }

    [Fact]
    public void StartingOverResetsTheProgress()
    {
        OpenEarTraining("eartraining/higher_or_lower:10");
        Click(Question.CorrectAnswer[0]);
        Click(Next);
        Assert.True(Learner.Flashcards["higher_or_lower:10"].Completed);
        Host.PressKey(Key.Escape);
        Host.Step(10);
        // Pressed directly and not through the pointer. A message then asks before anything is
        // reset.
        Host.Find("End").GetBelow<Button>()!.Press();
        Host.Step(60);
        Host.Find("Message").GetAllBelow<Button>().First(static button => button.Object.Name == "Start over")
            .Press();
        Host.Step(60);
        Assert.True(IsShown("Your ear knows more than you think"));
        Assert.Equal((1, false), (Learner.Level, Learner.OnboardingCompleted));
        // The entries themselves may stay, as long as none of them is completed.
        Assert.DoesNotContain(Learner.Flashcards.Values, static card => card.Completed);
    }

    [Fact]
    public void ALinkOpensAQuestionWhoseIdHasSpecialCharacters()
    {
        // A bare "?" would start the query of the address and cut off the id, so UrlOf has to
        // escape it and the page has to restore it.
        OpenEarTraining(EarTrainingFeature.UrlOf("what_is_v?:0"));
        Assert.Equal("what_is_v?:0", Question.Id);
        Assert.False(IsShown("what_is_v?:0"));
    }

    [Fact]
    public void DevelopersCanShowATestExplainer()
    {
        OpenEarTraining("eartraining/higher_or_lower:10");
        // The texts are checked without a step in between, so the view has to follow a swapped
        // model at once.
        Session.Swap(static page => page! with
        {
            Explainers = [new("", EarTrainingExerciseViewContent.GenerateTestExplainer())],
            ExplainerSlideIndex = 0,
        });
        Assert.True(IsShown("This is a test explainer"));
        // Without a second slide, the question follows.
        Session.Swap(static page => page! with { ExplainerSlideIndex = 1 });
        Assert.False(IsShown("This is a test explainer"));
    }

    [Theory]
    [InlineData("samplers.json")]
    [InlineData("course.json")]
    public void ACourseKeepsLoadingAfterItsPageWasLeft(string delayedFile)
    {
        // Holds back the answer to one file until the test completes it, so the page can be left
        // in the middle of loading.
        TaskCompletionSource<HttpResponseMessage?> response = new();
        var original = Cloud.Web.Interceptor;
        // The previous interceptor is kept in a variable, because reading the property inside the
        // lambda would make it call itself.
        Cloud.Web.Interceptor = request => request.RequestUri?.AbsolutePath.EndsWith("ears/" + delayedFile) == true
            ? response.Task : original!(request);
        // OpenEarTraining would wait for a session here, which can't exist while the file is held
        // back.
        Open("eartraining/");
        Assert.True(Host.Find("Ear training").GetBelow<EarTrainingExerciseViewContent>()!.ActiveAndEnabled);
        RouterSingleton.PushUrl("home/");
        Host.Step(30);
        // Completes the request while another page is shown. Loading has to finish from there
        // without logging an error.
        response.SetResult(null);
        Host.Step(30);
        RouterSingleton.GoBack();
        Host.WaitUntil(() => IsShown("Your ear knows more than you think"));
        Assert.DoesNotContain(Host.Log, static line => line.Level == LogLevel.Error);
    }

    [Fact]
    public void ACourseThatFailedToLoadCanBeRetried()
    {
        var original = Cloud.Web.Interceptor;
        Cloud.Web.Interceptor = request => request.RequestUri?.AbsolutePath.EndsWith("ears/course.json") == true
            ? Task.FromResult<HttpResponseMessage?>(new(HttpStatusCode.NotFound)) : original!(request);
        Open("eartraining/");
        Host.WaitFor("Try again");
        // The next request for the course succeeds, so the button has to send a new one and not
        // repeat the stored failure.
        Cloud.Web.Interceptor = original;
        Host.Click("Try again");
        Host.WaitUntil(() => IsShown("Your ear knows more than you think"));
    }

    [Fact]
    public void ClosingAQuestionStopsItsSound()
    {
        Host.SetOutputRunning(true);
        OpenEarTraining("eartraining/tension_and_rest:15");
        // Its instruments are unpacked on another thread first.
        Host.WaitUntil(() => PeakLevel(1) > 0.05);
        Host.PressKey(Key.Escape);
        // Closed without an answer, so the session isn't counted and the number stays 1.
        Assert.True(IsShown("Start Session 1"));
        // The sound may fade for 20 frames. After that, 60 frames have to be exactly silent.
        Host.Step(20);
        Assert.Equal(0, PeakLevel(60));
    }

    [Fact]
    public void LeavingThePageStopsTheSoundAndKeepsTheQuestion()
    {
        Host.SetOutputRunning(true);
        OpenEarTraining("eartraining/tension_and_rest:15");
        Host.WaitUntil(() => PeakLevel(1) > 0.05);
        RouterSingleton.PushUrl("home/");
        Host.Step(30);
        Assert.Equal(0, PeakLevel(30));
        // Going back returns to the address of the question, so the same question has to be open
        // again.
        RouterSingleton.GoBack();
        Host.WaitUntil(() => Session.Value is not null);
        Assert.Equal("tension_and_rest:15", Question.Id);
    }

    [Fact]
    public void ALockedTopicShowsItsCondition()
    {
        OpenEarTraining("ear_training/");
        CoreModelLocator.CoreModel.Swap(
            static model => model with { EarTrainingProgress = new() { OnboardingCompleted = true } });
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        RouterSingleton.PushUrl("eartraining/");
        Host.WaitUntil(() => IsShown("Start Session 1"));
        // The name of the required topic comes from the course, so only the words around it are
        // checked.
        Assert.Contains(Host.Find("Ear training").GetAllBelow<TextLabel>(),
            static label => label.Text.StartsWith("Opens with ") && label.Text.EndsWith(" at 80%"));
    }

    [Fact]
    public void ReturningAfterLeavingASessionShowsTheOverview()
    {
        Open("eartraining/", static model => model with { EarTrainingProgress = new() { OnboardingCompleted = true } });
        Host.Click("Start Session");
        Host.Step(10);
        Assert.NotNull(Question);
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        // A newly pushed address shows the overview, unlike going back, which reopens a question
        // from its own address.
        RouterSingleton.PushUrl("eartraining/");
        Host.Step(2);
        Assert.True(IsShown("Start Session 1"));
        Assert.False(Session.ActiveAndEnabled);
    }

    [Fact]
    public void AnExplanationIsShownOnlyOnce()
    {
        Open("eartraining/", static model => model with { EarTrainingProgress = new() { OnboardingCompleted = true } });
        Host.Click("Start Session");
        Host.Step(10);
        // Makes sure that there is an explanation at first, or the check at the end would prove
        // nothing.
        Assert.True(Session.Value!.IsExplaining);
        while (Session.Value!.IsExplaining)
            Click(Next);
        // The session is left without an answer, so having read the explanation has to be enough
        // for it not to return.
        Host.PressKey(Key.Escape);
        Host.Step(10);
        Click("Start Session");
        Assert.False(Session.Value!.IsExplaining);
    }

    [Fact]
    public void TheLastTopicIsTheHighestLevel()
    {
        OpenEarTraining("eartraining/");
        // The ids are taken from the loaded course, so the test marks all its cards without a list
        // of its own.
        var course = Host.Find("Ear training").GetBelow<EarTrainingExerciseViewContent>()!.ExportCourse();
        string[] cards =
        [
            .. course.Members.SelectMany(static topic => topic.Value["Challenges"].Members)
                .Select(static card => card.Key),
        ];
        CoreModelLocator.CoreModel.Swap(model => model with
        {
            EarTrainingProgress = new()
            {
                OnboardingCompleted = true,
                Flashcards = cards.Aggregate(new EarTrainingProgress().Flashcards, static (all, id) => all.Assoc(
                    id, new() { ID = id, Repetitions = 1, Views = 1, Completed = true })),
            },
        });
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        RouterSingleton.PushUrl("eartraining/");
        Host.WaitUntil(() => IsShown("You know every topic"));
        // The whole label is compared, so a level of 17 has to stand alone, and no label may say
        // 18.
        Assert.True(IsShown("17"));
        Assert.False(IsShown("18"));
    }

    /// <summary>
    /// Null if nothing has the focus or if the focused object is not a component.
    /// </summary>
    private string? FocusedName => (Host.Stage.Keys.Focused as Component)?.Object.Name;

    private void TabTo(string button)
    {
        // Presses no Tab if the button already has the focus, and gives up after 20, so an
        // unreachable button fails the check below instead of looping forever.
        for (var i = 0; i < 20 && FocusedName != button; i++)
            Host.PressKey(Key.Tab);
        Assert.Equal(button, FocusedName);
    }

    private void OpenEarTraining(string address)
    {
        Open(address);
        // HasModel is asked first, so that Value is read only from a view that has a model.
        Host.WaitUntil(() => Session.HasModel && Session.Value is not null);
        Host.Step(10);
    }

    private void Click(string button)
    {
        Host.Click(button);
        Host.Step(10);
    }

    /// <summary>
    /// Compares the whole text with its case, so a part of a label doesn't count.
    /// </summary>
    private bool IsShown(string text) =>
        Host.Find("Ear training").GetAllBelow<TextLabel>().Any(label => label.Text == text);

    /// <summary>
    /// Drops what was recorded before, plays the given number of frames and returns the greatest
    /// absolute sample. If nothing was recorded the result is 0, because Max would throw on an
    /// empty sequence.
    /// </summary>
    private float PeakLevel(int frames)
    {
        Host.PlayedSamples = [];
        Host.Step(frames);
        return Host.PlayedSamples.Select(Math.Abs).DefaultIfEmpty().Max();
    }
}
