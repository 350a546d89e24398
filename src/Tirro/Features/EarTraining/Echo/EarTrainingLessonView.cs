using Orvo.UI.Visual;
using Tirro.UI;
using static Tirro.EarTraining.EarTrainingChallengeStage;

namespace Tirro.EarTraining;

/// <summary>A tune is heard, held in the head and played back, and then comes the next one.</summary>
internal sealed class EarTrainingLessonView : ViewModelComponent<EarTrainingLessonViewModel?>
{
    private const float StaffWidth = 280, StaffHeight = 96;

    private readonly SwipeSlidesCollection _slides;
    private readonly Dictionary<EarTrainingChallengeStage, EarTrainingSlide> _slideOf;
    private readonly TextLabel _count = Parts.Label(
        "", "Title 3", null, HorizontalAlignment.Right, VerticalAlignment.Middle);

    private readonly TextLabel _name = Centred("", "Heading 2"), _wait = Centred("", "Body 1");
    private readonly MelodySheetDisplay _sheet = new(Place.Middle(StaffWidth, StaffHeight));
    private readonly SceneObject _playback = Progress.Bar(Place.Middle(0, Progress.Height), 0, "blue/400");
    private readonly SceneObject _micLevel = Progress.Bar(Place.Middle(0, Progress.Height), 0, "violet/400");
    private readonly SoundSource _source = new();
    private readonly MelodyPlayer _player;
    private readonly EchoButton _echoButton;
    private readonly EchoEar _ear = new();
    private readonly MelodyInstaller _melody;

    public EarTrainingLessonView(Action completed)
    {
        _player = new() { MelodySource = _source };
        _player.OnMelodyCompleted.AddListener(OnMelodyListened);
        _echoButton = new(StartEchoChallenge);
        _echoButton.OnCooldownFinished.AddListener(() => _wait.Text = "Ready? Any octave is fine.");
        _ear.OnMelodyDetected.AddListener(OnMelodyDetected);
        _melody = new(_sheet, _ear, _player);
        _ear.Heard.AddListener((_, heard) => _micLevel.Require<ProgressBar>().Progress = MicLevelOf(heard.Energy));
        _slideOf = new()
        {
            [Title] = Slide(
                "Keep a tune", "You hear a short tune, keep it in your head, and play it. Humming counts too.",
                ExplainerArt.Build(Looks.Colour("violet/400")),
                Buttons.Primary("Start", OnListenPageOpened)),
            [Listen] = Slide("Listen", null, new SceneObject("Name") { _name }, ListenCard()),
            [Audiate] = Slide("Hear it in your head", null, new SceneObject("Wait")
            {
                new LayoutElement { Preferred = new(-1, 48) }, _wait,
            }, EchoRow()),
            [Echo] = Slide(
                "Your turn", "Play it on your ukulele, or sing it.", StaffCard(), _micLevel,
                Buttons.Secondary("Hear it again", RestartExercise, icon: "replay"),
                Buttons.Quiet("I've played it", WinChallenge)),
            [Feedback] = Slide(
                "That was the tune", "Note for note, out of your head.",
                Buttons.Primary("Next", NextExercise),
                Buttons.Secondary("Once more", RestartExercise, icon: "replay")),
            [Completed] = Slide(
                "All tunes played", "Your ear can hold a whole line now.",
                Buttons.Primary("Done", completed)),
        };
        _slides = new(Place.Inside(0, PageFrame.TitleHeight, 0, 0), [.. _slideOf.Values]);
        _ = new SceneObject("Lesson", active: false)
        {
            RectNode.Fill(), this, _source, _player, _ear.Object, _slides.Object,
            new SceneObject("Count") { Place.TopRight(20, 0, 80, PageFrame.TitleHeight), _count },
        };
    }

    public void StartLesson(EchoLesson lesson) => SetValue(new(lesson, 0, Title));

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
        _count.Text = $"{lesson.ChallengeIndex + 1}/{lesson.ChallengeCount}";
        _name.Text = lesson.Challenge.Name;
        _slides.SlideTo(_slideOf[lesson.ChallengeStage]);
        if (lesson.ChallengeStage != Echo)
            _ear.Rest();
        if (lesson.ChallengeStage != Listen)
            _player.StopMelody();
        switch (lesson.ChallengeStage)
        {
            case Listen:
                PlayMelody();
                break;
            case Audiate:
                _wait.Text = "Let it play once more, where nobody else hears it.";
                _echoButton.StartCooldown();
                break;
            case Echo:
                _micLevel.Require<ProgressBar>().Progress = 0;
                _melody.Install(lesson.Challenge.PromptClip.Notes);
                break;
        }
    }

    protected override void UpdateStep()
    {
        if (_source is { IsPlaying: true, Clip: { } clip })
            _playback.Require<ProgressBar>().Progress = (float)(100 * _source.Time / clip.Length);
    }

    /// <summary>In percent, full at four powers of ten.</summary>
    private static float MicLevelOf(float energy) => Math.Clamp(25 * MathF.Log10(energy + 1), 0, 100);

    private static TextLabel Centred(string text, string style) =>
        Parts.Label(text, style, null, HorizontalAlignment.Center);

    /// <summary>Only its buttons lead on.</summary>
    private static EarTrainingSlide Slide(string title, string? text, params SceneObject[] content)
    {
        SceneObject slide = new(title)
        {
            new VerticalGroup { Spacing = 20, ForceExpand = (true, false) }, new ReadingWidth { Top = 40 },
            new SceneObject("Title") { Centred(title, "Heading 1") },
        };
        if (text is not null)
            slide.Add(new SceneObject("Text") { Centred(text, "Body 1") });
        return new(slide.With(content)) { Swipeable = false };
    }

    private SceneObject ListenCard()
    {
        _playback.Get<LayoutElement>()?.Flexible = new(1, -1);
        return new("Tune")
        {
            new LayoutElement { Preferred = new(-1, 72) },
            new RoundedImage { Radius = Cards.Radius, Shadow = Looks.Elevation("1") },
            new HorizontalGroup { Padding = new(16, 0), Spacing = 16, Alignment = new(0, 0.5f) },
            Buttons.Round("volume", PlayMelody, Place.Middle(48, 48), "white/default", "blue/400"), _playback,
        };
    }

    private SceneObject EchoRow() => new("Echo row")
    {
        new LayoutElement { Preferred = new(-1, 120) }, new HorizontalGroup { Alignment = new(0.5f, 0.5f) },
        _echoButton.Object,
    };

    private SceneObject StaffCard() => new("Sheet")
    {
        new LayoutElement { Preferred = new(-1, StaffHeight + 90) },
        new RoundedImage { Radius = Cards.Radius, Shadow = Looks.Elevation("1") }, _sheet.Object,
    };

    private void GoTo(EarTrainingChallengeStage stage) =>
        Swap(lesson => lesson is null ? null : lesson with { ChallengeStage = stage });

    private void PlayMelody()
    {
        _source.Clip = Value?.Challenge.PromptClip.Clip;
        _player.PlayMelody();
    }
}
