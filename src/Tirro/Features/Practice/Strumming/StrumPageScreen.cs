/*
 * Builds the object tree of a strumming page and passes the page's choices on to the parts that
 * draw, sound and time the pattern. The constructor wires everything once: taps go to methods of
 * the page or straight to the strumming objects, and their events come back to the play icon. For
 * each model, the page calls ShowPattern and EnableStrumPractice first, then PreparePattern if the
 * pattern is known, and Resume last if there is a checkpoint. The tempo is held twice, by the
 * slider and by the player, so code here changes it through SetTempo. The start panel and the
 * transport share one panel and take turns in it.
 */
using Modules.Audio;
using Modules.Content.Music;
using Orvo.Music.Strum;
using Orvo.Remoting.Storage;
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;
using Tirro.UI;
using static Tirro.Practice.StrumPageViewContent;

namespace Tirro.Practice;

/// <summary>Builds the visible parts and the sounds of a strumming page.</summary>
internal sealed class StrumPageScreen
{
    private const float TabsHeight = 44;
    /// <summary>
    /// Room for the picking label: its height of 20 and the gap of 8 between it and the panel.
    /// </summary>
    private const float PickingHeight = 28;

    /// <summary>The maximum number of chords, since a link may contain any number.</summary>
    private const int MaxChords = 8;

    /// <summary>
    /// The position in this array is also the number of the segment, both when the learner taps one
    /// and when Resume marks one, so titles, seconds and segments must keep the same order.
    /// </summary>
    private static readonly (string Title, float Seconds)[] PracticeLengths =
        [("30 s", 30), ("1 min", 60), ("2 min", 120)];

    private readonly bool _isSongPage;
    private readonly StrumLayout _layout;
    private readonly SceneObject _picture;
    private readonly StrumTempoSlider _tempo;
    private readonly StrumSound _sound = new();
    private readonly SceneObject _pictureFrame;
    private readonly SceneObject _noPattern;
    private readonly SceneObject _transport;
    private readonly SceneObject _startPanel;
    private readonly SceneObject _lengths;
    private readonly SceneObject _tutorialButton;

    /// <summary>The space of the missing tutorial button, so that the play button stays in the middle.</summary>
    private readonly SceneObject _noTutorial =
        new("No tutorial") { Anchored.Middle(BackingTrackToggle.Size, BackingTrackToggle.Size) };

