using System.Globalization;
using ContentBuilder.Songs;
using ContentBuilder.Sounds;

namespace ContentBuilder.Playing;

/// <summary>Plays a score at one speed. Everybody is recorded once, whoever wants to hear them.</summary>
internal sealed class Band
{
    /// <summary>What is sung stands above all others together, in decibels.</summary>
    private const double VoiceAbove = 3;

    /// <summary>How far the ukulele stands from the middle.</summary>
    private const double Side = 0.35;

    private readonly Lazy<float[]> _voice;
    private readonly Score _score;
    private readonly Lazy<Stereo> _others, _players;
    private readonly Lazy<(string, string)[]> _remarks;

    public Band(Score score, IReadOnlyDictionary<string, Pattern> patterns, double speed)
    {
        (_score, Sheet) = (score, new(score, speed));
        Strummer = new(Sheet, patterns);
        Ukulele = Strummer.Play();
        _others = new(Accompany);
        _players = new(PlayTogether);
        _voice = new(Sing);
        _remarks = new(() =>
        [
            Remark(nameof(VoiceAboveOthers), VoiceAboveOthers), Remark(nameof(UkuleleAboveOthers), UkuleleAboveOthers),
            Remark(nameof(Figures.StrumsOff), Figures.StrumsOff(this)),
        ]);
    }

    public Sheet Sheet { get; }

    public Strummer Strummer { get; }

    public float[] Ukulele { get; }

    /// <summary>In each bar with words, while somebody sings, in decibels: the voice against all others
    /// together.</summary>
    public IEnumerable<double> VoiceAboveOthers => Above([_voice.Value], _players.Value.Channels,
        from bar in Enumerable.Range(1, Sheet.LastBar)
        let sung = Sheet.Bars[bar].Notes.Where(static note => note.IsSung).ToArray()
        where sung.Length > 0
        select (Sheet.Second(bar, sung[0].At), Sheet.Second(bar, sung[^1].At + sung[^1].Beats)));

    /// <summary>In each bar that is strummed, in decibels: the learner's part against the rest of the band.</summary>
    public IEnumerable<double> UkuleleAboveOthers =>
        Above([Ukulele], _others.Value.Channels,
            Enumerable.Range(1, Sheet.LastBar - 1).Select(bar => (Sheet.Second(bar), Sheet.Second(bar + 1))));

    /// <summary>What nobody can measure once all sound together. The recordings tell it, so whoever checks them needs
    /// no band.</summary>
    public (string Name, string Text)[] Remarks => _remarks.Value;

    public float[][] Play(string type)
    {
        if (type == "PracticeFull")
            return Practise().Finish();
        var mix = Empty();
        mix.Add(_players.Value);
        if (type == "BandFull")
            mix.Add(_voice.Value, 1, 0, room: 0.35);
        return mix.Finish();
    }

    private static (string, string) Remark(string name, IEnumerable<double> figures) => (name,
        string.Join(' ', figures.Select(static figure => figure.ToString("0.####", CultureInfo.InvariantCulture))));

    private Stereo PlayTogether()
    {
        var mix = Empty();
        mix.Add(_others.Value);
        // Across from the first of the band.
        var side = Sheet.Bars[0].Band is [var first, ..] && Musicians.All[first].Side < 0 ? Side : -Side;
        mix.Add(Ukulele, 1, side, room: 0.3);
        return mix;
    }

    private Stereo Accompany()
    {
        var mix = Empty();
        var level = Loudness.Of(Ukulele);
        foreach (var name in Sheet.Bars.SelectMany(static bar => bar.Band).Distinct())
            Musicians.All[name].Join(mix, Sheet, name, level);
        return mix;
    }

    /// <summary>The ukulele, and a click on each beat.</summary>
    private Stereo Practise()
    {
        var mix = Empty();
        mix.Add(Ukulele, 1, 0, room: 0.12);
        var clicks = Track.Silence(Sheet.Seconds);
        for (var bar = 1; bar <= Sheet.LastBar; bar++)
        {
            for (var beat = 0; beat < Sheet.Bars[bar].Metre.Beats; beat++)
                clicks.Add(Clicks.Block(beat == 0 ? 1480 : 990), Sheet.Second(bar, beat), beat == 0 ? 1 : 0.7);
        }

        mix.Add(clicks, Loudness.Gain(Loudness.Of(Ukulele) - 14 - Loudness.Of(clicks)), 0.3, room: 0.1);
        return mix;
    }

    private Stereo Empty() => new(Sheet.Seconds, Room.All[_score.Room]);

    private static IEnumerable<double> Above(
        float[][] sound, float[][] others, IEnumerable<(double Start, double End)> times)
    {
        Range[] parts =
            [.. times.Select(static time => (int)(time.Start * Track.Rate)..(int)(time.End * Track.Rate))];
        return Figures.Presence(sound, parts).Zip(Figures.Presence(others, parts), static (one, all) => one - all);
    }

    private float[] Sing()
    {
        var voice = Tones.Voices[_score.Voice];
        var isTooHigh = Sheet.Bars.Any(bar => bar.Notes.Any(note => note.Pitch > voice.Highest));
        using var late = Sheet.Lateness(_score.Voice, 0.005);
        var notes =
            from bar in Enumerable.Range(0, Sheet.Bars.Length)
            from note in Sheet.Bars[bar].Notes
            where note.IsSung
            select new Played(
                Sheet.Second(bar, note.At) + (late.MoveNext() ? late.Current : 0), note.Beats * Sheet.Beat(bar),
                note.Pitch - (isTooHigh ? 12 : 0),
                // Singers lean on a beat less than hands do.
                Math.Sqrt(Sheet.Bars[bar].Metre.Weight(note.At)) * Sheet.Bars[bar].Loudness)
            {
                IsSlur = note.IsSlur,
            };
        var sound = voice.Sound(notes, Sheet.Seconds);
        var gain = Loudness.Gain(_players.Value.Loudness + VoiceAbove - Loudness.Of(sound));
        var heard = new float[sound.Length];
        heard.Add(sound, 0, gain);
        return heard;
    }
}
