using System.Text.Json;
using Engine;
using Support.Sounds;

namespace Figures;

/// <summary>A song as its recording has it, or its beginning, and when each chord is wanted.</summary>
internal sealed class PlayedSong
{
    private const double Beginning = 40;

    /// <summary>What the recording has before its first bar.</summary>
    private const double Margin = 0.25;

    private const int BeatsOfBar = 4;

    private readonly double[] _clock;

    public PlayedSong(int id, bool isWhole = false)
    {
        var songs = Path.Combine(Folders.Packaged, "songs");
        var clip = SoundClip.Decode(File.ReadAllBytes(Path.Combine(songs, $"{id}", "BandFull-100.ogg")));
        Seconds = isWhole ? clip.Length : Beginning;
        Frames = new float[2 * (int)(Seconds * Sound.Rate)];
        clip.Read(Frames, 0);
        using var file = JsonDocument.Parse(File.ReadAllText(Path.Combine(songs, $"{id}.json")));
        var structure = file.RootElement;
        _clock = [.. structure.GetProperty("clock").EnumerateArray().Select(static time => time.GetDouble())];
        CountIn();
        float[] mono = [.. Frames.Chunk(2).Select(static frame => frame.Average())];
        var heard = RoomReverb.Apply(SmallLoudspeaker.Play(mono));
        Heard = heard.WithGain(1 / Sound.Rms(heard));

        var chords = (
            from bar in structure.GetProperty("bars").EnumerateArray().Index()
            from change in bar.Item.GetProperty("events").EnumerateArray()
            where change.GetProperty("type").GetString() == "chord"
            let at = Second(bar.Index, change.GetProperty("position").GetDouble())
            select (At: at, Name: change.GetProperty("name").GetString()!)).ToArray();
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
               select Second(bar, (double)beat / BeatsOfBar),
        ];
    }

    public double Seconds { get; }

    /// <summary>As the application plays it, in two channels.</summary>
    public float[] Frames { get; }

    /// <summary>What a small loudspeaker and a room make of it, as loud as 1 on average.</summary>
    public float[] Heard { get; }

    public (double At, double End, string Name)[] Chords { get; }

    public double[] Beats { get; }

    /// <summary>The first bar of a recording is silent, and the application clicks there.</summary>
    private void CountIn()
    {
        var click = SoundClip.Decode(
            File.ReadAllBytes(Path.Combine(Folders.Packaged, "sounds", "clicks", "count-in.wav")));
        var samples = new float[click.Frames];
        click.Read(samples, 0);
        for (var beat = 0; beat < BeatsOfBar; beat++)
        {
            var first = (int)(Second(0, (double)beat / BeatsOfBar) * Sound.Rate);
            for (var i = 0; i < 2 * samples.Length; i++)
                Frames[2 * first + i] += samples[i / 2];
        }
    }

    private double Second(int bar, double share) =>
        Margin + _clock[bar] + share * (_clock[bar + 1] - _clock[bar]);
}