    private readonly SceneObject _playButton;
    private readonly SimplePageToggle _sections;
    /// <summary>
    /// One chord in the tempo trainer; elsewhere two, on the hand's picture and on the video, as
    /// these replace each other. PreparePattern gives them the same chords, so switching the
    /// section doesn't change what is shown.
    /// </summary>
    private readonly HeldChord[] _heldChords;
    private readonly TextLabel _pickingLabel =
        Parts.Label("", "Caption 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
    private readonly Icon _playIcon = new() { Shape = Theme.Icon("play"), Colour = Theme.Colour("icon-on-action") };

    /// <summary>
    /// Runs while the page's own constructor waits for it, so the page's Strumming and Practice
    /// can't be used yet. Of the page, the code reads ExerciseType, which must be set before, and
    /// otherwise just hands its methods on as callbacks.
    /// </summary>
    public StrumPageScreen(StrumPageViewContent page)
    {
        var isTrainer = page.ExerciseType == ExerciseTypes.TempoTraining;
        _isSongPage = page.ExerciseType == ExerciseTypes.StrumKaraoke;
        _layout = new() { Top = _isSongPage ? TabsHeight : 0 };
        var trainer = isTrainer ? new TempoTrainerPicture() : null;
        var hand = isTrainer ? null : new StrummingPicture();
        // Exactly one of trainer and hand exists, as both depend on isTrainer; that is why hand
        // can't be null here.
        _picture = trainer?.Object ?? hand!.Object;
        _heldChords = trainer is not null ? [trainer.Chord]
            : [BuildHeldChord(_picture, 132), BuildHeldChord(Video.Object, 122)];
        foreach (var held in _heldChords)
            held.InstrumentChanged += _sound.SetInstrument;
        SoundSource drums = new() { IsLooping = true };
        StrumBackingTrackPlayer backing = new() { AudioSource = drums };
        var indicator = StrumRow.Build(Anchored.Middle(StrumRow.Width, StrumRow.Height), out var slider);
        Pattern = indicator.Object;
        Strumming = new()
        {
            StrumIndicator = indicator, SliderMover = slider, Picture = hand, Strumminator = _sound.Strokes,
            ClickStrumminator = _sound.Clicks, StrumBackingTrackPlayer = backing, Metronome = trainer?.Metronome,
            Video = Video, HeldChords = _heldChords,
        };
        // The toggle needs the strumming object in its constructor, and the strumming object needs
        // the toggle, so this property is filled in afterwards.
        BackingTrackToggle sounds = new(Strumming);
        Strumming.BackingTrackToggle = sounds;
        Practice = new(Strumming, isTrainer ? "Keep up a consistent tempo!" : "Strum along!");
        _tempo = new(Strumming.SetTempo);
        _tutorialButton = Buttons.Round(
            "video", page.OpenTutorial, Anchored.Middle(BackingTrackToggle.Size, BackingTrackToggle.Size),
            background: "surface-sunken", iconSize: BackingTrackToggle.IconSize);
        _tutorialButton.Name = "Watch Tutorial";
        // Hidden until ShowTutorial finds that the pattern has a video lesson; until then
        // _noTutorial holds its place in the row.
        _tutorialButton.Active = false;
        _playButton = BuildPlayButton(page.ToggleStrumming);
        // The tempo slider, the play button and the tutorial button must exist by now, since
        // BuildTransport reads them from their fields. In the same way, BuildStartPanel needs
        // _lengths.
        _transport = BuildTransport(sounds);
        _lengths = Segments.Build(
            [.. PracticeLengths.Select(static length => length.Title)], 1,
            index => Practice.SetupStrummingTime(PracticeLengths[index].Seconds),
            Anchored.Top(Segments.Height, 16, PageFrame.Margin)).With(new MaxFormWidth());
        _startPanel = BuildStartPanel(page.BeginStrumming);
        Panel = new("Panel")
        {
            _layout.Panel, new RoundedImage { Radius = new(28, 28, 0, 0), Shadow = Theme.Elevation("bar") },
            new PageFooter(), _transport, _startPanel,
        };
        // Both sections share this event, which carries the section's number to the page, where
        // the choice is saved. Video is 0 and the picture is 1, in Highlight as in the segments
        // below.
        SceneEvent<int> sectionShown = new() { page.ShowStrumPage };
        _sections = new()
        {
            Highlight = [Video.Object, _picture], OnClickSection = [sectionShown, sectionShown],
        };
        Sections = Segments.Build(
            ["Video", "Pattern"], 1, _sections.SelectButton, _layout.Sections, ["video", "strumming-hand"])
            .With(_sections);
        _pictureFrame = new("Picture")
        {
            _layout.Picture, _picture.With(new FillScaled()), Video.Object, Practice.Countdown,
        };
        if (trainer is not null)
            _pictureFrame.Add(trainer.WidthFitter);
        _noPattern = BuildNoPatternMessage();
        // Each rectangle of the layout goes into the object that it places, so StrumLayout can
        // move the parts without knowing them.
        Object = new("Strumming")
        {
            RectNode.Fill(), _layout, Strumming, backing, drums,
            new SceneObject("Example") { _sound.Strokes, _sound.Strokes.Aud },
            new SceneObject("Clicks") { _sound.Clicks, _sound.Clicks.Aud },
            _pictureFrame, new SceneObject("Row") { _layout.Pattern, Pattern.With(new FillScaled()) }, Sections,
            new SceneObject("Time") { _layout.Time, Practice.Object }, Panel, _noPattern,
            new SceneObject("Top") { _layout.Head, BuildHead(page.Explain) },
        };
        if (_isSongPage)
        {
            Object.Add(PracticeLayout.PlaceTask(SongTabs.Build(1), new SceneObject("Picking")
            {
                Anchored.Bottom(20, StrumLayout.PanelHeight + 8), _pickingLabel,
            }));
        }

        // One handler serves all three events, because it reads IsPlaying instead of relying on
        // which event came. This needs IsPlaying to have its new value when the event is raised.
        Strumming.OnStrumStarted.AddListener(ShowPlaying);
        Strumming.OnStrumStarted.AddListener(SoundProblem.Show);
        Strumming.OnStrumPaused.AddListener(ShowPlaying);
        Strumming.OnStrumStopped.AddListener(ShowPlaying);
    }

    public SceneObject Object { get; }

    public SceneObject Pattern { get; }

    public SceneObject Panel { get; }

    /// <summary>
    /// Whether this is active also tells the page's ShowStrumPage if the learner had a choice, and
    /// so if a section is saved.
    /// </summary>
    public SceneObject Sections { get; }

    public TextLabel Title { get; } =
        Parts.Label("", "Title 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle);

    public TirroStrumming Strumming { get; }

    public TimedStrumming Practice { get; }

    /// <summary>
    /// Created by the initialiser, before the constructor's body, which already puts a chord on it.
    /// </summary>
    public StrumVideo Video { get; } = new();

    /// <summary>Shows the pattern, or a message if there is none.</summary>
    public void ShowPattern(bool isAvailable)
    {
        _noPattern.Active = !isAvailable;
        Pattern.Active = _pictureFrame.Active = Panel.Active = isAvailable;
        // The section switch and the tutorial button stay as they are here, since they depend on
        // the pattern's video and lesson, which the page looks up next.
        if (isAvailable)
            return;
        Sections.Active = false;
        ShowTutorial(false);
    }

    /// <summary>Shows or hides the time, and the choice of how long to practise.</summary>
    public void EnableStrumPractice(bool isEnabled)
    {
        // Setting HasTime also lays out the page again, so the picture gives up or regains the
        // space of the time. Without a timed practice, the play button is there at once.
        Practice.Object.Active = _layout.HasTime = isEnabled;
        ShowStartPanel(isEnabled);
    }

    /// <summary>Shows or hides the button to the pattern's tutorial.</summary>
    public void ShowTutorial(bool isAvailable)
    {
        _tutorialButton.Active = isAvailable;
        _noTutorial.Active = !isAvailable;
    }

    /// <summary>Shows the choice of how long to practise, in place of the play button.</summary>
    public void ShowStartPanel(bool isShown)
    {
        // Exactly one of the two is active. The start button and the play button both use the
        // space key, so showing them together would give it two meanings.
        _startPanel.Active = isShown;
        _transport.Active = !isShown;
    }

    /// <summary>Shows or hides the switch between video and pattern.</summary>
    public void ShowSectionSwitch(bool isAvailable) => Sections.Active = _layout.HasSections = isAvailable;

    public void ShowSection(StrumPageState section)
    {
        // Marks the segment, then switches the part shown. The cast requires the values of
        // StrumPageState to follow the order of the segments. ShowSectionSwitch should come first,
        // because the page saves a section if the switch is active.
        Sections.GetOrAdd<MultiToggle>().SelectedIndex = (int)section;
        _sections.SelectButton((int)section);
    }

    /// <summary>What the learner has chosen and done so far.</summary>
    public StrumCheckpoint Checkpoint =>
        new(Practice.StrumTargetTime, Practice.PractisedSeconds, _tempo.RelativeTempo);

    /// <summary>Prepares the page for a pattern, which doesn't play yet.</summary>
    /// <param name="pattern">The strokes.</param>
    /// <param name="info">The id, title and metre of the pattern.</param>
    /// <param name="attributes">The chords to strum, and the maximum tempo.</param>
    /// <param name="tempo">The tempo at the beginning, in beats a minute.</param>
    public void PreparePattern(StrummingPattern pattern, StrumInfo info, ISongMusicAttributes attributes, float tempo)
    {
        var picked = UkuleleModel.TranslateStrings(
            attributes.Picking, CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning);
        _pickingLabel.Text = picked.Count == 0 ? ""
            : $"The song picks {string.Join(' ', picked.Select(ChordNames.GetPrintedName))}. This strum fits it, too.";
        // Lays out the page again, with 28 left free above the panel if there is a picking to
        // name, and nothing otherwise.
        _layout.Bottom = picked.Count == 0 ? 0 : PickingHeight;
        Strumming.Init(pattern);
        // Chords without recorded strokes are dropped before the list is cut, so they don't use up
        // places. On a song's page the first playable chord remains; elsewhere, ten playable
        // chords from a link become the third to the tenth.
        var playable = attributes.Chords.Where(PackagedSounds.HasStrokes);
        // The newest chords come last.
        string[] chords = [.. _isSongPage ? playable.Take(1) : playable.TakeLast(MaxChords)];
        // The chord pictures start at index 0 and the sound uses the same list, so it must not be
        // empty, even if a link names no playable chord.
        if (chords.Length == 0)
            chords = ["C"];
        foreach (var held in _heldChords)
            held.Show(chords, 0);
        StrumTempoRange range = StrumTempoRange.Of(StrumTempoRange.ValidOrNull(attributes.Tempo), tempo);
        SongAttributes song = new()
        {
            Tempo = range.Maximum, Strum = info.strumId, TimeSignature = new(info.beats, info.beatType, 0),
        };
        _sound.Prepare(pattern, song, chords);
        Strumming.StrumBackingTrackPlayer.SetBackingTrack(info.strumId);
        // The cast cuts off fractions, so a maximum of 92.5 shows as 92. It comes before SetTempo,
        // so that the slider is refreshed with this pattern's maximum and not the former one. With
        // a maximum of 120 and an initial tempo of 90, the relative tempo is 0.75.
        _tempo.OriginalTempo = (int)range.Maximum;
        SetTempo(range.Initial / range.Maximum);
        // Counts in one bar, such as three beats in 3/4.
        Practice.CountInBeats = info.beats;
        // Hands the current target back in, so the length that the learner has chosen stays the
        // same for the new pattern.
        Practice.SetupStrummingTime(Practice.StrumTargetTime);
    }

    /// <summary>Returns to where the learner has left the page.</summary>
    public void Resume(StrumCheckpoint checkpoint)
    {
        // Resume must follow PreparePattern, which sets the tempo and the time itself and would
        // overwrite these.
        SetTempo(checkpoint.RelativeTempo);
        // Comparing floats exactly works because the lengths are whole numbers, stored without
        // rounding. A target that isn't in the list gives -1.
        _lengths.GetOrAdd<MultiToggle>().SelectedIndex =
            Array.FindIndex(PracticeLengths, length => length.Seconds == checkpoint.TargetSeconds);
        Practice.SetupStrummingTime(checkpoint.TargetSeconds);
        // Nothing was practised yet, so the start panel stays, with the saved length. With 25 of
        // 60 seconds done, the code goes on: the practice is set to 25, and the play button
        // replaces the start panel.
        if (checkpoint.PractisedSeconds <= 0)
            return;
        Practice.Resume(checkpoint.PractisedSeconds);
        ShowStartPanel(false);
    }

    /// <summary>
    /// Keeps the slider and the player at the same tempo. The value is a share of the page's
    /// maximum, so 1 is full speed.
    /// </summary>
    private void SetTempo(float relativeTempo)
    {
        _tempo.RefreshStrummingTempoDisplay(relativeTempo);
        Strumming.ChangeTempo(relativeTempo);
    }

    /// <summary>Adds the chord to a corner of the picture, away from the strumming hand.</summary>
    private static HeldChord BuildHeldChord(SceneObject picture, float width)
    {
        var held = HeldChord.BuildFlat(Anchored.Inside(8, 4, 8, 4));
        // The height follows from the width, so 132 gives a card about 84 high.
        picture.Add(new SceneObject("Held")
        {
            Anchored.TopLeft(10, 10, width, 0.64f * width),
            new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") }, held,
        });
        return held;
    }

    private void ShowPlaying() => _playIcon.Shape = Theme.Icon(Strumming.IsPlaying ? "pause" : "play");

    private SceneObject BuildHead(Action explain) => PracticeLayout.BuildTitleBar(
        new SceneObject("Name") { PracticeLayout.TitleRect, Title }, explain, "back");

    private SceneObject BuildPlayButton(Action toggle)
    {
        var button = Buttons.Primary("", toggle, Anchored.Middle(72, 72)).With(new Shortcut { Key = Key.Space });
        button.Name = "Play";
        return button.With(new SceneObject("Sign") { Anchored.Middle(36, 36), _playIcon });
    }

    /// <summary>Builds the play button, with the switches for the sounds beside it.</summary>
    private SceneObject BuildTransport(BackingTrackToggle sounds) => new("Transport")
    {
        RectNode.Fill(),
        new SceneObject("Tempo") { Anchored.Top(44, 7, PageFrame.Margin), new MaxFormWidth(), _tempo.Object },
        new SceneObject("Buttons")
        {
            Anchored.Bottom(72, 12),
            new HorizontalGroup { Spacing = 14, Alignment = new(0.5f, 0.5f), ControlSize = (false, false) },
            sounds.Metronome, sounds.ExampleUke, _playButton, sounds.BackingTrack, _tutorialButton, _noTutorial,
        },
    };

    private SceneObject BuildStartPanel(Action begin) => new("Start panel", active: false)
    {
        RectNode.Fill(), _lengths,
        Buttons.Primary("Start", begin, Anchored.Bottom(Buttons.Height, 20, PageFrame.Margin))
            .With(new MaxFormWidth()).With(new Shortcut { Key = Key.Space }),
    };

    /// <summary>
    /// Hidden until ShowPattern reports a missing pattern. The link in its button is read by
    /// StrumPageView: 8-1 names the pattern, 60 is the tempo to begin with, and the chord is C, as
    /// the link gives none.
    /// </summary>
    private static SceneObject BuildNoPatternMessage() => new("No pattern", active: false)
    {
        Anchored.Middle(300, 290), new VerticalGroup { Spacing = 12, ForceExpand = (true, false) },
        new SceneObject("Sign") { new LayoutElement { Preferred = new(-1, 96) }, Pictures.Empty("strumming-hand") },
        new SceneObject("Title") { Parts.Label("No pattern here", "Heading 2", align: HorizontalAlignment.Center) },
        new SceneObject("Words")
        {
            Parts.Label(
                "Nobody has written down this one. Try the island strum, it fits almost everything.", "Body 1",
                align: HorizontalAlignment.Center),
        },
        Buttons.Primary(
            "Island strum", static () => RouterSingleton.PushUrl("practice/strum/8-1?bpm=60"),
            Anchored.Middle(300, 52)),
    };
}
