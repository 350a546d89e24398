using Tirro.UI;
using static Tirro.EarTraining.EarTrainingChallengeStage;

namespace Tirro.EarTraining;

/// <summary>A tune is heard, held in the head and played back, and then comes the next one.</summary>
internal sealed class EarTrainingLessonView : ViewModelComponent<EarTrainingLessonViewModel?>
{
    private readonly TextLabel _lessonNameText = Parts.Label(
        "", "Title 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle);

    private readonly TextLabel _challengeCountText = Parts.Label(
        "", "Title 3", null, HorizontalAlignment.Right, VerticalAlignment.Middle);

    private readonly ListenSlide _listenSlide = new() { Swipeable = false };
    private readonly EchoSlide _echoSlide;
    private readonly SwipeSlidesCollection _lessonSlides;
    private readonly Dictionary<EarTrainingChallengeStage, EarTrainingSlide> _slideOf;

    public EarTrainingLessonView(Action completed)
    {
        _listenSlide.OnFinishedPlaying.AddListener(OnMelodyListened);
        _echoSlide = new(_listenSlide.Player, RestartExercise, WinChallenge) { Swipeable = false };
        _echoSlide.OnMelodyDetected.AddListener(OnMelodyDetected);
        _slideOf = new()
        {
            [Title] = Slide(
                "Keep a tune", "You hear a short tune, keep it in your head, and play it. Humming counts too.",
                ExplainerArt.Build(Looks.Colour("violet/400")),
                Buttons.Primary("Start", OnListenPageOpened)),
            [Listen] = _listenSlide,
            [Audiate] = new AudiateSlide(StartEchoChallenge) { Swipeable = false },
            [Echo] = _echoSlide,
            [Feedback] = Slide(
                "That was the tune", "Note for note, out of your head.",
                Buttons.Primary("Next", NextExercise),
                Buttons.Secondary("Once more", RestartExercise, icon: "replay")),
            [Completed] = Slide(
                "All tunes played", "Your ear can hold a whole line now.",
                Buttons.Primary("Done", completed)),
        };
        _lessonSlides = new(Place.Inside(0, PageFrame.TitleHeight, 0, 0), [.. _slideOf.Values]);
        _ = new SceneObject("Lesson", active: false)
        {
            RectNode.Fill(), this, _listenSlide.Sound, _echoSlide.Ear, _lessonSlides.Object,
            new SceneObject("Name") { Place.Top(PageFrame.TitleHeight), _lessonNameText },
            new SceneObject("Count") { Place.TopRight(20, 0, 80, PageFrame.TitleHeight), _challengeCountText },
        };
    }

    public void StartLesson(EarTrainingLesson lesson) => SetValue(new(lesson, 0, Title));

    public void OnListenPageOpened() => GoTo(Listen);

    public void OnMelodyListened() => GoTo(Audiate);

    public void StartEchoChallenge() => GoTo(Echo);

    public void OnMelodyDetected() => GoTo(Feedback);

    /// <summary>For whoever has no microphone.</summary>
    public void WinChallenge() => GoTo(Feedback);

    public void RestartExercise() => GoTo(Listen);

    public void NextExercise()
    {
        if (Value is { } lesson && lesson.ChallengeIndex < lesson.ChallengeCount - 1)
            SetValue(lesson with { ChallengeIndex = lesson.ChallengeIndex + 1, ChallengeStage = Listen });
        else
            GoTo(Completed);
    }

    protected override void ModelDidUpdate(EarTrainingLessonViewModel? lesson)
    {
        base.ModelDidUpdate(lesson);
        if (lesson is null)
            return;
        _lessonNameText.Text = lesson.Lesson.Name;
        _challengeCountText.Text = $"{lesson.ChallengeIndex + 1}/{lesson.ChallengeCount}";
        _listenSlide.Melody = _echoSlide.Melody = lesson.Challenge.PromptClip;
        _lessonSlides.SlideTo(_slideOf[lesson.ChallengeStage]);
    }

    /// <summary>Only its buttons lead on.</summary>
    private static EarTrainingSlide Slide(string title, string text, params SceneObject[] content)
    {
        EarTrainingSlide slide = new(title, text) { Swipeable = false };
        slide.Object.With(content);
        return slide;
    }

    private void GoTo(EarTrainingChallengeStage stage) =>
        Swap(lesson => lesson is null ? null : lesson with { ChallengeStage = stage });
}
