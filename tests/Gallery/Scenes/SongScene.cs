/*
 * Plays one packaged song through the audio session and shows its state. The static constructor
 * prepares the services, Build wires the buttons and the slider to a Song behaviour, and Song
 * loads the session when it starts. After that each step copies the position and tempo from the
 * session to the slider and the label, while the buttons and the slider send changes the other
 * way. Recording describes one audio file, whose web address is redirected to the packaged folder.
 */
using Modules.Audio.Player;
using Modules.Content.Music;
using Modules.Init;
using Orvo.Music;
using Orvo.Remoting.Analytics;
using static Gallery.Parts;
using Kit = Tirro.UI.Parts;

namespace Gallery;

/// <summary>The audio engine with a song: count-in, recordings, speeds and seeking.</summary>
public static class SongScene
{
    private const string Id = "101";
    private const string Host = "https://content.tirro.example/";

    /// <summary>
    /// The order is the cycle of the version button, and the first one is loaded at the start.
    /// </summary>
    private static readonly SongStreamVersion[] Versions =
        [SongStreamVersion.BandFull, SongStreamVersion.PracticeFull, SongStreamVersion.Metronome];

    /// <summary>
    /// Runs before the first call of Build, so the services are registered and initialised before
    /// the factory makes the player. Recipes have to be in place before Initialize.
    /// </summary>
    static SongScene()
    {
        ServiceManager.AddRecipe<IStagingConfiguration>(static () => new StagingConfiguration());
        // The gallery records no analytics.
        ServiceManager.OverrideRecipe(static () => new Promise<IAnalytics>());
        ServiceManager.Initialize();
    }

    public static SceneObject Build()
    {
        var player = SongPlayerFactory.Build();
        RectNode filled = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1) };
        Slider slider = new() { FillRect = filled };
        AudioSessionBehavior session = new();
        Song song = new() { Player = player, Session = session, Place = slider, Shown = Kit.Label("", "Title 3") };
        // Seeks when the slider is moved. UpdateStep sets the slider without this event, so
        // playback doesn't trigger seeking.
        slider.Changed.Add(song.MoveTo);
        return new("Song")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") }, session, song, player,
            Text("Song", "Heading 2", 20, 24),
            new SceneObject("Shown") { At(20, 80, 372, 30), song.Shown },
            new SceneObject("Place")
            {
                At(20, 130, 372, 12), new RoundedImage { Radius = 6, Colour = Theme.Colour("bar-track") }, slider,
                new SceneObject("Filled") { filled, new RoundedImage { Radius = 6, Colour = Theme.Colour("accent1") } },
            },
            Button("Play and pause", 170, song.Switch),
            Button("Band, practice, metronome", 234, song.ChangeVersion),
            Button("Slower, and back", 298, song.ChangeTempo),
        };
    }

    private sealed class Song : Behaviour, ISongMusicAttributes, ISongStreamingOptions
    {
        /// <summary>
        /// Both flags hand work over to UpdateStep: one is set when loading ends, the other when
        /// the button is pressed.
        /// </summary>
        private bool _isReady, _isPressed;

        public required SceneObject Player { get; init; }

        public required AudioSessionBehavior Session { get; init; }

        public required Slider Place { get; init; }

        public required TextLabel Shown { get; init; }

        public List<string> Chords { get; } = [];

        public IReadOnlyDictionary<string, int>? ChordOccurrences => null;

        public string? Strum => null;

        public float Tempo => 88;

        public KeySignature? KeySignature => null;

        public TimeSignature TimeSignature { get; } = new("4/4");

        /// <summary>
        /// Pairs each of the three versions with each of the three speeds, which makes nine
        /// recordings. A new version or speed needs its audio files in the packaged folder too.
        /// </summary>
        public IReadOnlyList<ISongStream> Streams { get; } =
            [.. from version in Versions from speed in new[] { 1, 0.85f, 0.7f } select new Recording(version, speed)];

        /// <summary>
        /// Only notes the press. UpdateStep acts on it, so a press while the song loads is kept
        /// until it is ready, and several presses before that count as one.
        /// </summary>
        public void Switch() => _isPressed = true;

        /// <summary>
        /// Goes to the next version and from the last one back to the first: index 2 gives 3 % 3 =
        /// 0. A version that isn't in the list has index -1 and so also leads to the first.
        /// </summary>
        public void ChangeVersion() => Session.ChangeVersion(
            Versions[(Array.IndexOf(Versions, (SongStreamVersion)Session.Version) + 1) % Versions.Length]);

        /// <summary>
        /// Alternates between two tempos: 88 isn't below 80, so it becomes 73, and 73 goes back to
        /// 88. The change is made as a complete gesture of begin, update and end, as if a slider
        /// had been dragged and released.
        /// </summary>
        public void ChangeTempo()
        {
            Session.BeginTempoChange();
            Session.UpdateTempoChange(Session.Tempo < 80 ? Tempo : Session.Tempo - 15);
            Session.EndTempoChange();
        }

        public void MoveTo(float position)
        {
            Session.BeginPositionChange();
            Session.UpdatePositionChange(position);
            Session.EndPositionChange();
        }

        protected override void StartStep()
        {
            // Has to be set before Init, which needs the recordings. It cuts the host off by its
            // length alone, so it expects addresses that Recording made: what is left, such as
            // songs/101/BandFull-85.ogg, is a path below the packaged folder.
            Stage.Running.OpenWebMedia = static address =>
                Task.FromResult<Stream>(File.OpenRead(Path.Combine(Folders.Packaged, address[Host.Length..])));
            var bars = SongStructure.Parse(File.ReadAllText(Path.Combine(Folders.Packaged, "songs", Id + ".json")));
            Session.Init(this, this, bars, Player.Get<MetronomeAudioPlayer>()!, Versions[0])
                .Then(() =>
                {
                    // The duration is known only after loading, so the slider gets its range here,
                    // before the first step that writes a position to it.
                    Place.Max = Session.Duration;
                    _isReady = true;
                });
        }

        protected override void UpdateStep()
        {
            // Starts only after the song is loaded.
            if (!_isReady || Session.IsLoading)
                return;
            if (_isPressed)
                PlayOrPause();
            // Cleared only after the check for loading above, which is why an early press isn't
            // lost.
            _isPressed = false;
            Place.SetWithoutEvent(Session.Position);
            // The position counts bars from 0, and the label from 1.
            Shown.Text = $"{(SongStreamVersion)Session.Version}, {Session.Tempo}, bar {Session.Position + 1:F1}";
        }

        /// <summary>
        /// A count-in is treated as playing, so a press stops it as well. From a standstill, only
        /// position 0 gets a count-in; anywhere else playback resumes at once.
        /// </summary>
        private void PlayOrPause()
        {
            if (Session.Transporting || Session.Counting)
                Session.Transporting = Session.Counting = false;
            else if (Session.Position == 0)
                Session.Counting = true;
            else
                Session.Transporting = true;
        }
    }

    private sealed record Recording(SongStreamVersion SongStreamVersion, float Speed) : ISongStream
    {
        /// <summary>
        /// Gives 88, 75 and 62 for the speeds 1, 0.85 and 0.7, rounded from 88, 74.8 and 61.6.
        /// </summary>
        public int Tempo => (int)MathF.Round(88 * Speed);

        /// <summary>
        /// The speed is written as a whole percentage, so 0.85 becomes 85. The result has to match
        /// the names of the packaged files.
        /// </summary>
        public string Url => $"{Host}songs/{Id}/{SongStreamVersion}-{Speed * 100:0}.ogg";

        public float Margin => 0.25f;
    }
}
