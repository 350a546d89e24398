/*
 * Leads the learner through a lesson, with the view model as the one record of which tune and step
 * are current. StartLesson sets it, and GoTo and NextExercise replace it with changed copies.
 * ModelDidUpdate then fills the labels, the progress bar and the slides from it and slides to the
 * page of the step. The slides report back through the callbacks given to them in the constructor,
 * so a finished melody, a pressed button or a detected tune changes the model and never moves a
 * slide directly.
 */
using Tirro.Practice;
using Tirro.UI;
using static Tirro.EarTraining.EarTrainingChallengeStage;
using Progression = Tirro.Shell.Progression;

namespace Tirro.EarTraining;

/// <summary>Shows a lesson: each tune is heard, imagined and played back.</summary>
internal sealed class EarTrainingLessonView : ViewModelComponent<EarTrainingLessonViewModel?>
{
    private const float HeaderHeight = PageFrame.TitleHeight + Progress.Height;

    private readonly TextLabel _lessonNameText = Parts.Label(
        "", "Title 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle);

    private readonly TextLabel _challengeCountText = Parts.Label(
        "", "Title 3", null, HorizontalAlignment.Right, VerticalAlignment.Middle);

    private readonly ChordPracticeProgressBar _progressBar = new(
        Anchored.Top(8, PageFrame.TitleHeight, PageFrame.Margin));
    private readonly EchoSteps _steps = new();
    private readonly MelodyCard _resultCard = new();
    private readonly TextLabel _resultText = Parts.Label("", "Body 1", null, HorizontalAlignment.Center);
    private readonly ListenSlide _listenSlide = new() { Swipeable = false };
    private readonly EchoSlide _echoSlide;
    private readonly SwipeSlidesCollection _lessonSlides;
    private readonly Dictionary<EarTrainingChallengeStage, EarTrainingSlide> _slides;
    /// <summary>
    /// Isn't part of the view model, so it must be set before the step becomes Feedback, when
    /// ModelDidUpdate reads it for the result card.
    /// </summary>
    private bool _wasRecognised;

    public EarTrainingLessonView(Action onCompleted)
    {
        _listenSlide.OnFinishedPlaying.AddListener(OnMelodyListened);
        // Takes the player of the listen slide, so that slide must exist first. It does, because
        // field initialisers run before the constructor body.
        _echoSlide = new(_listenSlide.Player, RestartExercise, WinChallenge) { Swipeable = false };
        _echoSlide.OnMelodyDetected.AddListener(OnMelodyDetected);
        // Needs an entry for each stage, because ModelDidUpdate looks the slide up by stage and a
        // missing key would throw.
        _slides = new()
        {
            [Title] = BuildSlide(
                "Keep a tune", "You hear a short tune, keep it in your head, and play it. Humming counts too.",
                TunePicture.Build("ear", TunePicture.NoteStyle.Imagined), Buttons.Primary("Start", OnListenPageOpened)),
            [Listen] = _listenSlide,
            [Audiate] = new AudiateSlide(StartEchoChallenge) { Swipeable = false },
            [Echo] = _echoSlide,
            [Feedback] = new(
                "That was the tune", _resultText, _resultCard.Object,
                Buttons.Secondary("Once more", RestartExercise, icon: "replay"), Buttons.Primary("Next", NextExercise))
            {
                Swipeable = false,
            },
            [Completed] = BuildSlide(
                "That was the last tune", "Each time they stay in your head a little longer.",
                TunePicture.Build("medal", TunePicture.NoteStyle.Played),
                Buttons.Primary("Done", onCompleted)),
        };
        // On a low screen there is only space for the steps beside the title.
        RectNode slides = Anchored.Inside(0, HeaderHeight + EchoSteps.Height + 12, 0, 0);
        RectNode steps = Anchored.Top(EchoSteps.Height, HeaderHeight + 12);
        _lessonSlides = new(slides, [.. _slides.Values]);
        _lessonSlides.Object.Add(Responsive.ForPhoneLandscape(slides, Anchored.Inside(0, HeaderHeight, 0, 0)));
        // The new object becomes this component's Object.
        _ = new SceneObject("Lesson", active: false)
        {
            RectNode.Fill(), this, _listenSlide.PlayerObject, _echoSlide.ListenerObject, _lessonSlides.Object,
            _progressBar.Object,
            new SceneObject("Stages")
            {
                steps, Responsive.ForPhoneLandscape(steps, Anchored.TopLeft(44, 10, 310, EchoSteps.Height)),
                _steps.Object,
            },
            new SceneObject("Name") { Anchored.Top(PageFrame.TitleHeight), _lessonNameText },
            new SceneObject("Count") { Anchored.TopRight(20, 0, 80, PageFrame.TitleHeight), _challengeCountText },
        };
    }

    public void StartLesson(EarTrainingLesson lesson)
    {
        _progressBar.Setup([[.. lesson.Challenges.Select(static tune => tune.Name)]]);
        // The lesson needs at least one tune, because ModelDidUpdate reads the one at index 0 even
        // while the title slide is shown.
        SetValue(new(lesson, 0, Title));
    }

    public void OnListenPageOpened() => GoTo(Listen);

    public void OnMelodyListened() => GoTo(Audiate);

    public void StartEchoChallenge() => GoTo(Echo);

    public void OnMelodyDetected() => ShowResult("Note for note, out of your head.", wasRecognised: true);

    /// <summary>Completes the tune without a microphone.</summary>
    public void WinChallenge() => ShowResult("Did yours go like this?", wasRecognised: false);

    /// <summary>
    /// Keeps the index, so the same tune is heard and imagined again before it is played. Both the
    /// echo slide and the feedback slide lead here.
    /// </summary>
    public void RestartExercise() => GoTo(Listen);

    public void NextExercise()
    {
        // With three tunes, indexes 0 and 1 move on to the next one and index 2 ends the lesson.
        // Later tunes begin at Listen, so the title slide introduces just the first.
        if (Value is { } lesson && lesson.ChallengeIndex < lesson.ChallengeCount - 1)
        {
            SetValue(lesson with { ChallengeIndex = lesson.ChallengeIndex + 1, ChallengeStage = Listen });
            return;
        }

        // The index stays on the last tune, so the count still reads 3/3 for three tunes and
        // Challenge stays in range.
        GoTo(Completed);
        Progression.Complete(EchoPage.PageUrl);
    }

    protected override void ModelDidUpdate(EarTrainingLessonViewModel? lesson)
    {
        base.ModelDidUpdate(lesson);
        // Without a lesson there is nothing to show, and the lines below would fail on null.
        if (lesson is null)
            return;
        _lessonNameText.Text = lesson.Lesson.Name;
        _challengeCountText.Text = $"{lesson.ChallengeIndex + 1}/{lesson.ChallengeCount}";
        _listenSlide.Melody = _echoSlide.Melody = lesson.Challenge.PromptClip;
        _steps.Show(lesson.ChallengeStage);
        var isPlayed = lesson.ChallengeStage is Feedback or Completed;
        // Counts the finished tunes. At index 1 it is 1 while the tune is heard, imagined and
        // played, and 2 once the result is shown. The next tune then starts at index 2 with the
        // same 2, so the bar doesn't jump back.
        _progressBar.SetSteps(0, lesson.ChallengeIndex + (isPlayed ? 1 : 0));
        if (isPlayed)
            _resultCard.ShowPlayed(lesson.Challenge.PromptClip, _wasRecognised);
        // Comes last, because the echo slide reads its Melody when it is slid into and would
        // otherwise install the notes of the tune before.
        _lessonSlides.SlideTo(_slides[lesson.ChallengeStage]);
    }

    /// <summary>Creates a slide that can't be swiped, only left by its buttons.</summary>
    private static EarTrainingSlide BuildSlide(
        string title, string text, SceneObject picture, params SceneObject[] buttons) =>
        new(title, Parts.Label(text, "Body 1", null, HorizontalAlignment.Center), picture, buttons)
        {
            Swipeable = false,
        };

    private void ShowResult(string text, bool wasRecognised)
    {
        // The text and the flag are set first, since the change of stage is what makes
        // ModelDidUpdate show them.
        _resultText.Text = text;
        _wasRecognised = wasRecognised;
        GoTo(Feedback);
    }

    /// <summary>
    /// Changes just the step and keeps the lesson and the index. A null model stays null, so a
    /// callback that arrives before a lesson has started has no effect on it.
    /// </summary>
    private void GoTo(EarTrainingChallengeStage stage) =>
        Swap(lesson => lesson is null ? null : lesson with { ChallengeStage = stage });
}
