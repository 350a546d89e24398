/*
 * Builds a chord card once and afterwards only switches its parts on and off and changes their
 * texts. Draw tries to put the chord on the fretboard, and the outcome decides whether the diagram
 * with its buttons or a message is seen. ShowVideo then narrows that result for the video page,
 * and ShowFavourites works separately, on the hearts, the hint and the parent of all chord parts.
 * The play and rotate buttons act on whatever the fretboard holds at that moment.
 */
using Modules.Audio.Strumming;
using Orvo.Remoting.Storage;
using Tirro.Shell;
using Tirro.UI;
using Tirro.VideoLessons;

namespace Tirro.Practice;

/// <summary>A card with a chord: its name, its diagram or video, its sound, and the heart that marks a
/// favourite.</summary>
public sealed class ChordCard
{
    private const float ButtonSize = 44;
    private const float MinNameSize = 12;

    private static readonly Vector2 VideoShape = new(4, 3);

    private readonly TextLabel _nameLabel = Parts.Label("", "Heading 2");
    private readonly TextLabel _adviceLabel = Parts.Label("", "Caption 1");
    private readonly SoundSource _sound = new();
    private readonly RotateDiagramButton _rotateIcon = new();
    private readonly SceneObject _diagram;
    private readonly SceneObject _playButton;
    private readonly SceneObject _rotateButton;
    private readonly SceneObject _noDiagramMessage;
    private readonly SceneObject _noVideoMessage;
    private readonly SceneObject _addFavourite;
    private readonly SceneObject _removeFavourite;
    private readonly SceneObject _oneFavouriteHint;
    private readonly SceneObject _noFavouritesMessage;

    /// <summary>The parent of all parts that are hidden when there is no chord to show.</summary>
    private readonly SceneObject _chordContent;

    /// <summary>
    /// The video last handed to ShowVideo. It begins as the default value, which equals the empty
    /// entry that ChordInfoProvider returns for a chord without a video, so such a chord at the
    /// start causes no call to the player.
    /// </summary>
    private ChordInfo _openVideo;

    public ChordCard(Action addFavourite, Action removeFavourite)
    {
        // "C seventh suspended fourth" is wider than the card.
        _nameLabel.Wrap = false;
        _nameLabel.MinSize = MinNameSize;
        // The fretboard is given this ball, but it is placed in the chord's content beside the
        // name, outside the diagram, so it stays visible when the diagram is hidden.
        var ball = ChordBalls.Build(Anchored.TopLeft(16, 16, 60, 60));
        Fretboard = Fretboards.Build(FretboardMeasures.Library, withNames: true, ball);
        Fretboard.Object.Add(new FillScaled());
        // Both hearts occupy the same place, and ShowFavourites keeps just one of them active.
        _addFavourite = BuildHeartButton("heart", "text-secondary", addFavourite);
        _removeFavourite = BuildHeartButton("heart-filled", "action-primary", removeFavourite);
        _playButton = BuildRoundButton("volume", 74, PlayChord);
        _rotateButton = BuildRoundButton("rotate", 20, ToggleChordDiagramRotation).With(_rotateIcon);
        _noDiagramMessage = BuildMessage("No diagram", "This chord has no diagram in your tuning yet.");
        _noVideoMessage = BuildMessage("No video", "Nobody has filmed this chord in your tuning yet.");
        _noFavouritesMessage = BuildMessage("No favourites yet", "Tap the heart beside a chord to find it here.");
        _oneFavouriteHint = Parts.Text(
            "Tap more hearts to fill this list.", "Caption 1", Anchored.Bottom(20, 8, 64),
            align: HorizontalAlignment.Center);
        var diagramRect = Anchored.Inside(16, 97, 16, 33);
        var videoRect = Anchored.Top(255, 148, 16);
        var wideVideoRect = Anchored.Inside(16, 84, 16, 16);
        Video.Object.Add(RectNode.Fill());
        _diagram = new("Diagram")
        {
            diagramRect,
            Responsive.Layouts(diagramRect, Anchored.Inside(16, 84, 70, 30), Anchored.Inside(64, 110, 64, 40)),
            Fretboard,
        };
        // The area itself is not switched; ShowVideo switches only the video's object inside it.
        SceneObject video = new("Video area")
        {
            videoRect, Responsive.Layouts(videoRect, wideVideoRect, Anchored.Inside(24, 110, 24, 24)),
            new SceneObject("Screen") { new TopAligned { ContentSize = VideoShape }, Video.Object },
        };
        _chordContent = new("Chord")
        {
            ball, new SceneObject("Name") { Anchored.Inside(90, 20, 62, 0), _nameLabel },
            new SceneObject("Advice") { Anchored.Inside(90, 52, 62, 0), _adviceLabel }, _addFavourite, _removeFavourite,
            _diagram, _noDiagramMessage, _playButton, _rotateButton, video, _noVideoMessage, _oneFavouriteHint, _sound,
        };
        var cardRect = Anchored.Top(504, 226, PageFrame.Margin);
        Object = Cards.Card("Card", cardRect)
            .With(Responsive.Layouts(cardRect, Anchored.Inside(514, 0, 32, 16), Anchored.Inside(672, 0, 32, 24)))
            .With(_chordContent, _noFavouritesMessage);
    }

    public SceneObject Object { get; }

    public TirroFretboard Fretboard { get; }

    public VideoFrame Video { get; } = new();

