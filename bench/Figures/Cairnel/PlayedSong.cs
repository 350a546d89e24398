/*
 * Loads a song's audio and its JSON description, and derives from them the sound that a microphone
 * would get from a loudspeaker, and the times of chords and beats. The constructor does all the
 * work, and its order matters: the clock has to be read before any bar is turned into seconds, and
 * the count-in has to be mixed in before the loudspeaker is simulated.
 */
using System.Text.Json;
using Support.Sounds;

namespace Figures;

/// <summary>A song's recording, or its beginning, with the times of its chords.</summary>
internal sealed class PlayedSong
{
    private const double ExcerptSeconds = 40;

    /// <summary>The seconds before the recording's first bar.</summary>
    private const double Margin = 0.25;

    private const int BeatsOfBar = 4;

    /// <summary>
    /// Bar n lasts from entry n to entry n + 1, so the last entry only closes the last bar.
    /// </summary>
    private readonly double[] _clock;

    public PlayedSong(int id, bool isWhole = false)
    {
        var songs = Path.Combine(Folders.Packaged, "songs");
        var clip = SoundClip.Decode(File.ReadAllBytes(Path.Combine(songs, $"{id}", "BandFull-100.ogg")));
        Seconds = isWhole ? clip.Duration : ExcerptSeconds;
        // Left and right samples alternate. The cast comes before the doubling, which keeps the
        // length even.
        Frames = new float[2 * (int)(Seconds * Sound.Rate)];
        clip.Read(Frames, 0);
        using var file = JsonDocument.Parse(File.ReadAllText(Path.Combine(songs, $"{id}.json")));
        var structure = file.RootElement;
        _clock = [.. structure.GetProperty("clock").EnumerateArray().Select(static time => time.GetDouble())];
        // Needs _clock and the filled Frames, and precedes the mono mix so that FromLoudspeaker
        // contains the clicks too.
        AddCountIn();
        float[] mono = [.. Frames.Chunk(2).Select(static frame => frame.Average())];
        var heard = RoomReverb.Apply(SmallLoudspeaker.Play(mono));
        FromLoudspeaker = heard.WithGain(1 / Sound.Rms(heard));

        var chords = (
            from bar in structure.GetProperty("bars").EnumerateArray().Index()
            from change in bar.Item.GetProperty("events").EnumerateArray()
            where change.GetProperty("type").GetString() == "chord"
            let at = SecondsAt(bar.Index, change.GetProperty("position").GetDouble())
            select (At: at, Name: change.GetProperty("name").GetString()!)).ToArray();
        // A chord ends where the next begins, so the last one has no end and is dropped. Shapes
        // are filtered after pairing, so that an unknown chord still ends the one before it.
        Chords =
        [
            .. chords.Zip(chords.Skip(1), static (chord, next) => (chord.At, End: next.At, chord.Name))
                .TakeWhile(chord => chord.End < Seconds - 1)
                .Where(static chord => Strum.Chords.Any(shape => shape.Name == chord.Name)),
        ];
        Beats =
        [
            .. from bar in Enumerable.Range(0, _clock.Length - 1)
               from beat in Enumerable.Range(0, BeatsOfBar)
               select SecondsAt(bar, (double)beat / BeatsOfBar),
        ];
    }

    public double Seconds { get; }

    /// <summary>The application's stereo output.</summary>
    public float[] Frames { get; }

    /// <summary>The output after a small loudspeaker and a room, with an RMS level of 1.</summary>
    public float[] FromLoudspeaker { get; }

    public (double At, double End, string Name)[] Chords { get; }

    /// <summary>
    /// Covers all bars of the clock, even those after the end of an excerpt.
    /// </summary>
    public double[] Beats { get; }

    /// <summary>Adds the application's clicks to the silent first bar.</summary>
    private void AddCountIn()
    {
        var click = SoundClip.Decode(
            File.ReadAllBytes(Path.Combine(Folders.Packaged, "sounds", "clicks", "count-in.wav")));
        var samples = new float[click.Frames];
        click.Read(samples, 0);
        for (var beat = 0; beat < BeatsOfBar; beat++)
        {
            var first = (int)(SecondsAt(0, (double)beat / BeatsOfBar) * Sound.Rate);
            // Each click sample goes to both channels: i = 6 and i = 7 both take sample 3. The
            // offset 2 * first is even, so it starts on a left sample.
            for (var i = 0; i < 2 * samples.Length; i++)
                Frames[2 * first + i] += samples[i / 2];
        }
    }

    /// <summary>
    /// For a bar from 2 to 4 s, a share of 0.25 gives 0.25 + 2 + 0.5 = 2.75 s. The bar needs a
    /// following entry in _clock.
    /// </summary>
    private double SecondsAt(int bar, double share) =>
        Margin + _clock[bar] + share * (_clock[bar + 1] - _clock[bar]);
}
