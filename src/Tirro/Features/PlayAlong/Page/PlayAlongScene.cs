using Modules.Audio.Chords;
using Orvo.UI;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// The play-along page, put together.
internal static class PlayAlongScene
{
    private const string TunerAddress = "tune/?navigate_back=True";

    public static SceneObject Build()
    {
        var config = TirrookeConfiguration.Load();
        var loading = LoadingScreen.Build(config.LoadingScreenButtonText, TirrookeView.OnExitPressed);
        PlayListSongInfo songInfo = new();
        loading.Object.Add(songInfo.Object);
        SceneObject content = new("Song") { RectNode.Fill() };
        OrientationToggle turn = new();
        TirrookeView view = new()
        {
            Config = config,
            SceneData = new()
            {
                LoadingScreen = loading, SongInfo = songInfo,
                OnTuneSelected = { static () => RouterSingleton.PushUrl(TunerAddress) },
                OnForceRotateScreen = { turn.ToggleOrientation },
            },
            ViewContainer = new()
            {
                Content = () => Content(config), ContentParent = content,
                VisibilityMode = VisibilityAndActiveStatus.ShowWhenEnabled,
            },
        };
        return new("Play along") { RectNode.Fill(), view, turn, PageFrame.Ground(), content, loading.Object };
    }

    private static SceneObject Content(TirrookeConfiguration config)
    {
        TirrookeViewContent? page = null;
        TransportButtons transport = new(() => page?.TogglePause(), () => page?.Rewind(), () => page?.Skip());
        TirrookeSongProgress progress = new(
            () => page?.OnPositionProgressPointerDown(), () => page?.OnPositionProgressBarDrag(),
            () => page?.OnPositionProgressPointerUp());
        TirrookeTempo tempo = new(
            () => page?.OnTempoBarPointerDown(), () => page?.OnTempoBarDrag(), () => page?.OnTempoBarPointerUp());
        var types = VersionSwitch.Build(version => page?.HandleVocalButtonEvent(version));
        SongTitle title = new();
        ChordPreview chords = new();
        KaraokeChordTracker tracker = new() { Enabled = false };
        MicrophoneChip chip = new(config, () => page?.Microphone.SetChordInfo());
        KaraokeMicrophone microphone = new() { AudioInput = tracker, Chip = chip };
        SceneObject container = new("Rows") { Place.Top(0, margin: PlayAlongPlaces.Margin) };
        TirroKaraokeScrollingPlayback rows = new()
        {
            Container = container, BarPositionConfigs = PlayAlongPlaces.Rows,
        };
        SceneObject scroll = new("Scroll") { rows, container };
        PlayListControls playlist = new(() => page?.PreviousSongInPlaylist(), () => page?.NextSongInPlayList());
        Icon heart = new() { Shape = Looks.Icon("heart") };
        ButtonIconSwap favourite = new()
        {
            Image = heart, On = ("heart-filled", "action-primary"), Off = ("heart", "text-primary"),
        };
        var assessment = SongSelfAssessment.Build();
        WaysOn waysOn = new(() => page?.NextSongInPlayList(), () => page?.PlayAgain());
        EndScreen endScreen = new(
            TirrookeView.OnExitPressed, () => page?.Microphone.SetChordInfo(), () => page?.PlaySlower(),
            () => page?.ShowResults(), waysOn.Object);
        microphone.HearingChanged += endScreen.ShowHearing;
        var (chordsPlace, rowsPlace) = (PlayAlongPlaces.Chords(chords.Object), PlayAlongPlaces.Scroll(scroll));
        var panel = PlayAlongPlaces.Panel();
        var tutorial = PlayAlongTutorial.Build(
            chordsPlace.Rect, rowsPlace.Rect, panel.Rect, () => page?.TutorialDone());
        page = new()
        {
            Rows = rows, PauseContent = transport.Pause, SongProgress = progress, Tempo = tempo, SongTypeToggle = types,
            Title = title, Chords = chords, KaraokeChordTracker = tracker, Microphone = microphone,
            SelfAssessment = assessment, EndScreen = endScreen, WaysOn = waysOn, FavoriteIcon = favourite,
            PlayListControls = playlist, KaraokeTutorial = tutorial,
        };
        return new("Content")
        {
            RectNode.Fill(), page, new SleepBlocker(), new SceneObject("Ears") { tracker, microphone },
            rowsPlace, chordsPlace, panel, PlayAlongPlaces.Transport(transport.Object),
            PlayAlongPlaces.Title(title.Object), PlayAlongPlaces.Microphone(chip.Object),
            PlayAlongPlaces.Close(Buttons.Icon("close", TirrookeView.OnExitPressed, colour: "text-primary")),
            PlayAlongPlaces.Versions(types.Object),
            PlayAlongPlaces.Position(progress.Object), PlayAlongPlaces.Tempo(tempo.Object),
            PlayAlongPlaces.Tuner(Buttons.Icon("tuner", page.ToggleTuner, colour: "text-primary")),
            PlayAlongPlaces.Favourite(Heart(heart, favourite, page.ToggleFavourite)),
            PlayAlongPlaces.Playlist(playlist.Object),
            PlayAlongPlaces.Menu(Buttons.Icon("three-dots", page.OpenMenu, colour: "text-primary")),
            assessment.Object, endScreen.Object, tutorial.Object,
        };
    }

    private static SceneObject Heart(Icon look, ButtonIconSwap state, Action toggle) => new("Favourite")
    {
        new Touchable(), new Button { Clicked = { toggle } }, new FocusRing(), new HoverShade(), state,
        new SceneObject("Heart") { Place.Middle(24, 24), look },
    };
}
