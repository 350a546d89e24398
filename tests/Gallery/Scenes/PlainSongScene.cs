using Modules.Content.Music;
using Orvo.Core;
using Orvo.Music;
using Orvo.UI;
using Tirro.PlayAlong;
using static Gallery.Parts;

namespace Gallery;

/// The plain view of a song, which goes on without a sound.
public static class PlainSongScene
{
    public static SceneObject Build()
    {
        var path = Path.Combine(AppContext.BaseDirectory, "content", "songs", "101.json");
        TimeSignature metre = new(4, 4, 0);
        SilentSong song = new();
        SceneObject rows = new("Rows") { Place.Top(0, 50, 20) };
        KaraokeScrollingPlayback view = new()
        {
            Container = rows, BarPositionConfigs = [new(LayoutType.Any, new(-330, -220, -90, 80))],
            Content = new KaraokeContent(
                "101", new SongStructureProvider(SongStructure.Parse(File.ReadAllText(path)), metre).Sections, song,
                song.Tempo, metre),
        };
        return new("Plain song")
        {
            new Canvas(), PageFrame.Ground(), Text("A plain song", "Heading 2", 20, 24), song,
            new SceneObject("Device") { new DeviceManager() },
            new SceneObject("Layout") { new LayoutManager { LayoutConfigs = [new(LayoutType.Any, new(412, 892))] } },
            new SceneObject("Song") { At(20, 100, 372, 340), new Mask(), view, rows },
        };
    }

    private sealed class SilentSong : Behaviour, ITransport
    {
        public Action<float>? OnBeginCounting { get; set; }
        public Action<float>? OnUpdateCounting { get; set; }
        public Action<float>? OnEndCounting { get; set; }
        public Action? OnWillBeginTransport { get; set; }
        public Action? OnCancelBeginTransport { get; set; }
        public Action? OnDidBeginTransport { get; set; }
        public Action? OnWillEndTransport { get; set; }
        public Action? OnCancelEndTransport { get; set; }
        public Action? OnDidEndTransport { get; set; }
        public Action<float>? OnBeginPosition { get; set; }
        public Action<float>? OnUpdatePosition { get; set; }
        public Action<float>? OnEndPosition { get; set; }
        public Action<float>? OnBeginTempo { get; set; }
        public Action<float>? OnUpdateTempo { get; set; }
        public Action<float>? OnEndTempo { get; set; }
        public Action<int>? OnChangeVersion { get; set; }
        public bool Transporting => true;
        public bool Counting => false;
        public float Position { get; private set; }
        public float Duration => 24;
        public float Tempo => 88;
        public float Volume { get; set; }
        public int Version => 0;
        public bool IsLoading => false;

        protected override void StartStep() => OnDidBeginTransport?.Invoke();

        protected override void UpdateStep() => Position += Stage.Running.Clock.Delta * Tempo / 240;
    }
}
