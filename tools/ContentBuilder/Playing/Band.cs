using ContentBuilder.Songs;
using ContentBuilder.Sounds;

namespace ContentBuilder.Playing;

/// Plays a score at one speed. Everybody is recorded once, whoever wants to hear them.
internal sealed class Band
{
    /// What is sung stands above all others together, in decibels.
    private const double VoiceAbove = 3;

    private readonly Lazy<float[]> _voice;
    private readonly Score _score;
    private readonly Lazy<Stereo> _players;

    public Band(Score score, IReadOnlyDictionary<string, Pattern> patterns, double speed)
    {
        (_score, Sheet) = (score, new(score, speed));
        Strummer = new(Sheet, patterns);
        Ukulele = Strummer.Play(picks: false);
        _players = new(PlayTogether);
        _voice = new(Sing);
    }

    public Sheet Sheet { get; }

    public Strummer Strummer { get; }

    public float[] Ukulele { get; }

    /// In each bar with words, in decibels: what is sung against all others together.
    public IEnumerable<double> VoiceAboveOthers =>
        from bar in Enumerable.Range(1, Sheet.LastBar)
        where Sheet.Bars[bar].Notes.Any(static note => note.IsSung)
        let part = (int)(Sheet.Second(bar) * Track.Rate)..(int)(Sheet.Second(bar + 1) * Track.Rate)
        select Loudness.Of(_voice.Value[part], _voice.Value[part]) - 3 - _players.Value.LoudnessOf(part);

    public float[][] Play(string type)
    {
        if (type == "PracticeFull")
            return Practise().Finish();
        Stereo mix = new(Sheet.Seconds);
        mix.Add(_players.Value);
        if (type == "BandFull")
            mix.Add(_voice.Value, 1, 0, room: 0.25);
        return mix.Finish();
    }

    private Stereo PlayTogether()
    {
        Stereo mix = new(Sheet.Seconds);
        var ukulele = Sheet.Bars.Any(static bar => bar.Picked.Length > 0) ? Strummer.Play(picks: true) : Ukulele;
        mix.Add(ukulele, 1, -0.25, room: 0.15);
        var level = Loudness.Of(ukulele);
        foreach (var name in Sheet.Bars.SelectMany(static bar => bar.Band).Distinct())
            Musicians.All[name].Join(mix, Sheet, name, level);
        return mix;
    }

    /// The ukulele, and a click on each beat.
    private Stereo Practise()
    {
        Stereo mix = new(Sheet.Seconds);
        mix.Add(Ukulele, 1, 0, room: 0.12);
        var clicks = Track.Silence(Sheet.Seconds);
        for (var bar = 1; bar <= Sheet.LastBar; bar++)
            for (var beat = 0; beat < Sheet.Bars[bar].Metre.Beats; beat++)
                clicks.Add(Clicks.Block(beat == 0 ? 1480 : 990), Sheet.Second(bar, beat), beat == 0 ? 1 : 0.7);
        mix.Add(clicks, Loudness.Gain(Loudness.Of(Ukulele) - 14 - Loudness.Of(clicks)), 0.3, room: 0.1);
        return mix;
    }

    private float[] Sing()
    {
        var voice = Tones.Voices[_score.Voice];
        var isTooHigh = Sheet.Bars.Any(bar => bar.Notes.Any(note => note.Pitch > voice.Highest));
        var notes =
            from bar in Enumerable.Range(0, Sheet.Bars.Length)
            from note in Sheet.Bars[bar].Notes
            where note.IsSung
            select new Played(
                Sheet.Second(bar, note.At), note.Beats * Sheet.Beat(bar), note.Pitch - (isTooHigh ? 12 : 0),
                Sheet.Bars[bar].Loudness)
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