    /// <summary>Shows whether the chord is a favourite. Without any favourites, a hint takes the chord's
    /// place.</summary>
    public void ShowFavourites(bool isFavourite, bool isOnlyFavourite, bool hasNoFavourites)
    {
        // Hiding the parent leaves the state of each part below it alone, so what Draw and
        // ShowVideo set is still there when the chord returns.
        _chordContent.Active = !hasNoFavourites;
        _noFavouritesMessage.Active = hasNoFavourites;
        _oneFavouriteHint.Active = isOnlyFavourite;
        _addFavourite.Active = !isFavourite;
        _removeFavourite.Active = isFavourite;
    }

    /// <summary>Shows a chord with its diagram, or with a message if it has none in the learner's tuning.</summary>
    public void Draw(string chord)
    {
        // Without a fingering there is nothing to look the chord up in, and the card keeps what it
        // showed before.
        if (Fretboard.FretboardFingering is not { } chords)
            return;
        var isKnown = true;
        // The name is set before the lookup, so a chord without a diagram still shows its name
        // above the message.
        _nameLabel.Text = ChordNames.GetSpokenName(chord);
        try
        {
            // An earlier unknown chord may have left the fretboard inactive, so it is switched on
            // before the new chord is set.
            Fretboard.Object.Active = true;
            Fretboard.SetChord(chord, true);
            _adviceLabel.Text = OfferedChords.DescribeFingers(chords, chord);
        }
        catch (KeyNotFoundException)
        {
            // Reached if either call above lacks the chord. The advice is emptied, or that of the
            // previous chord would remain.
            isKnown = false;
            _adviceLabel.Text = "";
        }

        // Sets these parts outright in both cases, which gives ShowVideo a fresh state to narrow.
        Fretboard.Object.Active = _rotateButton.Active = _playButton.Active = isKnown;
        _noDiagramMessage.Active = !isKnown;
    }

    /// <summary>Shows the video in place of the diagram, or hides it. It has to follow <see cref="Draw"/>, which shows
    /// the diagram's buttons. A video that is already open continues.</summary>
    public void ShowVideo(bool isVideo, ChordInfo video, bool playByDefault)
    {
        var hasVideo = !string.IsNullOrEmpty(video.videoUrl);
        _diagram.Active = !isVideo;
        // These can only switch a part off, never on. For a chord without a diagram, Draw has
        // already hidden the play button, and it stays hidden even when isVideo is false.
        _playButton.Active &= !isVideo;
        _rotateButton.Active &= !isVideo;
        _noDiagramMessage.Active &= !isVideo;
        _noVideoMessage.Active = isVideo && !hasVideo;
        // Replaces the finger advice from Draw, but only while a video is shown and the note isn't
        // empty. The next Draw writes the advice again.
        if (isVideo && hasVideo && VideoInstrumentNote.Text.Value is { Length: > 0 } note)
            _adviceLabel.Text = note;
        Video.Object.Active = hasVideo;
        // Records compare by value, so an equal name, address and picture count as the same video
        // even in a new instance. Returning here leaves the player untouched when the card is
        // merely redrawn.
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
        // Both the fingering and a chord are needed to find the sound; until both are there, a tap
        // does nothing.
        if (Fretboard is not { FretboardFingering: { } chords, Chord: { } chord })
            return;
        SoundProblem.Show();
        _sound.Clip = StrumSounds.GetDownstroke(chords, chord);
        _sound.Play();
    }

    private void ToggleChordDiagramRotation()
    {
        // The orientation is read before it changes, and the icon is updated from the new one
        // afterwards.
        var isUpright = Fretboard.Orientation == FretBoardOrientation.Vertical;
        Fretboard.SetFretboardOrientation(
            isUpright ? FretBoardOrientation.Horizontal : FretBoardOrientation.Vertical);
        _rotateIcon.UpdateImage(Fretboard.Orientation);
        // Width and height change places with the orientation: 200 by 300 becomes 300 by 200, and
        // a second tap restores it.
        var size = Fretboard.Rect.SizeDelta;
        Fretboard.Rect.SizeDelta = new(size.Y, size.X);
    }

    private static SceneObject BuildHeartButton(string icon, string colour, Action clicked) =>
        Buttons.Icon(icon, clicked, Anchored.TopRight(14, 24, ButtonSize, ButtonSize), colour);

    /// <summary>
    /// The bottom value is the distance from the card's lower edge to the button's. The rotate
    /// button at 20 reaches up to 20 + 44 = 64, which leaves a gap of 10 below the volume button at
    /// 74. A larger ButtonSize would use up that gap.
    /// </summary>
    private static SceneObject BuildRoundButton(string icon, float bottom, Action clicked) => Buttons.Round(
        icon, clicked, new()
        {
            Anchor = new(1, 0), Pivot = new(1, 0), Position = new(-14, bottom), SizeDelta = new(ButtonSize, ButtonSize),
        },
        background: "surface-sunken");

    /// <summary>
    /// Messages begin inactive, so none is seen until Draw, ShowVideo or ShowFavourites switches it
    /// on.
    /// </summary>
    private static SceneObject BuildMessage(string title, string more) => new(title, active: false)
    {
        Anchored.Middle(260, 80), new VerticalGroup { Spacing = 6, ForceExpand = (true, false) },
        new SceneObject("Title") { Parts.Label(title, "Title 1", align: HorizontalAlignment.Center) },
        new SceneObject("More") { Parts.Label(more, "Body 1", align: HorizontalAlignment.Center) },
    };
}
