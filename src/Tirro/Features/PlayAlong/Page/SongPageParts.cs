/*
 * Creates the controls of one song page, wires them to each other and to the page, and places them
 * in a single scene tree. The constructor does all the work: it first makes the objects that share
 * the transport, the chord tracker and the microphone, then wraps their scene objects in layout
 * slots, and last adds these to the tree together with the page itself. Afterwards the properties
 * give access to the parts that were built.
 */
using Tirro.Shell;
using Tirro.Songs;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Builds the parts of the song page, and connects them.</summary>
internal sealed class SongPageParts
{
    public SongPageParts(TirrookeViewContent page, TirrookeConfiguration config)
    {
        // The state is read when a neighbouring song is opened, not here, so the page's states
        // needn't exist yet. While paused, the URL of the next song gets no play mode.
        Navigation = new(() => page.States.IsPausing);
        // The microphone, the follower and the ending all receive this one tracker, which starts
        // disabled.
        KaraokeChordTracker tracker = new() { Enabled = false };
        KaraokeMicrophone microphone = new(tracker, config);
        SceneObject container = new("Rows") { Anchored.Top(0, margin: PlayAlongLayout.Margin) };
        TirroKaraokeScrollingPlayback rows = new()
        {
            Container = container, BarPositionConfigs = PlayAlongLayout.RowPositions,
        };
        TransportButtons transport = new(page.TogglePause, SongTransport.Rewind, SongTransport.Skip);
        Pause = transport.Pause;
        Versions = new(SongTransport, page.HandleVocalButtonEvent);
        Follower = new(rows, tracker, microphone, SongTransport);
        // Takes the navigation by value, so that must be assigned before this line.
        Ending = new(Navigation, SongTransport, tracker, microphone, page.PlayAgain);
        var chordsSlot = PlayAlongLayout.PlaceChords(Follower.Preview.Object);
        var rowsSlot = PlayAlongLayout.PlaceRows(new("Scroll") { rows, container });
        var panel = PlayAlongLayout.BuildPanel();
        // The tutorial takes the rects of the bars and the panel, so both slots must be built
        // first. The same slots then go into the tree.
        Tutorial = PlayAlongTutorial.Build(rowsSlot.Rect, panel.Rect, page);
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), page, new SleepBlocker { IsInUse = static () => NoticeQueue.IsPlaying },
            new SceneObject("Ears") { tracker, tracker.Judge, microphone },
            rowsSlot, chordsSlot, panel, PlayAlongLayout.PlaceTransport(transport.Object),
            PlayAlongLayout.PlaceTitle(Title.Object),
            PlayAlongLayout.PlaceMicrophoneButton(microphone.SettingsButton.Object),
            SongTabs.Build(0, page.SaveCheckpoint),
            PlayAlongLayout.PlaceCloseButton(Buttons.Back(TirrookeView.OnExitPressed, RectNode.Fill(), "close")),
            PlayAlongLayout.PlaceVersions(Versions.Object),
            PlayAlongLayout.PlacePosition(SongTransport.Progress.Object),
            PlayAlongLayout.PlaceTempo(SongTransport.Tempo.Object),
            PlayAlongLayout.PlaceTunerButton(Buttons.Icon("tuner", page.ToggleTuner, colour: "text-primary")),
            PlayAlongLayout.PlaceFavouriteButton(Favourite.Object),
            PlayAlongLayout.PlacePlaylist(Navigation.PlayListControls.Object),
            PlayAlongLayout.PlaceMenuButton(Buttons.Icon("three-dots", page.OpenMenu, colour: "text-primary")),
            Ending.SelfAssessment.Object, Ending.EndScreen.Object, Tutorial.Object,
        };
    }

    /// <summary>
    /// Initialised before the constructor's body runs, which passes this one instance to the
    /// buttons, versions, follower and ending.
    /// </summary>
    public SongTransport SongTransport { get; } = new();

    public SongNavigation Navigation { get; }

    public SongEnding Ending { get; }

    public ChordFollower Follower { get; }

    public SongVersions Versions { get; }

    public SongTitle Title { get; } = new();

    public FavouriteButton Favourite { get; } = new();

    /// <summary>The part of the play button that is shown while the song pauses.</summary>
    public TirrookePauseContent Pause { get; }

    public PopupTutorials Tutorial { get; }
}
