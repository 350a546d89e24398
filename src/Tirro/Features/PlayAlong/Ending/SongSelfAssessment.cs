using Tirro.Challenge;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Asks the learner how well they played the song, as one to three stars.</summary>
internal sealed class SongSelfAssessment : Behaviour, ISizeListener, IBackHandler
{
    private const float Width = 412;
    private const float Height = 484;

    /// <summary>The height of the icon above the panel, with a margin.</summary>
    private const float SpaceAbove = 62;

    /// <summary>The maximum scale of the panel. It grows in a large window, since that is seen from further
    /// away.</summary>
    private const float MaxScale = 1.2f;

    private const float ChoiceHeight = 72;

    /// <summary>Reported in place of the stars when the learner skips the rating.</summary>
    private const int SkippedRating = -1;

    private static readonly (int Stars, string Meaning)[] Choices =
        [(3, "Nailed it, start to finish"), (2, "Getting there"), (1, "Still learning it")];

    private readonly TextLabel _title = Parts.Label("", "Caption 1", align: HorizontalAlignment.Center);
    private readonly SceneObject _learningPathFooter = BuildFooter("Whatever you choose, you can go on from here.");
    private readonly SceneObject _songsPageFooter = BuildFooter("You'll find it under Songs, by its stars.");
    private readonly SimpleAnimator _animator;
    private readonly Group _sheetGroup = new();
    private readonly RectNode _sheetRect;

    private SongSelfAssessment(SceneObject sheet)
    {
        _sheetRect = sheet.Rect;
        _animator = sheet.Animate(new AssetAnimationProperty(PropertyType.AnchorY, -MaxScale * (Height + SpaceAbove))
        {
            AppearDuration = 0.3f, DisappearDuration = 0.2f,
        });
    }

    /// <summary>Raised with the song's id and its stars when the learner chooses them.</summary>
    public SceneEvent<string, int> OnSongSelfAssessed { get; } = new();

    /// <summary>Raised with the stars after the panel has closed; 0 if the learner has skipped the rating.</summary>
    public SceneEvent<int> OnSongSelfAssessmentDone { get; } = new();

    private static IMutableObservable<TirroModel> Model => CoreModelLocator.CoreModel;

    public static SongSelfAssessment Build()
    {
        SceneObject sheet = new("How did it go")
        {
            new RectNode { Anchor = new(0.5f, 0), Pivot = new(0.5f, 0), SizeDelta = new(Width, Height) },
            new RoundedImage { Radius = new(28, 28, 0, 0), Colour = Theme.Colour("surface-page") },
            BuildIconDisc(),
        };
        SongSelfAssessment panel = new(sheet);
        sheet.With(panel._sheetGroup).With(
            new SceneObject("Song") { Anchored.Top(20, 66, 20), panel._title },
            Parts.Text("How did it go?", "Heading 1", Anchored.Top(36, 88, 20), align: HorizontalAlignment.Center));
        for (var i = 0; i < Choices.Length; i++)
            sheet.Add(BuildChoice(Choices[i], panel.AssessCurrentSong, 144 + i * (ChoiceHeight + 10)));
        sheet.Add(panel._learningPathFooter);
        sheet.Add(panel._songsPageFooter);
        sheet.Add(Buttons.Tertiary("Skip", panel.SkipAssessment, Anchored.Bottom(44, 14, 120)));
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Self-assessment", active: false)
        {
            RectNode.Fill(), panel, new RoundedImage { Colour = Theme.Colour("surface-veil") }, sheet,
        };
        return panel;
    }

    public void ShowSelfAssessment()
    {
        var song = Model.Value.TirrookeData.songInformation;
        _title.Text = $"{song.Artist} - {song.SongName}";
        var isLesson = ActivityUrl.Parse(RouterSingleton.CurrentUrl).IsLesson;
        _learningPathFooter.Active = isLesson;
        _songsPageFooter.Active = !isLesson;
        Object.Active = true;
        // Ignores taps until the panel has opened, so that none meant for the song rates it.
        _sheetGroup.IsHitTestVisible = false;
        _animator.Appear(() => _sheetGroup.IsHitTestVisible = true);
    }

    public void Hide() => Object.Active = false;

    /// <summary>Skips the rating, as its button does.</summary>
    public bool StepBack()
    {
        if (_sheetGroup.IsHitTestVisible)
            SkipAssessment();
        return true;
    }

    public void SizeChanged() => _sheetRect.Scale =
        new(Math.Min(MaxScale, Math.Min(Rect.Width / Width, Rect.Height / (Height + SpaceAbove))));

    protected override void EnableStep() => SizeChanged();

    /// <summary>Saves the rating. It replaces an earlier one of the song.</summary>
    private void AssessCurrentSong(int stars)
    {
        if (Model.Value.TirrookeData.currentSongId is not { Length: > 0 } song)
            return;
        OnSongSelfAssessed.Raise(song, stars);
        Progression.SetSongSelfAssessment(new()
        {
            songId = song, starAmount = stars, Timestamp = Stage.Running.Clock.UtcNow.UtcDateTime,
        });
        if (stars == Stars.MaxCount)
            DailyChallengeManager.Instance?.ProgressChallenge(ChallengeType.FinishSongWithFullStars, 1);
        Close(() => OnSongSelfAssessmentDone.Raise(stars));
    }

    private void SkipAssessment()
    {
        if (Model.Value.TirrookeData.currentSongId is { Length: > 0 } song)
            OnSongSelfAssessed.Raise(song, SkippedRating);
        Close(() => OnSongSelfAssessmentDone.Raise(0));
    }

    /// <summary>Closes the panel, and ignores further taps meanwhile.</summary>
    private void Close(Action onClosed)
    {
        _sheetGroup.IsHitTestVisible = false;
        _animator.Disappear(() =>
        {
            Hide();
            onClosed();
        });
    }

    private static SceneObject BuildIconDisc() => new("Sign")
    {
        new RectNode { Anchor = new(0.5f, 1), SizeDelta = new(98) },
        new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("surface-page") },
        new SceneObject("Disc")
        {
            RectNode.Fill(5),
            new RoundedImage { Radius = CornerRadius.Capsule, Gradient = Theme.Gradient("streak gradient") },
        },
        Parts.Icon("songs", Anchored.Middle(46, 46), "text-primary"),
    };

    private static SceneObject BuildFooter(string text) => Parts.Text(
        text, "Body 2", Anchored.Bottom(20, 66, 20), "text-secondary", HorizontalAlignment.Center);

    private static SceneObject BuildChoice((int Stars, string Meaning) choice, Action<int> onChosen, float y) =>
        new(choice.Meaning)
        {
            Anchored.Top(ChoiceHeight, y, 20),
            new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") },
            new Button { Clicked = { () => onChosen(choice.Stars) } }, new FocusRing { Radius = Cards.Radius },
            new HoverShade { Radius = Cards.Radius },
            Stars.Row(Anchored.Left(20, 92, 26), choice.Stars, 28, 2),
            Parts.Text(choice.Meaning, "Title 2", Anchored.Inside(124, 0, 12, 0), vertical: VerticalAlignment.Middle),
        };
}
