/*
 * Lays out the controls around a song with fixed sample values, so that their look can be checked
 * without an audio engine. Build fills the chip, the tempo control and the heard chord before it
 * places their objects on one canvas, and the weekly card and the stars get their numbers
 * directly. The tempo callbacks do nothing; only the chip reacts, by switching its own state.
 */
using Modules.Content.Music;
using Tirro.PlayAlong;
using static Gallery.Parts;

namespace Gallery;

/// <summary>The controls around a song: the microphone status, the tempo and the results.</summary>
public static class SongControlsScene
{
    public static SceneObject Build()
    {
        var isHeard = false;
        // Declared before it is built because its own callback refers to it. The callback runs
        // only on a tap, when the variable is set.
        ChordDetectionSettingsButton? chip = null;
        chip = new(TirrookeConfiguration.Load(), () => chip?.SetActive(isHeard = !isHeard));
        TirrookeTempo tempo = new(static () => { }, static () => { }, static () => { });
        // The tempos follow from 104 at full speed: 0.85 gives 88.4, so 88, and 0.7 gives 72.8, so
        // 73.
        tempo.InitTempoLevels(
            [new Recording(1, 104), new Recording(0.85f, 88), new Recording(0.7f, 73)], SongStreamVersion.BandFull, 85);
        TirroChordBallWithRepetitions heard = new();
        heard.SetChord("Am");
        heard.SetTotal(12);
        heard.SetRepetitions(11);
        return new("Song controls")
        {
            new Canvas(), PageFrame.Background(), Text("Around a song", "Heading 2", 20, 24),
            new SceneObject("Chip") { At(20, 84, 372, 32), chip.Object },
            new SceneObject("Tempo") { At(20, 140, 372, 44), tempo.Object },
            new SceneObject("Heard") { At(20, 210, 180, 92), heard.Object },
            new SceneObject("Weeks")
            {
                At(20, 320, 372, 109),
                ChordResultCardWeekly.Build(new("C", 0.3f, 0.5f, 0.45f, 0.7f, 0.88f)),
            },
            Stars.Row(At(20, 450, 372, 44), 2, 44, 12),
        };
    }

    private sealed record Recording(float Speed, int Tempo) : ISongStream
    {
        public SongStreamVersion SongStreamVersion => SongStreamVersion.BandFull;

        public string Url => "";

        public float Margin => 0;
    }
}
