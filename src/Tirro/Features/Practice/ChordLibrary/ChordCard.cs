using Modules.Audio.Strumming;
using Orvo.Remoting.Storage;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>A card with a chord: its name, its diagram or video, its sound, and the heart that marks a
/// favourite.</summary>
public sealed class ChordCard
{
    private const float RoundSize = 44;
    private const float MinNameSize = 12;

    private static readonly Vector2 VideoShape = new(4, 3);

    private readonly TextLabel _name = Parts.Label("", "Heading 2");
    private readonly TextLabel _advice = Parts.Label("", "Caption 1");
    private readonly SoundSource _sound = new();
    private readonly RotateDiagramButton _rotateButton = new();
    private readonly SceneObject _diagram;
    private readonly SceneObject _playButton;
    private readonly SceneObject _rotate;
    private readonly SceneObject _noDiagram;
    private readonly SceneObject _noVideo;
    private readonly SceneObject _addFavourite;
    private readonly SceneObject _removeFavourite;
    private readonly SceneObject _oneFavourite;
    private readonly SceneObject _noFavourites;

    /// <summary>All that is shown for a chord, and hidden when there is none.</summary>
    private readonly SceneObject _chord;

    private ChordInfo _openVideo;

    public ChordCard(Action keep, Action drop)
    {
        // "C seventh suspended fourth" is wider than the card.
        _name.Wrap = false;
        _name.MinSize = MinNameSize;
        var ball = ChordBalls.Build(Anchored.At(16, 16, 60, 60));
        Fretboard = Fretboards.Build(FretboardMeasures.Library, withNames: true, ball);
        Fretboard.Object.Add(new FillScaled());
        _addFavourite = Heart("heart", "text-secondary", keep);
        _removeFavourite = Heart("heart-filled", "action-primary", drop);
        _playButton = Round("volume", 74, PlayChord);
        _rotate = Round("rotate", 20, ToggleChordDiagramRotation).With(_rotateButton);
        _noDiagram = Message("No diagram", "This chord has no diagram in your tuning yet.");
        _noVideo = Message("No video", "Nobody has filmed this chord in your tuning yet.");
        _noFavourites = Message("No favourites yet", "Tap the heart beside a chord to find it here.");
        _oneFavourite = Parts.Text(
            "Tap more hearts to fill this list.", "Caption 1", Anchored.Bottom(20, 8, 64),
            align: HorizontalAlignment.Center);
        var room = Anchored.Inside(16, 97, 16, 33);
        var screen = Anchored.Top(255, 148, 16);
        var wide = Anchored.Inside(16, 84, 16, 16);
        Video.Object.Add(RectNode.Fill());
        _diagram = new("Diagram")
        {
            room, Responsive.Layouts(room, Anchored.Inside(16, 84, 70, 30), Anchored.Inside(64, 110, 64, 40)),
            Fretboard,
        };
        SceneObject film = new("Film")
        {
            screen, Responsive.Layouts(screen, wide, Anchored.Inside(24, 110, 24, 24)),
            new SceneObject("Screen") { new TopAligned { Shape = VideoShape }, Video.Object },
        };
        _chord = new("Chord")
        {
            ball, new SceneObject("Name") { Anchored.Inside(90, 20, 62, 0), _name },
            new SceneObject("Advice") { Anchored.Inside(90, 52, 62, 0), _advice }, _addFavourite, _removeFavourite,
            _diagram, _noDiagram, _playButton, _rotate, film, _noVideo, _oneFavourite, _sound,
        };
        var place = Anchored.Top(504, 226, PageFrame.Margin);
        Object = Cards.Card("Card", place)
            .With(Responsive.Layouts(place, Anchored.Inside(514, 0, 32, 16), Anchored.Inside(672, 0, 32, 24)))
            .With(_chord, _noFavourites);
    }

    public SceneObject Object { get; }

    public TirroFretboard Fretboard { get; }

    public VideoFrame Video { get; } = new();

    /// <summary>Shows whether the chord is a favourite. Without any favourites, a hint takes the chord's
    /// place.</summary>
    public void ShowFavourites(bool isKept, bool isOnlyOne, bool hasNone)
    {
        _chord.Active = !hasNone;
        _noFavourites.Active = hasNone;
        _oneFavourite.Active = isOnlyOne;
        _addFavourite.Active = !isKept;
        _removeFavourite.Active = isKept;
    }

    public void Draw(string chord)
    {
        if (Fretboard.FretboardFingering is not { } chords)
            return;
        var isKnown = true;
        _name.Text = ChordNames.Say(chord);
        try
        {
            Fretboard.Object.Active = true;
            Fretboard.SetChord(chord, true);
            _advice.Text = OfferedChords.Advice(chords, chord);
        }
        catch (KeyNotFoundException)
        {
            isKnown = false;
            _advice.Text = "";
        }

        Fretboard.Object.Active = _rotate.Active = _playButton.Active = isKnown;
        _noDiagram.Active = !isKnown;
    }

    /// <summary>Shows the video in place of the diagram, or hides it. A video that is already open continues.</summary>
    public void ShowVideo(bool isVideo, ChordInfo video, bool playByDefault)
    {
        var hasVideo = !string.IsNullOrEmpty(video.videoUrl);
        _diagram.Active = !isVideo;
        _playButton.Active &= !isVideo;
        _rotate.Active &= !isVideo;
        _noDiagram.Active &= !isVideo;
        _noVideo.Active = isVideo && !hasVideo;
        if (isVideo && hasVideo && FilmNote.Words.Value is { Length: > 0 } note)
            _advice.Text = note;
        Video.Object.Active = hasVideo;
        if (video == _openVideo)
            return;
        _openVideo = video;
        if (hasVideo)
            Video.Show(video, playByDefault);
        else
            Video.Controls.Close();
    }

    private void PlayChord()
    {
        if (Fretboard is not { FretboardFingering: { } chords, Chord: { } chord })
            return;
        SoundTrouble.Show();
        _sound.Clip = StrumSounds.GetDownstroke(chords, chord);
        _sound.Play();
    }

    private void ToggleChordDiagramRotation()
    {
        var isUpright = Fretboard.Orientation == FretBoardOrientation.Vertical;
        Fretboard.SetFretboardOrientation(
            isUpright ? FretBoardOrientation.Horizontal : FretBoardOrientation.Vertical);
        _rotateButton.UpdateImage(Fretboard.Orientation);
        var size = Fretboard.Rect.SizeDelta;
        Fretboard.Rect.SizeDelta = new(size.Y, size.X);
    }

    private static SceneObject Heart(string icon, string colour, Action clicked) =>
        Buttons.Icon(icon, clicked, Anchored.TopRight(14, 24, RoundSize, RoundSize), colour);

    private static SceneObject Round(string icon, float bottom, Action clicked) => Buttons.Round(
        icon, clicked, new()
        {
            Anchor = new(1, 0), Pivot = new(1, 0), Position = new(-14, bottom), SizeDelta = new(RoundSize, RoundSize),
        },
        ground: "surface-sunken");

    private static SceneObject Message(string title, string more) => new(title, active: false)
    {
        Anchored.Middle(260, 80), new VerticalGroup { Spacing = 6, ForceExpand = (true, false) },
        new SceneObject("Title") { Parts.Label(title, "Title 1", align: HorizontalAlignment.Center) },
        new SceneObject("More") { Parts.Label(more, "Body 1", align: HorizontalAlignment.Center) },
    };
}
