using Modules.Audio.Chords;
using Orvo.UI;
using Tirro.Learning;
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
                OnCompleteSong = { Progression.Complete },
                OnDismissEndScreen = { static _ => DailyChallengeManager.Instance?.CountFeaturedSong() },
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
        SongMovement movement = new();
        SongRoutes routes = new();
        FavouriteSong favourite = new();
        TransportButtons transport = new(() => page?.TogglePause(), movement.Rewind, movement.Skip);
        var types = VersionSwitch.Build(version => page?.HandleVocalButtonEvent(version));
        SongTitle title = new();
        KaraokeChordTracker tracker = new() { Enabled = false };
        MicrophoneChip chip = new(config, () => page?.Chords.Microphone.SetChordInfo());
        KaraokeMicrophone microphone = new() { AudioInput = tracker, Chip = chip };
        SceneObject container = new("Rows") { Place.Top(0, margin: PlayAlongPlaces.Margin) };
        TirroKaraokeScrollingPlayback rows = new()
        {
            Container = container, BarPositionConfigs = PlayAlongPlaces.Rows,
        };
        SceneObject scroll = new("Scroll") { rows, container };
        ChordFollower chords = new(rows, tracker, microphone, movement);
        SongEnding ending = new(routes, movement, tracker, microphone, () => page?.PlayAgain());
        var (chordsPlace, rowsPlace) = (PlayAlongPlaces.Chords(chords.Preview.Object), PlayAlongPlaces.Scroll(scroll));
        var panel = PlayAlongPlaces.Panel();
        var tutorial = PlayAlongTutorial.Build(
            chordsPlace.Rect, rowsPlace.Rect, panel.Rect, () => page?.TutorialDone());
        page = new()
        {
            PauseContent = transport.Pause, Movement = movement, Routes = routes, Favourite = favourite,
            Ending = ending, SongTypeToggle = types, Title = title, Chords = chords, KaraokeTutorial = tutorial,
        };
        return new("Content")
        {
            RectNode.Fill(), page, new SleepBlocker(), new SceneObject("Ears") { tracker, microphone },
            rowsPlace, chordsPlace, panel, PlayAlongPlaces.Transport(transport.Object),
            PlayAlongPlaces.Title(title.Object), PlayAlongPlaces.Microphone(chip.Object),
            PlayAlongPlaces.Close(Buttons.Icon("close", TirrookeView.OnExitPressed, colour: "text-primary")),
            PlayAlongPlaces.Versions(types.Object),
            PlayAlongPlaces.Position(movement.Progress.Object), PlayAlongPlaces.Tempo(movement.Tempo.Object),
            PlayAlongPlaces.Tuner(Buttons.Icon("tuner", page.ToggleTuner, colour: "text-primary")),
            PlayAlongPlaces.Favourite(favourite.Object),
            PlayAlongPlaces.Playlist(routes.PlayListControls.Object),
            PlayAlongPlaces.Menu(Buttons.Icon("three-dots", page.OpenMenu, colour: "text-primary")),
            ending.SelfAssessment.Object, ending.EndScreen.Object, tutorial.Object,
        };
    }
}
