using Modules.Audio;
using Modules.Audio.Strumming;
using Modules.Content.Music;
using Orvo.Music.Strum;
using Orvo.Remoting.Storage;
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.PlayAlong;
using Tirro.Shell;
using Tirro.UI;
using static Tirro.Practice.StrumPageViewContent;

namespace Tirro.Practice;

/// <summary>What is seen and heard of a pattern.</summary>
internal sealed class StrumPageScreen
{
    private const float PanelHeight = 152, TabsRoom = 44, Below = 66;

    /// <summary>That take turns. A link may name any number.</summary>
    private const int MostChords = 8;

    private static readonly (string Title, float Seconds)[] Lengths = [("30 s", 30), ("1 min", 60), ("2 min", 120)];

    /// <summary>Taken by the tabs of a song.</summary>
    private readonly float _top;

    private readonly StrummingPicture _picture = new();
    private readonly StrummingTempo _tempo;
    private readonly Strumminator _strumminator, _clickStrumminator;
    private readonly SceneObject _stage, _noPattern, _transport, _start, _tutorial;
    private readonly SimplePageToggle _sections;
    private readonly BelowSections _belowSections;
    private readonly HeldChord[] _held;
    private readonly TextLabel _picking =
        Parts.Label("", "Caption 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
    private readonly Icon _playSign = new() { Shape = Looks.Icon("play"), Colour = Looks.Colour("icon-on-action") };

    public StrumPageScreen(StrumPageViewContent page)
    {
        var isTrainer = page.ExerciseType == ExerciseTypes.TempoTraining;
        var isOfSong = page.ExerciseType == ExerciseTypes.StrumKaraoke;
        _top = isOfSong ? TabsRoom : 0;
        _held = isTrainer
            ? [new(Place.Left(20, HeldChord.Width, HeldChord.Height))]
            : [Above(_picture.Object, 160), Above(Video.Object, 122)];
        Trainer = isTrainer ? new(_held[0]) : null;
        _strumminator = Loop(usesMetronome: false);
        _clickStrumminator = Loop(usesMetronome: true);
        SoundSource drums = new() { Loop = true };
        StrumBackingTrackPlayer backing = new() { AudioSource = drums };
        var indicator = StrumRow.Build(Place.Top(StrumRow.Height - 12, Below + _top, PageFrame.Margin), out var slider);
        Pattern = indicator.Object;
        Strumming = new()
        {
            StrumIndicator = indicator, SliderMover = slider, Picture = _picture, Strumminator = _strumminator,
            ClickStrumminator = _clickStrumminator, StrumBackingTrackPlayer = backing, Metronome = Trainer?.Metronome,
            Video = Video, HeldChords = _held,
        };
        BackingTrackToggle sounds = new(Strumming);
        Strumming.BackingTrackToggle = sounds;
        Practice = new(Strumming, isTrainer ? "Keep up a consistent tempo!" : "Strum along!");
        _tempo = new(Strumming.SetTempo);
        _tutorial = Buttons.Round("video", page.OpenTutorial, ground: "surface-sunken");
        (_tutorial.Name, _tutorial.Active) = ("Watch Tutorial", false);
        _transport = Transport(sounds, page.ToggleStrumming);
        _start = Start(page.BeginStrumming);
        Panel = new("Panel")
        {
            Place.Bottom(PanelHeight), new RoundedImage { Radius = new(28, 28, 0, 0), Shadow = Looks.Elevation("bar") },
            _transport, _start,
        };
        SceneEvent<int> sectionShown = new() { page.ShowStrumPage };
        _sections = new()
        {
            Highlight = [Video.Object, _picture.Object], OnClickSection = [sectionShown, sectionShown],
        };
        Sections = BuildSections();
        _belowSections = new(Sections, Below + _top);
        Pattern.Add(_belowSections);
        _stage = PracticeFrame.Chords(
            266 + _top, 216, Together(_picture.Object, Trainer?.Object),
            isTrainer ? 24 : 16 + Segments.Height + 12, PanelHeight)
            .With(Video.Object, Practice.Countdown);
        _noPattern = NoPattern();
        Object = new SceneObject("Strumming")
        {
            RectNode.Fill(), Strumming, backing, drums,
            new SceneObject("Example") { _strumminator, _strumminator.Aud },
            new SceneObject("Clicks") { _clickStrumminator, _clickStrumminator.Aud },
            _stage,
        };
        Object.Add(PracticeFrame.Task(
            PracticeFrame.Middle(PanelHeight, Pattern), Sections, Practice.Object, PracticeFrame.Bar(Panel), _noPattern,
            Head(page.Explain)));
        if (isOfSong)
            Object.Add(PracticeFrame.Task(SongTabs.Build(
                1, Place.At(PageFrame.Margin, PageFrame.TitleHeight, SongTabs.Width, SongTabs.Height)),
                new SceneObject("Picking")
                {
                    Place.Bottom(20, PanelHeight + 16), _picking,
                    Screens.Places(Place.Bottom(20, PanelHeight + 16), Place.Bottom(18, PanelHeight)),
                }));
        Strumming.OnStrumStarted.AddListener(ShowPlaying);
        Strumming.OnStrumPaused.AddListener(ShowPlaying);
        Strumming.OnStrumStopped.AddListener(ShowPlaying);
    }

    public SceneObject Object { get; }

    public SceneObject Pattern { get; }

    public SceneObject Panel { get; }

    public SceneObject Sections { get; }

    public TextLabel Title { get; } =
        Parts.Label("", "Title 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle);

    public TirroStrumming Strumming { get; }

    public TimedStrumming Practice { get; }

    public StrumVideo Video { get; } = new();

    public TempoTrainerCard? Trainer { get; }

    /// <summary>Without a pattern there is nothing to play.</summary>
    public void ShowPattern(bool isThere)
    {
        _noPattern.Active = !isThere;
        Pattern.Active = _stage.Active = Panel.Active = isThere;
        if (isThere)
            return;
        Sections.Active = false;
        ShowTutorial(false);
    }

    /// <summary>The learner chooses a time, and sees how much of it is left.</summary>
    public void EnableStrumPractice(bool isEnabled)
    {
        Practice.Object.Active = isEnabled;
        ShowStart(isEnabled);
    }

    /// <summary>The way to the video that teaches the pattern.</summary>
    public void ShowTutorial(bool isThere) => _tutorial.Active = isThere;

    /// <summary>How long will it be?</summary>
    public void ShowStart(bool isShown) => (_start.Active, _transport.Active) = (isShown, !isShown);

    /// <summary>Whether there is a video to choose.</summary>
    public void ShowSections(bool isThere)
    {
        Sections.Active = isThere;
        _belowSections.Refresh();
    }

    public void ShowSection(StrumPageState section)
    {
        Sections.Require<MultiToggle>().SelectedIndex = (int)section;
        _sections.SelectButton((int)section);
    }

    public void Begin(StrummingPattern pattern, StrumInfo info, ISongMusicAttributes attributes, float tempo)
    {
        _picking.Text = attributes.Picking.Count == 0 ? ""
            : $"The song picks {string.Join(' ', attributes.Picking)}. This strum fits it, too.";
        Strumming.Init(pattern);
        string[] chords = [.. attributes.Chords.Where(PackagedSounds.HasStrums).Take(_top > 0 ? 1 : MostChords)];
        if (chords.Length == 0)
            chords = ["C"];
        foreach (var held in _held)
            held.Show(chords, 0);
        StrumTempo range = StrumTempo.Of(StrumTempo.Playable(attributes.Tempo), tempo);
        _strumminator.ChordsList = [.. chords.Distinct()];
        _strumminator.Clips = [.. _strumminator.ChordsList.SelectMany(PackagedSounds.StrumsOf)];
        _strumminator.Init();
        SongAttributes song = new()
        {
            Tempo = range.Whole, Strum = info.strumId, TimeSignature = new(info.beats, info.beatType, 0),
        };
        _strumminator.GenerateStrumming(song, pattern, chords);
        // Only the beats click.
        _clickStrumminator.Init();
        _clickStrumminator.GenerateStrumming(
            song, new StrummingPattern(
                pattern.Strokes.Select(static _ => new Stroke(StrokeType.None, 0)), pattern.Duration, ""), []);
        Strumming.StrumBackingTrackPlayer.SetBackingTrack(info.strumId);
        _tempo.OriginalTempo = (int)range.Whole;
        _tempo.RefreshStrummingTempoDisplay(range.Wanted / range.Whole);
        Strumming.ChangeTempo(range.Wanted / range.Whole);
        Practice.SetupStrummingTime(Practice.StrumTargetTime);
    }

    /// <summary>In the corner of a picture, where the strumming hand doesn't come.</summary>
    private static HeldChord Above(SceneObject picture, float width)
    {
        HeldChord held = new(Place.Inside(10, 8, 10, 8));
        picture.Add(new SceneObject("Held")
        {
            Place.At(10, 10, width, 0.64f * width),
            new RoundedImage { Radius = Cards.Radius, Shadow = Looks.Elevation("1") }, held,
        });
        return held;
    }

    /// <summary>The picture, and what stands below it.</summary>
    private static SceneObject Together(SceneObject picture, SceneObject? below)
    {
        var height = StrummingPicture.Height + (below is null ? 0 : 16 + TempoTrainerCard.Height);
        return new SceneObject("Picture")
        {
            Place.Middle(StrummingPicture.Width, height),
            new SceneObject("Hand") { Place.Top(StrummingPicture.Height), picture },
        }.With(below is null ? [] : [new SceneObject("Trainer") { Place.Bottom(TempoTrainerCard.Height), below }]);
    }

    private static Strumminator Loop(bool usesMetronome) => new()
    {
        Aud = new() { Loop = true }, TakesTurns = true, UseMetronome = usesMetronome, SamplesPerChord = 3,
        MetronomeSamples = PackagedSounds.Clicks,
    };

    /// <summary>Above what they switch. On a wide screen that is the other half.</summary>
    private SceneObject BuildSections()
    {
        RectNode upright = Place.Top(Segments.Height, Below + _top, PageFrame.Margin);
        RectNode wide = Place.Top(Segments.Height, 16, PageFrame.Margin);
        (wide.AnchorMin, wide.AnchorMax) = (new(1), new(2, 1));
        return Segments.Build(
            ["Video", "Pattern"], 1, _sections.SelectButton, upright, ["video", "strumming-hand"]).With(_sections)
            .With(Screens.Places(upright, wide));
    }

    private void ShowPlaying() => _playSign.Shape = Looks.Icon(Strumming.IsPlaying ? "pause" : "play");

    private SceneObject Head(Action explain) => PracticeFrame.Head(
        new SceneObject("Name") { PracticeFrame.TitlePlace, Title }, explain, "back");

    private SceneObject PlayButton(Action toggle)
    {
        var button = Buttons.Primary("", toggle, Place.Middle(68, 68)).With(new Shortcut { Key = Key.Space });
        button.Name = "Play";
        return button.With(new SceneObject("Sign") { Place.Middle(32, 32), _playSign });
    }

    private SceneObject Transport(BackingTrackToggle sounds, Action toggle)
    {
        SceneObject row = new("Buttons")
        {
            Place.Bottom(68, 14, PageFrame.Margin), new FormWidth(),
            new HorizontalGroup { Spacing = 16, Alignment = new(0.5f, 0.5f), ControlSize = (false, false) },
        };
        return new("Transport")
        {
            RectNode.Fill(), new SceneObject("Tempo") { Place.Top(44, 12, PageFrame.Margin), new FormWidth(), _tempo.Object },
            row.With(sounds.Metronome, sounds.ExampleUke, PlayButton(toggle), sounds.BackingTrack, _tutorial),
        };
    }

    private SceneObject Start(Action begin) => new("Start panel", active: false)
    {
        RectNode.Fill(),
        Segments.Build(
            [.. Lengths.Select(static length => length.Title)], 1,
            index => Practice.SetupStrummingTime(Lengths[index].Seconds),
            Place.Top(Segments.Height, 16, PageFrame.Margin)).With(new FormWidth()),
        Buttons.Primary("Start", begin, Place.Bottom(Buttons.Height, 20, PageFrame.Margin)).With(new FormWidth()),
    };

    private static SceneObject NoPattern() => new("No pattern", active: false)
    {
        Place.Middle(300, 200), new VerticalGroup { Spacing = 12, ForceExpand = (true, false) },
        new SceneObject("Title") { Parts.Label("No pattern here", "Heading 2", align: HorizontalAlignment.Center) },
        new SceneObject("Words")
        {
            Parts.Label(
                "Nobody has written down this one. Try the island strum, it fits almost everything.", "Body 1",
                align: HorizontalAlignment.Center),
        },
        Buttons.Primary(
            "Island strum", static () => RouterSingleton.PushUrl("practice/strum/8-1?bpm=60"), Place.Middle(300, 52)),
    };
}
