/*
 * Shows a song's scrolling view from a JSON file next to the program, with time moved by hand and
 * not by audio. Build hands one ManualTransport to both the content and Player; Player advances it
 * at each update, and the view follows.
 */
using Modules.Content.Music;
using Orvo.Music;
using Spare;
using Tirro.PlayAlong;
using static Gallery.Parts;

namespace Gallery;

/// <summary>The simple view of a song, which runs without a sound.</summary>
public static class PlainSongScene
{
    public static SceneObject Build()
    {
        // The file is read while the scene is built, so a missing one makes Build throw.
        var path = Path.Combine(AppContext.BaseDirectory, "content", "songs", "101.json");
        TimeSignature metre = new(4, 4, 0);
        ManualTransport song = new() { Duration = 24 };
        SceneObject rows = new("Rows") { Anchored.Top(0, 50, 20) };
        KaraokeScrollingPlayback view = new()
        {
            Container = rows, BarPositionConfigs = [new(LayoutType.Any, new(-330, -220, -90, 80))],
            Content = new KaraokeContent(
                "101", new SongStructureProvider(SongStructure.Parse(File.ReadAllText(path)), metre).Sections, song,
                song.Tempo, metre),
        };
        return new("Plain song")
        {
            new Canvas(), PageFrame.Background(), Text("A plain song", "Heading 2", 20, 24), new Player(song),
            new SceneObject("Device") { new DeviceManager() },
            new SceneObject("Layout") { new LayoutManager { LayoutConfigs = [new(LayoutType.Any, new(412, 892))] } },
            new SceneObject("Song") { At(20, 100, 372, 340), new Mask(), view, rows },
        };
    }

    private sealed class Player(ManualTransport song) : Behaviour
    {
        protected override void StartStep() => song.Begin();

        /// <summary>
        /// At a tempo of 120 the position grows by 120 / 240 = 0.5 per unit of clock time, so the
        /// duration of 24 takes 48.
        /// </summary>
        protected override void UpdateStep() => song.Position += Stage.Running.Clock.Delta * song.Tempo / 240;
    }
}
