using Modules.Audio.Player;
using Modules.Content.Music;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Music;
using Orvo.Remoting.Analytics;
using Orvo.Remoting.Storage;
using static Gallery.Parts;
using Kit = Tirro.UI.Parts;

namespace Gallery;

/// A song to start with its count-in, to change to other recordings and speeds, and to move in.
public static class SongScene
{
    private const string Id = "101";
    private const string Host = "https://content.tirro.example/";

    private static readonly SongStreamVersion[] Versions =
        [SongStreamVersion.BandFull, SongStreamVersion.PracticeFull, SongStreamVersion.Metronome];

    static SongScene()
    {
        ServiceManager.AddRecipe<IStagingConfiguration>(static () => new StagingConfiguration());
        // Nobody hears what the gallery has to report.
        ServiceManager.OverrideRecipe(static () => new Promise<IAnalytics>());
        ServiceManager.Initialize();
    }

    public static SceneObject Build()
    {
        var player = SongPlayer.Build();
        RectNode filled = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1) };
        Slider slider = new() { Filled = filled };
        Song song = new() { Player = player, Place = slider, Shown = Kit.Label("", "Title 3") };
        slider.Changed.Add(song.MoveTo);
        return new("Song")
        {
            new Canvas(), new RoundedImage { Colour = Looks.Colour("surface-page") }, song, player,
            Text("Song", "Heading 2", 20, 24),
            new SceneObject("Shown") { At(20, 80, 372, 30), song.Shown },
            new SceneObject("Place")
            {
                At(20, 130, 372, 12), new RoundedImage { Radius = 6, Colour = Looks.Colour("bar-track") }, slider,
                new SceneObject("Filled") { filled, new RoundedImage { Radius = 6, Colour = Looks.Colour("accent1") } },
            },
            Button("Play and pause", 170, song.Switch),
            Button("Band, practice, metronome", 234, song.ChangeVersion),
            Button("Slower, and back", 298, song.ChangeTempo),
        };
    }

    private sealed class Song : Behaviour, ISongMusicAttributes, ISongStreamingOptions
    {
        private AudioSession? _session;

        public required SceneObject Player { get; init; }

        public required Slider Place { get; init; }

        public required TextLabel Shown { get; init; }

        public List<string> Chords { get; } = [];

        public IReadOnlyDictionary<string, int>? ChordOccurrences => null;

        public string? Strum => null;

        public float Tempo => 88;

        public KeySignature? KeySignature => null;

        public TimeSignature TimeSignature { get; } = new("4/4");

        public IReadOnlyList<ISongStream> Streams { get; } =
            [.. from version in Versions from speed in new[] { 1, 0.85f, 0.7f } select new Recording(version, speed)];

        public void Switch()
        {
            if (_session is not { IsLoading: false } session)
                return;
            if (session.Transporting || session.Counting)
                session.Transporting = session.Counting = false;
            else if (session.Position == 0)
                session.Counting = true;
            else
                session.Transporting = true;
        }

        public void ChangeVersion() => _session?.ChangeVersion(
            Versions[(Array.IndexOf(Versions, (SongStreamVersion)_session.Version) + 1) % Versions.Length]);

        public void ChangeTempo()
        {
            _session?.BeginTempoChange();
            _session?.UpdateTempoChange(_session.Tempo < 80 ? Tempo : _session.Tempo - 15);
            _session?.EndTempoChange();
        }

        public void MoveTo(float position)
        {
            _session?.BeginPositionChange();
            _session?.UpdatePositionChange(position);
            _session?.EndPositionChange();
        }

        protected override void StartStep()
        {
            Stage.Running.OpenWebMedia = static address =>
                Task.FromResult<Stream>(File.OpenRead(Path.Combine(Folders.Packaged, address[Host.Length..])));
            var bars = SongStructure.Parse(File.ReadAllText(Path.Combine(Folders.Packaged, "songs", Id + ".json")));
            _session = new(this, this, bars, Player.Get<MetronomeAudioPlayer>()!, Versions[0], true);
            _session.LoadStream(_session.CurrentStream, new()).Then(() => Place.Max = _session.Duration);
        }

        protected override void UpdateStep()
        {
            if (_session is not { IsLoading: false })
                return;
            Place.SetWithoutEvent(_session.Position);
            Shown.Text = $"{(SongStreamVersion)_session.Version}, {_session.Tempo}, bar {_session.Position + 1:F1}";
        }

        protected override void DestroyStep() => _session?.Cleanup();
    }

    private sealed record Recording(SongStreamVersion SongStreamVersion, float Speed) : ISongStream
    {
        public int Tempo => (int)MathF.Round(88 * Speed);

        public string Url => $"{Host}songs/{Id}/{SongStreamVersion}-{Speed * 100:0}.ogg";

        public float Margin => 0.25f;
    }
}
