namespace ContentBuilder.Playing;

/// <summary>Somebody in the band, as loud as this against the ukulele (in decibels), at this place from the left (−1)
/// to the right (1), with so much of the room.</summary>
internal sealed record Musician(double Level, double Side, Func<Sheet, string, float[]> Play)
{
    /// <summary>Whoever has the tune steps forward, to be so loud against the ukulele.</summary>
    private const double TuneLevel = 3;

    public double Room { get; init; } = 0.28;

    private Func<Sheet, string, float[]?> Tune { get; init; } = static (_, _) => null;

    /// <summary>The level is that of the ukulele, in LUFS.</summary>
    public void Join(Stereo mix, Sheet sheet, string name, double level)
    {
        Add(Play(sheet, name), Level);
        if (Tune(sheet, name) is { } tune)
            Add(tune, TuneLevel);

        void Add(float[] sound, double louder) =>
            mix.Add(sound, Loudness.Gain(level + louder - Loudness.Of(sound)), Side, Room);
    }

    /// <summary>An instrument, and what it makes of the chords. The first in the band also has the tune where nobody
    /// sings.</summary>
    public static Musician Plays(double level, double side, int lowest, IInstrument instrument,
        Func<Sheet, string, IEnumerable<Played>> manner) =>
        new(level, side, (sheet, name) => instrument.Sound(manner(sheet, name), sheet.Seconds))
        {
            Tune = (sheet, name) => Manner.Tune(sheet, name, lowest).ToArray() is { Length: > 0 } tune
                ? instrument.Sound(tune, sheet.Seconds) : null,
        };

    public static Musician Chords(double level, double side, int lowest, IInstrument instrument, Figure figure) =>
        Plays(level, side, lowest, instrument, (sheet, name) => Manner.Chords(sheet, name, figure, lowest));

    public static Musician Bass(double level, IInstrument instrument, Figure figure, int lowest = 31) =>
        new(level, 0.04, (sheet, name) => instrument.Sound(Manner.Bass(sheet, name, figure, lowest), sheet.Seconds))
        {
            Room = 0.02,
        };

    public static Musician Answers(double level, double side, int lowest, IInstrument instrument) =>
        Plays(level, side, lowest, instrument, (sheet, name) => Manner.Answers(sheet, name, lowest));

    /// <summary>Each letter of the figure is one of these sounds, and as loud as this.</summary>
    public static Musician Drums(
        double level, double side, Figure figure, params (char Letter, string Sound, double Strength)[] kit) =>
        new(level, side, (sheet, name) =>
        {
            var track = Track.Silence(sheet.Seconds);
            using var late = Sheet.Lateness(name, 0.004);
            foreach (var stroke in figure.Strokes(sheet, name, hasChords: false))
            {
                foreach (var (_, sound, strength) in kit.Where(drum => stroke.Text.Contains(drum.Letter)))
                {
                    track.Add(Percussion.Get(sound),
                        sheet.Second(stroke.Bar, stroke.At) + (late.MoveNext() ? late.Current : 0),
                        strength * stroke.Strength(sheet));
                }
            }

            return track;
        })
        {
            Room = 0.1,
        };
}
