using Modules.Audio;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>A track of a jam, shown as a sound hole whose strings vibrate while it plays.</summary>
internal sealed class JamExerciseClip : Behaviour
{
    public const float Width = 180;
    public const float Height = 224;

    private const float HoleSize = 160;
    private const float StringSpacing = 24;
    private const float ChordSize = 24;
    private const float SwingWidth = 2.5f;
    private const float SwingsEachSecond = 9;

    private readonly RectNode[] _strings =
        [.. Enumerable.Range(0, 4)
            .Select(static i => Anchored.Middle(2.5f, HoleSize - 4, (i - 1.5f) * StringSpacing))];

    /// <summary>Blurred areas that show how far the strings vibrate.</summary>
    private readonly SceneObject[] _blurs = [.. Enumerable.Range(0, 4).Select(static _ => new SceneObject("Blur")
    {
        Anchored.Middle(7, 0.8f * HoleSize), new RoundedImage
        {
            Radius = CornerRadius.Capsule, Colour = Theme.Colour("accent1").WithAlpha(0.4f), IsHitTestVisible = false,
        },
    })];

    private readonly RoundedImage[] _stringImages = [.. Enumerable.Range(0, 4).Select(static _ => new RoundedImage())];
    private readonly RectNode _content = RectNode.Fill();
    private readonly SceneObject _playButton;
    private readonly SceneObject _pauseButton;
    private readonly SceneObject _playingRing;
    private readonly Group[] _chords;
    private readonly Shortcut _playShortcut = new() { Key = Key.Space };

    public JamExerciseClip(JamClip clip, Action play, Action pause)
    {
        _chords = [.. clip.Chords.Select(static _ => new Group())];
        _playButton = Buttons.Round("play", play, Anchored.Middle(56, 56), iconSize: 28)
            .With(_playShortcut).With(BuildTouchArea());
        _pauseButton = Buttons.Round("pause", pause, Anchored.Middle(56, 56), "action-primary", iconSize: 28)
            .With(new Shortcut { Key = Key.Space }).With(BuildTouchArea());
        _playingRing = new("Current")
        {
            RectNode.Fill(-7), new RoundedImage { Radius = CornerRadius.Capsule },
            new SceneObject("Ring")
            {
                RectNode.Fill(), new Ring { Thickness = 3, Colour = Theme.Colour("accent1") },
            },
        };
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject(clip.Name)
        {
            this, new SceneObject("Content")
            {
                _content,
                Parts.Line(clip.Name, "Title 3", Anchored.Bottom(22, 27), HorizontalAlignment.Center),
                BuildChords(clip),
                // The last one, so that its buttons are hit also where the name and the chords are.
                new SceneObject("Hole")
                {
                    Anchored.TopLeft((Width - HoleSize) / 2, 0, HoleSize, HoleSize),
                    new RoundedImage { Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("2") }, _playingRing,
                    SoundHole.Build(HoleSize),
                }.With(_strings.Select((rect, i) => new SceneObject("String") { rect, _stringImages[i], _blurs[i] }))
                    .With(_playButton, _pauseButton),
            },
        };
        SetSprite(false);
    }

    /// <summary>Whether the space bar plays this track. It always pauses the one that plays.</summary>
    public bool IsPlayedBySpace { set => _playShortcut.Enabled = value; }

    /// <summary>Moves the track down in its cell of the grid, in logical pixels.</summary>
    public void ShiftDown(float amount) => _content.Position = new(0, -amount);

    /// <summary>Highlights a chord; null shows all alike.</summary>
    public void ShowChord(int? index)
    {
        for (var i = 0; i < _chords.Length; i++)
            _chords[i].Alpha = index is null || i == index ? 1 : 0.35f;
    }

    /// <summary>Shows whether the track plays.</summary>
    public void SetSprite(bool isPlaying)
    {
        _playButton.Active = !isPlaying;
        _pauseButton.Active = isPlaying;
        _playingRing.Active = isPlaying;
        foreach (var blur in _blurs)
            blur.Active = isPlaying;
        foreach (var image in _stringImages)
            image.Colour = Theme.Colour(isPlaying ? "accent1" : "diagram-light");
        Enabled = isPlaying;
    }

    protected override void UpdateStep()
    {
        // Each string swings a little ahead of the one before.
        for (var i = 0; i < _strings.Length; i++)
            MoveString(i, SwingWidth * MathF.Sin((float)Stage.Running.Clock.Time * MathF.Tau * SwingsEachSecond + i));
    }

    protected override void DisableStep()
    {
        for (var i = 0; i < _strings.Length; i++)
            MoveString(i, 0);
    }

    /// <summary>Builds the area in which a click counts for the round button in the sound hole: the whole
    /// track.</summary>
    private static SceneObject BuildTouchArea() => new("Touch area")
    {
        Anchored.Middle(Width, Height, 0, (HoleSize - Height) / 2), new Touchable(),
    };

    /// <summary>Builds the row of the track's chords, one for each bar. A metre other than four beats is written beside
    /// them.</summary>
    private SceneObject BuildChords(JamClip clip)
    {
        var size = Math.Min(ChordSize, Width / Math.Max(1, clip.Chords.Count) - 2);
        var row = new SceneObject("Chords")
        {
            Anchored.Bottom(ChordSize),
            new HorizontalGroup { Spacing = 2, Alignment = new(0.5f, 0.5f), ControlSize = (false, false) },
        }.With(clip.Chords.Select((chord, i) =>
            ChordBalls.Build(Anchored.Middle(size, size), chord).Object.With(_chords[i])));
        return clip.Beats == 4 ? row : row.With(
            Parts.Text($"in {clip.Beats}", "Body 2", Anchored.Middle(36, 20), align: HorizontalAlignment.Center));
    }

    private void MoveString(int index, float offset) =>
        _strings[index].Position = new((index - 1.5f) * StringSpacing + offset, 0);
}
